#pragma once

#include "engine/controls/Button.h"

#include <vector>

// A button that also changes the sprites of other images with its state, such as an icon on it.
class SpriteButton final : public Button {
public:
    void OnDisabled() override;

protected:
    void OnStateChanged(ControlState state, bool instant) override;

private:
    static const Class<SpriteButton> s_Class;

    struct ButtonState {
        Ref<::Image> Image;
        StateSprites State;

        static const Class<ButtonState> s_Class;
    };

    void ShowSprites(ControlState state) const;

    std::vector<ButtonState> _otherSprites;  // the other images, and their sprites for each state
};
