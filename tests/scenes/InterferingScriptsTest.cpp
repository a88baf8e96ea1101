#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "tests/scenes/hub/HubTest.h"

namespace {

// A town with the player, and a wall on the way. Each arrow of the trail calls functions of the Lua table Ahead.
class InterferingScripts : public HubTest {
protected:
    static std::map<std::string, std::string> Files() {
        std::map<std::string, std::string> files = FilesOfBubbles();
        files["resources/Ground.lua"] = R"(return Object "Ground" {
            NavMeshSurface, Object "Floor" {LocalPosition = {0, -0.5, 0}, BoxCollider {Size = {40, 1, 40}}},
            Object "Wall" {LocalPosition = {4, 1, 0}, BoxCollider {Size = {1, 2, 10}}},
        })";
        files["arrows/Ahead.lua"] = "return Object 'Ahead' {VantorFramework.LuaBehaviour}";
        files["resources/Town.lua"] = R"(return {
            Object "Eye" {LocalPosition = {0, 5, -10}, Camera {IsMain = true}},
            Object "Town" {HeadLookCamera, HeadLookCameraConfigObj, GameTownSceneControl {m_OwnHeroRoot = "Own", m_OtherHeroRoot = "Own"}},
            Object "Own", Object "Near" {LocalPosition = {0, 0, 3}}, Object "Behind the wall" {LocalPosition = {8, 0, 0}},
        })";
        return files;
    }
    InterferingScripts() : HubTest(Files()) {
        Scenes::LoadAdditive("Town");
        Loop.Run(2);
        Run(R"(
            town = LuaHelper.GetGameTownSceneControl()
            town:CreateOwnPlayer('Hero', 100, 7, 'Ada', Vector3(0, 0, 0), false, false, 100)
        )");
        FinishLoads();
        Loop.Run(2);
        EXPECT_THAT(Errors(), IsEmpty());
    }
};

}  // namespace

// Native code calls scripts in the middle of its work. What it works with may be destroyed, shorter or replaced afterwards.
TEST_F(InterferingScripts, DontMakeNativeCodeUseWhatIsGone) {
    const struct {
        const char* Before;
        const char* Chunk;
    } cases[] = {
        // The way gets shorter while arrows are laid along it.
        {"Ahead, guide = {}, TutorialNav.Instance guide:SetTarget('Ahead', 'Behind the wall')",
         "function Ahead.Awake() met, Ahead = true guide:SetTarget('Ahead', 'Near') end\n"
         "guide.Distance = 0.5 guide:SetTarget('Ahead', 'Behind the wall')"},
        // The player's new model loses its AnimationCtrl just before native code uses it.
        {"town:CreateOtherPlayer('Hero', 100, 1, '', Vector3(0, 0, 0), false, false, 100)",
         "town:SetLoadModelOkFunc(function() met = true end)\n"
         "town:ReCreateOwnPlayer('Hero', 100, 7, 'Ada', false, false, 100)\n"
         "local actors = SceneObject.FindComponents(VantorActorCtrl, true)\n"
         "for i = 0, #actors - 1 do actors[i].m_kAnimCtrl = nil end"},
        // For each character that is removed, a script creates a new one.
        {"town:CreateOtherPlayer('Hero', 100, 2, '', Vector3(0, 0, 0), false, false, 100)",
         "local actors, id = SceneObject.FindComponents(VantorActorCtrl), 2\n"
         "local function comeAgain()\n"
         "    met, id = true, id + 1\n"
         "    assert(id < 100)\n"
         "    town:CreateOtherPlayer('Hero', 100, id, '', Vector3(0, 0, 0), false, false, 100)\n"
         "    local all = SceneObject.FindComponents(VantorActorCtrl)\n"
         "    for i = 0, #all - 1 do all[i]:SetReleaseFunc(comeAgain) end\n"
         "    return true\n"
         "end\n"
         "for i = 0, #actors - 1 do actors[i]:SetReleaseFunc(comeAgain) end\n"
         "town:RemoveAllPlayer()"},
        // A map's object becomes inactive and active again while AddComponent creates the map.
        {"BubbleInfo.SetUICanvas3DObjShow(false)",
         "local map, sign = SceneObject.New('Map'), SceneObject.New('Ahead')\n"
         "sign.Transform:SetParent(SceneObject.Find('3DGUIRoot', true).Transform)\n"
         "sign:AddComponent(VantorFramework.LuaBehaviour)\n"
         "Ahead = {Awake = function() met = true map:SetActive(false) map:SetActive(true) end}\n"
         "map:AddComponent(AdventureMapCtrl)"},
        // The component that covers the screen is destroyed as soon as it exists.
        {"SceneObject.New('Level'):AddComponent(AdventureLevelCtrl)",
         "local cover, screens = UI_SwitchScreen_Update, SceneObject.Find('UICanvas')\n"
         "local sheet = SceneObject.New('UI_SwitchScreen_Update')\n"
         "sheet:AddComponent('UI_Loading_Update')\n"
         "UI_SwitchScreen_Update = {Close = function() met = true sheet:GetComponent(cover):DestroyNow() end}\n"
         "screens:SetActive(false)\n"
         "assert(not pcall(function() SceneObject.FindComponent(AdventureLevelCtrl):SetSwitchScreenParam(1, 1) end))\n"
         "screens:SetActive(true)"},
    };
    for (const auto& [before, chunk] : cases) {
        EXPECT_EQ(Run(before), "");
        FinishLoads();
        Loop.Run(2);
        EXPECT_EQ(Run(std::string("met = false ") + chunk), "");
        FinishLoads();
        Loop.Run(20);
        EXPECT_EQ(Run("return met"), "True") << chunk;
    }
}
