#include "engine/object/Layers.h"

#include <iterator>

namespace {

constexpr std::string_view Names[] = {
    "Default",
    "",
    "IgnoredByRays",      // Physics::Raycast misses these objects, unless it gets a mask with this layer
    "",
    "Water",              // left out of the pictures that a MirrorReflection draws
    "UI",                 // the screens: their camera draws this layer and UI2
    "",
    "",
    "UI2",                // characters that ShowUIModel shows on side 2 of a screen: each side has a light of its own
    "UIRT",               // characters that are drawn into a RenderTexture, which a screen shows
    "Character",
    "ShadowCaster",
    "ShadowReceive",
    "EffectSkill",
    "Bubble3DUI",
    "SceneObstacle",      // in battles, fingers can't move the camera behind colliders in this layer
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
