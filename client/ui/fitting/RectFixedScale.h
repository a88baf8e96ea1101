#pragma once

#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

template <class T> class Class;

// Gives its rectangle the proportions of StandSize, each time when the component is enabled. Later changes of the
// rectangle aren't followed.
class RectFixedScale final : public Behaviour {
public:
    void OnCreated() override;
    void OnEnabled() override { FitSize(); }
    void OnStarted() override { FitSize(); }  // a panel only gets its size after OnEnabled

private:
    static const Class<RectFixedScale> s_Class;

    void FitSize();

    Vector2 StandSize;
    bool BaseOnWidth = true;
    Ref<RectTransform> m_Rect;
};
