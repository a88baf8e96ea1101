#pragma once

#include "engine/math/Vector.h"

#include <cstdint>
#include <string_view>
#include <vector>

// What the project's shaders are called and made of. The programs themselves stand in engine/draw/shaders; each serves
// several names through the words that are defined for it.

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

struct ShaderPass {
    std::string_view Program;
    std::string_view Defines = "";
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
    std::vector<ShaderProperty> Properties;
    std::vector<ShaderPass> Passes;
    std::vector<std::string_view> Keywords;  // that materials or everybody may switch on
};

const std::vector<ShaderSource>& AllShaders();

// The text of a program, both stages in one; and what all of them begin with.
std::string_view ProgramText(std::string_view name);
std::string_view CommonText();
