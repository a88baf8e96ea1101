/*
 * Checks that the cost of a frame in long lists hardly depends on their length, by comparing
 * 10,000 items with 100 in the same kind of list. Screen sets up any of three list classes with
 * the same rows and scrolls it, and Turn does likewise for a ring, turned by a simulated finger.
 * Both fill the fields of the component from JSON, where objects are named by their ids, and only
 * then hand over the items. Building is outside the measured loops.
 */
#include "bench/Measure.h"

#include "client/ui/carousels/UIRingWrapContent.h"
#include "client/ui/lists/ReScrollRect.h"
#include "client/ui/lists/UIDiffSizeWarpContent.h"
#include "client/ui/lists/UIGroupWarpContent.h"
#include "client/ui/lists/UIWarpContent.h"
#include "engine/app/MainLoop.h"
#include "engine/base/Text.h"
#include "engine/controls/Scrollbar.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/FieldJson.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"

namespace {

// A list with `items` rows of text, of which twelve or thirteen are in view. Each frame scrolls on by 30 pixels, or from the end back to
// the start.
template <class List>
class Screen {
public:
    // How far the list can scroll: rows of 40 plus 10 of space, less the 600 pixels in view. That
    // is 4,400 for 100 items and 499,400 for 10,000.
    explicit Screen(int items) : m_Length(50.0f * static_cast<float>(items) - 600) {
        Clock::SetFixedFrameTime(1.0 / 60);
        MainLoop::Start();
        m_Screen = SceneObject::Create("Screen");
        m_Screen->AddComponent<Canvas>();
        // The template for items and headers alike. It is switched off so that the template itself
        // isn't shown among the rows.
        SceneObject& row = Add("Row", {600, 40}).GetSceneObject();
        row.AddComponent<Text>()->SetText("likes berries, naps and rain");
        row.SetActive(false);
        RectTransform& view = Add("View", {600, 600});
        m_Content = &Add("Content", {600, 0});
        // Add hangs everything below the screen, so the content is moved below the view here.
        m_Content->SetParent(&view, false);
        auto* const scroll = view.GetSceneObject().AddComponent<ReScrollRect>();
        scroll->SetContent(m_Content);
        // Frame sets the position itself, so the scroll view should not pull the content back to
        // any limits.
        scroll->SetMovement(ScrollMovement::Unrestricted);
        List& list = *view.GetSceneObject().AddComponent<List>();
        const std::string rowId = ToText(row.Id());
        // One JSON text serves all three list classes, and so holds the fields of each. It has to
        // be read before the items are set up below, which need the template and the sizes.
        FieldJson::Read(
            Json::Parse(
                R"({"scrollRect": )" + ToText(scroll->Id()) + R"(, "content": )" + ToText(m_Content->Id()) + R"(, "goItemPrefab": )" +
                rowId + R"(, "goHeaderPrefab": )" + rowId + R"(, "itemPrefab": )" + rowId +
                R"(, "spacing": {"x": 0, "y": 10}, "needMoveTop": false, "cellHeight": 40, "cellHeightSpace": 10, "heightSpace": 10, "headerHeight": 40,
                                         "viewCount": 13, "viewPixel": 600, "arrangement": 1})"),
            list);
        // Picks the set-up by the methods that the list class offers, at compile time, so a branch
        // that doesn't fit isn't compiled. A class with ClickHeader gets one group with all items,
        // opened by a click on its header. One with AddItem gets the items one by one, and others
        // just the number.
        if constexpr (requires { list.ClickHeader(0); }) {
            list.Init({items});
            list.ClickHeader(0);
        } else if constexpr (requires { list.AddItem(0, Vector2()); }) {
            for (int i = 0; i < items; ++i)
                list.AddItem(i, {600, 40});
        } else {
            list.Init(items);
        }
    }
    ~Screen() {
        DestroyNow(m_Screen);
        MainLoop::RunFrame();
    }

    // With 100 items, 146 frames lead to 4,380. The next would be at 4,410, beyond 4,400, so it
    // jumps back to 0. The content is moved before the frame runs, so the list reacts within it.
    void Frame() {
        m_Scrolled += 30;
        if (m_Scrolled > m_Length)
            m_Scrolled = 0;
        m_Content->SetAnchoredPosition({0, m_Scrolled});
        MainLoop::RunFrame();
    }

private:
    // Needs m_Screen, so the constructor creates that first.
    RectTransform& Add(const char* name, Vector2 size) {
        SceneObject* const object = SceneObject::Create(name);
        object->SetParent(m_Screen, false);
        RectTransform& rect = RectTransform::OfOrMake(*object);
        rect.SetSizeDelta(size);
        return rect;
    }

    SceneObject* m_Screen;
    RectTransform* m_Content;
    float m_Length, m_Scrolled = 0;
};

// The type of the list is the same on both sides of a ratio and just the number of items differs.
template <class List, int Items> void Scroll(benchmark::State& state) {
    Screen<List> screen(Items);
    for (auto _ : state)
        screen.Frame();
}

// Four items are in view. A finger turns the ring to and fro, by up to nine items.
template <int Items> void Turn(benchmark::State& state) {
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    SceneObject* const ring = SceneObject::Create("Ring");
    ring->AddComponent<Canvas>();
    // The template isn't placed below the ring, so it has to be destroyed separately at the end.
    SceneObject* const item = SceneObject::Create("Item");
    item->AddComponent<Text>()->SetText("berries");
    item->SetActive(false);
    SceneObject* const content = SceneObject::Create("Content");
    content->SetParent(ring, false);
    auto* const turned = ring->AddComponent<UIRingWrapContent>();
    // Radius, angle, content and template have to be in place before InitItem creates the ring
    // from them.
    FieldJson::Read(Json::Parse(R"({"m_Radius": 200, "m_OneItemAngle": 5, "m_Content": )" + ToText(RectTransform::OfOrMake(*content).Id()) +
                                R"(, "m_ItemPrefab": )" + ToText(item->Id()) + "}"),
                    *turned);
    turned->SetShowType(UIRingWrapContent::RingLayoutMode::Loop);
    turned->InitItem(Items);
    // One event object is reused for the whole drag, with only its position changing.
    const auto finger = std::make_shared<PointerEvent>();
    const Vector2 middle = static_cast<Vector2>(ring->GetTransform().Position());
    finger->Position = middle + Vector2{-300, -300};
    // The drag has to begin before the loop, at the finger's lowest point, as OnDrag continues
    // from there.
    turned->OnBeginDrag(*finger);
    float frame = 0;
    for (auto _ : state) {
        // The height swings between -300 and 0 in steps of 20: frame 1 gives -280, frame 15 gives
        // 0 and frame 30 is back at -300. The finger thus never rests, and the ring doesn't wander
        // off however many rounds are run.
        finger->Position = middle + Vector2{-300, Math::PingPong(20 * ++frame, 300) - 300};
        turned->OnDrag(*finger);
        MainLoop::RunFrame();
    }
    DestroyNow(ring);
    DestroyNow(item);
    MainLoop::RunFrame();
}

const Ratio s_Grid("A frame of a grid list of 10,000 items that scrolls, to one of 100", 1.5, Scroll<UIWarpContent, 10'000>,
                   Scroll<UIWarpContent, 100>);
const Ratio s_Groups("A frame of a group list of 10,000 items that scrolls, to one of 100", 1.5, Scroll<UIGroupWarpContent, 10'000>,
                     Scroll<UIGroupWarpContent, 100>);
const Ratio s_Chat("A frame of a list of 10,000 items of any size that scrolls, to one of 100", 1.5, Scroll<UIDiffSizeWarpContent, 10'000>,
                   Scroll<UIDiffSizeWarpContent, 100>);
// The text says what both sides share; the ring differs from the lists above in being dragged
// rather than having its content moved.
const Ratio s_Ring("A frame of a ring of 10,000 items that turns, to one of 100", 1.5, Turn<10'000>, Turn<100>);

}  // namespace
