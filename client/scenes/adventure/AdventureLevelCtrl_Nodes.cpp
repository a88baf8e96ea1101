// The level's nodes: monsters and people whom the player may meet.
#include "client/scenes/adventure/AdventureLevelCtrl.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/scenes/hub/PlayerMoveController.h"
#include "client/scripting/Util.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/log/Log.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Collider.h"

namespace {

constexpr float StopDistance = 1.5f;
// More than StopDistance, so that a random walk doesn't pick a point at which the node would count
// as arrived without moving.
constexpr float ShortestWalk = 2;

}  // namespace

PlayerMoveController* AdventureLevelCtrl::Find(int node) const {
    // Gives null for an unknown number and also for an entry whose controller is gone, so callers
    // need only one check.
    const auto found = m_NodeMoveCtrlDic.find(node);
    return found == m_NodeMoveCtrlDic.end() ? nullptr : found->second.Get();
}

// --- Coming and going ---

void AdventureLevelCtrl::LoadNode(const std::string& modelName, int scalePercent, const Transform& anchor, int node, bool, bool canWalk,
                                  const NodeLoadedFunc& onLoaded) {
    // Has to come first: insert_or_assign below would replace the entry of a former node, and its
    // doll would stay in the scene with nothing here to remove it by number.
    RemoveNode(node);
    DollControl& doll = *AddDoll(modelName, scalePercent, "Node_" + ToText(node), EventRoot ? &EventRoot->GetTransform() : nullptr,
                                 DollTypeEnum::Npc, canWalk, false, false, anchor.Position(), WhenLoaded(node, onLoaded));
    // The scale of the anchor and the percentage multiply: an anchor of (1, 1, 2) at 150 percent
    // gives (1.5, 1.5, 3).
    doll.SetPosRotScale(anchor.Position(), anchor.LocalRotation(), anchor.LocalScale() * (static_cast<float>(scalePercent) / 100));
    auto* const mover = doll.GetSceneObject().AddComponent<PlayerMoveController>();
    mover->Init();
    mover->PlayerID = node;
    mover->SetPlayerSpeed(NodeMoveSpeed, NodeMoveAcceleration);
    mover->SetStopDistance(StopDistance);
    m_NodeMoveCtrlDic.insert_or_assign(node, mover);
    // Needs the map entry from the line before, since it looks the node up by number and does
    // nothing if it finds none.
    LetNodeCanMove(node);
}

DollControl::LoadOkAction AdventureLevelCtrl::WhenLoaded(int node, const NodeLoadedFunc& onLoaded) {
    // The number and the function are captured by value, because the model may finish loading
    // after the caller's arguments are gone.
    return {this, [node, onLoaded](DollControl* doll) { onLoaded(node, doll->ModelObj(), &doll->GetSceneObject()); }};
}

void AdventureLevelCtrl::NodeChangeModel(const std::string& modelName, int scalePercent, int node, const NodeLoadedFunc& onLoaded) {
    PlayerMoveController* const who = Find(node);
    if (!who)
        return;
    // Only the doll's model is made anew. The map entry and the mover aren't touched here, so the
    // node keeps its speed and its StopMoveFunc.
    if (DollControl* const doll = who->PlayerDoll())
        doll->TryReCreateDoll(modelName, scalePercent, WhenLoaded(node, onLoaded));
    else
        Log::Error(Format("NodeChangeModel Error:controll.PlayerDoll is null,NodePos:{0}", node));
}

void AdventureLevelCtrl::RemoveNode(int node) {
    // Taking the entry out before the removal means that code which runs during RemovePlayer no
    // longer finds the node.
    const auto entry = m_NodeMoveCtrlDic.extract(node);
    if (entry && entry.mapped())
        RemovePlayer(*entry.mapped(), false);
}

void AdventureLevelCtrl::NodeDie(int node, bool dropBox, const Callback<void(int)>& onDead) {
    // From here on the number is free: LoadNode can use it again while the dead node is still
    // seen. For an unknown number, onDead isn't called.
    const auto entry = m_NodeMoveCtrlDic.extract(node);
    if (!entry)
        return;
    if (DollControl* const doll = DollOf(entry.mapped().Get())) {
        // The map no longer holds the node, so this list is what still leads to its actor.
        m_Falling.emplace_back(ActorOf(entry.mapped().Get()));
        // The doll is used again in the next step, so this call must take it off the list of dolls
        // without destroying it.
        RemoveDoll(doll->Name(), false, false);
        doll->Die(dropBox);
    }
    // Also called when the node had no doll, so that scripts waiting for the death can go on.
    onDead(node);
}

// --- What is seen of them ---

void AdventureLevelCtrl::SetNodeShowState(int node, bool show) {
    if (PlayerMoveController* const who = Find(node))
        who->SetShowState(show);
}

void AdventureLevelCtrl::SetAllNodeObjShowState(bool show, int exceptNode) {
    // Loops over a copy, so that nodes may be added or removed during SetShowState without
    // breaking the loop. An exceptNode that no node has leaves none out.
    for (const auto& [node, who] : std::map(m_NodeMoveCtrlDic))
        if (node != exceptNode && who)
            who->SetShowState(show);
}

void AdventureLevelCtrl::SetNodeModelCustomPosRot(int node, const Vector3& position, const Quaternion& rotation, bool stopAgent) {
    DollControl* const doll = DollOf(Find(node));
    if (doll && doll->ModelObj())
        doll->SetPosRot(position, rotation, stopAgent);
}

SceneObject* AdventureLevelCtrl::GetNodeObj(int node) const {
    const PlayerMoveController* const who = Find(node);
    return who ? &who->GetSceneObject() : nullptr;
}

SceneObject* AdventureLevelCtrl::GetNodeModelObj(int node) const {
    const DollControl* const doll = DollOf(Find(node));
    return doll ? doll->ModelObj() : nullptr;
}

VantorActorCtrl* AdventureLevelCtrl::GetNodeActorCtrl(int node) const { return ActorOf(Find(node)); }

void AdventureLevelCtrl::LetNpcFaceToPlayer(int node) const { Face(DollOf(Find(node)), DollOf(m_OwnPlayerMoveCtrl.Get())); }
void AdventureLevelCtrl::LetPlayerFaceToNpc(int node) const { Face(DollOf(m_OwnPlayerMoveCtrl.Get()), DollOf(Find(node))); }

void AdventureLevelCtrl::Face(const DollControl* who, const DollControl* whom) {
    if (who && whom)
        who->GetTransform().LookAt(whom->GetTransform().Position());
}

// --- Where they go ---

void AdventureLevelCtrl::LetNodeStopMove(int node) {
    // LetNodeStopMove, LetNodeCanMove and LetNodeStartMonsterEvent all set this one function, so
    // the latest call wins.
    if (PlayerMoveController* const who = Find(node))
        who->StopMoveFunc = nullptr;
}

void AdventureLevelCtrl::LetNodeCanMove(int node) {
    // Keeps the number and not a pointer: the node is looked up on arrival, and nothing happens if
    // it is gone by then.
    if (PlayerMoveController* const who = Find(node))
        who->StopMoveFunc = {this, [this, node](PlayerMoveController*, Vector3, SceneObject*) { OnNodeStopMove(node); }};
}

void AdventureLevelCtrl::LetNodeStartMonsterEvent(int node) {
    if (PlayerMoveController* const who = Find(node))
        who->StopMoveFunc = {this, [this, node](PlayerMoveController*, Vector3, SceneObject*) { CallNodeStartMonsterEvent(node); }};
}

// In half of all cases, the node plays its second idle clip once before it stands still.
void AdventureLevelCtrl::OnNodeStopMove(int node) const {
    constexpr float FadeSeconds = 0.12f;
    VantorActorCtrl* const actor = GetNodeActorCtrl(node);
    if (!actor)
        return;
    // The numbers 0 to 9 are ten of the twenty below 20, hence the half.
    if (Random::Integer(0, 20) <= 9)
        actor->PlayAnim(AnimType::IDLE2, FadeSeconds);
    actor->PlayAnim(AnimType::IDLE, FadeSeconds);
}

void AdventureLevelCtrl::CallNodeStartMonsterEvent(int node) const {
    const SceneObject* const model = GetNodeModelObj(node);
    // Passes the collider's own object, which may be a child of the model, because onEnter gets
    // such objects when the player really comes near.
    if (const auto* const range = model ? model->GetComponentInChildren<Collider>() : nullptr)
        m_EventRangeEnterFunc(&range->GetSceneObject());
}

bool AdventureLevelCtrl::NodeMonsterMoveToPlayer(int node, bool& arrived) {
    arrived = false;
    // The player must have been created, since PlayerMoveObj is dereferenced here. The walk goes
    // to the player's present place and doesn't follow them.
    if (PlayerMoveController* const who = Find(node))
        return who->GotoTargetObj(*PlayerMoveObj, false, &arrived);
    Log::Error(Format("NodeMonsterMoveToPlayer can't find {0}", node));
    return false;
}

void AdventureLevelCtrl::LetNpcRandomWalk(int node, const Vector3& centre, float range) {
    PlayerMoveController* const who = Find(node);
    if (!who)
        return;
    for (int i = 0; i < Tries; ++i) {
        Vector3 point;
        RandomPoint(centre, range, point);
        // GotoTarget stands last because it starts the walk, so it must only see points that
        // passed both distance checks. RandomPoint's result can be ignored: if it finds no ground,
        // the point is the centre, which is a valid goal for a node more than 2 units away. With a
        // range of 0, no point passes.
        if (!(Distance(point, centre) < range) || !(Distance(point, who->GetTransform().Position()) > ShortestWalk) ||
            !who->GotoTarget(point, false))
            continue;
        const DollControl* const doll = who->PlayerDoll();
        // Scripts are told the agent's destination instead of the drawn point, since that is where
        // the node is heading.
        if (const NavMeshAgent* const agent = doll ? doll->NavAgent() : nullptr)
            Util::CallMethod("EventManager", "OnGlobalEvent", "AdventureNpcRandomWalkTargetPos", node, agent->Destination());
        return;
    }
}

bool AdventureLevelCtrl::RandomPoint(const Vector3& centre, float range, Vector3& point) const {
    const auto ground = FindGround([&] {
        // Half the range is the radius: for a range of 10, the offset is at most 5 units long. The
        // circle's y becomes the z of the ground plane, and the height of the centre is kept.
        const Vector2 offset = Random::InsideUnitCircle() * (range / 2);
        return centre + Vector3(offset.x, 0, offset.y);
    });
    point = ground.value_or(centre);
    return ground.has_value();
}

void AdventureLevelCtrl::SetEventRangeFunc(const Callback<void(SceneObject*)>& onEnter, const Callback<void(SceneObject*)>& onExit,
                                           const Callback<void(SceneObject*, bool)>& onStay) {
    // The functions are read when an event happens, so nodes that were set up by
    // LetNodeStartMonsterEvent earlier call the new onEnter.
    m_EventRangeEnterFunc = onEnter;
    m_EventRangeExitFunc = onExit;
    m_EventRangeStayFunc = onStay;
}
