/*
 * Drives an EventSystem by direct selection and by fed keys, and sends events by hand, then
 * compares what the handlers logged with exact lists. Handlers write to the log with See, which
 * puts the frame number in front, and Seen returns the lines since its last call. The fixture runs
 * frame 1 and empties the log, so selections made right afterwards carry a 1, while fed keys are
 * handled in the next frame and carry a 2.
 */
#include "engine/events/EventSystem.h"
#include "engine/events/SendEvent.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Records the events that selection and keys cause. With TakesKeys, it uses the keys itself, so that they cause none.
class Field
    : public Behaviour,
      public SelectHandler,
      public DeselectHandler,
      public UpdateSelectedHandler,
      public SubmitHandler,
      public CancelHandler,
      public MoveHandler {
public:
    void OnSelect(UiEvent&) override { See("select " + Name()); }
    void OnDeselect(UiEvent&) override {
        See("deselect " + Name());
        // Selects from inside the Select call that is just taking the selection away, to test that
        // nested case.
        if (InsistsOn)
            EventSystem::Current()->Select(InsistsOn);
    }
    // Runs before the keys are turned into events: if the event is marked as used here, no move,
    // submit or cancel follows.
    void OnUpdateSelected(UiEvent& event) override { event.IsUsed = TakesKeys; }
    void OnSubmit(UiEvent&) override { See("submit " + Name()); }
    void OnCancel(UiEvent&) override { See("cancel " + Name()); }
    // Logs the number of the direction instead of the name; Up gives "move 1".
    void OnMove(MoveEvent& event) override { See("move " + std::to_string(static_cast<int>(event.Direction))); }

    bool TakesKeys = false;
    SceneObject* InsistsOn = nullptr;

private:
    static const Class<Field> s_Class;
};
const Class<Field> Field::s_Class("Test.Field", [](Builder<Field>& c) { c.Base<Behaviour>(); });

class Clicked : public Behaviour, public PointerClickHandler {
public:
    std::function<void()> Then;
    void OnPointerClick(PointerEvent& event) override {
        // Logs before calling Then, so that the line is there even if Then throws or destroys the
        // object.
        See("click " + Name());
        if (Then)
            Then();
    }

private:
    static const Class<Clicked> s_Class;
};
const Class<Clicked> Clicked::s_Class("Test.Clicked", [](Builder<Clicked>& c) { c.Base<Behaviour>(); });

class SelectionTest : public testing::Test {
protected:
    SelectionTest() {
        System = SceneObject::Create("Events")->AddComponent<EventSystem>();
        Loop.Run();
        Seen();
    }
    static Field* Make(const char* name) { return SceneObject::Create(name)->AddComponent<Field>(); }

    FrameLoop Loop;
    EventSystem* System;
};

}  // namespace

TEST_F(SelectionTest, KeysGoToWhatIsSelectedUnlessItTakesThemForItself) {
    Field* const field = Make("field");
    System->Select(&field->GetSceneObject());
    for (const KeyCode key : {KeyCode::Up, KeyCode::Return, KeyCode::Escape})
        InputFeed::Key({.Key = key});
    Loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("1 select field", "2 move 1", "2 submit field", "2 cancel field"));
    // With true as second argument, Up moves again but Return doesn't submit again.
    InputFeed::Key({.Key = KeyCode::Up}, true);
    InputFeed::Key({.Key = KeyCode::Return}, true);
    Loop.Run();
    EXPECT_THAT(Seen(), ElementsAre("3 move 1"));
    // Escape caused a cancel one frame earlier, but the back key doesn't count as used here.
    EXPECT_FALSE(System->HasUsedBackKey());
    field->TakesKeys = true;
    for (const KeyCode key : {KeyCode::Down, KeyCode::Escape}) {
        // Escape was pressed above and not released since, so a release comes first to make the
        // next one a new press.
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = key});
        InputFeed::Key({.Key = key});
    }
    Loop.Run();
    EXPECT_THAT(Seen(), IsEmpty());
    // The log is empty, yet the back key counts as used, because the field took it for itself.
    EXPECT_TRUE(System->HasUsedBackKey());
    field->GetSceneObject().SetActive(false);
    // The selection of an inactive object is dropped by the time the next frame has run.
    Loop.Run();
    EXPECT_EQ(System->Selected(), nullptr);
}

TEST_F(SelectionTest, WhatAHandlerSelectsMeanwhileStays) {
    Field *const first = Make("first"), *const second = Make("second");
    System->Select(&first->GetSceneObject());
    // Selecting the same object again causes no events, so the log below has only one "select
    // first" before the deselection.
    System->Select(&first->GetSceneObject());
    System->Select(&second->GetSceneObject());
    second->InsistsOn = &second->GetSceneObject();
    // Deselecting second makes its handler select second again. The outer call then gives up its
    // own choice: "select first" doesn't come another time, and second stays selected.
    System->Select(&first->GetSceneObject());
    EXPECT_EQ(System->Selected(), &second->GetSceneObject());
    EXPECT_THAT(Seen(), ElementsAre("1 select first", "1 deselect first", "1 select second", "1 deselect second", "1 select second"));
}

TEST_F(SelectionTest, EventsAreHandedOnAsTheyAre) {
    SceneObject* const parent = SceneObject::Create("parent");
    SceneObject* const child = SceneObject::Create("child");
    child->SetParent(parent);
    const auto event = std::make_shared<PointerEvent>();
    // No object has a handler yet, so there is nobody to take the event: SendEvent returns false,
    // also for a null target, and SendEventUpwards returns null.
    EXPECT_FALSE(SendEvent(parent, &PointerClickHandler::OnPointerClick, *event));
    EXPECT_FALSE(SendEvent(nullptr, &PointerClickHandler::OnPointerClick, *event));
    EXPECT_EQ(SendEventUpwards(child, &PointerClickHandler::OnPointerClick, *event), nullptr);

    // The event goes to all enabled handlers on the object, also after one that throws, but no longer once the object is destroyed.
    auto* const first = parent->AddComponent<Clicked>();
    // Of the four handlers, this one logs and throws, the second is disabled and skipped, the
    // third logs and destroys the parent, and the fourth is no longer reached. That makes two
    // lines in the log.
    first->Then = [] { throw std::runtime_error("broken"); };
    parent->AddComponent<Clicked>()->SetEnabled(false);
    parent->AddComponent<Clicked>()->Then = [parent] { DestroyNow(parent); };
    parent->AddComponent<Clicked>();
    // SendEvent tries only the object itself and doesn't climb to the parent, which has handlers
    // by now.
    EXPECT_FALSE(SendEvent(child, &PointerClickHandler::OnPointerClick, *event));
    const Logged logged;
    // The result names the object that handled the event, even though it was destroyed meanwhile;
    // only the address is compared.
    EXPECT_EQ(SendEventUpwards(child, &PointerClickHandler::OnPointerClick, *event), parent);
    EXPECT_THAT(logged.Lines, ElementsAre(testing::StartsWith("exception: broken\n")));
    EXPECT_THAT(Seen(), ElementsAre("1 click parent", "1 click parent"));
}
