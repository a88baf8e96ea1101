#include "client/ui/scrollers/BottomScrollViewLayout.h"

#include "engine/controls/ScrollRect.h"
#include "engine/controls/Scrollbar.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void BottomScrollViewLayout::OnStarted() {
    if (!scrollRect || !scrollRect->Content())
        return;
    content = &scrollRect->Content()->GetSceneObject();
    for (int i = 0; i < content->ChildCount(); ++i)
        startPositions.push_back(content->Child(i)->GetTransform().Position());
}

void BottomScrollViewLayout::OnFrame() {
    if (!scrollRect || !content || !anchorObject)
        return;
    for (int i = 0; i < content->ChildCount(); ++i)
        Place(content->Child(i)->GetTransform(), static_cast<std::size_t>(i));
}

void BottomScrollViewLayout::Place(Transform& item, std::size_t index) const {
    constexpr float SmallestScale = 0.5f, HeightPerUnit = -0.1f;
    const Vector3 position = item.Position(), anchor = anchorObject->GetTransform().Position();
    const float distance = Vector3(position.x - anchor.x, 0, position.z - anchor.z).Length();
    const float scale = Math::Lerp(1, SmallestScale, distance * 0.5f);
    item.SetLocalScale({scale, scale, scale});
    // Items that were added after OnStarted have no start position, and keep their z.
    const float depth = index < startPositions.size() ? startPositions[index].z : position.z;
    item.SetPosition({position.x, anchor.y + distance * HeightPerUnit, depth});
}

const Class<BottomScrollViewLayout> BottomScrollViewLayout::s_Class("BottomScrollViewLayout", [](Builder<BottomScrollViewLayout>& c) {
    c.Base<Behaviour>();
    c.Saved("scrollRect", &BottomScrollViewLayout::scrollRect);      // the scroll view with the strip
    c.Saved("anchorObject", &BottomScrollViewLayout::anchorObject);  // an item at this object's position has its full size
    c.Saved("content", &BottomScrollViewLayout::content);            // has no effect: the content of the scroll view replaces it
});
