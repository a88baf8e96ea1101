#include "client/audio/PlaySoundID.h"

#include "client/audio/AudioManager.h"
#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void PlaySoundID::OnStarted() {
    // The Keep lets the sound play even when the click has destroyed this component with its panel.
    const auto play = [self = Keep(this)](auto...) { self->PlayClickSound(nullptr); };
    if (auto* const button = GetSceneObject().GetComponent<Button>())
        button->OnClick.Add({nullptr, play});
    else if (auto* const toggle = GetSceneObject().GetComponent<Toggle>())
        toggle->OnValueChanged.Add({nullptr, play});
}

void PlaySoundID::PlayClickSound(SceneObject*) { AudioManager::PlayEffect(soundID); }

const Class<PlaySoundID> PlaySoundID::s_Class("PlaySoundID", [](Builder<PlaySoundID>& c) {
    c.Base<Behaviour>();
    c.Saved("soundID", &PlaySoundID::soundID);
});
