#include "engine/draw/ShaderTable.h"

// The game's own shaders, beside the engine's few.

namespace {

constexpr ShaderProgram Panel{
    "panel",
#include "client/shaders/panel.glsl"
#include "engine/draw/shaders/flat.glsl"
};
constexpr ShaderProgram Figure{
    "figure",
#include "client/shaders/figure.glsl"
};
constexpr ShaderProgram Surface{
    "surface",
#include "client/shaders/surface.glsl"
};
constexpr ShaderProgram Shadow{
    "shadow",
#include "client/shaders/shadow.glsl"
};
constexpr ShaderProgram Blur{
    "blur",
#include "client/shaders/blur.glsl"
};
constexpr ShaderProgram UnderWater{
    "underwater",
#include "client/shaders/underwater.glsl"
};

using Property = ShaderProperty;
constexpr Vector4 One{1, 1, 1, 1};
const Property MainTex{"_MainTex", Property::White};

// With the keyword "_ORTHOGRAPHIC", characters on panels are drawn in perspective, although the panels' camera is orthographic.
ShaderSource Character(std::string_view name, std::vector<std::string_view> defines) {
    ShaderSource shader = ModelShader(name, {&Figure, std::move(defines)});
    shader.Keywords = {"_ORTHOGRAPHIC"};
    return shader;
}

const ShaderList s_Shaders([]() -> std::vector<ShaderSource> {
    return {
        // Panels
        FlatShader("UI/Gray", {&Panel, {"GRAY"}}),
        // For render textures of a camera. Where it has drawn nothing, they are transparent if "_EnableMask" is 1, else opaque.
        FlatShader("UI/Rendered", {&Panel, {"RENDERED"}, Blend::Premultiplied}, {{"_EnableMask", Property::Number, One}}),
        FlatShader("UI/Emoji", {&Panel, {"EMOJI"}}, {{"_EmojiTex", Property::White}}),
        // Disappears while "_Progress" goes from 0 to 1: from left to right, and earlier where "_MaskTex" is dark.
        FlatShader("UI/Transition", {&Panel, {"TRANSITION"}}, {{"_MaskTex", Property::White}, {"_Progress", Property::Number}}),
        // Ignores depth: solid models in front don't hide what is drawn with this shader.
        FlatShader("UI/Overlay", {.Program = &FlatProgram, .DepthTest = Compare::Always}),

        // People, monsters, cards
        Character("WenkGame/Character/Standard_Toon_light", {"LIT", "TOON", "SOLID"}),
        Character("WenkGame/Character/Standard_Toon_Hair_light", {"LIT", "TOON", "HAIR", "SOLID"}),
        ModelShader("Model/Face", {&Figure, {"LIT", "NORMALMAP", "SOLID"}}, {{"_BumpMap", Property::FlatNormal}}),
        ModelShader("Model/Evolution", {&Figure, {"LIT", "TOON", "EVOLUTION", "SOLID"}},
                    {{"_Progress", Property::Number}, {"_GlowColor", Property::Vector, One}}),
        // Becomes grey while "_Gray" goes from 0 to 1.
        Transparent(ModelShader("Model/Page", {&Figure, {"GRAYABLE"}}, {{"_Gray", Property::Number}})),
        Transparent(ModelShader("Model/Hologram", {&Figure, {"HOLOGRAM"}})),

        // Surfaces that mirror
        {.Name = "Surface/Mirror",
         .Properties = {{"_ReflectionTex", Property::White}, {"_Color", Property::Vector, One}},
         .Passes = {{&Surface}}},
        {.Name = "Surface/Water",
         .Queue = 2900,
         .RenderType = "Transparent",
         .Properties = {{"_ReflectionTex", Property::Black},
                        {"_Color", Property::Vector, {0.1f, 0.35f, 0.45f, 0.9f}},
                        {"_WaveScale", Property::Number, One},
                        {"_EdgeWidth", Property::Number, {0.3f, 0, 0, 0}}},
         .Passes = {{.Program = &Surface, .Defines = {"WATER"}, .Blend = Blend::Alpha, .WritesDepth = false, .ShowsBack = true}},
         .Keywords = {"WATER_EDGEBLEND_ON"}},

        // Shadow/Caster draws the objects that cast shadows, as seen from the light. Shadow/Projector draws the shadows onto the surfaces
        // behind these objects.
        {.Name = "Shadow/Caster", .Passes = {{.Program = &Shadow, .Defines = {"CASTER"}, .ForRenderType = "Opaque"}}},
        {.Name = "Shadow/Projector",
         .Queue = 2400,
         .Properties = {{"_ShadowTex", Property::Black},
                        {"_bulerWidth", Property::Number, One},
                        {"_shadowfactor", Property::Number, {0.338f, 0, 0, 0}}},
         .Passes = {{.Program = &Shadow, .Blend = Blend::Alpha, .WritesDepth = false}}},

        // Image effects
        {.Name = "WenkGame/Efx/RapidBlurEffect",
         .Properties = {MainTex, {"_DownSampleValue", Property::Number}},
         .Passes = {{&Blur, {"BLUR 0"}}, {&Blur, {"BLUR 1"}}, {&Blur, {"BLUR 2"}}}},
        {.Name = "Hidden/UnderWaterFog",
         .Properties = {MainTex,
                        {"_Color", Property::Vector, One},
                        {"_FrustumCornersWS", Property::Matrix},
                        {"_CameraWS", Property::Vector},
                        {"_HeightParams", Property::Vector},
                        {"_DistanceParams", Property::Vector},
                        {"_SceneFogParams", Property::Vector},
                        {"_SceneFogMode", Property::Vector}},
         .Passes = {{&UnderWater}}},
    };
});

}  // namespace
