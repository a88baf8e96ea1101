#pragma once

#include "engine/object/Behaviour.h"

#include <string>

class SceneObject;
template <class T> class Class;

// A slot for an item: a picture behind it, a mark over it while it is chosen. Buttons and the like call the functions, as listeners
// that stand in the layout.
class UI_Item_Container final : public Behaviour {
public:
    // A copy, where the template is, just over the picture behind. Content that was there before stays.
    void setContent(SceneObject* itemTemplate);
    // The newest content shows what the object's image shows.
    void changeContent(SceneObject* object);
    void onChoosed() { ShowMark(true); }
    void unChoosed() { ShowMark(false); }
    void deleteContent() {}  // content stays as long as its slot

    void OnStarted() override;

private:
    static const Class<UI_Item_Container> s_Class;

    void TakeIn(SceneObject& part, const std::string& name, int place);
    void ShowMark(bool isSeen);

    Ref<SceneObject> BottomImage, TopMarkImage;
    Ref<SceneObject> contentObject;  // the template of the newest content
    std::string BottomImageName = "Panel", TopMarkName = "mark", contentName = "content";
};
