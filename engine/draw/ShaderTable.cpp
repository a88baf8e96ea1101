/*
 * Collects the descriptions of all shaders in one table. The sources are functions: the engine's
 * own is MakeOwn, and a ShaderList adds another to Lists when it is constructed. The first call of
 * AllShaders runs them in that order and keeps the result, so a function that is added later has
 * no effect. FlatShader, ModelShader and Transparent work on copies of their arguments and return
 * a description with the settings that such shaders share.
 */
#include "engine/draw/ShaderTable.h"

#include <algorithm>
#include <iterator>
#include <utility>

// The included file has to be a string literal, as it is pasted in as the second member. constinit
// makes the programs ready before any static object's constructor runs, in whatever order the
// source files are initialised.
constinit const ShaderProgram FlatProgram{
    "flat",
#include "engine/draw/shaders/flat.glsl"
};
constinit const ShaderProgram ModelProgram{
    "model",
#include "engine/draw/shaders/model.glsl"
};
constinit const ShaderProgram ImageProgram{
    "image",
#include "engine/draw/shaders/image.glsl"
};
constinit const ShaderProgram SkyProgram{
    "sky",
#include "engine/draw/shaders/sky.glsl"
};

std::string_view CommonText() {
    return
#include "engine/draw/shaders/common.glsl"
        ;
}

namespace {

using Property = ShaderProperty;
constexpr Vector4 One{1, 1, 1, 1};
const Property MainTex{"_MainTex", Property::White};

std::vector<ShaderSource> MakeOwn() {
    const Property tint{"_TintColor", Property::Vector, One};
    return {
        // User interface and sprites
        FlatShader("UI/Default", {&FlatProgram}),
        // Marks an area in the stencil buffer with the number 2. Effects that are drawn after it, with a "_Stencil" of 2 and a
        // "_StencilComp" of 4, are only seen inside it. Without a picture, the area itself can't be seen.
        FlatShader("UI/Mask", {.Program = &FlatProgram, .Defines = {"MASK"}, .MarksStencil = 2}),
        FlatShader("Sprite/Default", {&FlatProgram}),

        // Particles, trails, planes that fade
        FlatShader("Effect/Alpha", {&FlatProgram, {"TINTED"}}, {tint}),
        FlatShader("Effect/Add", {&FlatProgram, {"TINTED"}, Blend::Add}, {tint}),
        FlatShader("Effect/Multiply", {&FlatProgram, {"TINTED"}, Blend::Multiply}, {tint}),

        // 3D models
        ModelShader("Model/Unlit", {&ModelProgram, {"SOLID"}}),
        ModelShader("Model/Lit", {&ModelProgram, {"LIT", "SOLID"}}),
        [] {
            // 2450 lies between solid models (2000) and transparent ones (3000). Depth is still
            // written, as ModelShader leaves that on.
            ShaderSource cutout = ModelShader("Model/Cutout", {&ModelProgram, {"LIT", "CUTOUT", "SOLID"}});
            cutout.RenderType = "TransparentCutout";
            cutout.Queue = 2450;
            return cutout;
        }(),
        Transparent(ModelShader("Model/Transparent", {&ModelProgram, {"LIT"}})),

        {.Name = "Sky/Gradient",
         .Queue = 1000,
         .RenderType = "Background",
         .Properties = {{"_TopColor", Property::Vector, {0.23f, 0.5f, 0.85f, 1}},
                        {"_HorizonColor", Property::Vector, {0.78f, 0.88f, 0.95f, 1}},
                        {"_BottomColor", Property::Vector, {0.42f, 0.45f, 0.48f, 1}}},
         .Passes = {{.Program = &SkyProgram, .WritesDepth = false, .ShowsBack = true}}},
        // Shows a picture all around the camera: an equirectangular panorama, twice as wide as high.
        {.Name = "Sky/Panorama",
         .Queue = 1000,
         .RenderType = "Background",
         .Properties = {MainTex, {"_TopColor", Property::Vector, One}},
         .Passes = {{.Program = &SkyProgram, .Defines = {"PANORAMA"}, .WritesDepth = false, .ShowsBack = true}}},

        {.Name = "Hidden/Copy", .Properties = {MainTex}, .Passes = {{&ImageProgram}}},
    };
}

// A static inside a function is constructed at the first call, so a ShaderList in another source
// file can register itself before this one's statics are ready. MakeOwn is there from the start,
// which keeps the engine's shaders first.
std::vector<std::vector<ShaderSource> (*)()>& Lists() {
    static std::vector<std::vector<ShaderSource> (*)()> lists{MakeOwn};
    return lists;
}

}  // namespace

ShaderList::ShaderList(std::vector<ShaderSource> (*make)()) { Lists().push_back(make); }

const std::vector<ShaderSource>& AllShaders() {
    static const std::vector<ShaderSource> all = [] {
        std::vector<ShaderSource> all;
        for (const auto make : Lists())
            std::ranges::move(make(), std::back_inserter(all));
        return all;
    }();
    return all;
}

ShaderSource FlatShader(std::string_view name, ShaderPass pass, std::vector<ShaderProperty> more) {
    // By default the stencil test passes everywhere: 8 is Compare::Always, and masks of 255 keep
    // all eight bits. Numbers are in the first component of the vector.
    std::vector<ShaderProperty> properties{
        MainTex,
        {"_Color", Property::Vector, One},
        {"_Stencil", Property::Number, {0, 0, 0, 0}},
        {"_StencilComp", Property::Number, {8, 0, 0, 0}},
        {"_StencilOp", Property::Number, {0, 0, 0, 0}},
        {"_StencilReadMask", Property::Number, {255, 0, 0, 0}},
        {"_StencilWriteMask", Property::Number, {255, 0, 0, 0}},
    };
    properties.insert(properties.end(), more.begin(), more.end());
    // Off is what ShaderPass starts with, so it counts as no choice here: UI/Default gets Alpha,
    // while Effect/Add keeps Add.
    if (pass.Blend == Blend::Off)
        pass.Blend = Blend::Alpha;
    // Tests depth but writes none: a model in front of its panel stays in front.
    pass.WritesDepth = false;
    pass.ShowsBack = true;
    return {.Name = name, .Queue = 3000, .RenderType = "Transparent", .Properties = std::move(properties), .Passes = {pass}};
}

ShaderSource ModelShader(std::string_view name, ShaderPass pass, std::vector<ShaderProperty> more) {
    std::vector<ShaderProperty> properties{MainTex, {"_Color", Property::Vector, One}};
    properties.insert(properties.end(), more.begin(), more.end());
    return {.Name = name, .Properties = std::move(properties), .Passes = {pass}};
}

// Replaces the blending of each pass, even where another kind was chosen. As no depth is written,
// a surface farther away that is drawn later can still be seen through this one.
ShaderSource Transparent(ShaderSource shader) {
    shader.RenderType = "Transparent";
    shader.Queue = 3000;
    for (ShaderPass& pass : shader.Passes) {
        pass.Blend = Blend::Alpha;
        pass.WritesDepth = false;
    }
    return shader;
}
