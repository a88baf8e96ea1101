/*
 * Gives each active card a slot in the row, in the order of the children, and brings it there at
 * once or with a short tween. SmoothTranslateSort works out the places, and Place moves a single
 * card after ending a glide that would pull it elsewhere.
 */
#include "client/ui/elements/SmoothTranslateSortObj.h"

#include "client/anim/tweens/places/uTweenLocalPosition.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

namespace {

constexpr float GlideSeconds = 0.1f;

// Ends the glide of an earlier sorting, if it leads to another place.
void EndGlide(const SceneObject& card, const Vector3& target) {
    for (Component* const component : card.GetComponents(Class<uTweenLocalPosition>::Info())) {
        auto& glide = static_cast<uTweenLocalPosition&>(*component);
        // Tweens of another group or with a repeating style are left running.
        if (glide.tweenGroup == 0 && glide.style == uTweener::Style::Once && glide.to != target)
            glide.SetEnabled(false);
    }
}

}  // namespace

void SmoothTranslateSortObj::SmoothTranslateSort(bool immediate) {
    const Transform& row = GetTransform();
    float slot = 0;
    for (int i = 0; i < row.ChildCount(); ++i) {
        RectTransform* const card = RectTransform::Of(row.Child(i));
        // Hidden cards take no slot, so the others close up. With the default offset -640 and
        // width 148, the first three places are -640, -492 and -344.
        if (card && card->GetSceneObject().IsActiveInHierarchy())
            Place(*card, {m_cardWidth * slot++ + m_cardOffset, 0, 0}, immediate);
    }
}

void SmoothTranslateSortObj::Place(RectTransform& card, const Vector3& target, bool immediate) const {
    SceneObject& object = card.GetSceneObject();
    // A card that is put or already stands at its place would be carried off by an older glide to
    // another one.
    if (immediate || card.LocalPosition() == target)
        EndGlide(object, target);
    if (card.LocalPosition() == target)
        return;
    if (immediate)
        card.SetLocalPosition(target);
    else
        uTweenLocalPosition::Begin(object, card.LocalPosition(), target, GlideSeconds, 0);
}

const Class<SmoothTranslateSortObj> SmoothTranslateSortObj::s_Class("SmoothTranslateSortObj", [](Builder<SmoothTranslateSortObj>& c) {
    c.Base<Behaviour>();
    c.Saved("m_cardOffset", &SmoothTranslateSortObj::m_cardOffset);  // where the first card is, from the pivot of the row
    c.Saved("m_cardWidth", &SmoothTranslateSortObj::m_cardWidth);    // distance from one card to the next
    c.Function("SmoothTranslateSort", &SmoothTranslateSortObj::SmoothTranslateSort);
});
