#pragma once

#include "client/config/json/ConfigTable.h"
#include "engine/object/Behaviour.h"

#include <optional>
#include <string>
#include <vector>

class Canvas;
class Renderer;
template <class T> class Class;

// A place in the drawing order.
struct LayerUtils {
    std::string layerName;
    int layerOrder = 0;
};

// Where a SortingLayerController takes the place in the drawing order from, unless it has a fixedPanelId, and what gets this place.
// Effects are all particles and trails on its object and below it.
enum class LayerSettingType : int {
    Normal = 0,         // the object gets a canvas of its own, with the place of the panel
    Effect = 1,         // the effects get the place of the panel
    InheritNormal = 2,  // the object gets a canvas of its own, with the place of its nearest ancestor that has a canvas
    InheritEffect = 3,  // the effects get the place of the object's nearest ancestor that has a canvas
};

// Draws a part of a panel, or the effects in that part, above the panel itself: `orderOpValue` says how far. Without
// this component, effects are drawn by their own sorting order, wherever the panel is in the drawing order. The
// component belongs on that part of the panel; on the panel's own object, it needs a fixedPanelId.
class SortingLayerController final : public Behaviour {
public:
    // Sets the order once more, also for effects that were added since.
    void SetLayerSelf();

    static void ForgetPanelConfig() { s_PanelConfig.reset(); }  // the next controller that starts reads the table anew

    void OnStarted() override;

private:
    static const Class<SortingLayerController> s_Class;

    static void LoadPanelConfig();
    std::optional<LayerUtils> ResolveLayer() const;
    const Canvas* FindCanvas() const;
    void ApplyLayer();
    void ApplyToCanvas(const LayerUtils& layer) const;
    void ApplyToEffects(const LayerUtils& layer);

    LayerSettingType layerSettingType = LayerSettingType::Normal;
    bool autoSetting = true;
    int fixedPanelId = 0;
    int orderOpValue = 0;
    using Effects = std::optional<std::vector<Ref<Renderer>>>;  // no value until they are needed
    Effects m_ParticleSystems, m_TrailRenderers;

    static inline std::optional<ConfigTable> s_PanelConfig;
};
