#pragma once

#include "engine/model/AnimationState.h"
#include "engine/model/ClipPlayer.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Plays clips on its object and what is below it: one after the other with cross-fades, or several layers at once.
//
// Starting and stopping takes effect at once, also while the component is switched off or its object inactive; time only
// goes on while both are on.
class Animation : public ClipPlayer {
public:
    using StatePointer = std::shared_ptr<AnimationState>;

    // In the order in which they were stored or added.
    const std::vector<StatePointer>& States() const { return m_States; }
    AnimationState* GetState(std::string_view name) const;  // none when there is no such clip, here and below
    AnimationClip* GetClip(std::string_view name) const;
    // A clip that has the name already gives way.
    void AddClip(AnimationClip* clip, std::string_view name);
    // Stops it; the pose stays.
    void RemoveClip(std::string_view name);
    // What plays when no name is given: the first one unless another is set.
    AnimationClip* DefaultClip() const;
    void SetDefaultClip(AnimationClip* clip);

    // At once and with full weight, from the state's present time; others of its layer stop. False when there is no such
    // clip.
    bool Play();
    bool Play(std::string_view name);
    // It comes in and the others of its layer go out within these seconds. One that plays already goes on.
    bool CrossFade(std::string_view name, float seconds);
    // The same once nothing else plays any more.
    bool CrossFadeQueued(std::string_view name, float seconds);

    // The model keeps its pose. Only a time that was set since the last animation step survives.
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    void Rewind(std::string_view name);
    // All on this object and below it: as when they were made, at once, with what plays automatically or nothing. For copies that
    // were used before, which would go on from where they were.
    static void BeginAnew(const SceneObject& object);

    bool IsPlaying() const { return !m_Playing.empty(); }
    bool IsPlaying(std::string_view name) const;  // also while it fades out

    void OnCreated() override;

protected:
    void Advance(float deltaTime) override;

private:
    static const Class<Animation> s_Class;

    StatePointer FindState(std::string_view name) const;
    StatePointer FindToPlay(std::string_view name) const;  // with a warning
    void Begin(const StatePointer& state, float weight);
    void End(const StatePointer& state, bool keepsWrittenTime = true);
    void PlayAtOnce(const StatePointer& state);
    void FadeIn(const StatePointer& state, float seconds);
    void ShowPlaying();
    void BeginQueued();

    void TakeStored();
    void MakeStored();
    std::vector<Ref<AnimationClip>> m_StoredClips;
    std::vector<std::string> m_StoredNames;  // where they differ from the clips' own
    Use<AnimationClip> m_DefaultClip;
    bool m_PlaysAutomatically = false;

    struct Waiting {
        StatePointer State;
        float Seconds;
    };
    std::vector<StatePointer> m_States;
    std::vector<StatePointer> m_Playing;
    std::vector<Waiting> m_Queue;
};
