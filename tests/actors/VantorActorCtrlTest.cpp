/*
 * Drives pooled characters through animation, damage, death, effects, voices, materials and
 * loading, and compares the outcome with animation states, positions, pool counts and logged
 * messages. The fixture builds a small game from files written in the test, makes the effect's
 * pool and takes one hero out of its own pool. Tests call the hero directly or through Lua text
 * given to Run, then let time pass with Loop.Run, which counts frames. Both ways reach the same
 * hero, so after it has gone back to its pool, Spawn has to renew the C++ pointer and the script
 * globals together. Errors hands over the collected messages and empties the list, so each check
 * covers what was logged since the last one.
 */
#include "client/actors/VantorActorCtrl.h"

#include "client/actors/MaterialTool.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/framework/AppFacade.h"
#include "engine/device/Screen.h"
#include "engine/draw/Renderer.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/pack/Resources.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/audio/Sounds.h"

#include <random>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A hero out of a pool, and an effect. Frames last 1/8 s.
class ActorTest : public GameWithPacks {
protected:
    // Every clip in Clips.lua moves the node Body along x by one unit per second, from 0 to the
    // clip's length. The local x of a Body therefore tells how far a clip has played: the 3 s
    // death clip leaves it at 3. Only Idle_01 is given a looping wrap mode.
    ActorTest()
        : GameWithPacks({
              {"resources/vo_hero_idle_01.wav", ToneFile(0.5)},
              {"resources/VO_Hero_Die.wav", ToneFile(0.5)},
              {"resources/hero_idle_02.wav", ToneFile(0.5)},
              {"resources/Spark.lua", R"(return Object "Spark" {
                  ParticleSystem {PlaysAutomatically = false}, Object "Ray" {Animation {Clips = {"Clips/Ani_M01_Hurt_01"}, PlaysAutomatically = true}, Object "Body"},
              })"},
              {"resources/Toon.lua", "return Material {Shader = 'WenkGame/Character/Standard_Toon_light'}"},
              {"resources/Plain.lua", "return Material {}"},
              {"resources/Hero.lua", R"(return Object "Hero" {
                  VantorActorCtrl,
                  Animation {Clips = {"Clips/Ani_M01_Idle_01", "Clips/Ani_M01_Hurt_01", "Clips/Ani_M01_Death_01", "Clips/Ani_M01_Run_01",
                                      "Clips/Ani_M01_Skill_01", "Clips/Ani_M01_Red_Skill_01", "Clips/Ani_M01_Idle_Spe_01"}},
                  AudioCtrl {Clips = {"vo_hero_idle_01", "VO_Hero_Die", "hero_idle_02"}},
                  MaterialHolder {Render = "Body", Mats = {"Toon", "Plain"}},
                  SerializedLightmapSetting {mode = "CombinedDirectional", m_ModifyObjs = {"Body"}},
                  Object "Body" {SkinnedMeshRenderer {SharedMaterials = {"Toon"}}, Object "Bones" {Object "Socket_Head" {LocalPosition = {0, 2, 0}}}},
                  Object "Cape" {Active = false, SkinnedMeshRenderer {SharedMaterials = {"Plain"}}},
              })"},
              {"resources/Parrot.lua",
               "return Object 'Parrot' {AudioCtrl {Clips = {'vo_hero_idle_01', 'vo_hero_idle_01'}}, Object 'Body'}"},
              {"monsters/Egg.lua",
               "return Object 'Egg' {Object 'Shell' {LocalPosition = {0, 5, 0}}, Object 'Body' {SkinnedMeshRenderer {SharedMaterials = {'resources/Toon'}}}, Object 'Shadow', Object 'Spots', Object 'Hat' {Active = false}}"},
              {"resources/Face.lua", R"(return Object "Face" {
                  SkinnedMeshRenderer {SharedMaterials = {"Toon"}},
                  RoleExpressionCtrl {faceRoot = "Face", expressions = {{expType = "Smile", mainTex = "Smile"}}},
              })"},
              {"resources/Smile.png", FilesOfTheGame({"monsters/Egg.png"}).at("monsters/Egg.png")},
              {"resources/Clips.lua", R"(
                  local function clip(name, length, wrap)
                      return AnimationClip("Ani_M01_" .. name) {Wrap = wrap, Nodes = {{Node = "Body", PositionX = {{0, 0}, {length, length}}}}}
                  end
                  return {clip("Idle_01", 1, "Loop"), clip("Hurt_01", 1), clip("Death_01", 3), clip("Run_01", 2), clip("Skill_01", 2),
                          clip("Red_Skill_01", 1), clip("Idle_Spe_01", 1)}
              )"},
          }) {
        // 1/8 is exact in binary, so sums of frame times have no rounding error and tests can
        // compare times and positions with EXPECT_EQ. Eight frames make one second.
        Clock::SetFixedFrameTime(0.125);
        AppFacade::Instance().AddManager<AudioManager>("AudioMgr");
        // Effects are asked for by the name of their pool alone, and InUse("Spark") is read before
        // the first effect has played, so this pool has to exist from the start.
        Pools.CreatePool("Spark", Resources::Load<SceneObject>("Spark"), 0, false, PoolRoots::GetPSRoot(), nullptr);
        Spawn();
        // Drops whatever was logged during the setup, so that the tests' own checks start from an
        // empty list.
        Errors();
    }
    // Call this only when the last hero is back in its pool: Hero and the script globals then
    // point to the new one, and nothing here would still hold the old.
    void Spawn() {
        Hero = Pools
                   .CreateObject(
                       "Hero", Resources::Load<SceneObject>("Hero"), false, {1, 5, 2}, Quaternion::Identity, PoolRoots::GetActorRoot())
                   ->GetComponent<VantorActorCtrl>();
        // The first number becomes FormationID and the second ForceID, which is why a later test
        // reads ForceID .. FormationID as 23.
        Hero->Initialize(3, 2);
        State->Globals().Set("hero", Hero);
        Run("player = hero.m_kAnimCtrl");
    }
    // The result of find is used without a check, so the pool must have been created before.
    int InUse(const char* pool) { return Pools.GetPools().find(pool)->second->GetActiveCount(); }

    // Bound before the constructor's body runs, which already creates a pool and the hero through
    // it.
    PoolModule& Pools = PoolModule::Instance();
    VantorActorCtrl* Hero = nullptr;
};

}  // namespace

TEST_F(ActorTest, EachKindPlaysItsClipInItsOwnWay) {
    // DIE has a clip of its own, which lasts 3 s. WAVE has none and reports the idle clip's
    // length, 1.
    EXPECT_EQ(Run("return player:GetAnimLength(AnimType.DIE) .. ' ' .. player:GetAnimLength(AnimType.WAVE)"), "3 1");
    Animation& animation = *Hero->GetSceneObject().GetComponent<Animation>();
    const auto state = [&](const char* name) { return animation.GetState(std::string("Ani_M01_") + name); };

    EXPECT_EQ(Run("return player:CallAnim(AnimType.SKILL1, 0.1, WrapMode.Default, 2, true)"), "0");
    // The fourth argument is the speed. WrapMode.Default leads to Once here, as Clips.lua gives
    // Skill_01 no wrap mode.
    EXPECT_EQ(state("Skill_01")->Speed, 2);
    EXPECT_EQ(state("Skill_01")->Wrap, WrapMode::Once);
    EXPECT_EQ(state("Skill_01")->Layer, 1);
    // The name picks a variant of the clip: with Red, SKILL1 means Ani_M01_Red_Skill_01, which
    // lasts 1 s instead of 2.
    Run("player:SetAnimName(AnimType.SKILL1, 'Red')");
    EXPECT_EQ(Run("return player:GetAnimLength(AnimType.SKILL1)"), "1");
    // There is no clip for Blue, so SKILL1 falls back to the idle clip. Stopping SKILL1 must then
    // leave that clip running, or the character would freeze.
    Run("player:SetAnimName(AnimType.SKILL1, 'Blue') player:Stop(AnimType.SKILL1)");
    EXPECT_EQ(Run("return player:IsPlayingAnim(AnimType.IDLE)"), "True") << "which it only borrows";

    // Most animations without a clip of their own play the idle clip, but don't change its wrap mode, layer or speed.
    Run("player:CallAnim(AnimType.ATTACK, 0.1, WrapMode.Once, 3, true) player:CallAnim(AnimType.COLLECT_1) player:SetAnimSpeed(AnimType.DASH, 3)"
        "player:CallAnimWithTime(AnimType.WIN1, 0, WrapMode.ClampForever, 1, 3, 0.5)");
    EXPECT_EQ(state("Idle_01")->Wrap, WrapMode::Loop);
    EXPECT_EQ(state("Idle_01")->Layer, 0);
    EXPECT_EQ(state("Idle_01")->Speed, 1);
    // STUN is an exception to the rule above: it also plays the idle clip, but may move it to
    // layer 1.
    Run("player:CallAnim(AnimType.STUN)");
    EXPECT_EQ(state("Idle_01")->Layer, 1) << "which is its own";
    Run("player:CallAnim(AnimType.IDLE)");

    // WALK and RUN1 play the same clip. WALK goes on from where it is, RUN1 starts it anew.
    state("Run_01")->SetTime(5);
    // The clip lasts 2 s, so time 5 is 1 s into its third pass, and 1 s remains.
    EXPECT_EQ(Run("return player:GetRemainLength(AnimType.WALK)"), "1");
    // Time 4 is an exact multiple of the length. That counts as the end of a pass, with 0 left,
    // not as the start of one with 2 left.
    state("Run_01")->SetTime(4);
    EXPECT_EQ(Run("return player:GetRemainLength(AnimType.WALK)"), "0");
    Run("hero:PlayAnim(AnimType.WALK, 0)");
    EXPECT_EQ(state("Run_01")->Time(), 4);
    Run("hero:PlayAnim(AnimType.RUN1)");
    EXPECT_EQ(state("Run_01")->Time(), 0);

    // Pausing stores the speeds and sets them to 0. The second Pause(true) must not store those
    // zeros, or Run_01 would stay at 0 afterwards. BORN starts Skill_01 during the pause at speed
    // 1, and the end of the pause puts back the stored 2.
    Run("player:Pause(true) player:Pause(true) player:CallAnim(AnimType.BORN)");
    EXPECT_EQ(state("Run_01")->Speed, 0);
    EXPECT_EQ(state("Skill_01")->Speed, 1);
    Run("player:Pause(false)");
    EXPECT_EQ(state("Run_01")->Speed, 1);
    EXPECT_EQ(state("Skill_01")->Speed, 2);
    Run("player:PlayGetHeroAnim()");
    // The clip starts 1.2 s into its 2 s. The 20 frames below take 2.5 s, enough to pass its end
    // and reach the special idle clip that follows.
    EXPECT_FLOAT_EQ(state("Skill_01")->Time(), 1.2f);
    Loop.Run(20);
    EXPECT_TRUE(animation.IsPlaying("Ani_M01_Idle_Spe_01"));

    // NONE plays the idle clip on the layer of most other animations. The next animation mustn't end the idle clip: afterwards, the
    // character stands idle again.
    Run("player:CallAnim(AnimType.BORN) player:CallAnim(AnimType.NONE)");
    Loop.Run(5);
    Run("player:CallAnim(AnimType.BORN)");
    // 2.5 s, longer than the 2 s of Skill_01, so only the idle clip can be left.
    Loop.Run(20);
    EXPECT_FALSE(animation.IsPlaying("Ani_M01_Skill_01"));
    EXPECT_TRUE(animation.IsPlaying("Ani_M01_Idle_01"));
    EXPECT_THAT(Errors(), IsEmpty());

    // A number outside the enum is logged and answered with 0. It raises no script error, unlike
    // the calls in the loop below.
    EXPECT_EQ(Run("return player:CallAnim(AnimType.IntToEnum(77))"), "0");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("Out of range!77")));
    // None of these scripts returns a value, so any text from Run is the message of an error.
    for (const char* const wrong :
         {"player:SetAnimName(AnimType.NONE, '')", "player:GetAnimLength(AnimType.NONE)", "hero:GetRoot(RootType.IntToEnum(30))"})
        EXPECT_NE(Run(wrong), "") << wrong;
    // Too few arguments fail in the same way as too many, and the message names the class and the
    // method.
    EXPECT_THAT(Run("player:CallAnim()"), HasSubstr("invalid arguments to method: AnimationCtrl.CallAnim"));
    EXPECT_THAT(Run("hero:Initialize(1, 2, 3)"), HasSubstr("invalid arguments to method: VantorActorCtrl.Initialize"));
}

TEST_F(ActorTest, HurtReturnsToIdleAndDeathToThePool) {
    Run("hero:Hurt()");
    Loop.Run(4);
    // The second hit comes 0.5 s into the 1 s clip and starts it anew. After 7 more frames, 1.375
    // s have passed since the first hit but only 0.875 s since the second, so HURT still plays.
    // Another 4 frames take it past its end.
    Run("hero:Hurt()");
    Loop.Run(7);
    EXPECT_EQ(Run("return hero:IsPlayingAnim(AnimType.HURT)"), "True");
    Loop.Run(4);
    EXPECT_EQ(Run("return hero:IsPlayingAnim(AnimType.IDLE)"), "True");

    Run("hero:Die('Spark')");
    Loop.Run(8);
    Run("hero:Die('Spark')");  // does nothing: the hero is dying already
    Run("hero:Pause(true)");
    // 6.25 s, more than the whole death clip. Neither the effect nor the return to the pool may
    // come closer during a pause.
    Loop.Run(50);
    EXPECT_EQ(InUse("Spark"), 0);
    Run("hero:Pause(false)");
    // With the 8 frames before the pause, this makes 19 frames or 2.375 s of the 3 s clip: the
    // effect is already there, but the hero still lies in the scene.
    Loop.Run(11);
    EXPECT_EQ(InUse("Spark"), 1);
    EXPECT_EQ(Run("return hero:IsDie()"), "False");
    // Now at 3.375 s, past the end of the clip, the hero is back in its pool. The effect isn't
    // tied to it and stays out.
    Loop.Run(8);
    EXPECT_EQ(Run("return hero:IsDie()"), "True");
    EXPECT_EQ(InUse("Hero"), 0);
    EXPECT_EQ(InUse("Spark"), 1);
    Spawn();
    EXPECT_EQ(Hero->GetRoot(RootType::BODY)->GetTransform().LocalPosition().x, 0) << "it has got up";
    // The idle clip moves the body too. After a frame of 1/8 s, x would be 0.125 and over the
    // limit below, while 0.01 s keeps it far under. What remains of a death pose would show as a
    // much larger x.
    Clock::SetFixedFrameTime(0.01);
    Loop.Run();
    EXPECT_LT(Hero->GetRoot(RootType::BODY)->GetTransform().LocalPosition().x, 0.1f) << "and doesn't lie down again";
    Clock::SetFixedFrameTime(0.125);
    // tostring gives the script's own lower-case false, whereas a boolean that is returned as it
    // is arrives from Run as True or False.
    EXPECT_EQ(Run("return tostring(hero:IsDie()) .. hero.ForceID .. hero.FormationID"), "false23");

    // A paused hero is released: the next one out of the pool moves all the same, and can die.
    Run("hero:PauseAnime(true) hero:Pause(true) hero:Release()");
    Spawn();
    // The pool hands out the same object again, so a speed of 0 left by either pause would still
    // be in its animation state.
    EXPECT_EQ(Hero->GetSceneObject().GetComponent<Animation>()->GetState("Ani_M01_Idle_01")->Speed, 1);
    Run("hero:Die('')");
    // 3.75 s cover the 3 s death clip, provided that no pause from the last life holds it up.
    Loop.Run(30);
    EXPECT_EQ(Run("return hero:IsDie()"), "True");
    Spawn();

    // A hero who dies while inactive returns to the pool at once, without playing the death clip.
    Run("hero.SceneObject:SetActive(false) hero:Die('Spark')");
    EXPECT_EQ(InUse("Hero"), 0);
    EXPECT_EQ(Run("return hero:IsDie()"), "True");
    Spawn();

    // The hero is hit and killed once more after the release. The next one out of the pool doesn't die of that.
    Run("hero:Release() hero:Hurt() hero:Die('Spark')");
    Spawn();
    // Long enough for a death clip to end, so a death still pending from the calls after the
    // release would take this hero out of the scene.
    Loop.Run(30);
    EXPECT_EQ(InUse("Hero"), 1);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ActorTest, EffectsOnItGoBackToTheirOwnPool) {
    Run("spark = hero:PlayEffect('Spark', RootType.HEAD, true, 0)");
    PoolCtrl* const spark = Hero->GetRoot(RootType::HEAD)->GetComponentInChildren<PoolCtrl>();
    ASSERT_TRUE(spark);
    // The hero stands at (1, 5, 2), and Socket_Head is 2 above it.
    EXPECT_EQ(spark->GetTransform().Position(), Vector3(1, 7, 2));
    Run("hero:Release()");
    EXPECT_EQ(InUse("Spark"), 0);
    EXPECT_EQ(InUse("Hero"), 0);
    // The effect hung on the hero's head. It must move to the root of its own pool, or it would go
    // wherever the pooled hero goes.
    EXPECT_EQ(spark->GetSceneObject().Parent(), PoolRoots::GetPSRoot());
    Spawn();
    // A scale other than 1 makes it visible below if an effect keeps anything of the scale of its
    // last parent.
    Hero->GetTransform().SetLocalScale({4, 4, 4});
    Run("hero:PlayEffect('Spark', RootType.HEAD, true, 1)");
    // The last argument of PlayEffect is a lifetime in seconds: 1 is over after these 1.25 s,
    // while the effect played with 0 above stayed until the hero's release.
    Loop.Run(10);
    EXPECT_EQ(InUse("Spark"), 0);
    Run("hero:PlayEffect('Spark', RootType.HEAD, false, 1)");
    EXPECT_EQ(spark->GetTransform().LocalScale(), Vector3(1, 1, 1)) << "whoever it hung on before";
    // The pointer from the first effect still serves here, because the pool has only ever needed
    // one Spark and hands it out again.
    const Transform& ray = spark->GetSceneObject().FindChild("Ray/Body")->GetTransform();
    EXPECT_EQ(ray.LocalPosition().x, 0) << "its clip begins anew";
    Loop.Run(4);
    // Four frames are 0.5 s, and the clip moves Ray's Body by one unit per second.
    EXPECT_EQ(ray.LocalPosition().x, 0.5f);
    // An effect that was hidden with its character for a while goes on, and one that had stopped doesn't start again.
    Run("spark = hero:PlayEffect('Spark', RootType.HEAD, true, 0):GetComponent(ParticleSystem)");
    for (const char* const isOver : {"", "spark:Stop()"}) {
        Run(isOver + std::string(" hero.SceneObject:SetActive(false) hero.SceneObject:SetActive(true)"));
        EXPECT_EQ(Run("return spark.IsEmitting"), *isOver ? "False" : "True");
    }
    // An effect takes the layer and sorting order of a character on a screen, so that the screen's camera draws both. In a scene, it
    // keeps its own.
    const auto layerOn = [&](const char* layer) {
        // The effect is released at once so that the next call gets the same one. Its layer and
        // sorting order can still be read afterwards.
        Run("hero.SceneObject:SetLayerOfTree(Layers.Number('" + std::string(layer) + "'))");
        return Run(
            "local spark = hero:PlayEffect('Spark', RootType.HEAD, true, 0) spark:Release()"
            "return Layers.Name(spark.SceneObject.Layer) .. spark:GetComponent(ParticleSystem).SortingOrder");
    };
    Run("hero:OrthoGraphicMode('Default', 5)");
    EXPECT_EQ(layerOn("UI"), "UI5");
    // The hero's sorting order is still 5, but on a layer of the scene the effect goes back to its
    // own layer and order, although it has just been used with UI and 5.
    EXPECT_EQ(layerOn("Character"), "Default0");
    Run("hero:Release()");
    EXPECT_THAT(Errors(), IsEmpty());
    // The hero has no node Socket_Cast. Both calls return nothing, but only the first one logs it,
    // so a script that asks in every frame doesn't flood the log.
    EXPECT_EQ(Run("return hero:GetRoot(RootType.CAST)") + Run("return hero:GetRoot(RootType.CAST)"), "");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("[GetRoot]no this node On Actor:Hero(Clone),node:Socket_Cast")));
}

TEST_F(ActorTest, HidesSpeaksAndChangesItsLook) {
    // Hiding lowers the hero by 1000, from y 5 to -995. The second call must change nothing, or
    // Show(true) would bring it back only to -995.
    Run("hero:Show(false) hero:Show(false)");
    EXPECT_EQ(Hero->GetTransform().Position(), Vector3(1, -995, 2));
    Run("hero:Show(true)");
    EXPECT_EQ(Hero->GetTransform().Position(), Vector3(1, 5, 2));
    Run("hero:Show(false) VantorBattleEngine.Release()");
    Spawn();
    // If the new hero still counted as hidden, this call would do nothing and leave it at y 5.
    Run("hero:Show(false)");
    EXPECT_EQ(Hero->GetTransform().Position().y, -995) << "it came out of the pool in sight";
    Run("hero:Show(true)");

    EXPECT_EQ(Run("return hero:PlayVoice(VoiceType.Idle1).Clip.Name"), "vo_hero_idle_01");
    // There is no clip for Skill1, so the choice must fall on Die each time. If both were drawn
    // evenly, eight tries would pass by chance only once in 256 runs.
    for (int i = 0; i < 8; ++i)
        EXPECT_EQ(Run("return hero:RandomPlayVoice(VoiceType.Skill1, VoiceType.Die).Clip.Name"), "VO_Hero_Die");
    // The hero does have a clip hero_idle_02, but without the prefix vo_ it isn't found as a
    // voice.
    EXPECT_EQ(Run("return hero:PlayVoice(VoiceType.Idle2)"), "");
    EXPECT_THAT(Logged.back().Text, HasSubstr("找不到声音内容：Idle2"));

    Renderer& body = *Hero->GetRoot(RootType::BODY)->GetComponent<Renderer>();
    Renderer& cape = *Hero->GetSceneObject().FindChild("Cape")->GetComponent<Renderer>();
    Run("hero:OrthoGraphicMode('Default', 5)");
    EXPECT_TRUE(body.OwnMaterial()->IsKeywordEnabled("_ORTHOGRAPHIC"));
    EXPECT_EQ(body.OwnMaterial()->RenderQueue(), 4000);
    // Only the toon material knows the orthographic mode. The cape has a plain one and just takes
    // the sorting order, even though its object is inactive.
    EXPECT_FALSE(cape.OwnMaterial()->IsKeywordEnabled("_ORTHOGRAPHIC"));
    EXPECT_EQ(cape.SortingOrder(), 5);
    Run("hero:PerspectiveMode()");
    EXPECT_EQ(body.OwnMaterial()->RenderQueue(), 2000);
    EXPECT_EQ(cape.SortingOrder(), 0);

    // Mats is counted from 0, so 1 picks Plain. The indices 2 and -1 lie outside the list of two
    // and leave the material as it is.
    Run("holder = hero:GetComponent(MaterialHolder) holder:SetRenderMat(1) holder:SetRenderMat(2) holder:SetRenderMat(-1)");
    EXPECT_EQ(body.SharedMaterial(), Resources::Load<Material>("Plain"));
    State->Globals().Set("toon", Resources::Load<Material>("Toon"));
    Run("MaterialTool.AddMaterial(hero.SceneObject, toon) MaterialTool.AddMaterial(hero.SceneObject, toon)");
    // Plain and two times Toon: adding doesn't look for duplicates. The inactive cape is passed
    // over and keeps its single material.
    EXPECT_EQ(body.SharedMaterials().size(), 3u);
    EXPECT_EQ(cape.SharedMaterials().size(), 1u);
    Run("hero:PerspectiveMode()");  // gives the renderers copies of all materials, which RemoveMaterial has to recognize
    Run("MaterialTool.RemoveMaterial(hero.SceneObject, toon) MaterialTool.AddMaterial(hero.SceneObject, MaterialTool.LoadFromResource('Nothing'))");
    // One call removes both copies of Toon, and adding a material that couldn't be loaded adds
    // nothing.
    EXPECT_EQ(body.SharedMaterials().size(), 1u);
}

TEST_F(ActorTest, ScriptsBringThemOutOfPacks) {
    // The numbers are FormationID, ForceID, the position (3, 4, 5) and the direction (1, 0) in x
    // and z. The 50 after the name is the scale in percent. The twin is made at once inside the
    // callback, which checks that one load can start another.
    Run(R"(
        local Res = VantorFramework.ResourceManager
        Res.LoadPrefabAsyncAndCreateActorCtrl(1, 2, 3, 4, 5, 1, 0, 'Egg', 50, function(actor)
            egg = actor
            twin = Res.LoadPrefabSyncAndCreateActorCtrl(2, 2, 0, 0, 0, 0, 1, 'Egg')
        end))");
    FinishLoads();
    ASSERT_EQ(Run("return egg.FormationID .. egg.ForceID .. twin.FormationID"), "122");
    const Transform& egg = Pools.GetPools().find("Egg")->second->GetAllObjects().front()->GetTransform();
    EXPECT_EQ(egg.LocalScale(), Vector3(0.5f, 0.5f, 0.5f));
    EXPECT_EQ(egg.Position(), Vector3(3, 4, 5));
    EXPECT_GT(egg.Forward().x, 0.99f);
    EXPECT_EQ(InUse("Egg"), 2);
    // Before it goes back, one egg gets another material and layer, a turned body, hidden parts, and a tween that moves it. The next
    // one out of the pool shows nothing of that. Its shell was destroyed and stays missing: the body mustn't get the shell's place.
    const auto* const body = egg.GetSceneObject().FindChild("Body")->GetComponent<Renderer>();
    MaterialTool::AddMaterial(&egg.GetSceneObject(), Resources::Load<Material>("Plain"));
    EXPECT_EQ(body->SharedMaterials().size(), 2u);
    Run("Motiva.uTweenWorldPosition.Begin(egg.SceneObject, Vector3.Zero, Vector3(9, 9, 9), 9)");
    // Lets the tween begin, so that it is really at work when the egg is released.
    Loop.Run();
    Run("egg.SceneObject:SetLayerOfTree(Layers.Number('ShadowCaster')) egg:GetRoot(RootType.SHADOW):SetActive(false)");
    Run("egg.Transform:Find('Spots').SceneObject:SetActive(false) egg.Transform:Find('Body'):GetComponent(SkinnedMeshRenderer).Enabled = false");
    // The egg goes back before its twin and has to be the next to come out, as the checks on the
    // C++ references below look at that very object.
    Run("SceneObject.DestroyNow(egg.Transform:Find('Shell').SceneObject) egg.Transform:Find('Body').LocalEulerAngles = Vector3(0, 0, 90) egg:Release() twin:Release()");
    EXPECT_EQ(InUse("Egg"), 0);
    // The shell's place is 5 above the root. If places were given back by the order of the
    // children, the body would now be at y 5 instead of 0.
    EXPECT_EQ(Run("egg = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(1, 2, 3, 4, 5, 1, 0, 'Egg')"
                  "local body = egg.Transform:Find('Body') return body.LocalEulerAngles.z .. ' ' .. body.LocalPosition.y"),
              "0 0");
    EXPECT_EQ(body->SharedMaterials().size(), 1u);
    EXPECT_TRUE(body->IsEnabled());
    // Each part returns to its state in the prefab: Spots is switched on again, but Hat, inactive
    // in Egg.lua, stays off.
    EXPECT_EQ(
        Run("return tostring(egg.Transform:Find('Spots').SceneObject.IsActive) .. tostring(egg.Transform:Find('Hat').SceneObject.IsActive)"),
        "truefalse");
    Loop.Run(3);
    EXPECT_EQ(egg.Position(), Vector3(3, 4, 5)) << "nothing carries it to where the last one was going";
    EXPECT_EQ(Run("return Layers.Name(egg.SceneObject.Layer) .. tostring(egg:GetRoot(RootType.SHADOW).IsActive)"), "Charactertrue");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ActorTest, OneWhoSaysThingsTwiceComesAllTheSame) {
    // The Parrot has no VantorActorCtrl in its file, just as the Egg has none; loading it as an
    // actor supplies one.
    Pools.CreatePool("Parrot", Resources::Load<SceneObject>("Parrot"), 0, false, PoolRoots::GetActorRoot(), nullptr);
    EXPECT_EQ(Run("local parrot = VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(1, 1, 0, 0, 0, 1, 0, 'Parrot')"
                  "return parrot:PlayVoice(VoiceType.Idle1).Clip.Name"),
              "vo_hero_idle_01");
    // The clip is listed twice in Parrot.lua. The duplicate is reported once and must not keep the
    // voice from playing.
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("The voice vo_hero_idle_01 is there twice.")));
}

TEST_F(ActorTest, AFingerChangesOneFace) {
    const auto makeFace = [] { return SceneObject::Copy(Resources::Load<SceneObject>("Face"))->GetComponent<Renderer>(); };
    Renderer* const first = makeFace();
    Renderer* const second = makeFace();
    // An inactive face must ignore the finger. If it reacted, its texture would change and the
    // missing expression would be logged twice.
    second->GetSceneObject().SetActive(false);
    const auto tap = [this](float fromTop) {
        // The position counts from the bottom of the screen, so the distance from the top has to
        // be subtracted from the height.
        const Vector2 place{20, static_cast<float>(Screen::Height()) - fromTop};
        InputFeed::FingerDown(1, place);
        // Frames between touch and release let the game see them as two separate events.
        Loop.Run(2);
        InputFeed::FingerUp(1, place);
        Loop.Run(2);
    };
    Loop.Run();
    tap(80);
    EXPECT_EQ(first->OwnMaterial()->GetTexture("_MainTex"), Resources::Load<Texture>("Smile"));
    EXPECT_EQ(second->OwnMaterial()->GetTexture("_MainTex"), nullptr);
    EXPECT_THAT(Errors(), IsEmpty());
    // This place stands for the expression Normal, which Face.lua doesn't have. The face reports
    // it and keeps the smile.
    tap(20);
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("The face has no expression Normal.")));
    EXPECT_EQ(first->OwnMaterial()->GetTexture("_MainTex"), Resources::Load<Texture>("Smile"));
}

// Random calls in any order: only one hero is ever out of the pool, and in the end, the pools get all heroes and effects back.
TEST_F(ActorTest, SurvivesAnything) {
    // The same seed yields the same numbers, so a failing run can be repeated.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 7));
    for (int step = FuzzSetting("OMNI_FUZZ_ROUNDS", 1500); step; --step) {
        // The values 7 and 8 both let time pass, for 0 to 11 frames. That is at most 1.375 s, less
        // than half the death clip, so many calls reach a hero who is already dying.
        switch (random() % 9) {
        case 0: Hero->Hurt(); break;
        case 1: Hero->Die(random() % 2 ? "Spark" : ""); break;
        case 2: Hero->PlayEffect("Spark", RootType::HEAD, random() % 2, static_cast<float>(random() % 3)); break;
        case 3: Hero->Pause(random() % 2); break;
        case 4: Hero->PauseAnime(random() % 2); break;
        case 5: Hero->Show(random() % 2); break;
        case 6: Hero->Release(); break;
        default: Loop.Run(static_cast<int>(random() % 12));
        }
        // The hero may have gone back through Release or at the end of a death, and each step must
        // start with a live one.
        if (!Hero->IsInitialized())
            Spawn();
        ASSERT_EQ(InUse("Hero"), 1);
    }
    // Brings back everything still in use but keeps the pools themselves, which InUse has to find
    // below.
    Pools.Release();
    EXPECT_EQ(InUse("Hero") + InUse("Spark"), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}
