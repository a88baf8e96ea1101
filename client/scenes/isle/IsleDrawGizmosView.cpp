/*
 * Collects a position and a level for each child once, at the start, and draws a ball for each in
 * every late frame.
 */
#include "client/scenes/isle/IsleDrawGizmosView.h"

#include "engine/base/Text.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

void IsleDrawGizmosView::CreateTags() {
    if (std::exchange(_tagsCreated, true))
        return;
    for (int i = 0; i < GetTransform().ChildCount(); ++i) {
        const Transform& spot = *GetTransform().Child(i);
        // The position is copied: a child that moves later leaves its ball behind.
        DrawTag(spot.LocalPosition(), ParseTagLevel(spot.Name()));
    }
}

void IsleDrawGizmosView::DrawTag(const Vector3& place, int level) { _tags.push_back({place, level}); }

int IsleDrawGizmosView::ParseTagLevel(std::string_view name) {
    const std::vector<std::string> parts = Split(name, '@');
    // "Wood@2" splits into "Wood" and "2" and gives 2; "Wood" and "Wood@x" both give 0, which is
    // drawn in green.
    return parts.size() < 2 ? 0 : ParseInt32(parts[1]).value_or(0);
}

void IsleDrawGizmosView::OnLateFrame() {
    constexpr Color Red{1, 0, 0, 1}, Yellow{1, 235 / 255.0f, 4 / 255.0f, 1}, Blue{0, 0, 1, 1}, Green{0, 1, 0, 1};
    for (const GizmoTag& tag : _tags)
        EditorOverlay::DrawSphere(tag.pos, 1, tag.level == 1 ? Red : tag.level == 2 ? Yellow : tag.level == 3 ? Blue : Green);
}

const Class<IsleDrawGizmosView> IsleDrawGizmosView::s_Class("IsleDrawGizmosView", [](Builder<IsleDrawGizmosView>& c) {
    c.Base<Behaviour>();
});
