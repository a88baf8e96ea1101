#pragma once

#include "engine/object/Behaviour.h"

#include <string>

class Text;
template <class T> class Class;

// The first screen: "UIPrefab/UI_Logo_Panel". It stays behind the update screen until that or the login closes it. It
// hides the objects that its fields name.
class UI_Logo_Panel final : public Behaviour {
public:
    // Null before the panel's first frame, and once it is destroyed.
    static UI_Logo_Panel* GetInst() { return s_Instance.Get(); }

    // Hides both logos and the text.
    void ShowBlackBG();
    void CloseUI();

    void OnStarted() override;
    void OnDestroyed() override;

private:
    static const Class<UI_Logo_Panel> s_Class;

    static inline Ref<UI_Logo_Panel> s_Instance;

    Ref<SceneObject> m_NodeType1;
    Ref<SceneObject> m_NodeType2;
    Ref<Text> m_TextInfoB;
    int m_LogoType = 0;
    std::string m_LogoText;
};
