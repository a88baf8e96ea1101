/*
 * Tests event dispatch at random while the scene changes under it. Each round switches the event
 * system back on, refills the empty slots of s_Elements, feeds up to four random inputs and runs
 * one frame. The handlers of Rash note presses and drags, then call Act, which may change the
 * scene at once and so cause further events inside the current one. The expectations sit in those
 * handlers: a component may not get a second press or drag start from a pointer before the first
 * one ended, and OnDrag must find the event dragging.
 */
#include "engine/base/Random.h"
#include "engine/events/EventHandlers.h"
#include "engine/events/EventSystem.h"
#include "engine/events/PointerEvent.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

#include <set>

// Sends random fingers and mouse events to elements whose handlers destroy, disable, select and reorder elements of the same screen.

namespace {

// Counts the calls of Act that are nested in each other. Four may run at once; a fifth returns
// without doing anything, which ends chains of handlers that trigger each other.
int s_Depth = 0;
// Set by the test before its first frame, because Act uses it without a check.
EventSystem* s_System = nullptr;
std::vector<Ref<SceneObject>> s_Elements;

class Rash
    : public Behaviour,
      public PointerEnterHandler,
      public PointerExitHandler,
      public PointerDownHandler,
      public PointerUpHandler,
      public PointerClickHandler,
      public BeginDragHandler,
      public DragHandler,
      public EndDragHandler,
      public DropHandler,
      public ScrollHandler,
      public SelectedByPress,
      public SelectHandler,
      public DeselectHandler,
      public UpdateSelectedHandler {
public:
    void OnPointerEnter(PointerEvent&) override { Act(); }
    void OnPointerExit(PointerEvent&) override { Act(); }
    void OnPointerDown(PointerEvent& event) override {
        // The insertion fails if the id is still there from a press that wasn't released. It comes
        // before Act, since Act may destroy this component.
        EXPECT_TRUE(m_Pressing.insert(event.PointerId).second);
        Act();
    }
    void OnPointerUp(PointerEvent& event) override {
        m_Pressing.erase(event.PointerId);
        Act();
    }
    void OnPointerClick(PointerEvent&) override { Act(); }
    void OnBeginDrag(PointerEvent& event) override {
        EXPECT_TRUE(m_Dragging.insert(event.PointerId).second);
        Act();
    }
    void OnDrag(PointerEvent& event) override {
        EXPECT_TRUE(event.IsDragging);
        Act();
    }
    void OnEndDrag(PointerEvent& event) override {
        m_Dragging.erase(event.PointerId);
        Act();
    }
    void OnDrop(PointerEvent&) override { Act(); }
    void OnScroll(PointerEvent&) override { Act(); }
    // The upper bound is exclusive, so the values are 0, 1 and 2, and selection is refused about
    // one time in three.
    bool CanBeSelected() const override { return Random::Integer(0, 3) > 0; }
    void OnSelect(UiEvent&) override { Act(); }
    void OnDeselect(UiEvent&) override { Act(); }
    void OnUpdateSelected(UiEvent&) override { Act(); }
    // While disabled, it isn't told when a press or drag ends.
    void OnDisabled() override {
        // If id 0 stayed in the set, the next press by pointer 0 after the component is enabled
        // again would fail in OnPointerDown.
        m_Pressing.clear();
        m_Dragging.clear();
    }

private:
    static const Class<Rash> s_Class;

    void Act() {
        if (s_Depth > 3 || !HasSceneObject())
            return;
        ++s_Depth;
        // The vector keeps its size during the storm, so this reference into it stays valid even
        // when the element itself is destroyed.
        const Ref<SceneObject>& other = s_Elements[Random::Integer(0, static_cast<int>(s_Elements.size()))];
        // An empty slot goes straight to the default. Otherwise ten of the 40 values change
        // something, so about three of four calls leave the scene alone.
        switch (other ? Random::Integer(0, 40) : 40) {
        case 0: DestroyNow(&GetSceneObject()); break;
        case 1: Destroy(&GetSceneObject()); break;
        case 2: DestroyNow(other.Get()); break;
        case 3: other->SetActive(!other->IsActive()); break;
        case 4: SetEnabled(false); break;
        case 5: s_System->Select(other.Get()); break;
        case 6: s_System->SetEnabled(false); break;
        case 7: DestroyNow(this); break;
        case 8: other->AddComponent<Rash>(); break;
        case 9: other->SetAsLastSibling(); break;
        default: break;
        }
        // Touches only a static, since the switch may have destroyed this component.
        --s_Depth;
    }

    std::set<int> m_Pressing, m_Dragging;  // Ids of pointers
};
const Class<Rash> Rash::s_Class("Test.Rash", [](Builder<Rash>& c) { c.Base<Behaviour>(); });

class EventStorm : public UiTest {
protected:
    // Picks each input without regard to earlier ones, so releases, moves and cancels also come
    // for fingers and buttons that aren't down.
    void Poke() {
        const Vector2 at{Random::Float(0, 1334), Random::Float(0, 750)};
        const int finger = Random::Integer(0, 3);
        const auto button = static_cast<PointerButton>(Random::Integer(0, 3));
        switch (Random::Integer(0, 9)) {
        case 0: InputFeed::FingerDown(finger, at); break;
        case 1: InputFeed::FingerMove(finger, at); break;
        case 2: InputFeed::FingerUp(finger, at); break;
        case 3: InputFeed::FingerCancel(finger); break;
        case 4: InputFeed::MouseDown(button, at); break;
        case 5: InputFeed::MouseUp(button, at); break;
        case 6: InputFeed::MouseMove(at); break;
        case 7: InputFeed::MouseWheel({0, 1}); break;
        case 8: InputFeed::MouseLeave(); break;
        }
    }
};

}  // namespace

TEST_F(EventStorm, NothingBreaksAndNoPressComesTwice) {
    FrameLoop loop;
    // The seed has a fixed default, so that a run can be repeated with the same random choices.
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 7));
    s_System = AddEvents();
    s_Elements.resize(30);
    for (int frame = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); frame > 0; --frame) {
        // Act may have disabled the system in the last frame, and the rest of the storm would then
        // go by without events.
        s_System->SetEnabled(true);
        for (Ref<SceneObject>& element : s_Elements) {
            // An element can lose its Rash through case 7 of Act and would then hardly change
            // anything. About one in ten of these is destroyed per round, and the next condition
            // refills its slot right away.
            if (element && !element->GetComponentInChildren<Rash>() && Random::Integer(0, 10) == 0)
                DestroyNow(element.Get());
            if (!element) {
                // The slot may be empty, as in the first round, or even be the one being filled;
                // then there is no parent rectangle.
                const Ref<SceneObject>& parent = s_Elements[Random::Integer(0, static_cast<int>(s_Elements.size()))];
                auto* const rect = parent ? RectTransform::Of(&parent->GetTransform()) : nullptr;
                element = &Add<Image>("element", {Random::Float(-500, 500), Random::Float(-300, 300)}, {400, 300}, rect)->GetSceneObject();
                element->AddComponent<Rash>();
            }
        }
        for (int i = Random::Integer(0, 5); i > 0; --i)
            Poke();
        loop.Run();
    }
}
