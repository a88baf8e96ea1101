/*
 * Measures a masked list of 500 rows in two situations: the first frame after it is built, and the
 * steady frames while it scrolls. LongList builds the objects without running a frame, so the work
 * of the first showing is left to the first call of Frame. Open times just that call with a new
 * list each round, whereas Scroll makes it ahead of the loop.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/draw/Texture2D.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"

#include <optional>
#include <string>

namespace {

// 500 rows, each with a frame, a portrait, a name and a line of text, behind a window that has room for five of them.
class LongList {
public:
    LongList() {
        Clock::SetFixedFrameTime(1.0 / 60);
        MainLoop::Start();
        m_Screen = SceneObject::Create("Screen");
        m_Screen->AddComponent<Canvas>();
        m_Screen->AddComponent<CanvasScaler>();
        // Rows are 100 apart, so a height of 500 has room for five. The mask cuts off the rest,
        // though all 500 rows exist.
        RectTransform& window = Add("Window", m_Screen, {}, {600, 500});
        window.GetSceneObject().AddComponent<RectMask>();
        // 500 rows of 100 pixels give the height of 50,000, which has to change along with the
        // number of rows.
        m_Content = &Add("Content", &window.GetSceneObject(), {}, {600, 50'000});
        // The two sprites are shared by all rows.
        auto* frame = new Sprite(new Texture2D(24, 24), {0, 0, 24, 24}, {0.5f, 0.5f}, 100, {8, 8, 8, 8});
        auto* portrait = new Sprite(new Texture2D(64, 64), {0, 0, 64, 64}, {0.5f, 0.5f}, 100, {});
        for (int i = 0; i < 500; ++i) {
            // Row 0 is at 24,950 and row 499 at -24,950, so the rows lie evenly around the middle
            // of the content. Heights of 90 leave gaps of 10.
            SceneObject& row =
                Add("Row", &m_Content->GetSceneObject(), {0, 24'950 - 100.0f * static_cast<float>(i)}, {580, 90}).GetSceneObject();
            auto* back = row.AddComponent<Image>();
            back->SetSprite(frame);
            back->SetType(ImageType::Sliced);
            Add("Portrait", &row, {-240, 0}, {64, 64}).GetSceneObject().AddComponent<Image>()->SetSprite(portrait);
            // The names differ from row to row, while the second line is the same everywhere.
            Add("Name", &row, {40, 20}, {400, 30}).GetSceneObject().AddComponent<Text>()->SetText("Monster " + std::to_string(i));
            Add("Line", &row, {40, -20}, {400, 30}).GetSceneObject().AddComponent<Text>()->SetText("likes berries, naps and rain");
        }
    }
    ~LongList() {
        DestroyNow(m_Screen);
        MainLoop::RunFrame();
    }

    // Scrolls by 3 pixels, runs the frame and waits for its drawing, in this order, so that the
    // time covers the picture with the new position.
    void Frame() {
        m_Content->SetAnchoredPosition({0, m_Content->AnchoredPosition().y + 3});
        MainLoop::RunFrame();
        m_Pixel.ReadPixels({0, 0, 1, 1}, 0, 0);  // waits until all is drawn
    }

private:
    // Creates an object with a rectangle below `parent` and returns the rectangle, through which
    // callers reach the object to add components. The position counts from the parent, as the
    // rectangle is set after the parent.
    static RectTransform& Add(const char* name, SceneObject* parent, Vector2 position, Vector2 size) {
        SceneObject* const object = SceneObject::Create(name);
        object->SetParent(parent, false);
        RectTransform& rect = RectTransform::OfOrMake(*object);
        rect.SetAnchoredPosition(position);
        rect.SetSizeDelta(size);
        return rect;
    }

    SceneObject* m_Screen;
    RectTransform* m_Content;
    Texture2D& m_Pixel = *new Texture2D(1, 1);
};

void Open(benchmark::State& state) {
    for (auto _ : state) {
        state.PauseTiming();
        // The optional allows building and destroying the list by hand while the clock is paused.
        // Just the first frame is timed.
        std::optional<LongList> list(std::in_place);
        state.ResumeTiming();
        list->Frame();
        state.PauseTiming();
        // Destroyed with the clock still paused, because the destructor runs a frame of its own.
        // Timing resumes before the round ends, as the next one starts by pausing it.
        list.reset();
        state.ResumeTiming();
    }
}
void Scroll(benchmark::State& state) {
    LongList list;
    // The first frame, which Open measures, is done ahead of the loop, so that it doesn't distort
    // the scrolling frames.
    list.Frame();
    for (auto _ : state)
        list.Frame();
}

const Whole s_Open("The first frame of a list of 500 rows, drawn", 8, Open);
const Whole s_Scroll("A frame of a list of 500 rows that scrolls, drawn", 3, Scroll);

}  // namespace
