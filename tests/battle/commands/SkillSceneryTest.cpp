/*
 * Tests what skills do to things that outlast them: the scene behind the fight, who can be seen,
 * the speed of the game, a panel of the screen, and the materials and animations of characters.
 * All that has to be as before once a skill is over, also when it was stopped early or its owner
 * has gone. Skills() holds the timelines and the characters for them. The tests play these, run
 * frames and read the state from Lua or from the engine's objects. The last test mixes skills,
 * pauses and stops at random and compares the result with the state at the beginning.
 */
#include "client/actors/VantorActorCtrl.h"
#include "client/battle/VantorBattleEngine.h"
#include "engine/draw/Camera.h"
#include "engine/model/MeshRenderer.h"
#include "engine/model/SkinnedMeshRenderer.h"
#include "engine/object/Scenes.h"
#include "tests/Fuzz.h"
#include "tests/battle/commands/GameWithSkills.h"

#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// MonstersAreHiddenBySideLineOrAlone compares its expected logs by index, so they need this order.
const char* const HideTypes[] = {
    "SELF_OTHER", "TARGET_FORCE", "BOTH", "TARGET_OTHER", "SELF", "TARGET", "TARGET_OTHER_ROW", "TARGET_OTHER_COL"};

// Length counts frames of 1/30 s, while Start, End and the other times are seconds: Slow lasts 90
// / 30 = 3 s, and its slow part goes from 0.1 to 2.1 s. The EvolutionMaterial of Eyes names no
// materials, for the case that there is nothing to change to.
std::map<std::string, std::string> Skills() {
    std::map<std::string, std::string> files{
        {"skills/Night.lua", "return Object 'Night' {VantorCmtTimeLineCtrl {Length = 30}, VantorCmtHideScene {FadeTime = 0.2}}"},
        {"skills/Slow.lua", R"(return Object "Slow" {VantorCmtTimeLineCtrl {Length = 90}, VantorCmtTimeScale {
            Start = 0.1, End = 2.1, TimeScaleRate = 0.2, FirstTime = 0.5, ThirdTime = 0.5,
        }})"},
        {"skills/Frozen.lua", "return Object 'Frozen' {VantorCmtTimeLineCtrl {Length = 30}, VantorCmtTimeScale {FirstTime = 0.1}}"},
        {"skills/Flash.lua", R"(return Object "Flash" {
            VantorCmtTimeLineCtrl {Length = 30}, VantorCmtUIEffect {Prefab = "effects/Spark", End = 0.5},
        })"},
        {"skills/Grow.lua", R"(return Object "Grow" {VantorCmtTimeLineCtrl {Length = 30}, VantorCmtEvolutionMaterial {
            ShaderProperty = "_Progress", StartValue = 2, EndValue = 4, FirstTime = 0.2, ThirdTime = 0.2,
        }})"},
        {"monsters/Plain.lua", "return Material {Shader = 'Model/Lit'}"},
        {"monsters/Glowing.lua", "return Material {Shader = 'Model/Evolution'}"},
        {"skills/Dance.lua", R"(return Object "Dance" {
            VantorCmtTimeLineCtrl {Length = 60},
            Object "Shown" {VantorCmtAnimation {m_Anim = "SHOW2", End = 0.5}},
            Object "Strikes" {VantorCmtAnimation {m_Anim = "ATTACK", PlayForTarget = true, End = 0.3, FadeToNone = true}},
        })"},
        {"monsters/Clips.lua", R"(
            local function turn(name) return AnimationClip(name) {Nodes = {{Node = "Body", RotationY = {{0, 0}, {5, 90}}}}} end
            return {turn "Ani_Cub_Idle_01", turn "Ani_Cub_Show_02", turn "Ani_Cub_Atk_01"}
        )"},
        {"monsters/Cub.lua", R"(return Object "Cub" {
            VantorActorCtrl, Animation {Clips = {"monsters/Clips/Ani_Cub_Idle_01", "monsters/Clips/Ani_Cub_Show_02", "monsters/Clips/Ani_Cub_Atk_01"}},
            Object "Body" {
                SkinnedMeshRenderer {SharedMaterials = {"monsters/Plain"}},
                EvolutionMaterial {Normal = "monsters/Plain", Evolution = "monsters/Glowing"},
            },
            Object "Eyes" {SkinnedMeshRenderer {SharedMaterials = {"monsters/Plain"}}, EvolutionMaterial},
        })"},
    };
    for (const std::string type : HideTypes)
        files["skills/" + type + ".lua"] =
            "return Object '" + type + "' {VantorCmtTimeLineCtrl {Length = 60}, VantorCmtHidePelokins {HideType = '" + type +
            "', End = 0.5}}";
    return files;
}

// Skills that change what is around them: the scene, the characters, the speed of the game, the screen.
class SkillScenery : public GameWithSkills {
protected:
    SkillScenery() : GameWithSkills(Skills()) {}

    // A battle camera with the black plane that hides the scene.
    SceneObject* BringCamera() {
        SceneObject* const root = SceneObject::Create("BattleCamera");
        // Keeps the camera out of the scene's roots. So Roots() doesn't list it, and the skill
        // doesn't switch it off together with the scene.
        root->KeepAcrossLoads();
        SceneObject* below = root;
        // Each object becomes the child of the one before, which gives the path
        // CameraNode/Camera/BlackCamera/Screen_Black/Plane001. The loop ends with `below` at the
        // plane.
        for (const char* const name : {"CameraNode", "Camera", "BlackCamera", "Screen_Black", "Plane001"}) {
            SceneObject* const child = SceneObject::Create(name);
            child->SetParent(below);
            below = child;
        }
        below->AddComponent<MeshRenderer>();
        root->NeedChild("CameraNode/Camera").AddComponent<Camera>()->SetMain(true);
        Run("LuaHelper.GetGameManager():GetGameModule('CameraModule'):CreateBlackCamera()");
        return root;
    }
};

std::string Roots() {
    // The names come in the scene's order, each with a space after it. An empty string means that
    // no root is active.
    std::string active;
    for (const SceneObject* const root : Scenes::Active()->Roots())
        if (root->IsActive())
            active += root->Name() + " ";
    return active;
}

}  // namespace

TEST_F(SkillScenery, TheSceneTurnsBlackAndComesBack) {
    SceneObject* const eye = BringCamera();
    const auto& plane = eye->NeedChild("CameraNode/Camera/BlackCamera/Screen_Black/Plane001").Need<Renderer>();
    // Bush is inactive from the start, so it shows whether the skill brings back only what it has
    // switched off itself.
    EXPECT_EQ(Run(R"(
        SceneObject.New('Grass') SceneObject.New('Bush'):SetActive(false)
        Tree = SceneObject.New('Tree')
    )"),
              "");
    EXPECT_THAT(Errors(), IsEmpty());
    EXPECT_EQ(Roots(), "Login Grass Tree ");
    // The plane is darkened by the alpha of its _TintColor, here in per cent. With a FadeTime of
    // 0.2 s, a frame of 0.05 s adds 25.
    const auto darkness = [&] { return std::lround(plane.Overrides().GetColor("_TintColor").a * 100); };
    const auto isShown = [&] { return eye->NeedChild("CameraNode/Camera/BlackCamera").IsActive(); };

    Run("play('Night')");
    std::vector<long> seen;
    for (int frame = 0; frame < 4; ++frame) {
        Loop.Run();
        seen.push_back(darkness());
    }
    EXPECT_THAT(seen, ElementsAre(0, 25, 50, 75));
    EXPECT_TRUE(isShown());
    EXPECT_EQ(Roots(), "Login Grass Tree ");
    // The fifth frame reaches 0.2 s. Only now, behind a plane that is wholly black, do the scene's
    // objects become inactive.
    Loop.Run();
    EXPECT_EQ(Roots(), "");

    // A pause gives the scene back at once, without fading. Tree is destroyed during it, so the
    // skill must not rely on what it hid the first time when it hides the scene again.
    Run("Battle.Pause(true) Tree:Destroy()");
    Loop.Run(5);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(darkness(), 0);
    EXPECT_EQ(Roots(), "Login Grass ") << "nothing else that was off";
    Run("Battle.Pause(false)");
    // One frame after the pause the scene is hidden again, as the fading isn't repeated.
    Loop.Run();
    EXPECT_EQ(Roots(), "");
    // Without the pause, 26 frames have run by now. These are 1.3 s, and Night lasts 1 s.
    Loop.Run(20);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(Roots(), "Login Grass ");

    // While the skill makes the scene's objects inactive, one of them ends the skill: all have to become active again. After that, the
    // timelines themselves stand in the scene, and their root has to stay active.
    SceneObject::Create("Ender")->AddComponent<Witness>()->Do("is disabled", [&] { Run("line:Stop()"); });
    Run("play('Night')");
    Loop.Run(5);
    EXPECT_EQ(Roots(), "Login Grass Ender ");
    // Ender would stop the next skill as well.
    DestroyNow(SceneObject::Find("Ender"));
    // After Clear(), the timelines have to be loaded and the actors made anew, hence Prepare().
    // The new SkillRoot is an ordinary root of the scene, unlike the one before, which the lists
    // above don't show.
    Run("Battle.Clear() Battle.GetSkillRoot():DestroyNow() SceneObject.New('SkillRoot')");
    Prepare();
    Run("play('Night')");
    Loop.Run(6);
    EXPECT_EQ(Roots(), "SkillRoot ");
    Loop.Run(20);
    EXPECT_EQ(Roots(), "Login Grass SkillRoot ");
    EXPECT_THAT(Errors(), IsEmpty());
    DestroyNow(eye);
    // Without the camera there is no plane to darken. The skill reports that once, and can still
    // be played and stopped.
    Run("play('Night') line:Stop()");
    EXPECT_THAT(Errors(), ElementsAre("VantorCmtHideScene can't find Plane001."));
}

TEST_F(SkillScenery, TheSceneStaysBlackUntilTheLastOfSeveralSkillsIsOver) {
    SceneObject* const eye = BringCamera();
    const auto& plane = eye->NeedChild("CameraNode/Camera/BlackCamera/Screen_Black/Plane001").Need<Renderer>();
    const auto darkness = [&] { return std::lround(plane.Overrides().GetColor("_TintColor").a * 100); };
    // Either of the two skills may end before the other. The first entry also makes `first` the
    // one that is left, so that first:Stop() below ends the last skill in both rounds.
    for (const char* const ends : {"first:Stop() first = second", "second:Stop()"}) {
        Run("play('Night') first = line");
        Loop.Run(4);
        // The plane is at 75 per cent when the second skill begins, and must not fall back to 0
        // for its fading.
        Run("play('Night') second = line");
        EXPECT_GE(darkness(), 75) << "it doesn't begin anew";
        Loop.Run(2);
        EXPECT_EQ(Roots(), "");
        Run(ends);
        EXPECT_EQ(Roots(), "");
        EXPECT_TRUE(eye->NeedChild("CameraNode/Camera/BlackCamera").IsActive());
        // By the end of this loop, the first skill has run for nine frames. That is less than half
        // of its 1 s, so neither skill has run out by itself.
        for (int frame = 0; frame < 3; ++frame) {
            Loop.Run();
            EXPECT_GE(darkness(), 75);
            EXPECT_EQ(Roots(), "");
        }
        Run("first:Stop()");
        EXPECT_EQ(Roots(), "Login ");
        EXPECT_EQ(darkness(), 0);
        EXPECT_FALSE(eye->NeedChild("CameraNode/Camera/BlackCamera").IsActive());
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillScenery, MonstersAreHiddenBySideLineOrAlone) {
    // The formation has two rows of three: the foe on place 5 has 4 and 6 beside him and 2 in his
    // column. The new Battle logs the calls of ShowPelokin instead of hiding anybody, as - or +
    // with the side and the places, and leaves the rest to VantorBattleEngine through __index.
    // hide() logs who can be seen after play(), and again after the bar, when 15 frames of 1/30 s
    // have brought the command to its End of 0.5 s.
    Run(R"(
        VantorBattleFormation.SetFormationSize(2, 3, 5)
        hero.ForceID, foe.ForceID, foe.FormationID = 1, 2, 5
        Battle = setmetatable({ShowPelokin = function(force, isShown, places)
            Log = Log .. (isShown and '+' or '-') .. force .. ' '
            if Ends then Ends = VantorBattleEngine.StopAllTimeLine() end
            for i = 0, places and places.Count - 1 or -1 do Log = Log .. places[i] .. ' ' end
        end}, {__index = VantorBattleEngine})
        local function isShown(actor) return actor.Transform.Position.y == 0 end
        local function look() Log = Log .. (isShown(hero) and 'hero ' or '') .. (isShown(foe) and 'foe ' or '') end
        function hide(kind, camera)
            Log = ''
            hero:Show(false) foe:Show(false)
            if kind == 'SELF' or kind == 'TARGET' then hero:Show(true) foe:Show(true) end
            play(kind, false, camera or CameraAnimMode.PLAY)
            look()
            Log = Log .. '| '
            for _ = 1, 15 do line:UpdateFrame() end
            look()
            line:Stop()
            return Log
        end
    )");
    // Apart from SELF and TARGET, both actors are hidden beforehand. So `hero` in the first entry
    // means that the skill shows him while it hides his side. SELF and TARGET hide a single actor
    // without ShowPelokin, which is why they log no sign. The places of a row or column include
    // the foe's own, 5.
    const char* const expected[] = {
        "-1 hero | +1 hero ", "-2 | +2 ",         "-1 -2 hero | +1 +2 hero ", "-2 foe | +2 foe ",
        "foe | hero foe ",    "hero | hero foe ", "-2 4 5 6 | +2 ",           "-2 2 5 | +2 ",
    };
    for (std::size_t type = 0; type < std::size(HideTypes); ++type)
        EXPECT_EQ(Run("return hide('" + std::string(HideTypes[type]) + "')"), expected[type]) << HideTypes[type];
    EXPECT_EQ(Run("return hide('SELF_OTHER', CameraAnimMode.SKIP)"), "| ") << "skipped with the camera's part";
    // Hiding the whole side isn't skipped with the camera's part.
    EXPECT_EQ(Run("return hide('TARGET_FORCE', CameraAnimMode.SKIP)"), "-2 | +2 ");
    // The pause shows both sides, a second Pause(true) does nothing more, the end of the pause
    // hides them again, and Stop() shows them.
    EXPECT_EQ(Run("play('BOTH') Log = '' Battle.Pause(true) Battle.Pause(true) Battle.Pause(false) line:Stop() return Log"),
              "+1 +2 -1 -2 +1 +2 ");
    // With Ends set, ShowPelokin stops all timelines while the side is still being hidden. The
    // last call has to be one that shows the side, or it would stay hidden with no skill left to
    // bring it back.
    Run("Log, Ends = '', true play('TARGET_FORCE')");
    EXPECT_EQ(Run("return Log"), "-2 +2 +2 ") << "who ended it in the middle of that";
    // The hidden side is shown again although the target has changed sides, or was destroyed. Only when nobody of that side is left, as at
    // the end here, nothing is shown.
    Run("friend = actor('Hero', -5) friend.ForceID = 2");
    // Shown are the side that the foe is on now, and the one that was hidden, where friend still
    // is.
    EXPECT_EQ(Run("play('TARGET_FORCE') foe.ForceID = 1 Log = '' line:Stop() foe.ForceID = 2 return Log"), "+1 +2 ");
    // Makes friend the next foe, so the first run leaves him on side 2 and the second destroys the
    // last one there.
    const char* const lose = "play('TARGET_OTHER') foe.SceneObject:DestroyNow() Log = '' line:Stop() foe = friend return Log";
    // From now on, hiding makes friend inactive. When the first run ends, he is the only one left
    // of side 2, and has to be found although he is inactive.
    Run("function Battle.ShowPelokin(force, isShown) Log = Log .. (isShown and '+' or '-') .. force .. ' ' friend.SceneObject:SetActive(isShown) end");
    EXPECT_EQ(Run(lose), "+2 ");
    EXPECT_EQ(Run(lose), "");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillScenery, TheGameIsSlowForAMoment) {
    // Notes the speed only when its first decimal changes, so a steady 0.2 is one entry, however
    // many frames it lasts.
    const auto scales = [&](int frames) {
        std::string found;
        for (int frame = 0; frame < frames; ++frame) {
            Loop.Run();
            const std::string now = Run("return string.format('%.1f', Clock.TimeScale)");
            if (!found.ends_with(now))
                found += " " + now;
        }
        return found;
    };
    Run("games = LuaHelper.GetGameManager() play('Slow')");
    // 60 frames would be 3 s at normal speed, past the End of 2.1 s. The game is still slow
    // because the skill's own time is slowed as well: at 0.2, a frame brings it on by only 0.01 s.
    EXPECT_EQ(scales(60), " 1.0 0.9 0.8 0.7 0.6 0.5 0.4 0.3 0.2");
    Run("Battle.Pause(true)");
    EXPECT_EQ(scales(10), " 1.0");
    Run("Battle.Pause(false)");
    EXPECT_EQ(scales(10), " 0.2");
    // The skill must not write over a speed of 0, not even when a pause ends, or the game would
    // run on against the will of the scripts. With 1, it goes back to 1 * 0.2.
    Run("Clock.TimeScale = 0");
    EXPECT_EQ(scales(10), " 0.0") << "scripts have stopped the time";
    Run("Battle.Pause(true) Battle.Pause(false)");
    EXPECT_EQ(scales(10), " 0.0");
    Run("Clock.TimeScale = 1");
    EXPECT_EQ(scales(10), " 0.2");
    Run("games:SetTimeScale(2)");
    // The rate is multiplied by the speed that is wanted, 2 * 0.2 = 0.4, and the way back then
    // ends at 2 instead of 1.
    EXPECT_EQ(scales(10), " 0.4") << "a part of what the scripts want";
    // The steps get wider towards the end, since the skill's own time speeds up together with the
    // game.
    EXPECT_EQ(scales(200), " 0.4 0.5 0.6 0.7 0.8 0.9 1.0 1.1 1.3 1.5 1.7 2.0");
    EXPECT_EQ(Run("return Done"), "1");
    Run("play('Slow')");
    Loop.Run(40);
    // The battle is cleared while the game is slow. What has to come back is the 2 that was set,
    // not the reduced speed found at that moment.
    Run("Battle.Clear()");
    EXPECT_EQ(Run("return Clock.TimeScale"), "2") << "not slow for ever";
    EXPECT_THAT(Errors(), IsEmpty());

    Prepare();
    // Frozen gives no TimeScaleRate. A rate of 0 would stop the timeline's own time too, and it
    // would never end. So the command only reports an error, the speed stays at 2, and the
    // timeline completes.
    Run("Done = 0 play('Frozen')");
    EXPECT_EQ(scales(40), " 2.0");
    EXPECT_EQ(Run("return Done"), "1");
    EXPECT_THAT(Errors(), ElementsAre("VantorCmtTimeScale needs a TimeScaleRate above 0: Frozen(Clone) (VantorCmtTimeScale)"));
}

TEST_F(SkillScenery, EffectsAppearOnTheScreen) {
    // Nothing has made the panel yet, so the effect has no place to go.
    Run("play('Flash') line:Stop()");
    EXPECT_THAT(Errors(), ElementsAre("[VantorCmtUIEffect]no UI node:UICanvas//GUIRoot//UI_Battle_Effects_Panel//Node_EffectsParent"));
    // Makes the path that the error names, and leaves its innermost object in node. Each level is
    // moved by (1, 2, 3), so a local x of 0 shows that the effect is placed relative to its node
    // and not in the world.
    Run(R"(
        node = SceneObject.New('UICanvas').Transform
        for _, name in ipairs {'GUIRoot', 'UI_Battle_Effects_Panel', 'Node_EffectsParent'} do
            local child = SceneObject.New(name).Transform
            child.Parent, child.LocalPosition, node = node, Vector3(1, 2, 3), child
        end
        play('Flash')
    )");
    // Gives True when the node has no effect, otherwise the local x of its first one.
    const auto look = [&] { return Run("return node.ChildCount == 0 or node:Child(0).LocalPosition.x"); };
    EXPECT_EQ(look(), "0");
    // Twelve frames are 0.6 s, past the End of 0.5 s.
    Loop.Run(12);
    EXPECT_EQ(look(), "True");
    // The panel is scaled up while an effect is on it. The next effect has its normal size in the world all the same.
    Run("play('Flash') node.Parent.LocalScale = Vector3(2, 2, 2) line:Stop() play('Flash')");
    // The panel's scale of 2 is made up for by 0.5, as 2 * 0.5 = 1.
    EXPECT_EQ(Run("return node:Child(0).LocalScale.x"), "0.5");
    Run("line:Stop()");
    // Something destroys the effect, as when its panel closes. The next timeline shows a new one.
    Run("play('Flash') node:Child(0).SceneObject:DestroyNow() line:Stop() play('Flash')");
    EXPECT_EQ(look(), "0");
    Run("line:Stop()");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillScenery, ACharacterGlowsAndLooksAsItDid) {
    Run("prepare {Cub = PoolRootType.ACTOR}");
    FinishLoads();
    // skin is the renderer of Body, the first one found below the hero.
    Run("hero = actor('Cub', 3) skin = hero:GetComponentInChildren(SkinnedMeshRenderer) play('Grow')");
    const auto look = [&] {
        return Run("return skin.SharedMaterial.Name .. string.format(' %.1f', skin.SharedMaterial:GetFloat('_Progress'))");
    };
    EXPECT_EQ(look(), "Glowing 2.0");
    EXPECT_EQ(Run("return hero.Transform:Find('Eyes'):GetComponent(SkinnedMeshRenderer).SharedMaterial.Name"), "Plain")
        << "it lacks the other one";
    // At 0.2 s, FirstTime is just over, and during it the value stays at StartValue.
    Loop.Run(5);
    EXPECT_EQ(look(), "Glowing 2.0");
    // Six frames later it is 0.5 s, the middle of a timeline of 1 s with 0.2 s set apart at either
    // end. So the value is halfway from 2 to 4.
    Loop.Run(6);
    EXPECT_EQ(look(), "Glowing 3.0");
    Run("Battle.Pause(true)");
    Loop.Run(10);
    EXPECT_EQ(look(), "Glowing 3.0");
    Run("Battle.Pause(false)");
    Loop.Run(7);
    EXPECT_EQ(look(), "Glowing 3.8");
    // Now the timeline is over, and Body has its normal material again, for which _Progress reads
    // as 0.
    Loop.Run(5);
    EXPECT_EQ(look(), "Plain 0.0");
    // The next character out of the pool has its own look, and keeps the colour that it gets.
    Run("play('Grow') hero:Release() hero = actor('Cub', 3) skin.OwnMaterial.MainColor = Color(1, 0, 0) tinted = skin.SharedMaterial");
    // skin still belongs to the released copy, so this part counts on the pool handing out that
    // same copy again.
    EXPECT_EQ(look(), "Plain 0.0");
    // 30 frames outlast the skill. If its end put back the material from before, the tinted one
    // would be lost.
    Loop.Run(30);
    EXPECT_EQ(Run("return skin.SharedMaterial == tinted"), "True");
    Run("play('Grow') hero.SceneObject:DestroyNow() line:Stop()");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SkillScenery, CharactersMoveAndStandIdleAgain) {
    Run("prepare {Cub = PoolRootType.ACTOR}");
    FinishLoads();
    // look() gives four words: SHOW2 and ATTACK for the hero, then the same for the foe, with -
    // for an animation that isn't playing.
    Run(R"(
        hero, foe = actor('Cub', 3), actor('Cub', -3)
        function look()
            local text = ''
            for _, actor in ipairs {hero, foe} do
                for _, kind in ipairs {'SHOW2', 'ATTACK'} do text = text .. (actor:IsPlayingAnim(AnimType[kind]) and kind or '-') .. ' ' end
            end
            return text
        end
        play('Dance')
    )");
    const auto look = [&] { return Run("return look()"); };
    Loop.Run(2);
    EXPECT_EQ(look(), "SHOW2 - - ATTACK ");
    // After nine frames, ATTACK with its End of 0.3 s is over, but SHOW2 with 0.5 s is not. After
    // 14 both are, although the timeline itself lasts 2 s.
    Loop.Run(7);
    EXPECT_EQ(look(), "SHOW2 - - - ");
    Loop.Run(5);
    EXPECT_EQ(look(), "- - - - ");
    // The skill leaves a character alone that has come out of the pool meanwhile.
    Run("play('Dance') foe:Release() foe = actor('Cub', -3) foe:PlayAnim(AnimType.SHOW2)");
    // Long enough for both commands to end. The hero's SHOW2 is over, while that of the new foe,
    // which the skill didn't start, has to go on.
    Loop.Run(12);
    EXPECT_EQ(look(), "- - SHOW2 - ");
    EXPECT_THAT(Errors(), IsEmpty());
}

// Whatever ends skills, and however many play: the scene is there again, with everybody, and time goes on as before.
TEST_F(SkillScenery, IsAsBeforeWhateverHappens) {
    const SceneObject* const eye = BringCamera();
    SceneObject::Create("Grass");
    const std::string before = Roots();
    // The seed stands in the message of each ASSERT below, so that a failing run can be repeated.
    // std::mt19937 gives the same numbers for a seed on every platform.
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    std::mt19937 random(seed);
    // Here ShowPelokin does hide the actors of a side, so one whom a skill forgets to show again
    // stays at y = -1000 and is noticed below.
    Run(R"(
        hero.ForceID, foe.ForceID = 1, 2
        Battle = setmetatable({ShowPelokin = function(force, isShown)
            for _, actor in ipairs {hero, foe} do if actor.ForceID == force then actor:Show(isShown) end end
        end}, {__index = VantorBattleEngine})
    )");
    // The last step destroys the current timeline and plays another one at once, because later
    // steps use `line` and need one that exists.
    const char* const steps[] = {
        "play('Night')",
        "play('Slow')",
        "play('BOTH')",
        "play('TARGET')",
        "play('Grow')",
        "Battle.Pause(true)",
        "Battle.Pause(false)",
        "line:Stop()",
        "line:Stop(true)",
        "Battle.StopAllTimeLine()",
        "line.SceneObject:DestroyNow() play('Night')",
    };
    // Gives `line` a value, since the first step may already be line:Stop().
    Run("play('Night')");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 600); round; --round) {
        const char* const step = steps[random() % std::size(steps)];
        ASSERT_EQ(Run(step), "") << step << ", seed " << seed;
        // Up to 11 frames, or 0.55 s at normal speed. Most of these skills last 1 to 3 s, so they
        // overlap and are interrupted in different phases.
        Loop.Run(static_cast<int>(random() % 12));
        // About 19 of 20 rounds go on without tidying up, which lets timelines and pauses pile up
        // before the next comparison.
        if (random() % 20 != 0)
            continue;
        // An earlier step may have left the battle paused, so the pause has to be lifted as well
        // before anything is compared.
        Run("Battle.StopAllTimeLine() Battle.Pause(false)");
        ASSERT_EQ(Roots(), before) << "seed " << seed;
        // Adds a speed of 1 and two heights of 0. A hidden actor would add -1000, and a skill that
        // is still slowing the game would leave less than 1.
        ASSERT_EQ(Run("return Clock.TimeScale + hero.Transform.Position.y + foe.Transform.Position.y"), "1") << "seed " << seed;
        ASSERT_FALSE(eye->NeedChild("CameraNode/Camera/BlackCamera").IsActive()) << "seed " << seed;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
