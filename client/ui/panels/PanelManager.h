#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Camera;
template <class T> class Class;

// Creates and closes the game's panels: copies of templates below the root of the user interface, at most one for each path. The
// templates of scripts come from packs; those that native code needs before there are any packs are built into the program. Panels have to
// be closed here: if one is merely destroyed, its path stays taken.
class PanelManager final : public Behaviour {
public:
    using Created = Callback<void(SceneObject* panel)>;

    static PanelManager* GetInst(SceneObject* host = nullptr);

    // The callback gets the new panel, before CreatePanel returns if the template is loaded already. If there is no template for the path,
    // or the path has a panel already, the callback isn't called, and an error is logged. With fromLocal, the template is one that is
    // built into the program.
    static void CreatePanel(const std::string& path, const Created& created, bool fromLocal);
    // For scripts: calls function(self, panel). Their panels get a canvas of their own, which can have its own sorting order.
    static void CreatePanel(const std::string& path, const ScriptFunction& function, const ScriptTable& self);
    // With keepLoaded, the pack of the template stays in use.
    static void ClosePanelUI(SceneObject* panel, bool keepLoaded = false);
    static void Forget(const SceneObject* panel, bool keepLoaded = false);  // like ClosePanelUI, but leaves the object
    static void Clear();
    // Call when the screen may have another size: fits open panels to the middle of a very wide screen, and to the whole of any other.
    static void FitPanels();
    static float Inset();  // canvas units between each side of a very wide screen and the panels; 0 on any other

    static Camera* UICamera();

private:
    static const Class<PanelManager> s_Class;

    static Transform* Parent();
    static void LoadPrefab(const std::string& path, const Callback<void(SceneObject*)>& callback, bool fromLocal);
    static void InitPanel(const SceneObject* original, const std::string& path, const Created& created, bool fromLocal);

    static inline Ref<PanelManager> s_Instance;
    static inline Ref<Transform> s_Parent;
    struct Panel {
        Ref<SceneObject> Object;
        bool IsLocal = false;  // its template is built in
        float Inset = 0;  // what PanelManager::Inset was when the panel was fitted
        Vector2 AnchorMin, AnchorMax, Position, Size;  // the panel's own, to restore its width once Inset is 0 again

        void Fit(float inset);
    };
    static inline OrderedMap<std::string, Panel> s_Panels;  // by path
};
