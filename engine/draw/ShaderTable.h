#pragma once

#include "engine/math/Vector.h"

#include <cstdint>
#include <string_view>
#include <vector>

// How shaders are described. The engine has the few that every game needs; a game adds its own with a ShaderList.

// Depth and stencil tests. Materials have these numbers in "_StencilComp".
enum class Compare : std::uint8_t { Off, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };

enum class Blend : std::uint8_t {
    Off,
    Alpha,          // by the colour's opacity
    Premultiplied,  // the colour is already multiplied by its opacity
    Add,
    Multiply,
};

struct ShaderProperty {
    std::string_view Name;
    // The last three are pictures, named after the one that is used while a material has none.
    enum Kind : std::uint8_t { Number, Vector, Matrix, White, Black, FlatNormal } What = Number;
    Vector4 Default{};
};

// The source text of a vertex shader and its fragment shader in one: VERTEX is only defined for the vertex shader. Each text is
// compiled with engine/draw/shaders/common.glsl in front. With different words in ShaderPass::Defines, one program serves
// several shaders.
struct ShaderProgram {
    std::string_view Name;
    std::string_view Text;
};

struct ShaderPass {
    const ShaderProgram* Program;
    std::vector<std::string_view> Defines = {};  // "LIT", "BLUR 2"
    ::Blend Blend = ::Blend::Off;
    bool WritesDepth = true;
    bool ShowsBack = false;
    Compare DepthTest = Compare::LessEqual;
    // As a replacement shader: drawn for objects whose own shader has this "RenderType".
    std::string_view ForRenderType = "";
    // The number that the pass writes to the stencil buffer where it draws. 0: as the material's "_Stencil" properties say.
    std::uint8_t MarksStencil = 0;
};

struct ShaderSource {
    std::string_view Name;
    int Queue = 2000;
    std::string_view RenderType = "Opaque";
    std::vector<ShaderProperty> Properties = {};
    std::vector<ShaderPass> Passes;
    std::vector<std::string_view> Keywords = {};  // that can be enabled, for one material or with Shader::EnableKeyword for all
};

// The engine's programs. FlatShader and ModelShader make the usual kinds of shaders from a program, all with the properties
// "_MainTex" and "_Color".
extern const ShaderProgram FlatProgram, ModelProgram, ImageProgram, SkyProgram;

// For user interfaces, sprites and effects: without light, and can be kept inside areas that were marked in the stencil buffer.
ShaderSource FlatShader(std::string_view name, ShaderPass pass, std::vector<ShaderProperty> more = {});
// For solid models, which hide what is behind them.
ShaderSource ModelShader(std::string_view name, ShaderPass pass, std::vector<ShaderProperty> more = {});
// Changes a shader for solid models to one for models that one can see through.
ShaderSource Transparent(ShaderSource shader);

// Adds a game's shaders. Define a ShaderList as a static object; `make` is called when a shader is first needed.
class ShaderList {
public:
    explicit ShaderList(std::vector<ShaderSource> (*make)());
};

const std::vector<ShaderSource>& AllShaders();

// Returns engine/draw/shaders/common.glsl, which is compiled in front of every program's text.
std::string_view CommonText();
