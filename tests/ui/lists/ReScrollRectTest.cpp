/*
 * Drives a ReScrollRect with simulated finger input and checks which script callbacks it calls, in
 * which order and with what event data. The fixture builds a view with content for this, and each
 * step feeds input, runs the loop and then reads what the callbacks noted. A separate test covers
 * the list item that shows its number and takes its height from its data.
 */
#include "client/ui/lists/ReScrollRect.h"

#include "client/ui/lists/DiffSizeContentItem.h"
#include "engine/controls/Scrollbar.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Text.h"
#include "tests/ui/panels/ScriptPanel.h"

namespace {

class ReScrollRectTest : public ScriptPanel {
protected:
    ReScrollRectTest() {
        auto* const view = AddControl<ReScrollRect>("view");
        view->SetContent(&AddRect("content", {}, {100, 500}, RectTransform::Of(&view->GetTransform())));
        // From here on, the script's `view` is the component, so that callbacks can be set on it
        // directly.
        Run("view = view:GetComponent(ReScrollRect)");
    }
    // `way` is relative: Finger keeps the sum, so later steps start where the last one ended.
    void Move(float way) {
        InputFeed::FingerMove(1, Finger += Vector2{0, way});
        Loop.Run();
    }
    Vector2 Finger;
};

}  // namespace

TEST_F(ReScrollRectTest, TellsOfDragsAndOfThePointerThatLeaves) {
    // A callback without an event notes an empty value, so "Down , and , Down 20" is the plain
    // pair followed by the one with the event. The exit callback is bound to a table, which
    // arrives as self.
    Run(R"(
        local function note(name) return function(event) hear(name, event and math.floor(event.Delta.y) or '') end end
        for _, name in ipairs{'Down', 'Up', 'Drag'} do
            view['OnPointer' .. name] = note(name)
            view['OnPointer' .. name .. 'WithParam'] = note(name)
        end
        view.OnPointerDown = view.OnPointerDown + note('and')
        view.OnExit, view.OnExitWithParam = note('Exit'), ReScrollRect.OnScrollExitWithParam(function(self, event) hear(self.name, event.PointerId) end, {name = 'table'})
    )");
    const Vector3 place = SceneObject::Find("view")->GetTransform().Position();
    const Vector3 pixel = Eye->WorldToScreenPoint(place);
    Finger = {pixel.x, pixel.y};
    InputFeed::FingerDown(1, Finger);
    Loop.Run();
    EXPECT_EQ(Heard(), "") << "a press is no drag";
    Move(20);
    EXPECT_EQ(Heard(), "Down , and , Down 20, Drag , Drag 20");
    EXPECT_NE(SceneObject::Find("content")->GetTransform().LocalPosition().y, 0) << "it scrolls all the same";
    Move(5);
    EXPECT_EQ(Heard(), "Drag , Drag 5");
    Move(200);
    EXPECT_EQ(Heard(), "Drag , Drag 200, Exit , table 0");
    Release();
    EXPECT_EQ(Heard(), "Up , Up 0");

    Run("view.OnPointerDown = nil view.OnPointerDownWithParam = function(event) kept = event end");
    // Takes back the 20 + 5 + 200 moved so far, so the press lands on the view again.
    InputFeed::FingerDown(1, Finger += Vector2{0, -225});
    Loop.Run();
    Move(20);
    Heard();
    // The kept event is passed in by hand after its frame and still reports 20, even for Up, where
    // a real release gave 0. OnBeginDrag notes nothing, as its callbacks were replaced above.
    EXPECT_EQ(Run("view:OnBeginDrag(kept) view:OnDrag(kept) view:OnPointerExit(kept) view:OnEndDrag(kept)"), "");
    EXPECT_EQ(Heard(), "Drag , Drag 20, Exit , table 0, Up , Up 20");
}

TEST_F(ReScrollRectTest, AnItemShowsItsNumberAndHeight) {
    auto* const text = Add<Text>("text", {}, {300, 40});
    auto* const item = text->GetSceneObject().AddComponent<DiffSizeContentItem>();
    // The field is set through the class info, as loaded content would do; the cast relies on its
    // being a Ref<Text>.
    const ClassInfo& type = Class<DiffSizeContentItem>::Info();
    *static_cast<Ref<Text>*>(type.FindField("text")->In(*item)) = text;
    ListItemData data;
    data.index = -7;
    data.itemSize = {200, 120};
    item->SetData(data);
    EXPECT_EQ(text->GetText(), "-7");
    EXPECT_EQ(item->Name(), "-7");
    // Only the height comes from the data: the width stays 300 although itemSize says 200.
    EXPECT_EQ(RectTransform::Of(&item->GetTransform())->Size(), Vector2(300, 120));
    EXPECT_EQ(DiffSizeContentItem::GetItemSize(0, {std::make_shared<ListItemData>(data)}), Vector2(200, 120));
    EXPECT_THROW(DiffSizeContentItem::GetItemSize(-1, {}), std::out_of_range);
}
