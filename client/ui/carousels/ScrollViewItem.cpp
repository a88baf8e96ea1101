/*
 * Glides a page to a neighbour's pose with two or three tweens of equal length. StartMove copies
 * that pose first, so the neighbour may move away in the same turn.
 */
#include "client/ui/carousels/ScrollViewItem.h"

#include "engine/object/Class.h"

void ScrollViewItem::StartMove(SlideType direction) {
    constexpr float Seconds = 0.3f;
    if (IsUnderWay())
        return;
    // Up and Down keep the target of the last turn; before the first one it is null, and nothing
    // moves.
    if (direction == SlideType::Left || direction == SlideType::Right)
        target = direction == SlideType::Left ? neighbor.left : neighbor.right;
    if (!target)
        return;
    targetPose = ItemPose::Of(*target);
    isMoving = true;
    m_Tweens = {Tween::WorldPosition(GetTransform(), targetPose.Position, Seconds),
                Tween::WorldRotation(GetTransform(), targetPose.Rotation, Seconds)};
    if (Material* const material = ItemPose::TintedMaterial(GetSceneObject()); material && targetPose.Tint)
        m_Tweens.push_back(Tween::MaterialColor(*material, "_Color", *targetPose.Tint, Seconds));
    // The colour tween or, without a tint, the rotation.
    m_Tweens.back()->OnDone({this, &ScrollViewItem::OnColorTweenDone});
    for (const Tween::Handle& tween : m_Tweens)
        tween->SetEasing(Easing::Linear)->Start();
}

void ScrollViewItem::EndMove() {
    if (!IsUnderWay())
        return;
    // Tweens left running would move the page away from the pose set below.
    for (const Tween::Handle& tween : m_Tweens)
        tween->Stop();
    isMoving = false;
    targetPose.ApplyTo(GetSceneObject());
}

const Class<ScrollViewItem> ScrollViewItem::s_Class("ScrollViewItem", [](Builder<ScrollViewItem>& c) { c.Base<Behaviour>(); });

namespace {
const Class<SlideType> s_SlideTypes("SlideType");
}  // namespace
