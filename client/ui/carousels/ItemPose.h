#pragma once

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

#include <optional>

class Material;
class SceneObject;

// Where a page of a ring stands in the world, and its colour: the "_Color" of the material that its renderer shares. So each
// page needs a material of its own. One without such a colour has none.
struct ItemPose {
    Vector3 Position;
    Quaternion Rotation;
    std::optional<Color> Tint;

    static ItemPose Of(const SceneObject& page);
    void ApplyTo(SceneObject& page) const;

    static Material* TintedMaterial(const SceneObject& page);  // none when it has no such colour
};
