/*
 * Takes a panel from template to screen and back. Both CreatePanel overloads wrap the caller's
 * function and send it through LoadPrefab to InitPanel, which copies the template, enters the copy
 * in s_Panels, fits it and calls back last. ClosePanelUI and Clear take entries out again. The
 * state is static, so none of these steps needs the instance from GetInst. Each entry remembers
 * the inset it was last fitted with, so FitPanels can run as often as needed and touches just the
 * panels whose inset has changed.
 */
#include "client/ui/panels/PanelManager.h"

#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/framework/DebugLog.h"
#include "client/framework/MyComponentCtrl.h"
#include "client/ui/fitting/AutoAdjustAllScreen.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Format.h"
#include "engine/device/Screen.h"
#include "engine/events/CanvasCaster.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <utility>

namespace {

// The greatest width of a panel, as a multiple of its height. A wider screen shows panels in its middle.
constexpr int WidestPanel = 2;

// LEFT and RIGHT shift both offsets by the same amount, which moves the element without resizing
// it; LEFT_AND_RIGHT moves them apart and so widens it by twice the inset. A negative inset undoes
// an earlier shift.
void MoveToScreenEdge(RectTransform& rect, AllScreenAlignment alignment, float inset) {
    float left = 0, right = 0;
    switch (alignment) {
    case AllScreenAlignment::NONE: break;
    case AllScreenAlignment::LEFT: left = right = -inset; break;
    case AllScreenAlignment::RIGHT: left = right = inset; break;
    case AllScreenAlignment::LEFT_AND_RIGHT: left = -inset, right = inset; break;
    }
    rect.SetOffsetMin(rect.OffsetMin() + Vector2{left, 0});
    rect.SetOffsetMax(rect.OffsetMax() + Vector2{right, 0});
}

}  // namespace

// The host counts only in the call that creates the instance; later calls ignore it.
PanelManager* PanelManager::GetInst(SceneObject* host) {
    if (!s_Instance) {
        s_Instance = MyComponentCtrl::Attach<PanelManager>("_PanelManager", false, host, true, true);
        if (!Parent())
            DebugLog::LogError("PanelManager Error: Parent = null");
    }
    return s_Instance.Get();
}

// UIManager::GetInst is called before the search for its effect alone, as its result is dropped. A
// failed search isn't remembered: the next call tries again.
Transform* PanelManager::Parent() {
    if (!s_Parent) {
        UIManager::GetInst();
        if (const SceneObject* const root = SceneObject::FindWithTag("GUIRoot"))
            s_Parent = &root->GetTransform();
    }
    return s_Parent.Get();
}

Camera* PanelManager::UICamera() {
    const UIManager* const root = UIManager::GetInst();
    return root ? root->UICamera() : nullptr;
}

void PanelManager::CreatePanel(const std::string& path, const Created& created, bool fromLocal) {
    const auto ready = [created](SceneObject* panel) {
        try {
            created(panel);
        } catch (const std::exception& error) {
            LogException(error, "in what was to follow a panel's arrival");
            ClosePanelUI(panel);  // the callback has failed, so nobody else will close it
        }
    };
    // The lambdas hold copies of path and callback, because a load from a pack may end after
    // CreatePanel has returned.
    LoadPrefab(path, {nullptr, [=](const SceneObject* original) { InitPanel(original, path, {nullptr, ready}, fromLocal); }}, fromLocal);
}

void PanelManager::CreatePanel(const std::string& path, const ScriptFunction& function, const ScriptTable& self) {
    const auto ready = [=](SceneObject* panel) {
        panel->GetOrAddComponent<Canvas>()->SetOverridesSorting(true);
        panel->GetOrAddComponent<CanvasCaster>();
        function(self, panel);
    };
    // Recorded before loading, so that `make` can tell two cases apart: a function that was nil
    // from the start still gets its panel created, while one that was lost during the load gives
    // the template back.
    const bool isHeard = static_cast<bool>(function);
    if (!isHeard && self) {  // a misspelt name of a function is nil
        Log::Warning(Format("Nobody hears that the panel {0} is there: the function is nil", path));
        DebugLog::LogScriptStack(Log::Level::Warning);
    }
    const auto make = [=](const SceneObject* original) {
        // If scripts were shut down while the template loaded, the function is missing now, and nobody would ever close the panel.
        isHeard && !function ? ResourceManager::ReleaseResource(path) : InitPanel(original, path, {nullptr, ready}, false);
    };
    LoadPrefab(path, {nullptr, make}, false);
}

// The two sources fail differently. A pack's asset that is missing or no SceneObject reaches the
// callback as null, and InitPanel reports it; a missing built-in template is logged here, and the
// callback never runs.
void PanelManager::LoadPrefab(const std::string& path, const Callback<void(SceneObject*)>& callback, bool fromLocal) {
    if (!fromLocal) {
        ResourceManager::LoadPrefabAsync(path, {nullptr, [=](Object* asset) { callback(dynamic_cast<SceneObject*>(asset)); }});
        return;
    }
    if (auto* const original = ResourceManager::LoadFromLocalRes<SceneObject>(path))
        callback(original);
    else
        Log::Error(Format("PanelManager::LoadPrefab::InvalidPrefab, path={0}, local={1}", path, fromLocal));
}

void PanelManager::InitPanel(const SceneObject* original, const std::string& path, const Created& created, bool fromLocal) {
    // The path is checked on arrival, not at the request: two requests for one path may both be
    // loading, and the second to arrive finds it taken. It then releases its own load.
    if (!original || s_Panels.contains(path)) {
        Log::Error(original ? Format("{0} panel has existed that can NOT create again", original->Name())
                            : Format("PanelManager: {0} is no template of a panel", path));
        if (!fromLocal)
            ResourceManager::ReleaseResource(path);
        return;
    }
    SceneObject* const panel = SceneObject::Copy(original);
    panel->SetActive(true);
    s_Panels.insert_or_assign(path, Panel{.Object = panel, .IsLocal = fromLocal});
    // The name has to be set before LuaBehaviour is added below, which derives its script table
    // from the object's name and keeps the result.
    panel->SetName(AssetBundleModule::FullABNameToShortABName(path));
    panel->SetLayer(Layers::UI);
    if (Transform* const parent = Parent())
        panel->GetTransform().SetParent(parent);
    panel->GetTransform().SetLocalScale({1, 1, 1});
    panel->GetTransform().SetLocalPosition({});
    if (auto* const rect = RectTransform::Of(&panel->GetTransform()))
        rect->SetSizeDelta({});
    // Must follow SetSizeDelta, since Fit saves the size it finds as the panel's own, and precede
    // the callback, which thus gets a fitted panel.
    FitPanels();
    panel->GetOrAddComponent<LuaBehaviour>();
    created(panel);
}

// For example, 2500 x 1000 pixels leave 2500 - 2 * 1000 = 500 spare, so 250 on each side. That is
// a quarter of the height, hence ManualHeight / 4 in canvas units. At 2000 x 1000 or narrower, the
// result is 0.
float PanelManager::Inset() {
    const int height = Screen::Height(), spare = Screen::Width() - WidestPanel * height;
    return spare > 0 ? static_cast<float>(spare) * 0.5f * UIManager::ManualHeight / static_cast<float>(height) : 0;
}

void PanelManager::FitPanels() {
    const float inset = Inset();
    for (auto& [path, panel] : s_Panels)
        if (panel.Inset != inset && panel.Object)
            panel.Fit(inset);
}

void PanelManager::Panel::Fit(float inset) {
    const float before = std::exchange(Inset, inset);
    auto* const rect = RectTransform::Of(&Object->GetTransform());
    if (!rect)
        return;
    // Saved only when coming from an unfitted state. From one wide screen to another, say inset
    // 100 to 150, the current values are already the fitted ones and would spoil the restoring.
    if (before == 0) {
        AnchorMin = rect->AnchorMin(), AnchorMax = rect->AnchorMax();
        Position = rect->AnchoredPosition(), Size = rect->SizeDelta();
    }
    if (inset > 0) {
        rect->SetInsetAndSizeFromEdge(RectEdge::Left, inset, WidestPanel * UIManager::ManualHeight);
    } else {
        // Only the horizontal parts are restored; the vertical ones keep what they have now.
        rect->SetAnchors({AnchorMin.x, rect->AnchorMin().y}, {AnchorMax.x, rect->AnchorMax().y});
        rect->SetSizeDelta({Size.x, rect->SizeDelta().y});
        rect->SetAnchoredPosition({Position.x, rect->AnchoredPosition().y});
    }
    // Elements get the difference, as they still carry the last shift: 100 to 150 moves them by
    // 50, and 150 to 0 by -150, back to where they began.
    for (Component* const element : Object->GetComponentsInChildren(Class<AutoAdjustAllScreen>::Info(), true))
        if (auto* const part = RectTransform::Of(&element->GetTransform()))
            MoveToScreenEdge(*part, static_cast<AutoAdjustAllScreen*>(element)->Align, inset - before);
}

void PanelManager::ClosePanelUI(SceneObject* panel, bool keepLoaded) {
    // Frees the path at once, though the object lives until the end of the frame, so a new panel
    // can take the path right away.
    Forget(panel, keepLoaded);
    Destroy(panel);
}

void PanelManager::Forget(const SceneObject* panel, bool keepLoaded) {
    if (!panel)
        return;
    const auto found = std::ranges::find(s_Panels, panel, [](const auto& entry) { return entry.second.Object.Get(); });
    if (found != s_Panels.end()) {
        // Copied, because erasing the entry destroys the key that is needed for the release.
        const std::string path = found->first;
        const bool isOutOfPack = !found->second.IsLocal;
        s_Panels.erase(found);
        if (isOutOfPack && !keepLoaded)
            ResourceManager::ReleaseResource(path);
    }
}

void PanelManager::Clear() {
    // The map is emptied before the loop, so whatever runs as a panel is deactivated finds no open
    // panels and can't disturb the iteration. Unlike Forget, this releases no templates.
    for (const auto& [path, panel] : std::exchange(s_Panels, {}))
        if (panel.Object) {
            panel.Object->SetActive(false);  // Destroy waits for the end of the frame, and the panel's assets may be unloaded before
            Destroy(panel.Object.Get());
        }
}

const Class<PanelManager> PanelManager::s_Class("VantorFramework.PanelManager", [](Builder<PanelManager>& c) {
    c.Base<Behaviour>();
    c.Function("GetInst", &PanelManager::GetInst, Defaults(static_cast<SceneObject*>(nullptr)));
    c.OneErrorText("GetInst");
    // Calls function(self, panel) with the new panel, before CreatePanel returns if the template is loaded already. If there is no
    // template for the path, or the path has a panel already, the function isn't called, and an error is logged.
    c.Function("CreatePanel",
               [](const std::string& path, const ScriptFunction& function, const ScriptTable& self) { CreatePanel(path, function, self); });
    // Destroys the panel at the end of the frame: until then, its components may still call scripts.
    c.Function("ClosePanelUI", [](SceneObject* panel) { ClosePanelUI(panel); });
});
