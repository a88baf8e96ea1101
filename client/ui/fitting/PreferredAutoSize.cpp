#include "client/ui/fitting/PreferredAutoSize.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

#include <algorithm>

namespace {

template <class T> std::vector<Ref<T>> FindActive(const SceneObject& top) {
    std::vector<Ref<T>> found;
    for (Component* const control : top.GetComponentsInChildren(Class<T>::Info()))
        found.emplace_back(static_cast<T*>(control));
    return found;
}

}  // namespace

void PreferredAutoSize::Collect() {
    ownRect = RectTransform::Of(&GetTransform());
    if (FindImage)
        childImages = FindActive<Image>(GetSceneObject());
    if (FindText)
        childTexts = FindActive<Text>(GetSceneObject());
}

// If content doesn't set DefaultSize, takes the element's own size. So without ApplyWidth, UpdateSize keeps the width from content, and
// without ApplyHeight the height, apart from Offset.
void PreferredAutoSize::TakeOwnSize() {
    if (const auto* const own = RectTransform::Of(&GetTransform()); own && DefaultSize == Vector2())
        DefaultSize = own->SizeDelta();
}

void PreferredAutoSize::OnEnabled() {
    UpdateSize();
    if (DelayUpdate)
        CallLater("UpdateSize", 0);
}

void PreferredAutoSize::OnFrame() {
    if (NeedUpdate)
        UpdateSize();
}

void PreferredAutoSize::ForceUpdate() {
    Collect();
    OnEnabled();
}

void PreferredAutoSize::UpdateSize() {
    if (!ownRect)
        return;
    Vector2 size = Measure();
    if (MaxWidth > 0)
        size.x = std::min(size.x, MaxWidth);
    ownRect->SetSizeDelta(Vector2{ApplyWidth ? size.x : DefaultSize.x, ApplyHeight ? size.y : DefaultSize.y} + Offset);
}

Vector2 PreferredAutoSize::Measure() const {
    if (!FindImage && !FindText && GetSceneObject().ChildCount() > 0) {
        const RectTransform* const first = RectTransform::Of(&GetSceneObject().Child(0)->GetTransform());
        return first ? first->SizeDelta() : Vector2();
    }
    Vector2 size;
    const auto counts = [this](const auto& control) {
        return control && control->IsActiveAndEnabled() && &control->GetSceneObject() != &GetSceneObject();
    };
    for (const Ref<Image>& image : childImages)
        if (counts(image))
            size += image->GetRectTransform().SizeDelta();
    for (const Ref<Text>& text : childTexts)
        if (counts(text))
            size += {text->PreferredWidth(), text->PreferredHeight()};
    return size;
}

const Class<PreferredAutoSize> PreferredAutoSize::s_Class("PreferredAutoSize", [](Builder<PreferredAutoSize>& c) {
    using Self = PreferredAutoSize;
    c.Base<Behaviour>();
    c.Saved("FindImage", &Self::FindImage);      // adds up the images below; without FindImage and FindText, the first child counts
    c.Saved("FindText", &Self::FindText);        // adds up the texts below
    c.Saved("DefaultSize", &Self::DefaultSize);  // width without ApplyWidth, height without ApplyHeight; {0, 0}: the element's own size
    c.Saved("Offset", &Self::Offset);            // is added to the width and height, also to those of DefaultSize
    c.Saved("ApplyWidth", &Self::ApplyWidth);    // false: the width of DefaultSize
    c.Saved("ApplyHeight", &Self::ApplyHeight);  // false: the height of DefaultSize
    c.Saved("MaxWidth", &Self::MaxWidth);        // the greatest width without Offset, for texts that are wrapped; 0: no limit
    c.Saved("NeedUpdate", &Self::NeedUpdate);    // fits the size in every frame, and not only when the element becomes active
    c.Saved("DelayUpdate", &Self::DelayUpdate);  // fits the size once more, a moment after the element has become active
    c.AfterRead<&Self::TakeOwnSize>();
    c.Function("UpdateSize", &Self::UpdateSize);  // fits the size now
    c.Function("ForceUpdate", &Self::ForceUpdate);
});
