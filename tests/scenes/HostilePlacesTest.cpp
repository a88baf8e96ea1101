/*
 * Puts a game world under random load: Lua deeds picked by chance, finger events at random places
 * and a varying number of loop turns, round after round. The fixture hands the scene and prefab
 * descriptions to its base as a map from path to text, notes which objects exist, and then builds
 * the world on top of them. The test sets up the storm, runs the Lua chunk that fills the table of
 * deeds, and alternates between calls, input and loop turns, with a rebuilt world now and then.
 * Script errors are tolerated while this goes on; an exception that reaches the test is not, and
 * Lua must still answer at the end.
 */
#include "client/assets/ResourceManager.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/pools/PoolRoots.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/Fuzz.h"
#include "tests/scenes/hub/HubTest.h"
#include "tests/script/ScriptStorm.h"

#include <random>

// Town, guild, home, map and fight at once, and scripts that mean harm: in the middle of whatever happens there, they change, replace
// and destroy anything. That may leave a place that is good for nothing, but the program goes on.

namespace {

// Maps the path of each description to its text. The parts are tied together by plain names: a
// field such as m_OwnHeroRoot = "Own" names an object of the World, and the deeds ask for 'Hook',
// 'Strike' or 'Cave' in the same way. A renamed entry or object therefore has to be renamed in
// DeedsOfPlaces and in the list given to ScriptStorm too. Several places share their roots on
// purpose of the names alone: Town, Home and Level all use Own, while Town, Hall and Isle all use
// Others, so what one place does there meets what another has made.
std::map<std::string, std::string> FilesOfPlaces() {
    // Some numbers here belong together. DialogueBase has five ids and five step lists, side by
    // side, because a deed plays stage random(5), which is 1 to 5; a sixth stage needs an entry in
    // both arrays and a wider draw. In Strike and Chaos no part has an End above 0.3, although the
    // timelines are 10 and 6 long, so the parts are over early in the timeline. Strike's loop from
    // 2 to 6 lies wholly after them. A raw string ends at the first closing parenthesis followed
    // directly by a double quote, so the Lua inside must not contain that pair.
    return {
        {"eggs2/Dummy.lua", "return Object 'Dummy'"},
        {"resources/Ui_Arrow_02.lua", "return Object 'Ui_Arrow_02' {VantorFramework.LuaBehaviour, UI_Loading_Update}"},
        {"arrows/Ahead.lua", "return Object 'Ahead' {VantorFramework.LuaBehaviour, UI_Loading_Update}"},
        {"effects/Spark.lua",
         "return Object 'Spark' {VantorFramework.LuaBehaviour, UI_Loading_Update, ParticleSystem {}, Object 'Tail' {TrailRenderer {}}}"},
        {"heroes/Hook.lua", R"(return Object "Hook" {
            VantorFramework.LuaBehaviour, UI_Loading_Update, VantorActorCtrl, Animation {Clips = {"Clips/Ani_M01_Idle_01", "Clips/Ani_M01_Run_01"}},
            Object "Shadow", Object "Root", Object "RootBuff" {LocalPosition = {0, 2, 0}}, Object "Body" {VantorFramework.LuaBehaviour, UI_Loading_Update},
            Object "Box" {BoxCollider {Size = {1, 3, 1}, Center = {0, 1.5, 0}}},
        })"},
        {"skills/Strike.lua", R"(return Object "Strike" {
            VantorFramework.LuaBehaviour, UI_Loading_Update, VantorCmtTimeLineCtrl {Length = 10, IsLoop = true, LoopStart = 2, LoopEnd = 6, CtrlBgmVolume = true},
            Object "A" {VantorCmtAnimation {m_Anim = "ATTACK", End = 0.2}},
            Object "B" {VantorCmtEffectOnNode {Prefab = "effects/Spark", EffectNode = "ROOT", IsFollow = true, End = 0.2}},
            Object "C" {VantorCmtEffectOnPos {Prefab = "effects/Spark", PosType = "SCENE_CENTER", End = 0.2}},
            Object "D" {VantorCmtHidePelokins {HideType = "BOTH", End = 0.3}},
            Object "E" {VantorCmtTrack {Prefab = "effects/Spark", End = 0.3}},
            Object "F" {VantorCmtMove {End = 0.2}}, Object "G" {VantorCmtReturn {Start = 0.2, End = 0.3}},
        })"},
        {"skills/Chaos.lua", R"(return Object "Chaos" {
            VantorFramework.LuaBehaviour, UI_Loading_Update, VantorCmtTimeLineCtrl {Length = 6},
            Object "A" {VantorCmtHideScene {End = 0.2}}, Object "B" {VantorCmtCameraFocus {FirstTime = 0.05, ThirdTime = 0.05, End = 0.2}},
            Object "C" {VantorCmtCameraShake {End = 0.2}}, Object "D" {VantorCmtCameraScale {End = 0.2}},
            Object "E" {VantorCmtCameraRotate {FirstTime = 0.05, ThirdTime = 0.05, End = 0.2}},
            Object "F" {VantorCmtTimeScale {TimeScaleRate = 0.5, End = 0.1}}, Object "G" {VantorCmtPauseAnimation {End = 0.1}},
            Object "H" {VantorCmtTurnTo {End = 0.1}}, Object "I" {VantorCmtRotate {End = 0.1}},
            Object "J" {VantorCmtUIEffect {Prefab = "effects/Spark", End = 0.1}},
        })"},
        {"scenes/Cave.lua", "return {Object 'Hook' {VantorFramework.LuaBehaviour, UI_Loading_Update}}"},
        {"scenes/Lake.lua", "return {Object 'Egg' {VantorFramework.LuaBehaviour, UI_Loading_Update}}"},
        {"lua/Config/normal/DialogueBase.json",
         R"({"id": [1, 2, 3, 4, 5], "step_index": [[101, 201, 102], [2, 3], [1, 2, 4], [1], [1, 2]]})"},
        {"texts/Number.lua",
         "return Object 'Number' {VantorFramework.LuaBehaviour, UI_Loading_Update, BattleTextPoolCtrl {textComponent = 'Number'}, Text}"},
        {"texts/Texts.lua", R"(return Object "Texts" {TextHPValueCtrl {
            m_kTextDamage = 'Number', m_kTextRecover = 'Number', m_kTextCritical = 'Number', m_kTextAbsorb = 'Number', m_kImgDefense = 'Number',
            m_kTextSkillDescribe = 'Number', m_kTextBuffBenefit = 'Number', m_kTextBuffHarmful = 'Number', m_kImageBuffIcon = 'Number',
        }})"},
        {"resources/World.lua", R"(return {
            Object "Eye" {
                LocalPosition = {0, 5, -18}, Camera {IsMain = true, FieldOfView = 60},
                Object "BlackCamera" {Object "Screen_Black" {Object "Plane001" {MeshRenderer}}},
            },
            Object "Town" {
                HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_YawAngle = 0}},
                GameTownSceneControl {
                    m_OwnHeroRoot = "Own", m_OtherHeroRoot = "Others", m_SceneObjsRoot = "Places", m_CabHideSceneRoot = {"Fountain"},
                },
            },
            Object "Own", Object "Others", Object "Fountain" {VantorFramework.LuaBehaviour, UI_Loading_Update},
            Object "ShadowProjector" {Projector {Orthographic = true}, ShadowProjector},
            Object "Places" {
                Object "PF_root" {
                    Object "PF_Arena" {
                        LocalPosition = {0, 0, 12}, BubbleInfo, BoxCollider,
                        HeadLookCameraConfigObj {m_Config = {m_HeadLookCameraType = "Point"}},
                    },
                    Object "PF_Born" {LocalPosition = {0, 0, -10}},
                },
                Object "Npc_root" {Object "Npc_1" {LocalPosition = {5, 0, 0}}, Object "Npc_2"},
                Object "Other_root" {
                    Object "Other_Born0" {LocalPosition = {0, 0, -17}}, Object "Other_BornPet" {LocalPosition = {-8, 0, -17}},
                },
            },
            Object "Hall" {GameGuildSceneControl {m_OtherHeroRoot = "Others"}},
            Object "Home" {GameHomeSceneControl {m_OwnHeroRoot = "Own", m_SceneObjsRoot = "Places"}},
            Object "Level" {AdventureLevelCtrl {PlayerRoot = "Own", EventRoot = "Nodes", MoveIsUseTimeDelta = true}}, Object "Nodes",
            Object "EventRootNode" {Object "Area" {LocalPosition = {-10, 1, 0}, BoxCollider {Size = {4, 2, 4}, IsTrigger = true}}},
            Object "Isle" {
                IsleOfConquestSceneControl {m_dollRoot = "Others", DragSpeed = 0.01, RandomHeightList = {3}},
                HeadLookCamera, HeadLookCameraConfigObj,
            },
            Object "Map" {AdventureMapCtrl {IsCanMoveCamera = true, m_Curve = "Way"}, LerpMoveCamera},
            Object "Way" {
                BezierCurve {points = {"West", "East"}},
                Object "West" {BezierPoint {_curve = "Way"}}, Object "East" {LocalPosition = {5, 0, 0}, BezierPoint {_curve = "Way"}},
            },
            Object "Challenges" {
                LerpMoveCamera {m_fSpeed = 0.5},
                AdvChallengeCtrl {m_kMapCtrl = "Map", m_kMapFuncEnter = "Signs", m_kBossAnchors = "Bosses", m_kCamLerp = "Challenges"},
                Object "CameraAnchors" {Object "boss_1"},
            },
            Object "Signs" {VantorFramework.LuaBehaviour}, Object "Bosses" {Object "boss_1"},
            Object "Chart" {
                HeadLookCamera, HeadLookCameraConfigObj,
                GenericMapSceneCtrl {CameraCtrl = {_camFollow = "Chart", _headLookObj = "Chart"}, _PointLB = "West", _PointRT = "East"},
            },
            Object "Screen" {
                RectTransform, Canvas, CanvasCaster,
                Object "Front" {RectTransform {SizeDelta = {300, 300}}, Image, ClickHandCard {receivingObject = "Glow"}, DragHandCard},
                Object "Back" {RectTransform {SizeDelta = {300, 300}}, Image, ClickHandCard, DropHandCard {receivingObject = "Glow"}},
                Object "Glow" {VantorFramework.LuaBehaviour},
                Object "Lesson" {
                    RectTransform, TutorialHelper {m_hollowMask = "Mask", m_transProxy = "Proxy", m_forward = "Proxy", m_arrowParent = "Arrow"},
                    Object "Mask" {RectTransform, VantorEngine.UI.HollowOutMask}, Object "Arrow" {RectTransform},
                    Object "Proxy" {RectTransform, BlockingGraphic, EventForward},
                },
                Object "Tale" {RectTransform, TextPic, DramaWordPlay},
            },
        })"},
    };
}

// Lua that fills Deeds, from which ScriptStorm picks: calls that scripts of these places make, with random arguments.
constexpr const char* DeedsOfPlaces = R"lua(
local random, act = math.random, Meddle
local function any(list) return list[random(#list)] end
local function yes() return random(2) == 1 end
local function perhaps() return yes() and act or nil end
local function id() return random(3) end
local function at() return Vector3(random(-15, 15), 0, random(-15, 15)) end
local function model() return any { 'Hero', 'Hook', 'Hook', 'Egg' } end
local function found(class)
    local there = SceneObject.FindComponents(class, true)
    return there[random(#there) - 1]
end
local function object() return found(Transform).SceneObject end
local function of(class)
    return setmetatable({}, { __index = function(_, name) return function(...) return found(class)[name](found(class), ...) end end })
end
local town, hall, home, level = of(GameTownSceneControl), of(GameGuildSceneControl), of(GameHomeSceneControl), of(AdventureLevelCtrl)
local isle, numbers, actor, line = of(IsleOfConquestSceneControl), of(TextHPValueCtrl), of(VantorActorCtrl), of(VantorCmtTimeLineCtrl)
local boss, chart, lesson, tale = of(AdvChallengeCtrl), of(GenericMapSceneCtrl), of(TutorialHelper), of(DramaWordPlay)
local bubble, camera = of(BubbleInfo), function() return LuaHelper.GetGameManager():GetGameModule('CameraModule') end
local manager, dialogue, models, shown = LuaHelper.GetResManager(), LuaHelper.GetDialogueMgr(), ShowUIModel.GetInst(), {}
local function addScenes()
    for place, name in ipairs { 'Cave', 'Lake' } do
        SceneSchedulerNative.AddScene(place, name)
        SceneSchedulerNative.SetMainScene(place, name)
    end
end
local function preload()
    local kinds = PoolRootType
    manager:PreloadPrefabListAsync({
        Hero = kinds.ACTOR, Hook = kinds.ACTOR, Egg = kinds.ACTOR, Strike = kinds.SKILL, Chaos = kinds.SKILL, Spark = kinds.SKILL,
    }, act)
end
local function play()
    local skill = any { 'Strike', 'Chaos' }
    VantorBattleEngine.PlayTimeLine(
        skill, found(VantorActorCtrl).SceneObject, found(VantorActorCtrl).SceneObject, PlayTimeLineMode.DEFAULT_MODE, yes(), CameraAnimMode.PLAY
    ).CompleteCallFunc = act
end
addScenes()
preload()

Spared = Needed
Deeds = {
    preload, play, play, play,
    function() town.CreateOwnPlayer(model(), 100, 7, 'Ada', at(), yes(), yes(), 100) end,
    function() town.ReCreateOwnPlayer(model(), 100, 7, 'Ada', yes(), yes(), 100) end,
    function() town.CreateOtherPlayer(model(), 100, id(), 'Ben', at(), yes(), yes(), 100) end,
    function() town.CreatePet(model(), 100, any { 7, id() }, at(), yes()) end,
    function() town.ReCreatePet(model(), 100, any { 7, id() }, yes()) end,
    function() town.RemoveOnePlayer(any { 7, id() }, yes()) end,
    function() town.RemoveAllPlayer() end,
    function() town.CreateNPC(model(), 100, id(), 'Cleo', 100) end,
    function() town.RemoveAllNpc() end,
    function() town.LetNPCPlayAni(id(), any { AnimType.WIN1, AnimType.SPE_IDLE }) end,
    function() town.SetOneNPCHeadWord(id(), 'Hello', random() * 2, yes()) end,
    function() town.SetOwnHeadWord('Hello', random() * 2, yes()) end,
    function() town.OwnPlayerGoto(at()) end,
    function() town.OwnPlayerGotoObj(object()) end,
    function() town.CreateGroundEffect(at()) end,
    function() town.StopOwnPlayerWalk() end,
    function() town.SetCanHideObjShowState(yes(), yes(), yes()) end,
    function() town.SetAllDollShowState(yes()) end,
    function() town.ResetModelShadowCaster() end,
    function() town.TryPlayGoHome(random(), perhaps()) end,
    function() town.EnterTownWithNoAni() end,
    function() town.EnterTownWithLeaveHomeAni(perhaps()) end,
    function() town.Release() end,
    function() town.SetClickObjCallbackLuaFunc({}, act, act, act, act, act) end,
    function() town.SetLoadModelOkFunc(act) end,
    function() town.SetDelayTimeCallback(random(), act) end,
    function() town.SetCDTimeCallback(random(), act) end,
    function() hall.CreateOtherPlayer(model(), 100, id(), 'Dan', at(), yes(), 100, yes()) end,
    function() hall.RemoveOnePlayer(id()) end,
    function() hall.RemoveAllPlayer() end,
    function() hall.OnePlayerGoto(id(), at()) end,
    function() hall.SetOnePlayerHeadWord(id(), 'Hi', random(), yes()) end,
    function() hall.SetSceneObjPos(id(), object().Transform) end,
    function() hall.Release() end,
    function() home.CreateHomePlayer(model(), 100, 7, 'Eve', at()) end,
    function() home.ReleaseObj() end,
    function() home.SetCanHideObjShowState(yes(), yes()) end,
    function() level.InitLevel() end,
    function() level.SetUseSubCamera(yes()) end,
    function() level.CreateOwnPlayer(model(), 100, 7, '', at(), 0, yes(), yes()) end,
    function() level.CreatePet(model(), 100, 3, at(), yes()) end,
    function() level.LoadNode(model(), 100, object().Transform, id(), yes(), yes(), perhaps()) end,
    function() level.NodeChangeModel(model(), 100, id(), perhaps()) end,
    function() level.NodeDie(id(), yes(), perhaps()) end,
    function() level.RemoveNode(id()) end,
    function() level.SetAllNodeObjShowState(yes(), id()) end,
    function() level.LetNpcRandomWalk(id(), at(), 10) end,
    function() level.LetNodeStartMonsterEvent(id()) end,
    function() level.NodeMonsterMoveToPlayer(id()) end,
    function() level.LetOwnPlayerAutoGoTo(at(), perhaps()) end,
    function() level.SetEventRangeFunc(act, act, act) end,
    function() level.SetTapCallbackFunc(act) end,
    function() level.DelayCallLuaFunction(random(), act) end,
    function() level.ResetAll() end,
    function() isle.CreatePlayer(tostring(id()), model(), 1, perhaps()) end,
    function() isle.MovePlayer(tostring(id()), { random(9), 0, random(9), random(9), 0, random(9) }, perhaps()) end,
    function() isle.PlayPlayerAnime(id(), AnimType.WALK, yes()) end,
    function() isle.ShowPlayerQuickChat(tostring(id()), 'Ho', random()) end,
    function() isle.Clear() end,
    function() IsleOfConquestSceneControl.Lua_RegisterGestureEventHandlers(act, act, act) end,
    function() IsleOfConquestSceneControl.Lua_CameraFollowTarget(object().Transform) end,
    function() numbers.SetPoolItemData() end,
    function() numbers.DisplayTextDamage(5, object()) end,
    function() numbers.DisplayTexAbsorb('a', object()) end,
    function() numbers.DisplayTexSkillDescribe('b', object()) end,
    function() TutorialNav.Instance:SetTarget('Ahead', object().Transform) end,
    function() TutorialNav.Instance.Distance = random() + 0.3 end,
    function() TutorialNav.Instance:Hide() end,
    function() VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(id(), id(), random(9), 0, random(9), 1, 0, model(), 100) end,
    function() actor.PlayAnim(random(0, 38)) end,
    function() actor.Die(any { 'Spark', '' }) end,
    function() actor.Hurt() end,
    function() actor.Release() end,
    function() actor.PlayEffect('Spark', random(0, 29), yes(), random()) end,
    function() actor.Show(yes()) end,
    function() actor.SetReleaseFunc(act) end,
    function() found(VantorActorCtrl).m_kAnimCtrl = nil end,
    function() line.UpdateFrame() end,
    function() line.Stop(yes()) end,
    function() line.Show(yes()) end,
    function() found(VantorCmtTimeLineCtrl).TimeLines = {} end,
    function() found(VantorCmtTimeLineCtrl).CompleteCallFunc = act end,
    function() VantorBattleEngine.Pause(yes()) end,
    function() VantorBattleEngine.StopAllTimeLine() end,
    function() VantorBattleEngine.Clear() end,
    function() VantorBattleEngine.Release() end,
    function() LuaHelper.GetGameManager():GetGameModule(any { 'TimelineModule', 'CameraModule' }):OnScaledFixedUpdate(2 ^ 40) end,
    function() camera():CreateBlackCamera() end,
    function() camera():ShowBlackCamera(yes()) end,
    function() shown[random(5)] = models:CreateUIModel(id(), model(), 100, 0, 0, object().Transform) end,
    function() shown[random(5)] = models:CreateUIModelRT(id(), model(), yes(), 100, at(), at(), nil, 64, 64, nil, yes(), perhaps()) end,
    function() models:RemoveModelDoll(shown[random(5)]) end,
    function() models:ModelPlayAnimation(shown[random(5)], random(0, 37)) end,
    function() models:ClearAllModeDoll() end,
    function() models:IsSetCustomCtrlModel(1, yes()) end,
    function() ShowCharacterModel.GetInst():ShowPlayerModel(model(), 100, 'x', object().Transform) end,
    function() ShowCharacterModel.GetInst():HidePlayerModel() end,
    function() dialogue:PlayStage(random(5)) end,
    function() dialogue:OnReset() end,
    function() found(DialogueAction):DialogueFireEvent(random(0, 3), random(0, 3)) end,
    function() SceneSchedulerNative.Goto(random(2), perhaps(), perhaps(), perhaps(), 0.2) end,
    function() SceneSchedulerNative.ClearScene() addScenes() end,
    function() SceneSchedulerNative.ClearScene(id()) end,
    function() object():AddComponent(BubbleInfo):SetText('a', 'b') end,
    function() bubble.Release3DUI(yes()) end,
    function() bubble.Create3DUIByCustomPrefab('x', model(), yes(), perhaps()) end,
    function() found(BubbleInfo).LoadUIObjCompleteCall = act end,
    function() BubbleInfo.ReleaseAllSubNode() end,
    function() BubbleInfo.SetUICanvas3DObjShow(yes()) end,
    function() object().Transform:SetParent(SceneObject.Find('3DGUIRoot', true).Transform) end,
    function() object():AddComponent(any { AdventureMapCtrl, LerpMoveCamera, AreaEffectConfigObj, NodeRange, DelayTimeRemove }) end,
    function() boss.Focus(1, yes()) end,
    function() boss.Back() end,
    function() boss.Reset() end,
    function() found(AdvChallengeCtrl).EnableCtrl, found(AdvChallengeCtrl).TapAction = yes(), act end,
    function() found(AdventureMapCtrl):InitCallback(act, {}) end,
    function() found(LerpMoveCamera).OnMoveFinished, found(LerpMoveCamera).OnPanFinished = act, act end,
    function() found(GenericMapSceneCtrl).CameraCtrl = yes() and found(GenericMapSceneCtrl).CameraCtrl or MapCameraCtrl() end,
    function() chart.SetRayActions(act, act) end,
    function() found(GenericMapSceneCtrl).CameraCtrl:Begin() end,
    function() found(GenericMapSceneCtrl).CameraCtrl:End() end,
    function() found(GenericMapSceneCtrl).CameraCtrl:CameraFollowTarget(object().Transform) end,
    function() found(GenericMapSceneCtrl).CameraCtrl:MoveCameraOffset(at(), random() / 4, act) end,
    function() found(ClickHandCard).OnPointerClickFun, found(ClickHandCard).OnPointerEnterFun = act, act end,
    function() found(DragHandCard).DragBeginFun, found(DragHandCard).DragEndFun, found(DragHandCard).OnDragStay = act, act, act end,
    function() found(DragHandCard):SetParent(found(RectTransform)) found(DragHandCard).isSelf = yes() end,
    function() found(DropHandCard).GetDropFun, found(DropHandCard).OnPointerExitFun = act, act end,
    function() found(TutorialHelper).FindAction, found(TutorialHelper).EventAction, found(TutorialHelper).AnyClickAction = act, act, act end,
    function() lesson.FindGameObject(any { 'Glow', 'Hook', 'Ada' }, random() / 4, random(), yes()) end,
    function() lesson.SetTarget(found(RectTransform), yes()) lesson.ArrowFollow(random(0, 7)) end,
    function() lesson.ForwardEvent(object()) end,
    function() lesson.CoypBatch({ 'Glow', 'Ahead' }, object().Transform) end,
    function() lesson.Wait(random() / 4, act) end,
    function() found(DramaWordPlay).onPlayFinishedLua = act tale.PlayDrama('Once', 100) end,
    function() tale.ShowAllText() end,
    function() found(NodeRange):SetRangeLength(random(-1, 5), 2, 2) end,
    function() found(DelayTimeRemove):SetDelayCallBackById(random() / 4, act, id()) end,
    function()
        local tween = any { Motiva.uTweenScale, Motiva.uTweenLocalPosition, Motiva.uTweenPosition }.Begin(object(), at(), at(), random() - 0.3)
        tween.onUpdate, tween.onActionWhenFinished, tween.onFinished = perhaps(), act, act
        tween.eventReceiver, tween.callWhenFinished = object(), any { 'PlayForward', 'Toggle', 'ResetToBeginning' }
    end,
    function() found(Motiva.uTweener):Play(yes(), yes()) end,
    function() ShadowProjector.AddShadowCasterList(object(), yes(), yes()) end,
    function() ShadowProjector.RemoveAllShadowCasterList() end,
}
EventManager = { OnGlobalEvent = act }
Battle = { ShowPelokin = act }
GL_DialogueCtrl = { OnStartCallBack = act, OnEndCallBack = act, OnCloseUICallBack = act }
EnterGame = { Enter = act }
)lua";

// A new object of this class is made for each test, so the world is built anew in the constructor.
// Build is kept apart from it because the test calls it again later, when the scripts may have
// destroyed or changed much of what it made.
class HostilePlaces : public HubTest {
protected:
    // Static because its result is an argument for the base constructor, at a time when no part of
    // this object exists yet.
    static std::map<std::string, std::string> Files() {
        std::map<std::string, std::string> files = FilesOfPlaces();
        // Merging moves over only the entries whose path is not taken yet. If both maps describe
        // the same path, the text from FilesOfPlaces stays and the other one goes away with the
        // temporary map. Swapping the two maps would turn that precedence round.
        files.merge(FilesOfBubbles());
        return files;
    }
    // The order in the body matters: the pool first, then the list of names, then the world, and
    // the look at the errors last, when the loop has had its turns in Build.
    HostilePlaces() : HubTest(Files()) {
        // The base constructor has already received the files, so the prefab can be loaded here by
        // its bare name, which has to agree with the entry "resources/Ui_Arrow_02.lua". The pool
        // is registered under that same name. The module is reached through a single shared
        // instance, so the pool does not belong to this fixture object.
        PoolModule::Instance().CreatePool(
            "Ui_Arrow_02", Resources::Load<SceneObject>("Ui_Arrow_02"), 0, false, PoolRoots::GetPSRoot(), nullptr);
        // Records the names of what exists before Build, as a set: Needed[name] = true, so objects
        // with the same name share one entry. The deeds chunk later hands this table on as Spared.
        // Names that Build brings in for the first time stay out of it, and would get in if the
        // two steps were swapped. The list from FindComponents counts from zero, so with three
        // transforms the loop visits 0, 1 and 2, and with none it does not run and Needed stays
        // empty.
        Run("local all = SceneObject.FindComponents(Transform, true) Needed = {} for i = 0, #all - 1 do Needed[all[i].Name] = true end");
        Build();
        // Here, before any random deed, the log must still be free of errors; a mistake in one of
        // the descriptions shows up at this point instead of being lost among the errors that the
        // storm provokes. It has to be an EXPECT, because the ASSERT macros return from the
        // function and cannot be used in a constructor.
        EXPECT_THAT(Errors(), IsEmpty());
    }
    // Sets up the world or replaces a ruined one. It is used both by the constructor and between
    // rounds, so it must not rely on anything that an earlier call has left behind.
    void Build() {
        // Loading is additive and would put a second World next to the first one, with each name
        // there twice, so the old one has to go first.
        Scenes::Unload("World");
        Scenes::LoadAdditive("World");
        // The World itself has no TextHPValueCtrl, so the deeds that display numbers depend on
        // this prefab being copied into the scene. The copy is made in the callback, when the
        // prefab has been loaded, and is given the plain name 'Texts', which is also one of the
        // names in the storm's list.
        Run("VantorFramework.ResourceManager.LoadPrefabAsync('Texts', function(made) SceneObject.Copy(made).Name = 'Texts' end)");
        // The prefab above is requested asynchronously, so the loop gets a few turns for the
        // callback to come and for the new objects to start up before anyone uses or checks them.
        Loop.Run(3);
    }
};

}  // namespace

// Fails if an exception comes out of the storm or if Lua cannot compute any more at the end. What
// the places look like afterwards is not checked, since the deeds may leave them in any state.
TEST_F(HostilePlaces, TheProgramGoesOn) {
    // The finger positions below are drawn modulo 320 and 180, so these two numbers have to change
    // together with those.
    Screen::SetResolution(320, 180);
    // Apart from "Hero", the names are those that FilesOfPlaces gives to objects, or to scenes in
    // the case of "Cave" and "Lake". The storm stays alive until the end of the test, as each
    // round calls it.
    const ScriptStorm storm(
        *State, {}, 20,
        {"Hero", "Egg", "Hook", "Body", "Strike", "Chaos", "Ahead", "Spark", "Ui_Arrow_02", "Number", "Texts", "Fountain", "Cave", "Lake"});
    // This chunk does work at once: it adds the two scenes and starts the preload, and only then
    // fills Deeds. It copies Meddle and the component classes into locals and closures, so these
    // have to exist by now, and a global replaced later does not change those copies. It also
    // reads Needed, which the constructor made. Calls through its helper "of" choose a component
    // twice, once to look up the method and once to call it on, so both may be different objects
    // of the class. As play is listed three times, it takes up three places in Deeds.
    State->DoString(DeedsOfPlaces);
    // Seed 1 is used unless the setting names another one. This generator decides on the finger
    // events and the loop turns; the deeds written in Lua draw from math.random instead.
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // Counts down, which the rebuild below relies on. Zero or a negative number of rounds skips
    // the loop, and only the last check remains.
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 80); round > 0; --round) {
        // An exception ends the test at once, as later rounds would say little about the cause.
        // The message is put together only in case of failure, and then asks Lua for its global
        // variable last.
        ASSERT_NO_THROW(storm.Call(10)) << Run("return last");
        // Drawn even in rounds that don't use it. Each round so takes exactly four numbers from
        // the generator, two here, one for the kind of event and one for the loop turns, and a
        // seed gives the same input in a given round whatever happened before. The remainders stay
        // on the screen: 1000 would give 40 across or 100 along the other side.
        const Vector2 place(static_cast<float>(random() % 320), static_cast<float>(random() % 180));
        // Three of eight outcomes touch the screen, the other five leave the finger as it is.
        // Nobody keeps track of whether finger 0 is down, so a move or a release may come without
        // a press, and two presses may follow each other.
        switch (random() % 8) {
        case 0: InputFeed::FingerDown(0, place); break;
        case 1: InputFeed::FingerMove(0, place); break;
        case 2: InputFeed::FingerUp(0); break;
        default: break;
        }
        // One to three turns, for example 5 % 3 + 1 = 3. At least one is needed for the program to
        // take in the finger event and go on with what the deeds have started; the varying number
        // lets the next calls fall into different stages of that work.
        Loop.Run(1 + static_cast<int>(random() % 3));
        // Gives the deeds something to work on again after much has been destroyed. With 80 rounds
        // this happens eight times, in rounds 80, 70 and so on down to 10, so the first time is
        // right in the first round, and the last nine rounds go on with what is there.
        if (round % 10 == 0)
            Build();
        // Errors in the log are expected here and are not judged, so they are dropped after each
        // round instead of piling up over the whole run.
        Logged.clear();
    }
    // Uses nothing but two literal numbers, no global name or function that a script could have
    // replaced, so a wrong answer means that the Lua state itself no longer works.
    EXPECT_EQ(Run("return 1 + 1"), "2");
}
