/*
 * Measures what a frame of a full interface costs, depending on how much of it has changed.
 * FullScreen builds a canvas of 2,000 images and runs one frame, so that the loops start with a
 * finished screen. Frames then applies a change and runs a frame, again and again. The ratios
 * compare small changes, or none, with AllRebuilt, which marks every image as changed. The last
 * measurement runs no frames in its loop and only searches for elements under a pointer.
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

#include <vector>

namespace {

// 40 rows of 50 images. Every second image shows a sliced sprite, the others are plain rectangles.
class FullScreen {
public:
    std::vector<Image*> Elements;
    std::vector<SceneObject*> Rows;
    Canvas* Surface = nullptr;

    FullScreen() {
        Clock::SetFixedFrameTime(1.0 / 60);
        MainLoop::Start();
        m_Object = SceneObject::Create("Screen");
        Surface = m_Object->AddComponent<Canvas>();
        m_Object->AddComponent<CanvasScaler>();
        // All sliced images share this sprite. Its borders of 8 pixels split the 24 x 24 texture
        // into nine equal parts.
        auto* frame = new Sprite(new Texture2D(24, 24), {0, 0, 24, 24}, {0.5f, 0.5f}, 100, {8, 8, 8, 8});
        for (int row = 0; row < 40; ++row) {
            SceneObject* parent = Rows.emplace_back(SceneObject::Create("Row"));
            parent->SetParent(m_Object, false);
            // Rows go down in steps of 18, from 360 to 360 - 39 * 18 = -342. With images 16 high,
            // 2 remain between them.
            RectTransform::OfOrMake(*parent).SetAnchoredPosition({0, 360 - 18.0f * static_cast<float>(row)});
            for (int column = 0; column < 50; ++column) {
                SceneObject* element = SceneObject::Create("Element");
                element->SetParent(parent, false);
                Image* image = Elements.emplace_back(element->AddComponent<Image>());
                image->GetRectTransform().SetSizeDelta({20, 16});
                // Columns reach from -625 to 600 in steps of 25, so images 20 wide don't overlap.
                image->GetRectTransform().SetAnchoredPosition({25.0f * static_cast<float>(column - 25), 0});
                if (column % 2)
                    image->SetSprite(frame);
                image->SetType(ImageType::Sliced);
            }
        }
        // Does the first building of all elements here, which would otherwise fall into the first
        // measured frame.
        MainLoop::RunFrame();
    }
    ~FullScreen() {
        DestroyNow(m_Object);
        // One more frame after the destruction, so that what it leaves to do isn't left to the
        // next measurement.
        MainLoop::RunFrame();
    }

private:
    SceneObject* m_Object;
};

// `change` gets the screen before each frame, and its own cost is measured along with the frame.
template <class Change> void Frames(benchmark::State& state, Change change) {
    FullScreen screen;
    for (auto _ : state) {
        change(screen);
        MainLoop::RunFrame();
    }
}

// The common yardstick of the three ratios below, and also the source of the cost per element.
void AllRebuilt(benchmark::State& state) {
    Frames(state, [](FullScreen& screen) {
        for (Image* image : screen.Elements)
            image->SetAllDirty();
    });
}

const Ratio s_Still(
    "A frame of 2,000 elements at rest, to one that rebuilds all", 0.05, [](benchmark::State& state) { Frames(state, [](FullScreen&) {}); },
    AllRebuilt);
const Ratio s_Moved(
    "The same, with every row moved", 0.5,
    [](benchmark::State& state) {
        // Only the 40 row objects are moved. Their images follow as children, without being marked
        // as changed one by one.
        Frames(state, [](FullScreen& screen) {
            for (SceneObject* row : screen.Rows)
                row->GetTransform().Translate({0, 0.01f, 0});
        });
    },
    AllRebuilt);
const Ratio s_Blinking(
    "The same, with one element switched off and on", 0.5,
    [](benchmark::State& state) {
        Frames(state, [](FullScreen& screen) {
            // Element 1000 is the first one in row 20, a plain rectangle. It changes its state in
            // each frame, so it is off in every second one.
            SceneObject& element = screen.Elements[1000]->GetSceneObject();
            element.SetActive(!element.IsActive());
        });
    },
    AllRebuilt);
// 2000 is the number of elements that a round handles, 40 rows of 50, and has to follow the layout
// in FullScreen.
const Each s_Rebuild("Making one of 2,000 elements anew", 500, 2000, AllRebuilt);
const Each s_Hits("Finding what the pointer is on, among 2,000 elements: one", 50, 2000, [](benchmark::State& state) {
    FullScreen screen;
    float x = 0;
    // The pointer moves on by 1 in each round at a height of 300, so successive searches don't ask
    // for the same point.
    for (auto _ : state)
        screen.Surface->VisitHits({x += 1, 300}, [](Graphic&) { return true; });
});

}  // namespace
