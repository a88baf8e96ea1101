#pragma once

#include "engine/draw/PropertyBlock.h"

#include <functional>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

// Values and keywords that hold for all shaders at once. Behind the class-wide functions of Shader.
struct ShaderGlobals {
    PropertyBlock Values;
    std::unordered_map<int, std::vector<float>> Arrays;
    std::set<std::string, std::less<>> Keywords;

    static ShaderGlobals& Get() {
        static ShaderGlobals globals;
        return globals;
    }
};
