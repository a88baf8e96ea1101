/*
 * Offers scripts two loads that finish later: a scene, returned as an operation to watch, and a
 * head picture, handed to a callback. Both go through the asset bundle module.
 */
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/UIABConfigClass.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/script/Callback.h"

// What the sample game's scripts ask of native code.

namespace {

struct SampleGame {};

AssetBundleModule& Packs() { return *Ref<AssetBundleModule>(AssetBundleModule::GetInst()); }

// A scene whose pack is loaded first.
class SceneLoad final : public Operation {
public:
    // There is no inner load until Begin has run, so while the pack loads the operation reports
    // not done and a progress of 0.
    bool IsDone() const override { return m_Load && m_Load->IsDone(); }
    float Progress() const override { return m_Load ? m_Load->Progress() : 0; }
    void Begin(const std::string& name) { m_Load = Scenes::LoadAdditive(name); }

private:
    std::shared_ptr<Operation> m_Load;
};

std::shared_ptr<Operation> LoadScene(const std::string& name) {
    const auto load = std::make_shared<SceneLoad>();
    // The callback shares ownership, so the operation outlives a caller that drops it early. One
    // name serves for both the pack and the scene.
    Packs().LoadSceneAsync(name, [load, name] { load->Begin(name); });
    return load;
}

void LoadHead(int id, const Callback<void(Sprite*)>& callback) {
    Packs().LoadSprite(UIConfigTypeEnum::Head, id, callback, true);
}

const Class<SampleGame> s_Class("SampleGame", [](Builder<SampleGame>& c) {
    c.Function("LoadScene", &LoadScene);
    c.Function("LoadHead", &LoadHead);
});

}  // namespace
