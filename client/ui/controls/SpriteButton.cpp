/*
 * Lets further images change along with a button. A state change goes to Button first and then to
 * ShowSprites, which sets the override sprite of each listed image to match. Disabling the
 * component takes the same path with the normal state.
 */
#include "client/ui/controls/SpriteButton.h"

#include "engine/object/Class.h"
#include "engine/ui/Image.h"

void SpriteButton::OnStateChanged(ControlState state, bool instant) {
    Button::OnStateChanged(state, instant);
    // The sprites change at once, whatever the value of instant.
    ShowSprites(state);
}

void SpriteButton::OnDisabled() {
    Button::OnDisabled();
    // Comes after the base call, so that the images end up normal even if Button changes the state
    // meanwhile.
    ShowSprites(ControlState::Normal);
}

void SpriteButton::ShowSprites(ControlState state) const {
    for (const ButtonState& other : _otherSprites) {
        // An entry whose image is unset or gone is passed over, and the others still change.
        if (!other.Image)
            continue;
        switch (state) {
        case ControlState::Normal: other.Image->SetOverrideSprite(nullptr); break;
        case ControlState::Highlighted: other.Image->SetOverrideSprite(other.State.Highlighted.Get()); break;
        case ControlState::Pressed: other.Image->SetOverrideSprite(other.State.Pressed.Get()); break;
        case ControlState::Disabled: other.Image->SetOverrideSprite(other.State.Disabled.Get()); break;
        }
    }
}

const Class<SpriteButton> SpriteButton::s_Class("VantorEngine.UI.SpriteButton", [](Builder<SpriteButton>& c) {
    c.Base<Button>();
    c.Saved("_otherSprites", &SpriteButton::_otherSprites);
});
const Class<SpriteButton::ButtonState> SpriteButton::ButtonState::s_Class("VantorEngine.UI.ButtonState", [](Builder<ButtonState>& c) {
    c.Saved("Image", &ButtonState::Image);
    c.Saved("State", &ButtonState::State);  // in a state without a sprite, the image shows its own
});
