#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Callback.h"

#include <string>

class Camera;
template <class T> class Class;

// Makes and closes the screens of the game: copies of templates below the root of the user interface, one for each path.
// Scripts get theirs from packs; those that native code needs before there are any are built into the program.
class PanelManager final : public Behaviour {
public:
    using Created = Callback<void(SceneObject* panel)>;

    static PanelManager* GetInst(SceneObject* host = nullptr);

    // The callback gets the new panel, before this returns if the template is at hand. There is none, or the path already
    // has a panel: nothing but an error line.
    static void CreatePanel(const std::string& path, const Created& created, bool fromLocal);
    // The same for scripts, whose panels are drawn and touched as surfaces of their own: calls function(self, panel).
    static void CreatePanel(const std::string& path, const ScriptFunction& function, const ScriptTable& self);
    // With keepLoaded, the pack of the template stays in use.
    static void ClosePanelUI(SceneObject* panel, bool keepLoaded = false);
    static void Forget(const SceneObject* panel, bool keepLoaded = false);  // closes all but the object
    static void Clear();
    // The screen may have folded, turned or got another size: open panels cover the middle of a very wide one, and all of others.
    static void FitPanels();
    static float Inset();  // units between its sides and the panels; 0 on all others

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
        float Inset = 0;       // from the edges of a very wide screen
        Vector2 AnchorMin, AnchorMax, Position, Size;  // on any other one

        void Fit(float inset);
    };
    static inline OrderedMap<std::string, Panel> s_Panels;  // by path
};
