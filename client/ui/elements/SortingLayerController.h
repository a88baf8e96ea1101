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

// Where a SortingLayerController takes the place in the drawing order from, and what gets it. Effects are all particles and trails on
// its object and below it.
enum class LayerSettingType : int {
    Normal = 0,         // from the panel: a canvas of its own
    Effect = 1,         // from the panel: effects
    InheritNormal = 2,  // from the nearest canvas above: a canvas of its own
    InheritEffect = 3,  // from the nearest canvas above: effects
};

// Draws a part of a panel, or the effects in it, so many orders above the panel itself. Without this, effects are drawn by their own
// order, wherever the panel is. It belongs on that part; on the panel's own object, it needs a fixedPanelId.
class SortingLayerController final : public Behaviour {
public:
    // Sets the order once more, also for effects that were added since.
    void SetLayerSelf();

    static void ForgetPanelConfig() { s_PanelConfig.reset(); }  // the next one that starts reads the table anew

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
    using Effects = std::optional<std::vector<Ref<Renderer>>>;  // none until they are needed
    Effects m_ParticleSystems, m_TrailRenderers;

    static inline std::optional<ConfigTable> s_PanelConfig;
};
