#pragma once

#include "engine/math/Vector.h"

#include <cstdint>
#include <string_view>
#include <vector>

// How shaders are described. The engine has the few that every game needs; a game adds its own with a ShaderList.

// Codes that materials give as numbers.
enum class Compare : std::uint8_t { Off, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always };

enum class Blend : std::uint8_t {
    Off,
    Alpha,          // by the colour's opacity
    Premultiplied,  // the colour already holds its opacity
    Add,
    Multiply,
};

struct ShaderProperty {
    std::string_view Name;
    enum Kind : std::uint8_t { Number, Vector, Matrix, White, Black, FlatNormal } What = Number;  // the last three: pictures
    Vector4 Default{};
};

// The text of both stages, each behind its own #ifdef. What all begin with stands in engine/draw/shaders/common.glsl. One
// program serves several shaders through the words that are defined for it.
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
    // Marks what it covers in the stencil buffer. 0: as the material's "_Stencil" properties say.
    std::uint8_t MarksStencil = 0;
};

struct ShaderSource {
    std::string_view Name;
    int Queue = 2000;
    std::string_view RenderType = "Opaque";
    std::vector<ShaderProperty> Properties = {};
    std::vector<ShaderPass> Passes;
    std::vector<std::string_view> Keywords = {};  // that materials or everybody may switch on
};

// The engine's programs, and the usual ways to make a shader of one. Both kinds have a picture and a colour.
extern const ShaderProgram FlatProgram, ModelProgram, ImageProgram, SkyProgram;

// Lies in panels, without light, and can be kept inside areas that were marked in the stencil buffer.
ShaderSource FlatShader(std::string_view name, ShaderPass pass, std::vector<ShaderProperty> more = {});
// Has a shape, and hides what is behind it.
ShaderSource ModelShader(std::string_view name, ShaderPass pass, std::vector<ShaderProperty> more = {});
// The same shader for what one can see through.
ShaderSource Transparent(ShaderSource shader);

// Adds shaders to the program. Enlisted by a static object, made when somebody first asks for a shader.
class ShaderList {
public:
    explicit ShaderList(std::vector<ShaderSource> (*make)());
};

const std::vector<ShaderSource>& AllShaders();

// What every program's text begins with.
std::string_view CommonText();
