/*
 * Tests how the game's manager starts the scripts, resets them for the launcher and runs its fixed
 * steps. Small Lua files print a word when they are run, so the order of a start can be read from
 * Printed(). Scripts start once the packs are there, and GameManager::initialize tells whether a
 * start was completed. Reset() is a routine: it has to be started and given some frames before its
 * results can be checked.
 */
#include "client/boot/GameManager.h"

#include "client/actors/BubbleInfo.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/texts/LanguageService.h"
#include "client/camera/CameraModule.h"
#include "client/framework/AppFacade.h"
#include "client/scenes/hub/GameHomeSceneControl.h"
#include "client/scripting/Util.h"
#include "client/ui/UITools.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/text/EmojiConfigUtils.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/events/EventSystem.h"
#include "engine/frame/Clock.h"
#include "engine/object/Errors.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "tests/scripting/GameWithScripts.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class GameManagerTest : public GameWithScripts {
protected:
    // PreLoad.lua fails once and notes that in the player's preferences, because a Lua global
    // would be lost with the script state when Init() begins anew. "beat" is printed once for each
    // script state, as `Begun` is a global of that state.
    GameManagerTest()
        : GameWithScripts({
              {"Main.lua",
               "print('> main ' .. tostring(MODULE_GAMECLIENT) .. tostring(GM_GAMECLIENT) .. tostring(INTERNAL_PAY)) function Main() print('> Main') end"},
              // The first start fails.
              {"PreLoad.lua",
               "if not PlayerPrefsX.HasKey('tried') then PlayerPrefsX.Set('tried', true) error('torn') end print('> preload')"},
              {"Base/Game_C.lua",
               "Game = {OnInitOK = function() print('> ready') end, Clear = function() print('> clear') end}\n"
               "UpdateBeat:Add(function() if not Begun then Begun = true print('> beat') end end)"},
              {"Base/EventManager.lua", "print('> events')"},
              {"Config/ui/UIEmojiConfig.json", R"([{"Key": "[hi]", "X": 0, "Y": 0, "Size": 1}])"},
              {"Config/string.en/StringConfig_Hint.json", R"({"id": [1], "string": ["Hello"]})"},
          }) {}

    static GameManager& Game() { return *GameManager::Instance(); }
};

// Follows one game from waiting for its packs through a failed start, a second one, a reset and
// another start. The failed start ends at PreLoad.lua, so only "main" and "Main" are printed and
// `initialize` stays false.
TEST_F(GameManagerTest, StartsTheScriptsInOrderWheneverThePacksArrive) {
    AppFacade::Instance().StartUp();
    Loop.Run(5);
    EXPECT_THAT(Printed(), IsEmpty()) << "the packs are not there";
    ResourceManager::GetInst()->SetResourceLoadOk(true);
    Loop.Run(2);
    EXPECT_THAT(Printed(), ElementsAre("main truefalsenil", "Main"));
    EXPECT_FALSE(GameManager::initialize);

    Game().Init();  // begins anew, with another script state
    Loop.Run(3);
    EXPECT_THAT(Printed(), ElementsAre("main truefalsenil", "Main", "preload", "ready", "events", "beat"));
    EXPECT_TRUE(GameManager::initialize);
    // With the scripts already running, Init() starts nothing a second time.
    Game().Init();
    Loop.Run(3);
    EXPECT_THAT(Printed(), IsEmpty());

    // A function kept from the old script state shows that the reset ends that state: afterwards
    // the handle is empty.
    const ScriptFunction kept = ScriptState::Current()->Find("Game.OnInitOK").As<ScriptFunction>();
    const RoutineHandle reset = Game().StartRoutine(Game().Reset());
    // The routine runs up to its first wait as soon as it is started, so Game.Clear is called
    // before the next frame.
    EXPECT_THAT(Printed(), ElementsAre("clear"));
    Loop.Run(3);
    EXPECT_TRUE(reset.HasEnded());
    EXPECT_FALSE(kept);
    EXPECT_FALSE(GameManager::initialize);
    EXPECT_EQ(Util::CallMethod("Game", "OnInitOK"), std::nullopt);
    // Clears what was read earlier, so that the index is built again now, without the game's
    // files.
    EmojiConfigUtils::Clear();
    EXPECT_THAT(EmojiConfigUtils::EmojiIndex(), IsEmpty()) << "a text of the launcher's own";
    EXPECT_EQ(LanguageService::Instance()->GetFromFile(TextType::HINT, 1), "ERROR_TEXT");

    // The empty index and the ERROR_TEXT from the time without scripts must not stick: after this
    // start, both tables are read again. PreLoad.lua passes at once, as the preferences still hold
    // 'tried'.
    Start();
    Game().Init();
    Loop.Run(3);
    EXPECT_THAT(Printed(), ElementsAre("main truefalsenil", "Main", "preload", "ready", "events", "beat"));
    EXPECT_EQ(EmojiConfigUtils::EmojiIndex().size(), 1u);
    EXPECT_EQ(LanguageService::Instance()->GetFromFile(TextType::HINT, 1), "Hello");
}

// The game can be reset at any moment, also while its scripts have hidden the screens or stopped the time. The launcher needs both again.
TEST_F(GameManagerTest, WhatTheScriptsHadHiddenIsThereForTheLauncher) {
    Begin();
    UIManager::GetInst();
    UITools::HideAllUI(true);
    UIManager* const root = UIManager::GetInst();
    root->GetTransform().SetLocalScale({0, 0, 0});
    root->UICamera()->SetCullingMask(0);
    root->UICamera()->GetTransform().SetPosition({500, 0, 0});
    const Ref<Canvas> canvas = UIManager::UICanvasObj()->GetComponent<Canvas>();
    canvas->SetEnabled(false);
    const Ref<CanvasGroup> group = root->GetSceneObject().AddComponent<CanvasGroup>();
    group->SetAlpha(0);
    group->SetInteractable(false);
    for (SceneObject* const part :
         {&root->GetSceneObject(), &root->UICamera()->GetSceneObject(), &UIManager::UIEventSystem()->GetSceneObject()})
        part->SetActive(false);
    // The reset has to finish although game time stands still.
    Clock::SetTimeScale(0);
    RenderSettings::Fog = true;
    GameHomeSceneControl::isFirstEnterHome = false;
    const auto cameras = Game().GetGameModule<CameraModule>("CameraModule");
    cameras->Enable = false;
    const SceneObject& names = BubbleInfo::UICanvas_3D_Obj();
    BubbleInfo::SetUICanvas3DObjShow(false);
    // Its object is inactive, so there is no current event system until the reset brings it back.
    EXPECT_FALSE(EventSystem::Current());
    const RoutineHandle reset = Game().StartRoutine(Game().Reset());
    Loop.Run(5);
    EXPECT_TRUE(reset.HasEnded());
    EXPECT_TRUE(EventSystem::Current());
    EXPECT_TRUE(Util::GetUICamera()->IsActiveAndEnabled());
    // Checks scale and camera position together. At scale 0 the point would fall onto the root's
    // own position, and a camera still at x 500 would see it elsewhere.
    EXPECT_NEAR(Util::GetUICamera()->WorldToScreenPoint(root->GetTransform().TransformPoint({667, 375, 0})).x, 1334, 0.01);
    EXPECT_NE(Util::GetUICamera()->CullingMask() & Layers::BitOf(Layers::UI), 0u);
    EXPECT_TRUE(root->GetSceneObject().IsActiveInHierarchy());
    EXPECT_TRUE(canvas->IsActiveAndEnabled());
    EXPECT_EQ(group->Alpha(), 1);
    EXPECT_TRUE(group->IsInteractable());
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_FALSE(RenderSettings::Fog);
    EXPECT_TRUE(GameHomeSceneControl::isFirstEnterHome);
    EXPECT_TRUE(cameras->Enable);
    EXPECT_TRUE(names.IsActive());
}

// Here the scene has an event system that is not the UI's own, so HideAllUI throws. The screens
// count as hidden nevertheless: a question switches the UI camera on, and it goes off again when
// the question ends. Reset() has to switch it on for good.
TEST_F(GameManagerTest, MessagesAndTheLauncherAreSeenAlsoInASceneWithItsOwnEventSystem) {
    Begin();
    DestroyNow(UIManager::UICanvasObj());
    SceneObject::Create("Events")->AddComponent<EventSystem>();
    UIManager::GetInst();
    EXPECT_THROW(UITools::HideAllUI(true), MissingReference) << "not one that it could switch off";
    UITools::BeginQuestion();
    EXPECT_TRUE(Util::GetUICamera()->IsEnabled());
    UITools::EndQuestion();
    EXPECT_FALSE(Util::GetUICamera()->IsEnabled());
    const RoutineHandle reset = Game().StartRoutine(Game().Reset());
    Loop.Run(5);
    EXPECT_TRUE(reset.HasEnded());
    EXPECT_TRUE(Util::GetUICamera()->IsEnabled());
    EXPECT_FALSE(GameManager::initialize);
}

// Two frames of half a second make 20 logic steps, one for each 0.05 s. Battle steps follow the
// time scale: 10 at half speed and none at 0, while the logic steps go on as before.
TEST_F(GameManagerTest, RunsEachStepThatIsDue) {
    Begin();
    const int frame = Game().GetLogicFrame(), battleFrame = Game().GetBattleLogicFrame();
    Game().SetTimeScale(0.5f);
    Loop.Run(2);  // half a second each
    EXPECT_EQ(Game().GetLogicFrame() - frame, 20);
    EXPECT_EQ(Game().GetBattleLogicFrame() - battleFrame, 10);
    Game().SetTimeScale(0);
    Loop.Run(2);
    EXPECT_EQ(Game().GetLogicFrame() - frame, 40);
    EXPECT_EQ(Game().GetBattleLogicFrame() - battleFrame, 10);
}

// Steps of zero, negative or undefined length could not use up a frame's time, and at 1e-30 s a
// frame would need an endless number of them. Each such value is logged once, not in each of the
// three frames.
TEST_F(GameManagerTest, NoStepLengthStopsTheGame) {
    Begin();
    for (const float seconds : {0.0f, -1.0f, std::numeric_limits<float>::quiet_NaN(), 1e-30f}) {
        // A frame with a usable length comes first, so that each bad value is met afresh and
        // logged again.
        GameManager::ExecuteFrameTime = 1.0f / 60;
        Loop.Run();
        Logged.clear();
        GameManager::ExecuteFrameTime = seconds;
        Loop.Run(3);
        EXPECT_THAT(Errors(), ElementsAre(HasSubstr("GameManager.ExecuteFrameTime is"))) << seconds;
    }
    EXPECT_THROW(Game().GetGameModule("Pools"), KeyError);
}

// Without a callback there is nobody to take the answer, so CheckFunctionState must leave no trace
// of a request in the log.
TEST_F(GameManagerTest, AsksTheServersOnlyForSomebody) {
    Begin();
    Game().CheckFunctionState("shop", nullptr);
    Game().CheckIAPConn(nullptr);
    Loop.Run();
    EXPECT_THAT(Logged, testing::Not(Contains(testing::Field(&Log::Entry::Text, HasSubstr("CheckFunctionState")))));
}

}  // namespace
