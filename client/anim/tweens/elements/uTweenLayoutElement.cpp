/*
 * Passes each value that the tween sets on to one size of the LayoutElement, which tweenType
 * selects.
 */
#include "client/anim/tweens/elements/uTweenLayoutElement.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/LayoutElement.h"

void uTweenLayoutElement::SetValue(const float& size) {
    // Comes before the lookup, so the value is kept even when there is no LayoutElement.
    uTween::SetValue(size);
    // Looked up at every call, so a LayoutElement that is added while the tween runs is used from
    // the next step on.
    LayoutElement* const element = GetSceneObject().GetComponent<LayoutElement>();
    if (!element)
        return;
    // A tweenType outside the enum matches no case and changes no size.
    switch (tweenType) {
    case Element::MinWidth: return element->SetMinWidth(size);
    case Element::MinHeight: return element->SetMinHeight(size);
    case Element::PreferredWidth: return element->SetPreferredWidth(size);
    case Element::PreferredHeight: return element->SetPreferredHeight(size);
    case Element::FlexibleWidth: return element->SetFlexibleWidth(size);
    case Element::FlexibleHeight: return element->SetFlexibleHeight(size);
    }
}

const Class<uTweenLayoutElement> uTweenLayoutElement::s_Class("Motiva.uTweenLayoutElement", [](Builder<uTweenLayoutElement>& c) {
    c.Base<uTween<float>>();
    c.Saved("tweenType", &uTweenLayoutElement::tweenType);
});

namespace {

using Element = uTweenLayoutElement::Element;

const Class<Element> s_ElementClass("Motiva.uTweenLayoutElement.Element");

}  // namespace
