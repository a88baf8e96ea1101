#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <string_view>
#include <vector>

// Marks the spots of a map for scene editors: draws a ball for each child, in the color of its level. The child "Wood@2" has the level 2.
// The game doesn't show the balls. They are drawn at the children's local positions, so the map has to be at the origin of the world.
class IsleDrawGizmosView final : public Behaviour {
public:
    void CreateTags();  // adds a ball for each child; further calls do nothing
    void DrawTag(const Vector3& place, int level);

    void OnStarted() override { CreateTags(); }
    void OnLateFrame() override;

private:
    static const Class<IsleDrawGizmosView> s_Class;

    struct GizmoTag {
        Vector3 pos;
        int level;
    };

    static int ParseTagLevel(std::string_view name);

    bool _tagsCreated = false;
    std::vector<GizmoTag> _tags;
};
