#pragma once

#include "engine/math/Color.h"
#include "engine/object/Behaviour.h"

#include <vector>

class Image;
class Slider;
template <class T> class Class;

// Colours an image by the value of the slider on its object: a health bar that goes from green to red.
class uSliderColors final : public Behaviour {
public:
    void OnValueChanged(float value);

    void OnStarted() override;

private:
    static const Class<uSliderColors> s_Class;

    Ref<Image> target;
    std::vector<Color> colors{{1, 0, 0, 1}, {1, 235 / 255.0f, 4 / 255.0f, 1}, {0, 1, 0, 1}};
    Ref<Slider> cachedSlider;
};
