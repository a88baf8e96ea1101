/*
 * Checks which UI elements a point on the screen hits, and in what order, when several canvases
 * overlap. A canvas takes part through a CanvasCaster on its own object, and RayCaster joins their
 * hits from front to back. HitsAt turns these hits into names for comparison. The last test sends
 * touches through InputFeed instead and asks an EventSystem whether a finger is over an element.
 */
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventHandlers.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class CanvasCasterTest : public UiTest {
protected:
    CanvasCasterTest() {
        // The fixture's own canvas needs a caster too, or elements placed directly on it would not
        // be hit.
        Surface->GetSceneObject().AddComponent<CanvasCaster>();
        Loop.Run();
    }

    // Makes a touchable canvas whose order number decides its place, instead of its position among
    // its siblings.
    Canvas* AddCanvas(const char* name, int order, RectTransform* parent = nullptr) {
        Canvas* const canvas = Add<Canvas>(name, {}, {100, 100}, parent);
        canvas->SetOverridesSorting(true);
        canvas->SetSortingOrder(order);
        canvas->GetSceneObject().AddComponent<CanvasCaster>();
        return canvas;
    }

    std::vector<std::string> HitsAt(Vector2 point) {
        std::vector<std::string> names;
        for (const PointerHit& hit : RayCaster::CastAll(point))
            names.push_back(hit.Object->Name());
        // Checks on each call that CastFirst agrees with the front of CastAll. Its object is null
        // when nothing is hit, which matches an empty list.
        const PointerHit first = RayCaster::CastFirst(point);
        EXPECT_EQ(first.Object ? first.Object->Name() : "", names.empty() ? "" : names[0]);
        return names;
    }

    FrameLoop Loop;
};

// Destroys its object when it is clicked.
class Closer : public Behaviour, public PointerClickHandler {
public:
    // The object goes away in the middle of its own click, so the event system can't rely on it
    // after this call.
    void OnPointerClick(PointerEvent&) override { DestroyNow(&GetSceneObject()); }

private:
    static const Class<Closer> s_Class;
};
const Class<Closer> Closer::s_Class("Test.Closer", [](Builder<Closer>& c) { c.Base<Behaviour>(); });

}  // namespace

TEST_F(CanvasCasterTest, TheFrontMostElementComesFirstWhateverItsCanvas) {
    // The canvas in front is made first, so the expected order can't come from the order of
    // creation.
    Canvas* const high = AddCanvas("high", 5);
    Canvas* const low = AddCanvas("low", -1);
    Add<Image>("on high", {}, {100, 100}, &high->GetRectTransform());
    Add<Image>("on low", {}, {100, 100}, &low->GetRectTransform());
    Add<Image>("below");
    Add<Image>("above");
    // This canvas is made without a parent. It has no order number set, yet it lies in front of
    // the canvas with order 5.
    Canvas* const overlay = SceneObject::Create("overlay")->AddComponent<Canvas>();
    overlay->GetSceneObject().AddComponent<CanvasCaster>();
    Add<Image>("on overlay", {}, {2000, 2000}, &overlay->GetRectTransform());
    // A canvas without a sorting order of its own is drawn among its siblings. Its elements can only be touched if it has a
    // CanvasCaster.
    Canvas* const inPlace = Add<Canvas>("in place");
    Add<Image>("on in place", {}, {100, 100}, &inPlace->GetRectTransform());
    Add<Image>("last");
    Loop.Run();
    // Order 5 comes before the elements of the fixture's canvas, and -1 after them. Among
    // siblings, the one made last is in front. The element on the canvas without a caster is
    // missing.
    EXPECT_THAT(HitsAt(Middle), ElementsAre("on overlay", "on high", "last", "above", "below", "on low"));
    inPlace->GetSceneObject().AddComponent<CanvasCaster>();
    // The new caster counts at once, without another frame.
    EXPECT_THAT(HitsAt(Middle), ElementsAre("on overlay", "on high", "last", "on in place", "above", "below", "on low"));
    // Three ways to take elements out of reach: an inactive object, a disabled caster, and a group
    // that lets rays through.
    overlay->GetSceneObject().SetActive(false);
    high->GetSceneObject().GetComponent<CanvasCaster>()->SetEnabled(false);
    low->GetSceneObject().AddComponent<CanvasGroup>()->SetBlocksRaycasts(false);
    EXPECT_THAT(HitsAt(Middle), ElementsAre("last", "on in place", "above", "below"));
    EXPECT_THAT(HitsAt({10, 10}), IsEmpty());
}

TEST_F(CanvasCasterTest, AFingerIsOverAnElementFromItsFirstFrameToItsLast) {
    EventSystem* const system = SceneObject::Create("Events")->AddComponent<EventSystem>();
    Add<Image>("button")->GetSceneObject().AddComponent<Closer>();
    Loop.Run();
    EXPECT_FALSE(system->IsPointerOverElement());
    // The tap is quicker than a frame, and its click destroys the button: the finger still counts as over an element.
    InputFeed::FingerDown(1, Middle);
    InputFeed::FingerUp(1);
    Loop.Run();
    EXPECT_THAT(HitsAt(Middle), IsEmpty());
    EXPECT_TRUE(system->IsPointerOverElement());
    // Asked for by its number, the lifted finger is no longer over anything, unlike in the general
    // question above.
    EXPECT_FALSE(system->IsPointerOverElement(1));
    // The general answer stays true for one more frame after that of the tap, and turns false in
    // the one after.
    Loop.Run();
    EXPECT_TRUE(system->IsPointerOverElement());
    Loop.Run();
    EXPECT_FALSE(system->IsPointerOverElement());
}
