/*
 * Builds a slot's children in a fixed order: the picture behind, then content, then the mark. The
 * start hook takes in the two images, and setContent inserts copies between them. Later calls find
 * the parts again through that arrangement: the content by its sibling index, the mark by its
 * name.
 */
#include "client/ui/controls/UI_Item_Container.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

#include <limits>

namespace {

// Sibling indexes. With both images set, the children are bottom, mark; a first setContent gives
// bottom, A, mark, and a second one bottom, B, A, mark. So the newest content is at 1, where
// changeContent looks.
constexpr int Behind = 0, ContentPlace = 1, OnTop = std::numeric_limits<int>::max();

}  // namespace

void UI_Item_Container::OnStarted() {
    if (BottomImage)
        TakeIn(*BottomImage, BottomImageName, Behind);
    if (TopMarkImage) {
        TopMarkImage->SetActive(false);
        TakeIn(*TopMarkImage, TopMarkName, OnTop);
    }
}

void UI_Item_Container::TakeIn(SceneObject& part, const std::string& name, int place) {
    part.SetName(name);
    part.SetParent(&GetSceneObject());
    part.SetSiblingIndex(place);
    // Set after the parent, so that the scale is 1 relative to the slot, whatever the change of
    // parent did to it.
    part.GetTransform().SetLocalScale({1, 1, 1});
}

void UI_Item_Container::setContent(SceneObject* itemTemplate) {
    contentObject = itemTemplate;
    // Null only clears the remembered template; copies made earlier stay.
    if (!itemTemplate)
        return;
    const Transform& place = itemTemplate->GetTransform();
    TakeIn(*SceneObject::Copy(itemTemplate, place.Position(), place.Rotation()), contentName, ContentPlace);
}

void UI_Item_Container::changeContent(SceneObject* object) {
    const auto* const from = object ? object->GetComponent<Image>() : nullptr;
    const SceneObject* const content = GetSceneObject().Child(ContentPlace);
    if (auto* const to = from && content ? content->GetComponent<Image>() : nullptr)
        to->SetSprite(from->GetSprite());
}

void UI_Item_Container::ShowMark(bool isSeen) {
    // Relies on the name that TakeIn gave the mark; without a child of that name, nothing happens.
    if (SceneObject* const mark = GetSceneObject().FindChild(TopMarkName))
        mark->SetActive(isSeen);
}

const Class<UI_Item_Container> UI_Item_Container::s_Class("UI_Item_Container", [](Builder<UI_Item_Container>& c) {
    using Self = UI_Item_Container;
    c.Base<Behaviour>();
    c.Saved("BottomImage", &Self::BottomImage);
    c.Saved("TopMarkImage", &Self::TopMarkImage);
    c.Saved("contentObject", &Self::contentObject);
    c.Saved("BottomImageName", &Self::BottomImageName);  // the name that BottomImage gets
    c.Saved("TopMarkName", &Self::TopMarkName);          // the name that TopMarkImage gets
    c.Saved("contentName", &Self::contentName);          // the name that content gets
    c.Function("setContent", &Self::setContent);
    c.Function("changeContent", &Self::changeContent);
    c.Function("onChoosed", &Self::onChoosed);
    c.Function("unChoosed", &Self::unChoosed);
    c.Function("deleteContent", &Self::deleteContent);
});
