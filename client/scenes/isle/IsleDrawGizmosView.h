#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

#include <string_view>
#include <vector>

// Shows a scene editor where the spots of a map are, and of which level: balls at the places of its object's children. "Wood@2" is one
// of level 2. The game shows none of them.
class IsleDrawGizmosView final : public Behaviour {
public:
    void CreateTags();  // those of the children, once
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
