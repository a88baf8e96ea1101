#pragma once

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

#include <optional>

class Material;
class SceneObject;

// Where a page of a ring stands in the world, and the colour of its material, "_Color". One without such a colour has none.
struct ItemPose {
    Vector3 Position;
    Quaternion Rotation;
    std::optional<Color> Tint;

    static ItemPose Of(const SceneObject& page);
    void ApplyTo(SceneObject& page) const;

    // Its renderer's, as a copy for this page and all in it that shares it: the original stays as it is for the next visit.
    static Material* MaterialOf(const SceneObject& page);
    static Material* TintedMaterial(const SceneObject& page);  // none when it has no such colour
};
