#pragma once

#include "engine/object/Behaviour.h"

#include <string>

class SceneObject;
template <class T> class Class;

// A slot for an item, with a picture behind the item and a mark over it while it is chosen. Layouts can set its
// functions as listeners of buttons and other controls.
class UI_Item_Container final : public Behaviour {
public:
    // Adds a copy of the template, drawn just over BottomImage, at the template's own place in the scene: it isn't moved into the
    // slot. Earlier content stays.
    void setContent(SceneObject* itemTemplate);
    // Gives the image of the newest content the sprite of the given object's image.
    void changeContent(SceneObject* object);
    void onChoosed() { ShowMark(true); }   // shows the mark
    void unChoosed() { ShowMark(false); }  // hides the mark
    void deleteContent() {}                // does nothing: content stays as long as its slot

    void OnStarted() override;

private:
    static const Class<UI_Item_Container> s_Class;

    void TakeIn(SceneObject& part, const std::string& name, int place);
    void ShowMark(bool isSeen);

    Ref<SceneObject> BottomImage, TopMarkImage;
    Ref<SceneObject> contentObject;  // the template that setContent got last; setting this field has no effect
    std::string BottomImageName = "Panel", TopMarkName = "mark", contentName = "content";
};
