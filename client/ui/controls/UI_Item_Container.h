#pragma once

#include "engine/object/Behaviour.h"

#include <string>

class SceneObject;
template <class T> class Class;

// A slot for an item, with a picture behind the item and a mark over it while it is chosen. Buttons and the like in content can call
// the functions, as their stored listeners.
class UI_Item_Container final : public Behaviour {
public:
    // Adds a copy of the template, at the template's own position, just over BottomImage. Earlier content stays.
    void setContent(SceneObject* itemTemplate);
    // Gives the image of the newest content the sprite of the given object's image.
    void changeContent(SceneObject* object);
    void onChoosed() { ShowMark(true); }
    void unChoosed() { ShowMark(false); }
    void deleteContent() {}  // does nothing: content stays as long as its slot

    void OnStarted() override;

private:
    static const Class<UI_Item_Container> s_Class;

    void TakeIn(SceneObject& part, const std::string& name, int place);
    void ShowMark(bool isSeen);

    Ref<SceneObject> BottomImage, TopMarkImage;
    Ref<SceneObject> contentObject;  // the template of the newest content
    std::string BottomImageName = "Panel", TopMarkName = "mark", contentName = "content";
};
