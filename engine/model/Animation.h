#pragma once

#include "engine/model/AnimationState.h"
#include "engine/model/ClipPlayer.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Plays clips on its object and what is below it: one after the other with cross-fades, or several layers at once.
//
// Clips can also be started and stopped while the component is disabled or its object inactive. Their time only goes on
// while the component is enabled and its object active.
class Animation : public ClipPlayer {
public:
    using StatePointer = std::shared_ptr<AnimationState>;

    // One state for each clip, in the order in which content lists them or scripts add them.
    const std::vector<StatePointer>& States() const { return m_States; }
    AnimationState* GetState(std::string_view name) const;  // GetState and GetClip: null when there is no such clip
    AnimationClip* GetClip(std::string_view name) const;    // returns the clip with this name, or nothing
    // Replaces a clip that already has the name.
    void AddClip(AnimationClip* clip, std::string_view name);
    // Stops the clip first. The model keeps its pose.
    void RemoveClip(std::string_view name);
    // The clip that Play plays when no name is given: the first one unless another is set; null without any clip.
    AnimationClip* DefaultClip() const;
    void SetDefaultClip(AnimationClip* clip);

    // Plays a clip at once and with full weight, from its state's present time. Other clips of its layer stop. Returns
    // false when there is no such clip.
    bool Play();
    bool Play(std::string_view name);
    // Fades the clip in and the others of its layer out within these seconds; for scripts, 0.3 by default. A clip that plays
    // already isn't started again.
    bool CrossFade(std::string_view name, float seconds);
    // Like CrossFade, but begins when no other clip plays any more.
    bool CrossFadeQueued(std::string_view name, float seconds);

    // Stops all clips, or the one that is named. The model keeps its pose. A state's time returns to 0, unless it was
    // set since the last animation step.
    void Stop();
    void Stop(std::string_view name);
    void Rewind();  // sets the time of all clips, or of the one that is named, back to 0
    void Rewind(std::string_view name);
    // Resets all Animations on this object and below it at once, as if they were new: clips that play automatically
    // start, the others stop. Leaves out inactive objects. For copies that are used again, which would otherwise go on
    // from where they were.
    static void BeginAnew(const SceneObject& object);

    bool IsPlaying() const { return !m_Playing.empty(); }  // whether any clip plays
    bool IsPlaying(std::string_view name) const;  // also while it fades out

    void OnCreated() override;

protected:
    void Advance(float deltaTime) override;

private:
    static const Class<Animation> s_Class;

    StatePointer FindState(std::string_view name) const;   // returns the state of the clip with this name, or nothing
    StatePointer FindToPlay(std::string_view name) const;  // null, with a warning, when there is none
    void Begin(const StatePointer& state, float weight);
    void End(const StatePointer& state, bool keepsWrittenTime = true);
    void PlayAtOnce(const StatePointer& state);
    void FadeIn(const StatePointer& state, float seconds);
    void ShowPlaying();
    void BeginQueued();

    void TakeStored();
    void MakeStored();
    std::vector<Ref<AnimationClip>> m_StoredClips;  // played by the names in Names; clips without one there, by their own
    std::vector<std::string> m_StoredNames;         // for Clips, in the same order; may be fewer
    Use<AnimationClip> m_DefaultClip;
    bool m_PlaysAutomatically = false;  // plays DefaultClip without a call of Play

    struct Waiting {
        StatePointer State;
        float Seconds;
    };
    std::vector<StatePointer> m_States;
    std::vector<StatePointer> m_Playing;
    std::vector<Waiting> m_Queue;
};
