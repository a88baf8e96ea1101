#include "engine/events/EventSystem.h"
#include "engine/events/SendEvent.h"
#include "engine/input/InputFeed.h"
#include "engine/math/Rect.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <vector>

using testing::ElementsAre;

// The order in which pointers cause events, frame by frame, through real frames.

namespace {

// Things under the pointer are rectangles on the screen here; the last one made lies in front.
struct Area : Behaviour {
    static const Class<Area> s_Class;
    Rect Pixels;
};

struct Caster : RayCaster {
    static const Class<Caster> s_Class;
    Camera* EventCamera() const override { return nullptr; }
    void Cast(Vector2 point, const Visitor& visitor) override {
        std::vector<Component*> areas = SceneObject::FindComponents(Class<Area>::Info());
        std::ranges::sort(areas, [](Component* a, Component* b) { return a->Id() > b->Id(); });
        for (Component* area : areas)
            if (static_cast<Area*>(area)->Pixels.Contains(point) &&
                !visitor({.Object = &area->GetSceneObject(), .Caster = this}))
                return;
    }
};

// Notes what it gets under the name of its object.
struct Hearer : Behaviour {
    static std::function<void(const std::string&)> OnHeard;
    void Hear(const char* event) {
        const std::string text = std::string(event) + " " + Name();
        See(text);
        if (OnHeard)
            OnHeard(text);
    }
};
std::function<void(const std::string&)> Hearer::OnHeard;

struct Hover : Hearer, PointerEnterHandler, PointerExitHandler {
    static const Class<Hover> s_Class;
    void OnPointerEnter(PointerEvent&) override { Hear("enter"); }
    void OnPointerExit(PointerEvent&) override { Hear("exit"); }
};

struct Press : Hearer, PointerDownHandler, PointerUpHandler {
    static const Class<Press> s_Class;
    void OnPointerDown(PointerEvent&) override { Hear("down"); }
    void OnPointerUp(PointerEvent& event) override { Hear(event.IsDragging ? "up, dragging," : "up"); }
};

struct Click : Hearer, PointerClickHandler {
    static const Class<Click> s_Class;
    void OnPointerClick(PointerEvent&) override { Hear("click"); }
};

struct Drag : Hearer, BeginDragHandler, DragHandler, EndDragHandler {
    static const Class<Drag> s_Class;
    void OnBeginDrag(PointerEvent&) override { Hear("begin drag"); }
    void OnDrag(PointerEvent&) override { Hear("drag"); }
    void OnEndDrag(PointerEvent&) override { Hear("end drag"); }
};

struct Drop : Hearer, DropHandler {
    static const Class<Drop> s_Class;
    void OnDrop(PointerEvent& event) override { Hear(("drop " + event.DraggedObject->Name() + " on").c_str()); }
};

struct Control : Hearer, SelectedByPress, SelectHandler, DeselectHandler {
    static const Class<Control> s_Class;
    bool CanBeSelected() const override { return IsUsable; }
    void OnSelect(UiEvent&) override { Hear("select"); }
    void OnDeselect(UiEvent&) override { Hear("deselect"); }
    bool IsUsable = true;
};

template <class T> void Describe(Builder<T>& c) { c.template Base<Behaviour>(); }
const Class<Area> Area::s_Class("Test.Area", Describe);
const Class<Caster> Caster::s_Class("Test.Caster", [](Builder<Caster>& c) { c.Base<RayCaster>(); });
const Class<Hover> Hover::s_Class("Test.Hover", Describe);
const Class<Press> Press::s_Class("Test.Press", Describe);
const Class<Click> Click::s_Class("Test.Click", Describe);
const Class<Drag> Drag::s_Class("Test.Drag", Describe);
const Class<Drop> Drop::s_Class("Test.Drop", Describe);
const Class<Control> Control::s_Class("Test.Control", Describe);

class EventOrder : public testing::Test {
protected:
    EventOrder() {
        System = SceneObject::Create("Events")->AddComponent<EventSystem>();
        System->SetDragThreshold(10);
        System->GetSceneObject().AddComponent<Caster>();
        Hearer::OnHeard = nullptr;
        Loop.Run();
        Seen();
    }

    template <class... T> static SceneObject* Make(const char* name, Rect pixels, SceneObject* parent = nullptr) {
        SceneObject* const object = SceneObject::Create(name);
        object->SetParent(parent);
        object->AddComponent<Area>()->Pixels = pixels;
        (object->AddComponent<T>(), ...);
        return object;
    }

    FrameLoop Loop;
    Ref<EventSystem> System;
};

TEST_F(EventOrder, ATapOnAButton) {
    Make<Hover, Press, Click, Control>("button", {0, 0, 100, 50});
    InputFeed::FingerDown(7, {50, 25});
    Loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("2 enter button", "2 select button", "2 down button"));
    InputFeed::FingerUp(7, {51, 25});
    Loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("3 up button", "3 click button", "3 exit button"));
}

}  // namespace
