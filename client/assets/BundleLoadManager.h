#pragma once

#include <string>
#include <string_view>

class Object;
class SceneObject;
class Transform;

// What is common to everything that comes out of packs.
class BundleLoadManager {
public:
    // "ui/login.vantor3d" is "login".
    static std::string FullABNameToShortABName(std::string_view packName);
    // A copy at the parent's origin, in its own size. None without a template.
    static SceneObject* InstantiateObject(const Object* original, std::string name, Transform* parent);
};
