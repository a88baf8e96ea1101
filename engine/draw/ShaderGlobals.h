#pragma once

#include "engine/draw/PropertyBlock.h"

#include <functional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

// Values and keywords for all shaders at once, set by the static functions of Shader. A renderer's overrides and a material's own
// values take precedence over these.
struct ShaderGlobals {
    PropertyBlock Values;
    std::unordered_map<int, std::vector<float>> Arrays;
    std::set<std::string, std::less<>> Keywords;

    static ShaderGlobals& Get() {
        static ShaderGlobals globals;
        return globals;
    }
};
