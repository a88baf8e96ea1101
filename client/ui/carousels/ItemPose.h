#pragma once

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

#include <optional>

class Material;
class SceneObject;

// Position and rotation of a page of an EnhancedScrollView, in world space, and the "_Color" of its material, if that has one.
struct ItemPose {
    Vector3 Position;
    Quaternion Rotation;
    std::optional<Color> Tint;

    static ItemPose Of(const SceneObject& page);
    void ApplyTo(SceneObject& page) const;

    // The material of the page's renderer, or null. The first call replaces it by a copy in all renderers of the page that share it: so
    // the original asset never changes.
    static Material* MaterialOf(const SceneObject& page);
    static Material* TintedMaterial(const SceneObject& page);  // MaterialOf, or null without a "_Color"
};
