#include "engine/draw/ShaderTable.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::pair<std::string_view, std::string_view> Programs[] = {
    {"flat",
#include "engine/draw/shaders/flat.glsl"
    },
    {"image",
#include "engine/draw/shaders/image.glsl"
    },
    {"model",
#include "engine/draw/shaders/model.glsl"
    },
    {"projector",
#include "engine/draw/shaders/projector.glsl"
    },
    {"sky",
#include "engine/draw/shaders/sky.glsl"
    },
    {"surface",
#include "engine/draw/shaders/surface.glsl"
    },
};

using Property = ShaderProperty;
constexpr Vector4 One{1, 1, 1, 1};
const Property MainTex{"_MainTex", Property::White};
const Property Tint{"_Color", Property::Vector, One};

std::vector<Property> With(std::vector<Property> properties, std::initializer_list<Property> more) {
    properties.insert(properties.end(), more);
    return properties;
}

// What everything has that lies in panels: it can be kept inside areas that were marked in the stencil buffer.
const std::vector<Property> Flat{
    MainTex,
    Tint,
    {"_Stencil", Property::Number, {0, 0, 0, 0}},
    {"_StencilComp", Property::Number, {8, 0, 0, 0}},
    {"_StencilOp", Property::Number, {0, 0, 0, 0}},
    {"_StencilReadMask", Property::Number, {255, 0, 0, 0}},
    {"_StencilWriteMask", Property::Number, {255, 0, 0, 0}},
};

// Tests depth but writes none: a model in front of its panel stays in front.
ShaderPass Panel(std::string_view defines, Blend blend = Blend::Alpha) {
    return {.Program = "flat", .Defines = defines, .Blend = blend, .WritesDepth = false, .ShowsBack = true};
}

ShaderSource Interface(std::string_view name, std::string_view defines, std::initializer_list<Property> more = {},
                       Blend blend = Blend::Alpha) {
    return {.Name = name, .Queue = 3000, .RenderType = "Transparent", .Properties = With(Flat, more),
            .Passes = {Panel(defines, blend)}, .Keywords = {}};
}

ShaderSource Model(std::string_view name, std::string_view defines, std::initializer_list<Property> more = {}) {
    return {.Name = name, .Properties = With({MainTex, Tint}, more),
            .Passes = {{.Program = "model", .Defines = defines}}, .Keywords = {}};
}

std::vector<ShaderSource> MakeAll() {
    std::vector<ShaderSource> all{
        // User interface and sprites
        Interface("UI/Default", ""),
        Interface("UI/Gray", "GRAY"),
        Interface("UI/Rendered", "RENDERED", {{"_EnableMask", Property::Number, One}}, Blend::Premultiplied),
        Interface("UI/Emoji", "EMOJI", {{"_EmojiTex", Property::White}}),
        Interface("UI/Transition", "TRANSITION", {{"_MaskTex", Property::White}, {"_Progress", Property::Number}}),
        Interface("UI/Overlay", ""),
        Interface("UI/Mask", "MASK"),
        Interface("Sprite/Default", ""),

        // Particles, trails, planes that fade
        Interface("Effect/Alpha", "TINTED", {{"_TintColor", Property::Vector, One}}),
        Interface("Effect/Add", "TINTED", {{"_TintColor", Property::Vector, One}}, Blend::Add),
        Interface("Effect/Multiply", "TINTED", {{"_TintColor", Property::Vector, One}}, Blend::Multiply),

        // Things with a shape
        Model("Model/Unlit", "SOLID"),
        Model("Model/Lit", "LIT SOLID"),
        Model("Model/Cutout", "LIT CUTOUT SOLID"),
        Model("Model/Face", "LIT NORMALMAP SOLID", {{"_BumpMap", Property::FlatNormal}}),
        Model("Model/Page", "GRAYABLE", {{"_Gray", Property::Number}}),
        Model("Model/Evolution", "LIT EVOLUTION SOLID",
              {{"_Progress", Property::Number}, {"_GlowColor", Property::Vector, One}}),
        Model("Model/Transparent", "LIT"),
        Model("Model/Hologram", "HOLOGRAM"),
        Model("WenkGame/Character/Standard_Toon_light", "LIT TOON SOLID"),
        Model("WenkGame/Character/Standard_Toon_Hair_light", "LIT TOON HAIR SOLID"),

        // Surfaces that mirror
        {.Name = "Surface/Mirror", .Properties = {{"_ReflectionTex", Property::Black}, Tint},
         .Passes = {{.Program = "surface"}}, .Keywords = {}},
        {.Name = "Surface/Water", .Queue = 2900, .RenderType = "Transparent",
         .Properties = {{"_ReflectionTex", Property::Black},
                        {"_Color", Property::Vector, {0.1f, 0.35f, 0.45f, 0.9f}},
                        {"_WaveScale", Property::Number, One},
                        {"_EdgeWidth", Property::Number, {0.3f, 0, 0, 0}}},
         .Passes = {{.Program = "surface", .Defines = "WATER", .Blend = Blend::Alpha, .WritesDepth = false}},
         .Keywords = {"WATER_EDGEBLEND_ON"}},

        // Shadows: what casts them, seen by the light; and what they fall on
        {.Name = "Shadow/Caster", .Properties = {},
         .Passes = {{.Program = "model", .Defines = "SHADOWCASTER", .ForRenderType = "Opaque"}}, .Keywords = {}},
        {.Name = "Shadow/Projector", .Queue = 2400,
         .Properties = {{"_ShadowTex", Property::Black},
                        {"_bulerWidth", Property::Number, One},
                        {"_shadowfactor", Property::Number, {0.338f, 0, 0, 0}}},
         .Passes = {{.Program = "projector", .Blend = Blend::Alpha, .WritesDepth = false}}, .Keywords = {}},

        {.Name = "Sky/Gradient", .Queue = 1000, .RenderType = "Background",
         .Properties = {{"_TopColor", Property::Vector, {0.23f, 0.5f, 0.85f, 1}},
                        {"_HorizonColor", Property::Vector, {0.78f, 0.88f, 0.95f, 1}},
                        {"_BottomColor", Property::Vector, {0.42f, 0.45f, 0.48f, 1}}},
         .Passes = {{.Program = "sky", .WritesDepth = false, .ShowsBack = true}}, .Keywords = {}},
        {.Name = "Sky/Panorama", .Queue = 1000, .RenderType = "Background",
         .Properties = {MainTex, {"_TopColor", Property::Vector, One}},
         .Passes = {{.Program = "sky", .Defines = "PANORAMA", .WritesDepth = false, .ShowsBack = true}}, .Keywords = {}},

        // Passes over pictures
        {.Name = "Hidden/Copy", .Properties = {MainTex}, .Passes = {{.Program = "image"}}, .Keywords = {}},
        {.Name = "WenkGame/Efx/RapidBlurEffect", .Properties = {MainTex, {"_DownSampleValue", Property::Number}},
         .Passes = {{.Program = "image", .Defines = "BLUR=0"},
                    {.Program = "image", .Defines = "BLUR=1"},
                    {.Program = "image", .Defines = "BLUR=2"}},
         .Keywords = {}},
        {.Name = "Hidden/UnderWaterFog",
         .Properties = {MainTex, Tint,
                        {"_FrustumCornersWS", Property::Matrix},
                        {"_CameraWS", Property::Vector},
                        {"_HeightParams", Property::Vector},
                        {"_DistanceParams", Property::Vector},
                        {"_SceneFogParams", Property::Vector},
                        {"_SceneFogMode", Property::Vector}},
         .Passes = {{.Program = "image", .Defines = "FOG"}}, .Keywords = {}},
    };

    for (ShaderSource& shader : all) {
        ShaderPass& pass = shader.Passes.front();
        if (shader.Name == "UI/Overlay")
            pass.DepthTest = Compare::Always;
        if (shader.Name == "UI/Mask")
            pass.MarksStencil = 2;
        if (shader.Name.starts_with("WenkGame/Character/"))
            shader.Keywords = {"_ORTHOGRAPHIC"};
        if (shader.Name == "Model/Cutout")
            shader.RenderType = "TransparentCutout", shader.Queue = 2450;
        if (shader.Name == "Model/Transparent" || shader.Name == "Model/Page" || shader.Name == "Model/Hologram") {
            shader.RenderType = "Transparent";
            shader.Queue = 3000;
            pass.Blend = Blend::Alpha;
            pass.WritesDepth = false;
        }
    }
    return all;
}

}  // namespace

const std::vector<ShaderSource>& AllShaders() {
    static const std::vector<ShaderSource> all = MakeAll();
    return all;
}

std::string_view ProgramText(std::string_view name) {
    return std::ranges::find(Programs, name, &std::pair<std::string_view, std::string_view>::first)->second;
}

std::string_view CommonText() {
    return
#include "engine/draw/shaders/common.glsl"
        ;
}
