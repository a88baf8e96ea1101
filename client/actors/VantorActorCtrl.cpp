/*
 * Runs a character through its life between two stays in a pool: its clips, voice, effects and the
 * way it is drawn. Initialize with the two ids readies it, and Hurt and Die start a clip and leave
 * what follows to timers. UpdateReleaseTimer moves these timers on, until OnDieEnd releases the
 * character. Release sends the effects that hang on it back first and drops the timers, so that
 * nothing of one life reaches into the next. Pause stops both clips and timers, PauseAnime the
 * clips only.
 */
#include "client/actors/VantorActorCtrl.h"

#include "client/actors/EffectSpawner.h"
#include "client/scripting/UtilityHelp.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/draw/Renderer.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"

#include <iterator>
#include <utility>

namespace {

// By RootType.
constexpr const char* RootNames[] = {
    "Root",       "Body",       "Shadow",     "SAlarm",     "Bip01 Spine1", "Socket_Cast", "Socket_Head", "Socket_001",
    "Socket_002", "Socket_003", "Socket_004", "Socket_005", "Socket_006",   "Socket_007",  "Socket_008",  "Socket_009",
    "Socket_010", "Socket_011", "Socket_012", "Socket_013", "Socket_014",   "Socket_015",  "Socket_016",  "Socket_017",
    "Socket_018", "Socket_019", "Socket_020", "Name_01",    "RootBuff",     "Collider",
};

constexpr float DeathEffectSeconds = 15;

}  // namespace

// Makes the animation controller when it is first needed, so Hurt, Die and the pauses also work on
// a character that Initialize hasn't readied yet.
AnimationCtrl& VantorActorCtrl::Player() {
    if (!m_kAnimCtrl) {
        m_kAnimCtrl = std::make_shared<AnimationCtrl>(*this);
        m_kAnimCtrl->SetAnimNames();
    }
    return *m_kAnimCtrl;
}

void VantorActorCtrl::Initialize(int formationId, int forceId) {
    // This overload only marks the character as in use; the steps below do the rest.
    Initialize(false);
    ClearTimers();  // Hurt or Die may have been called in the pool
    ForceID = forceId;
    FormationID = formationId;
    if (!m_kAnimCtrl)
        m_kAnimCtrl = std::make_shared<AnimationCtrl>(*this);
    m_kAnimCtrl->SetAnimNames();
    m_bPause = m_bAnimPaused = false;  // else a character that was released in a pause would stay paused, and never die
    m_kAnimCtrl->Pause(false);
    m_kAnimCtrl->Stop();
    // The idle clip fades in from the present pose, so that mustn't be the template's or that of a death.
    if (m_kAnimCtrl->GetAnimLength(AnimType::IDLE) > 0)
        Sample(AnimType::IDLE, 0);
    m_kAnimCtrl->CallAnim(AnimType::IDLE);
    // A voice that was found is kept for later lives; without one, each Initialize searches again.
    if (!m_kAudioCtrl)
        FindVoice();
    // Show works out its heights from this position, so the character has to stand in its place
    // before Initialize is called.
    m_kOriginPos = GetTransform().Position();
    m_bShow = true;  // the battle may have taken it back while it was hidden
    m_bDead = false;
    // The result isn't needed. The call fills the cache, and a model without a body is logged now
    // instead of at its first effect.
    GetRoot(RootType::BODY);
}

void VantorActorCtrl::FindVoice() {
    m_kAudioCtrl = GetSceneObject().GetComponent<AudioCtrl>();
    if (!m_kAudioCtrl)
        return;
    try {
        // Only a KeyError is caught here. The controller stays set after it, so the next
        // Initialize doesn't try again.
        m_kAudioCtrl->InitAudio();
    } catch (const KeyError& error) {
        LogException(error, "in the voice of " + Name());  // else the new character would stay in the scene, and the caller never get it
    }
}

void VantorActorCtrl::Release() {
    // Releases effects that hang on the character: in its pool, they would be missing from their own.
    std::vector<Ref<PoolCtrl>> guests;
    // The search includes inactive objects, and also finds the character itself, which is a
    // PoolCtrl too and is left out by the next line.
    for (Component* const component : GetSceneObject().GetComponentsInChildren(Class<PoolCtrl>::Info(), true))
        if (&component->GetSceneObject() != &GetSceneObject())
            guests.emplace_back(static_cast<PoolCtrl*>(component));
    // The guests are gathered first, because releasing them can change the tree that was searched.
    // An earlier release may already have ended a later guest, so each is tested again just before
    // its turn.
    for (const Ref<PoolCtrl>& guest : guests)
        if (guest && guest->IsInitialized())
            guest->Release();

    PoolCtrl::Release();
    // A timer left from Hurt or Die would otherwise go off in the character's next life.
    ClearTimers();
    m_bShow = true;
    // The callback is taken out of the field before it runs, so it runs once, even if it leads to
    // another Release.
    std::exchange(m_OnReleased, {})();
}

// Both conditions are needed: a character that is active but not yet initialized doesn't count as
// lying in the pool, nor does one in use that is merely switched off.
bool VantorActorCtrl::IsInPool() const { return !IsInitialized() && !GetSceneObject().IsActive(); }

void VantorActorCtrl::ClearTimers() {
    // Die does nothing while this is set, so it has to be cleared for the character to be able to
    // die again.
    m_IsFalling = false;
    m_kAnimTimers.Clear();
    m_kEventTimers.Clear();
}

SceneObject* VantorActorCtrl::GetRoot(RootType type) {
    // Scripts can pass numbers that RootType doesn't have. There are 30 names, so 0 to 29 are
    // valid.
    const int index = static_cast<int>(type);
    if (index < 0 || index >= static_cast<int>(std::size(RootNames)))
        throw RangeError("Characters have no place " + ToText(index) + ".");
    // The entry is made before the search, and stays even if nothing is found. A missing place is
    // thus searched for and logged once, and later calls return null at once.
    const auto [place, isNew] = m_kRootCache.try_emplace(type);
    if (isNew) {
        const char* const name = RootNames[index];
        SceneObject* found = GetSceneObject().FindChild(name);
        if (!found)
            found = UtilityHelp::FindObjectInChildren(&GetTransform(), name);
        if (!found)
            Log::Error("[GetRoot]no this node On Actor:" + Name() + ",node:" + name);
        place->second = found;
    }
    return place->second.Get();
}

void VantorActorCtrl::PauseAnime(bool pause) {
    m_bAnimPaused = pause;
    Player().Pause(pause);
}

void VantorActorCtrl::Pause(bool pause) {
    m_bPause = pause;
    // Clips that PauseAnime has stopped stay stopped when the battle goes on: after
    // PauseAnime(true), Pause(false) only lets the timers run again.
    if (!m_bAnimPaused)
        Player().Pause(pause);
}

void VantorActorCtrl::Hurt() {
    AnimationCtrl& player = Player();
    player.Stop(AnimType::IDLE);
    // Stopping the clip first lets a second hit begin it anew.
    player.Stop(AnimType::HURT);
    player.CallAnim(AnimType::HURT);
    // The timer of the former hit would cut the new clip short. With a clip of 1 second and a
    // second hit after 0.6, idle returns at 1.6 and not at 1.
    if (m_kHurtTimer)
        m_kAnimTimers.Clear(m_kHurtTimer);
    m_kHurtTimer = m_kAnimTimers.Wait(player.GetAnimLength(AnimType::HURT), {this, &VantorActorCtrl::OnHurtEnd});
}

void VantorActorCtrl::OnHurtEnd() { Player().CallAnim(AnimType::IDLE); }

void VantorActorCtrl::Die(const std::string& effect) {
    // The character is then released at once, without clip or effect.
    if (IsInitialized() && !GetSceneObject().IsActiveInHierarchy())
        return OnDieEnd();  // on an inactive object, the death clip would never end
    AnimationCtrl& player = Player();
    if (std::exchange(m_IsFalling, true))
        return;  // it is dying already, and would begin again
    player.CallAnim(AnimType::DIE);
    const float length = player.GetAnimLength(AnimType::DIE);
    // The effect starts one second before the clip ends: with a clip of 3 seconds it comes at 2
    // and the release at 3. A clip of 0.5 seconds has both at 0.5. The effect isn't attached, so
    // the release of the character doesn't take it away, and its name is copied because the
    // caller's string may be gone by then.
    m_kAnimTimers.Wait(length >= 1 ? length - 1 : length, {this, [this, effect] {
                                                               if (!effect.empty())
                                                                   PlayEffect(effect, RootType::BODY, false, DeathEffectSeconds);
                                                           }});
    AddEventTimer({this, &VantorActorCtrl::OnDieEnd}, length);
}

void VantorActorCtrl::AddEventTimer(Timer::EventHandler onEnd, float seconds) {
    const auto timer = std::make_shared<Timer>(0.0f, seconds);
    timer->EventEnd.Add(std::move(onEnd));
    m_kEventTimers.AddTimer(timer);
}

void VantorActorCtrl::OnDieEnd() {
    Release();
    // Stops the timers in UpdateReleaseTimer until Initialize clears it.
    m_bDead = true;
}

bool VantorActorCtrl::UpdateReleaseTimer(float stepSeconds) {
    // While the battle is paused, the time left until the end of a hit or a death stands still.
    // The animation timers go first, so a death effect that is due in the same step as the release
    // still comes before it.
    if (!m_bPause && !m_bDead) {
        m_kAnimTimers.OnUpdate(stepSeconds);
        m_kEventTimers.OnUpdate(stepSeconds);
    }
    return true;
}

PoolCtrl* VantorActorCtrl::PlayEffect(const std::string& effect, RootType place, bool attach, float lifetimeSeconds) {
    SceneObject* root = GetRoot(place);
    // GetRoot has logged the missing place; the effect is then shown at the character's own
    // position.
    if (!root)
        root = &GetSceneObject();
    // Without a parent, CreateEffect ignores useParent, so attach has no effect there and the
    // hanging is done below. As canPause is false, the effect's lifetime runs on while the battle
    // is paused.
    PoolCtrl* const played = EffectSpawner::CreateEffect(effect, nullptr, attach, lifetimeSeconds, false, nullptr);
    if (!played)
        return nullptr;
    played->GetTransform().SetPosition(root->GetTransform().Position());
    if (attach && !IsInPool())
        played->GetSceneObject().SetParent(root);
    // The direction is the character's, not that of the place where the effect appears.
    played->GetTransform().SetForward(GetTransform().Forward());
    // This has to follow CreateEffect, which gives the effect the layers of its template.
    ShowWithIt(played->GetSceneObject());
    return played;
}

bool VantorActorCtrl::IsOnScreen() const {
    const int layer = GetSceneObject().Layer();
    return layer == Layers::UI || layer == Layers::UI2 || layer == Layers::Number("UIRT");
}

void VantorActorCtrl::ShowWithIt(SceneObject& effect) const {
    // In the scene, effects keep the layer and sorting of their template.
    if (!IsOnScreen())
        return;
    effect.SetLayerOfTree(GetSceneObject().Layer());
    for (Component* const component : effect.GetComponentsInChildren(Class<Renderer>::Info(), true)) {
        static_cast<Renderer*>(component)->SetSortingLayerName(m_SortingLayer);
        static_cast<Renderer*>(component)->SetSortingOrder(m_SortingOrder);
    }
}

void VantorActorCtrl::Show(bool show) {
    // Without this test, Show(true) on a visible character would pull it back to the height it had
    // at Initialize.
    if (show == m_bShow)
        return;
    m_bShow = show;
    Vector3 position = GetTransform().Position();
    // Hiding lowers the character instead of switching it off, so its clips and timers go on. Only
    // the height is set; x and z keep what they became while it was hidden.
    position.y = show ? m_kOriginPos.y : m_kOriginPos.y - HiddenDepth;
    GetTransform().SetPosition(position);
}

void VantorActorCtrl::OrthoGraphicMode(std::string_view sortingLayer, int sortingOrder) {
    SetRenderMode(true, 4000, sortingLayer, sortingOrder);
}

void VantorActorCtrl::PerspectiveMode() { SetRenderMode(false, 2000, "Default", 0); }

// Undoes the layer of a screen, after which ShowWithIt leaves new effects alone. The materials and
// the sorting stay as they are until PerspectiveMode is called.
void VantorActorCtrl::ReturnToScene() {
    if (SceneObject* const shadow = GetSceneObject().FindChild("Shadow"))
        shadow->SetActive(true);
    GetSceneObject().SetLayerOfTree(Layers::Number("Character"));
}

void VantorActorCtrl::SetRenderMode(bool orthographic, int queue, std::string_view sortingLayer, int sortingOrder) {
    // Kept for ShowWithIt, which gives the same sorting to effects that are played later.
    m_SortingLayer = sortingLayer;
    m_SortingOrder = sortingOrder;
    for (Component* const component : GetSceneObject().GetComponentsInChildren(Class<Renderer>::Info(), true)) {
        Renderer& renderer = *static_cast<Renderer*>(component);
        // The renderer's own materials are changed, since other characters may share the originals
        // and be drawn in the other mode.
        for (Material* const material : renderer.OwnMaterials()) {
            const Shader* const shader = material ? material->GetShader() : nullptr;
            // Only these two shaders get the keyword and the queue; the sorting below is set on
            // every renderer, whatever its materials.
            if (!shader || (shader->Name() != "WenkGame/Character/Standard_Toon_light" &&
                            shader->Name() != "WenkGame/Character/Standard_Toon_Hair_light"))
                continue;
            if (orthographic)
                material->EnableKeyword("_ORTHOGRAPHIC");
            else
                material->DisableKeyword("_ORTHOGRAPHIC");
            material->SetRenderQueue(queue);
        }
        renderer.SetSortingLayerName(sortingLayer);
        renderer.SetSortingOrder(sortingOrder);
    }
}

AudioSource* VantorActorCtrl::PlayVoice(VoiceType voice) { return m_kAudioCtrl ? m_kAudioCtrl->Play(voice) : nullptr; }

AudioSource* VantorActorCtrl::PlayVoice(VoiceType voice, const Vector3& position, bool loop, const VolumeCtrl* ctrl) {
    return m_kAudioCtrl ? m_kAudioCtrl->Play(voice, position, loop, ctrl, false) : nullptr;
}

AudioSource* VantorActorCtrl::RandomPlayVoice(VoiceType a, VoiceType b, const Vector3& position, bool loop, const VolumeCtrl* ctrl) {
    if (!m_kAudioCtrl)
        return nullptr;
    // Decides which voice is tried first; the other is the fallback.
    if (Random::Integer(0, 2) != 0)
        std::swap(a, b);
    AudioSource* const source = m_kAudioCtrl->Play(a, position, loop, ctrl, true);
    // Returns null only if neither voice gives a source.
    return source ? source : m_kAudioCtrl->Play(b, position, loop, ctrl, true);
}

static const Class<RootType> s_RootType("RootType");

const Class<VantorActorCtrl> VantorActorCtrl::s_Class("VantorActorCtrl", [](Builder<VantorActorCtrl>& c) {
    c.Base<PoolCtrl>();
    c.Function("Initialize", Overload<bool>(&VantorActorCtrl::Initialize), Defaults(false));  // only marks the character as in use
    c.Function("Initialize", Overload<int, int>(&VantorActorCtrl::Initialize));
    c.OneErrorText("Initialize");
    c.Function("Release", Overload<>(&VantorActorCtrl::Release));
    c.Function("Release", Overload<float>(&VantorActorCtrl::Release));  // only releases the character if the number is 0
    c.OneErrorText("Release");
    c.Function("GetRoot", &VantorActorCtrl::GetRoot);
    c.Function("PlayAnim", Overload<AnimType>(&VantorActorCtrl::PlayAnim));
    c.Function("PlayAnim", Overload<AnimType, float>(&VantorActorCtrl::PlayAnim));
    c.OneErrorText("PlayAnim");
    c.Function("StopAnim", Overload<>(&VantorActorCtrl::StopAnim));
    c.Function("StopAnim", Overload<AnimType>(&VantorActorCtrl::StopAnim));
    c.OneErrorText("StopAnim");
    c.Function("PauseAnime", &VantorActorCtrl::PauseAnime);
    c.Function("Pause", &VantorActorCtrl::Pause);
    c.Function("IsPlayingAnim", &VantorActorCtrl::IsPlayingAnim);
    c.Function("IsPlayingAnyAnim", &VantorActorCtrl::IsPlayingAnyAnim);
    c.Function("PlaySpeIdle", &VantorActorCtrl::PlaySpeIdle);
    c.Function("Sample", &VantorActorCtrl::Sample);
    c.Function("Hurt", &VantorActorCtrl::Hurt);
    c.Function("Die", &VantorActorCtrl::Die);
    c.Function("IsDie", &VantorActorCtrl::IsDie);  // true once the death clip has ended
    c.Function("PlayEffect", &VantorActorCtrl::PlayEffect);
    c.Function("Show", &VantorActorCtrl::Show);
    c.Function("OrthoGraphicMode", &VantorActorCtrl::OrthoGraphicMode);
    c.Function("PerspectiveMode", &VantorActorCtrl::PerspectiveMode);
    // Scripts get the short forms of these two; those with a position and a volume are for C++
    // callers.
    c.Function("PlayVoice", Overload<VoiceType>(&VantorActorCtrl::PlayVoice));
    c.Function("RandomPlayVoice", Overload<VoiceType, VoiceType>(&VantorActorCtrl::RandomPlayVoice));
    // Empty until Initialize or Player has made the controller.
    c.Variable("m_kAnimCtrl", &VantorActorCtrl::m_kAnimCtrl);
    c.Variable("ForceID", &VantorActorCtrl::ForceID);
    c.Variable("FormationID", &VantorActorCtrl::FormationID);
});
