#pragma once

#include <string_view>

class Texture2D;

// Pictures that an application package brings along as plain files: its own logo, for instance.
class PackageTextureLoader {
public:
    // Returns a new texture each time. Throws when there is no such file, and when it is no picture.
    static Texture2D* LoadBundleTexture(std::string_view path);
};
