#pragma once

#include <string_view>

class Texture2D;

// Pictures that an application package brings along as plain files: its own logo, for instance.
class PackageTextureLoader {
public:
    // A new one each time. Throws when there is no such file; one that is no picture gives a single white pixel.
    static Texture2D* LoadBundleTexture(std::string_view path);
};
