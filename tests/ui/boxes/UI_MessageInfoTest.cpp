/*
 * Tests two panels that work with scripts: a message bar that goes when its animation ends, and a
 * loading panel that passes its frames and its closing on to a Lua table. For the bar, the fixture
 * loads a template, copies it and keeps the copy in the Lua global Bar, counting its completions
 * in Done. The tests then drive it from Lua and let frames pass.
 */
#include "client/ui/boxes/UI_MessageInfo_Update.h"
#include "client/ui/boxes/UI_Loading_Update.h"
#include "engine/object/Class.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>

using testing::IsEmpty;

namespace {

class GameWithBars : public GameWithPacks {
protected:
    GameWithBars()
        : GameWithPacks({{"bars/Bar.lua", R"(return Object 'Bar' {
                             RectTransform, Animation {Clips = {'bars/Clip'}},
                             UI_MessageInfo_Update {m_Text = 'Words', m_ani = 'Bar', m_ImageIcon = 'Icon', m_ImageHead = 'Head'},
                             Object 'Words' {Text}, Object 'Icon' {Image}, Object 'Head' {Image}})"},
                         {"bars/Clip.lua", "return AnimationClip 'Show' {Nodes = {{Node = 'Words', PositionY = {{0, 0}, {2, 6}}}}}"},
                         {"icons/Star.png", Picture::EncodePng(1, 1, std::array{Color32{255, 0, 0, 255}})},
                         {"lua/Config/client/ABFileConfigIcon.json", R"({"id": [5], "ab_name": ["icons"], "asset_name": ["Star"]})"}}) {
        Run(R"(Done = 0
               VantorFramework.ResourceManager.LoadPrefabAsync('Bar', function(bar)
                   Bar = SceneObject.Copy(bar):GetComponent(UI_MessageInfo_Update)
                   Bar:SetCompleteFunc(function() Done = Done + 1 end)
               end))");
        // The copy is made in the callback of the load, so Bar is nil until the loads are
        // finished.
        FinishLoads();
    }

    // Find passes over inactive objects, so this is false for a bar that is hidden but still
    // there.
    static bool IsShown() { return SceneObject::Find("Bar(Clone)") != nullptr; }
};

}  // namespace

TEST_F(GameWithBars, GoWhenTheirClipHasEnded) {
    Run("Bar.m_CompleteType = 1 Bar:SetMessageInfoText('Hello')");
    EXPECT_EQ(Run("return Bar.Transform:Find('Words'):GetComponent(Text).Text"), "Hello");
    Loop.Run(3);
    Run("Bar:SetMessageInfoText('Again')");  // plays the clip from its start
    Loop.Run(3);
    // The clip takes 2 seconds, four frames of half a second. Six have passed since the first
    // text, so only the restart keeps the bar.
    EXPECT_TRUE(IsShown());
    Loop.Run(5);
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(Run("return Done"), "1");
    // Ends the bar at once, with no frame in between. It was only hidden before, so it can be used
    // again.
    Run("Bar:SetMessageInfoText('Once more') Bar:FinishEvent()");
    EXPECT_FALSE(IsShown());
    EXPECT_EQ(Run("return Done"), "2");

    Run("Bar.m_CompleteType = 0 Bar:SetMessageInfoText('I stay')");
    Loop.Run(10);
    EXPECT_TRUE(IsShown());
    EXPECT_GT(std::stoi(Run("return Done")), 5) << "it says so in each frame";
    Run("Bar.m_CompleteType = 2");
    Loop.Run(2);
    EXPECT_EQ(Run("return tostring(SceneObject.Find('Bar(Clone)'))"), "nil");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(GameWithBars, ShowPictures) {
    const auto icon = [] { return SceneObject::Find("Bar(Clone)/Icon"); };
    EXPECT_FALSE(icon());
    // The template has no parts for the task icon and the button; these calls must still pass
    // without an error.
    Run("Bar:SetMessageInfoIcon(1, 5) Bar:SetMessageHeadIcon(5) Bar:SetMessageTaskIcon(1, 5) Bar:SetMessageButton(1, print)");
    FinishLoads();
    EXPECT_EQ(icon()->GetComponent<Image>()->GetSprite()->Name(), "Star");
    EXPECT_EQ(SceneObject::Find("Bar(Clone)/Head")->GetComponent<Image>()->GetSprite()->Name(), "Star");
    // Id 0 stands for no picture and hides the icon.
    Run("Bar:SetMessageInfoIcon(1, 0)");
    EXPECT_FALSE(icon());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(GameWithBars, ScriptsHearOfTheLoadingPanel) {
    SceneObject* const panel = SceneObject::Create("Waiting");
    panel->AddComponent<UI_Loading_Update>();
    Loop.Run(2);  // there is no Lua table "Waiting" yet
    Run("Heard = '' Waiting = {Update = function() Heard = Heard .. 'u' end, Close = function() Heard = Heard .. 'c' end}");
    Loop.Run(2);
    panel->SetActive(false);
    Loop.Run(2);
    panel->SetActive(true);
    Loop.Run();
    DestroyNow(panel);
    // Two frames give "uu", switching off gives "c", the inactive frames nothing, then one frame
    // "u" and the destruction "c".
    EXPECT_EQ(Run("return Heard"), "uucuc");
    EXPECT_THAT(Errors(), IsEmpty());
}
