#include "client/ui/panels/UIManager.h"
#include "engine/draw/Renderer.h"
#include "engine/object/Class.h"
#include "engine/ui/Canvas.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class GameWithPanelLayers : public GameWithPacks {
protected:
    GameWithPanelLayers()
        : GameWithPacks({{"lua/Config/ui/UIPanelConfig.json", R"({"id": [7, 9], "layer_name": ["Front", 5], "layer_order": [300, null]})"},
                         {"panels/Panel.lua", R"(
            local function Layer(kind, fields)
                fields.layerSettingType = kind
                return SortingLayerController(fields)
            end
            return Object 'Panel' {
                RectTransform, Canvas {OverridesSorting = true, SortingLayerName = 'Panels', SortingOrder = 200},
                Object 'Sparks' {
                    RectTransform, Layer('Effect', {orderOpValue = 5}),
                    Object 'Hidden' {Active = false, ParticleSystem}, Object 'Tail' {TrailRenderer},
                },
                Object 'Top' {
                    RectTransform, Layer('Normal', {orderOpValue = 1}),
                    Object 'Over it' {RectTransform, Layer('InheritNormal', {orderOpValue = 1})},
                    Object 'Beside it' {RectTransform, Layer('Normal', {orderOpValue = 7})},
                    Object 'Dust' {Layer('InheritEffect', {orderOpValue = -1}), ParticleSystem},
                },
                Object 'Fixed' {Layer('InheritEffect', {fixedPanelId = 7, orderOpValue = 1}), ParticleSystem},
                Object 'Unnamed' {Layer('Effect', {fixedPanelId = 9}), ParticleSystem},
                Object 'Nowhere' {Layer('Effect', {fixedPanelId = 12}), ParticleSystem},
                Object 'Later' {Layer('Effect', {autoSetting = false}), ParticleSystem},
            })"}}) {
        Run("VantorFramework.ResourceManager.LoadPrefabAsync('Panel', function(panel) Original = panel end)");
        FinishLoads();
    }
    // Returns the place of the object at this path in the drawing order: "layer order".
    static std::string PlaceOf(const std::string& path) {
        const SceneObject& object = *SceneObject::Find("Panel")->FindChild(path);
        if (const auto* const renderer = object.GetComponent<Renderer>())
            return renderer->SortingLayerName() + " " + ToText(renderer->SortingOrder());
        const auto* const canvas = object.GetComponent<Canvas>();
        return canvas ? canvas->SortingLayerName() + " " + ToText(canvas->SortingOrder()) : "none";
    }
};

}  // namespace

TEST_F(GameWithPanelLayers, DrawsPartsOfAPanelWhereTheyBelong) {
    State->Globals().Set("root", &UIManager::GetInst()->GetTransform());
    Run(R"(panel = SceneObject.Copy(Original, root) panel.Name = 'Panel'
           panel.Transform:Find('Fixed'):GetComponent(SortingLayerController):SetLayerSelf())");
    EXPECT_EQ(PlaceOf("Fixed"), "Front 301") << "asked for before anything of the panel has started";
    Loop.Run(2);
    const struct {
        const char *Path, *Place;
    } cases[] = {
        {"Sparks/Hidden", "Panels 205"}, {"Sparks/Tail", "Panels 205"}, {"Top", "Panels 201"},  {"Top/Over it", "Panels 202"},
        {"Top/Beside it", "Panels 207"}, {"Top/Dust", "Panels 200"},    {"Fixed", "Front 301"}, {"Unnamed", "5 0"},
        {"Nowhere", "Default 0"},        {"Later", "Default 0"},
    };
    for (const auto& [path, place] : cases)
        EXPECT_EQ(PlaceOf(path), place) << path;
    EXPECT_THAT(Errors(), ElementsAre("12节点未找到！！！"));
    EXPECT_TRUE(SceneObject::Find("Panel/Top")->GetComponent(*ClassInfo::Find("CanvasCaster"))) << "it can still be touched";

    // For parts that come later, and after changes of the panel's own order, scripts have to call SetLayerSelf.
    Run(R"(local function layer(path) return panel.Transform:Find(path):GetComponent(SortingLayerController) end
           SceneObject.New('New'):AddComponent(ParticleSystem).Transform:SetParent(layer('Sparks').Transform)
           layer('Later'):SetLayerSelf()
           panel:GetComponent(Canvas).SortingOrder = 10
           layer('Top'):SetLayerSelf())");
    EXPECT_EQ(PlaceOf("Later"), "Panels 200");
    EXPECT_EQ(PlaceOf("Top"), "Panels 11");
    EXPECT_EQ(PlaceOf("Sparks/New"), "Default 0");
    Run("panel.Transform:Find('Sparks'):GetComponent(SortingLayerController):SetLayerSelf()");
    EXPECT_EQ(PlaceOf("Sparks/New"), "Panels 15");
    EXPECT_THAT(Errors(), IsEmpty());
    Run(R"(panel.Transform:Find('Top').Parent = nil)");
    Run("SceneObject.Find('Top'):GetComponent(SortingLayerController):SetLayerSelf()");
    EXPECT_THAT(Errors(), ElementsAre("Top父节点未获取到Canvas组件！！！"));
}
