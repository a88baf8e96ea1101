/*
 * Gives a canvas, or the particle systems and trails below an object, a sorting layer and an
 * order. ResolveLayer takes both from a row of the panel table or from a canvas further up,
 * ApplyLayer adds orderOpValue, and layerSettingType decides who gets the result. The table has to
 * be loaded before that, so both ways in, OnStarted and SetLayerSelf, begin with LoadPanelConfig.
 */
#include "client/ui/elements/SortingLayerController.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/JsonManager.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/events/CanvasCaster.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"

namespace {

constexpr std::string_view PanelTable = "ui/UIPanelConfig";

}  // namespace

void SortingLayerController::OnStarted() {
    LoadPanelConfig();
    if (autoSetting)
        ApplyLayer();
}

void SortingLayerController::SetLayerSelf() {
    LoadPanelConfig();  // scripts may call this before OnStarted has run
    // Forgets the effects that were found earlier, so that ApplyLayer searches again and also
    // reaches those added since.
    m_ParticleSystems.reset();
    m_TrailRenderers.reset();
    ApplyLayer();
}

void SortingLayerController::LoadPanelConfig() {
    // Once read, the table is kept. After a failed attempt s_PanelConfig is still empty, so the
    // next call tries again.
    if (s_PanelConfig)
        return;
    const auto text = ResourceManager::LoadMultiVersionConfigBytes(PanelTable);
    // A missing or empty text causes no message here; only a text that can't be parsed does.
    if (text && !text->empty() && !(s_PanelConfig = JsonManager::Parse2Table(*text)))
        Log::Error("The table " + std::string(PanelTable) + " can't be read");
}

std::optional<LayerUtils> SortingLayerController::ResolveLayer() const {
    // A panel id takes precedence over any canvas. If its row can't be used, the result is empty,
    // and no canvas is tried instead.
    if (fixedPanelId >= 1) {
        try {
            if (const ConfigRow* const row = s_PanelConfig ? s_PanelConfig->UseRow(fixedPanelId) : nullptr)
                return LayerUtils{JsonValue::Read<std::string>((*row)["layer_name"]), row->GetInt("layer_order")};
        } catch (const std::exception& error) {
            // A row with an unreadable value ends here instead of throwing into the caller; the
            // message with the id below follows as well.
            Log::Error("The table " + std::string(PanelTable) + " can't be read: " + error.what());
        }
        Log::Error(ToText(fixedPanelId) + "节点未找到！！！");
        return std::nullopt;
    }
    if (const Canvas* const canvas = FindCanvas())
        return LayerUtils{canvas->SortingLayerName(), canvas->SortingOrder()};
    Log::Error(Name() + "父节点未获取到Canvas组件！！！");
    return std::nullopt;
}

const Canvas* SortingLayerController::FindCanvas() const {
    const bool isNearest = layerSettingType == LayerSettingType::InheritNormal || layerSettingType == LayerSettingType::InheritEffect;
    // The Inherit types begin at the parent, because InheritNormal writes to the canvas of this
    // object. With 10 on the parent's canvas and orderOpValue 5, each call gives 15; reading its
    // own canvas would give 20 the second time.
    for (const SceneObject* object = isNearest ? GetSceneObject().Parent() : &GetSceneObject(); object; object = object->Parent()) {
        const Canvas* const canvas = object->GetComponent<Canvas>();
        // Unless the nearest canvas is asked for, looks for the panel's own: not that of all panels, which has a CanvasScaler,
        // nor one on an object with a SortingLayerController.
        if (canvas && (isNearest || (!object->GetComponent<SortingLayerController>() && !object->GetComponent<CanvasScaler>())))
            return canvas;
    }
    return nullptr;
}

void SortingLayerController::ApplyLayer() {
    std::optional<LayerUtils> layer = ResolveLayer();
    // Without a source, canvas and effects keep the sorting they have.
    if (!layer)
        return;
    layer->layerOrder =
        Math::TruncateToInt(static_cast<double>(layer->layerOrder) + orderOpValue);  // clamped to the range of int, so it can't overflow
    switch (layerSettingType) {
    case LayerSettingType::Normal:
    case LayerSettingType::InheritNormal: return ApplyToCanvas(*layer);
    case LayerSettingType::Effect:
    case LayerSettingType::InheritEffect: return ApplyToEffects(*layer);
    }
}

void SortingLayerController::ApplyToCanvas(const LayerUtils& layer) const {
    // Added if the object has none, like the CanvasCaster below.
    Canvas& canvas = *GetSceneObject().GetOrAddComponent<Canvas>();
    canvas.SetOverridesSorting(true);
    canvas.SetSortingLayerName(layer.layerName);
    canvas.SetSortingOrder(layer.layerOrder);
    GetSceneObject().GetOrAddComponent<CanvasCaster>();
}

void SortingLayerController::ApplyToEffects(const LayerUtils& layer) {
    const auto apply = [&](Effects& effects, const ClassInfo& type) {
        // No value means "not searched yet", whereas an empty list means that there are no such
        // effects, and isn't searched for again until SetLayerSelf resets it.
        if (!effects) {
            effects.emplace();
            // The cast below needs types that derive from Renderer, which limits what can be
            // passed to `apply`.
            for (Component* const effect : GetSceneObject().GetComponentsInChildren(type, true))
                effects->emplace_back(static_cast<Renderer*>(effect));
        }
        // The lists outlive this call, so effects that were destroyed in the meantime are skipped.
        for (const Ref<Renderer>& effect : *effects)
            if (effect) {
                effect->SetSortingLayerName(layer.layerName);
                effect->SetSortingOrder(layer.layerOrder);
            }
    };
    apply(m_ParticleSystems, Class<ParticleSystem>::Info());
    apply(m_TrailRenderers, Class<TrailRenderer>::Info());
}

const Class<SortingLayerController> SortingLayerController::s_Class("SortingLayerController", [](Builder<SortingLayerController>& c) {
    using Self = SortingLayerController;
    c.Base<Behaviour>();
    c.Saved("layerSettingType", &Self::layerSettingType);
    c.Saved("autoSetting", &Self::autoSetting);    // true: sets the order at the start; false: only when scripts call SetLayerSelf
    c.Saved("fixedPanelId", &Self::fixedPanelId);  // from 1 on: uses layer and order of the row with this Id in "ui/UIPanelConfig"
    c.Saved("orderOpValue", &Self::orderOpValue);  // is added to the order of the panel, canvas or row
    c.Function("SetLayerSelf", &Self::SetLayerSelf);
});

namespace {
const Class<LayerSettingType> s_SettingTypes("LayerSettingType");
}  // namespace
