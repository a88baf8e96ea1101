#include "engine/object/Layers.h"

#include <iterator>

namespace {

constexpr std::string_view Names[] = {
    "Default",
    "",
    "IgnoredByRays",      // taps and rays miss it, unless they ask for this layer
    "",
    "Water",              // isn't seen in its own mirror image
    "UI",                 // what the camera of the screens draws
    "",
    "",
    "UI2",                // characters on the other side of a screen
    "UIRT",               // characters whose picture a screen shows
    "Character",
    "ShadowCaster",
    "ShadowReceive",
    "EffectSkill",
    "Bubble3DUI",
    "SceneObstacle",      // the battle's camera stays in front of these
    "",
    "MapObjects",
};

}  // namespace

int Layers::Number(std::string_view name) {
    if (!name.empty())
        for (std::size_t number = 0; number < std::size(Names); ++number)
            if (Names[number] == name)
                return static_cast<int>(number);
    return -1;
}

std::string_view Layers::Name(int number) {
    return number >= 0 && number < static_cast<int>(std::size(Names)) ? Names[number] : std::string_view();
}

std::uint32_t Layers::MaskOfNames(std::initializer_list<std::string_view> names) {
    std::uint32_t mask = 0;
    for (std::string_view name : names)
        if (const int number = Number(name); number >= 0)
            mask |= BitOf(number);
    return mask;
}
