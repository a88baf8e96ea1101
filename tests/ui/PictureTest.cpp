/*
 * Draws whole frames of UI and checks single pixels, the element hit by a touch, or the counts of
 * the renderer. A test builds its elements under the canvas of the fixture or on canvases of its
 * own, calls Draw, which updates the UI and then renders, and reads colours back with PixelAt in
 * units of the root canvas. The order matters: a change shows in the pixels only after another
 * Draw. One test also saves its frames as pictures to look at.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/events/CanvasCaster.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/UiUpdate.h"
#include "tests/Folders.h"
#include "tests/draw/Shapes.h"
#include "tests/ui/Screen.h"

#include <cmath>
#include <filesystem>

namespace {

// A sprite of a rounded plate with a light rim. Its borders are for images of the type Sliced.
Sprite* MakePlate() {
    // The borders of the sprite below are as wide as Radius, so a sliced image stretches only the
    // straight parts and the corners stay round.
    constexpr int Size = 48, Radius = 16;
    auto* picture = new Texture2D(Size, Size);
    for (int y = 0; y < Size; ++y)
        for (int x = 0; x < Size; ++x) {
            // How far the middle of the pixel lies outside the inner square from 16 to 32, or 0
            // within it. Both ends give the same: x = 0 and x = 47 are each 15.5 away.
            const float dx = std::max({Radius - x - 0.5f, x + 0.5f - (Size - Radius), 0.0f});
            const float dy = std::max({Radius - y - 0.5f, y + 0.5f - (Size - Radius), 0.0f});
            // Halfway up the left edge this is 16 - 15.5 = 0.5, a pixel of the rim with half its
            // opacity, which smooths the outline. In the corner pixel it is 16 - 21.9, below zero,
            // and the alpha is clamped to 0.
            const float fromEdge = Radius - std::hypot(dx, dy);
            // The inside is 0.8 and not white, so a tinted plate shows 0.8 of its colour there.
            // The expected colour of the panel below counts on that.
            const float rim = fromEdge < 3 ? 1.0f : 0.8f;
            picture->SetPixel(x, y, {rim, rim, rim, std::min(std::max(fromEdge, 0.0f), 1.0f)});
        }
    picture->Apply();
    return new Sprite(picture, {0, 0, Size, Size}, {0.5f, 0.5f}, 100, {16, 16, 16, 16});
}

}  // namespace

class InterfacePicture : public UiTest {
protected:
    Color PixelAt(float x, float y) const {
        // The point goes from the units of Root through the world to the screen by way of Eye, so
        // callers needn't know the resolution or the scale. For a canvas that isn't seen through
        // Eye this would give the wrong pixel.
        const Vector2 pixel = RectTransform::WorldToScreenPoint(Root->TransformPoint({x, y}), Eye);
        auto* picture = new Texture2D(1, 1);
        picture->ReadPixels({pixel.x, pixel.y, 1, 1}, 0, 0);
        return picture->GetPixel(0, 0);
    }
    static void Draw() {
        // Rendering comes second, so that the frame shows the layout of this moment and not that
        // of the frame before.
        UiUpdate::Run();
        Rendering::DrawFrame();
    }
    static void Save(const std::string& name) {
        std::filesystem::create_directories(BuildFolder + "/pictures");
        Rendering::SavePicture(BuildFolder + "/pictures/" + name + ".png");
    }
};

// A whole screen, at the sizes of three kinds of device.
TEST_F(InterfacePicture, AScreenLooksRightOnEveryDevice) {
    Sprite* plate = MakePlate();
    Image* back = Add<Image>("back");
    // Anchors in opposite corners and no size of its own make it fill the canvas at every
    // resolution.
    back->GetRectTransform().SetAnchors({0, 0}, {1, 1});
    back->GetRectTransform().SetSizeDelta({});
    back->SetColor({0.13f, 0.2f, 0.32f});

    Image* panel = Add<Image>("panel", {0, 0}, {900, 500});
    panel->SetSprite(plate);
    panel->SetType(ImageType::Sliced);
    panel->SetColor({0.9f, 0.94f, 1});
    panel->GetSceneObject().AddComponent<Shadow>()->SetEffectDistance({6, -6});

    Image* window = Add<Image>("window", {-150, 0}, {520, 400}, &panel->GetRectTransform());
    window->SetColor({0.2f, 0.3f, 0.45f});
    window->GetSceneObject().AddComponent<RectMask>();
    // The list reaches from 240 to -360 in a window that ends at 200 and -200, so the mask has
    // something to cut off at both ends.
    RectTransform& list = AddRect("list", {0, -60}, {500, 600}, &window->GetRectTransform());
    auto* grid = list.GetSceneObject().AddComponent<GridLayoutGroup>();
    // Four columns take 4 * 115 + 3 * 10 = 490 of the 500 units, so the twenty items make five
    // rows.
    grid->SetCellSize({115, 115});
    grid->SetSpacing({10, 10});
    for (int i = 0; i < 20; ++i) {
        Image* item = Add<Image>("item", {}, {}, &list);
        item->SetSprite(plate);
        item->SetType(ImageType::Sliced);
        item->SetColor({0.4f + 0.03f * static_cast<float>(i), 0.9f - 0.03f * static_cast<float>(i), 0.6f});
    }

    Image* clock = Add<Image>("clock", {280, 120}, {140, 140}, &panel->GetRectTransform());
    clock->SetSprite(plate);
    clock->SetType(ImageType::Filled);
    clock->SetFillMethod(ImageFill::Radial);
    clock->SetFillAmount(0.7f);
    clock->SetColor({1, 0.6f, 0.2f});
    clock->GetSceneObject().AddComponent<Outline>()->SetEffectDistance({3, 3});

    RectTransform& faded = AddRect("faded", {280, -80}, {200, 120}, &panel->GetRectTransform());
    // The alpha belongs to the group, so it applies to both images below, which overlap and are
    // turned along with it.
    faded.GetSceneObject().AddComponent<CanvasGroup>()->SetAlpha(0.4f);
    faded.SetLocalEulerAngles({0, 0, 15});
    Add<Image>("red", {-30, 0}, {100, 100}, &faded)->SetColor({1, 0, 0});
    Add<Image>("blue", {30, 0}, {100, 60}, &faded)->SetColor({0, 0, 1});

    Image* corner = Add<Image>("corner", {-10, -10}, {80, 80});
    corner->GetRectTransform().SetAnchors({1, 1}, {1, 1});
    corner->GetRectTransform().SetPivot({1, 1});
    // Written after anchors and pivot, so that it counts from the upper right corner of the
    // canvas. The square then covers 10 to 90 units from both edges, and the check at 50 hits its
    // middle.
    corner->GetRectTransform().SetAnchoredPosition({-10, -10});
    corner->SetColor({0.2f, 1, 0.4f});

    for (const auto& [width, height] : {std::pair{1334, 750}, {2340, 1080}, {1024, 768}}) {
        SCOPED_TRACE(std::to_string(width) + " x " + std::to_string(height));
        Screen::SetResolution(width, height);
        // Goes by the width where that is the tighter side, otherwise by the height. For 1024 x
        // 768 the ratios are 0.77 and 1.02, which gives 0; for 2340 x 1080 they are 1.75 and 1.44,
        // which gives 1. Equal ratios give 1 as well.
        Scaler->SetMatchWidthOrHeight(static_cast<float>(width) / 1334 < static_cast<float>(height) / 750 ? 0 : 1);
        Draw();
        Save("screen-" + std::to_string(width));
        const Vector2 half = Root->Size() / 2;
        EXPECT_EQ(PixelAt(half.x - 50, half.y - 50), Color(Color32(51, 255, 102)));
        EXPECT_EQ(PixelAt(-half.x + 20, 0), Color(Color32(33, 51, 82)));
        // The window starts 260 units left of its middle and the list only 250, so this point lies
        // in the strip between them, 2 units above the lower edge.
        EXPECT_EQ(PixelAt(-150 - 258, -198), Color(Color32(51, 77, 115))) << "the window";
        // The fourth row of items reaches from -135 down to -250 and would come this far without
        // the mask. What shows is the panel, its colour times the 0.8 of the plate: 0.9 * 0.8 *
        // 255 is 184.
        EXPECT_EQ(PixelAt(-150, -215), Color(Color32(184, 192, 204))) << "the list ends where its window does";
    }
}

TEST_F(InterfacePicture, LaterSiblingsAndHigherCanvasesLieOnTop) {
    auto* lower = Add<Canvas>("lower");
    auto* upper = Add<Canvas>("upper");
    Add<Image>("red", {}, {100, 100}, &lower->GetRectTransform())->SetColor({1, 0, 0});
    Add<Image>("green", {}, {50, 100}, &upper->GetRectTransform())->SetColor({0, 1, 0});
    Image* blue = Add<Image>("blue", {}, {20, 100});
    blue->SetColor({0, 0, 1});
    const auto colors = [&] {
        Draw();
        std::string colors;
        // The images are 100, 50 and 20 wide around one middle, so at 40 there is only red, at 20
        // red and green, and at 0 all three. The string tells which is on top at each point.
        for (const float x : {40.0f, 20.0f, 0.0f})
            colors += PixelAt(x, 0).r > 0.5f ? 'r' : PixelAt(x, 0).g > 0.5f ? 'g' : PixelAt(x, 0).b > 0.5f ? 'b' : '-';
        return colors;
    };
    EXPECT_EQ(colors(), "rgb");
    lower->GetSceneObject().SetAsLastSibling();
    EXPECT_EQ(colors(), "rrr");
    upper->SetOverridesSorting(true);
    EXPECT_EQ(colors(), "rgg") << "one that only shares the order lies above the canvas it is part of";
    lower->SetOverridesSorting(true);
    EXPECT_EQ(colors(), "rrr") << "and among such ones the tree decides";
    lower->SetSortingOrder(-1);
    // Red is now below the canvas it is part of, so it shows only at 40, where nothing else lies.
    // In the middle green covers blue too.
    EXPECT_EQ(colors(), "rgg");
}

TEST_F(InterfacePicture, ACanvasIsDrawnByItsOwnCameraAndOneOfTheWorldByAll) {
    Add<Image>("image", {}, {400, 400})->SetColor({1, 0, 0});
    auto* other = SceneObject::Create("other")->AddComponent<Camera>();
    other->CopyFrom(*Eye);
    // As this camera draws last, what it leaves out is missing from the final picture, even if Eye
    // has drawn it before.
    other->SetDepth(1);  // draws over the whole screen
    UiUpdate::Run();
    other->GetTransform().SetPosition({0, 0, -10});
    Draw();
    // The canvas belongs to Eye, so the other camera shows only its background.
    EXPECT_EQ(PixelAt(0, 0), Color::Black);
    Surface->SetMode(CanvasMode::World);
    Draw();
    EXPECT_EQ(PixelAt(0, 0), Color(1, 0, 0));
    // The layer is set on the object of the canvas and not on that of the image, and it decides
    // for what the canvas shows.
    Surface->GetSceneObject().SetLayer(0);
    Draw();
    EXPECT_EQ(PixelAt(0, 0), Color::Black) << "not in the mask";
}

TEST_F(InterfacePicture, AModelInFrontOfItsPanelStaysInFront) {
    Add<Image>("panel", {}, {400, 400})->SetColor({1, 0, 0});
    SceneObject* model = SceneObject::Create("model");
    model->SetLayer(Layers::UI);
    model->SetParent(&Root->GetSceneObject(), false);
    model->GetTransform().SetLocalScale({100, 100, 100});
    auto* material = new Material(Shader::Find("Model/Unlit"));
    material->SetMainColor({0, 1, 0});
    model->AddComponent<Shape>()->SetSharedMaterial(material);
    // Negative is towards the camera. The model covers the middle of the panel but doesn't reach
    // the point at 100, which has to stay red both times.
    for (const float depth : {-200.0f, 200.0f}) {
        model->GetTransform().SetLocalPosition({0, 0, depth});
        Draw();
        EXPECT_EQ(PixelAt(0, 0), depth < 0 ? Color(0, 1, 0) : Color(1, 0, 0));
        EXPECT_EQ(PixelAt(100, 0), Color(1, 0, 0));
    }
}

// A model that is a child of a panel is drawn as part of the panel, however near it is to the camera, and though it has no sorting order
// of its own.
TEST_F(InterfacePicture, AModelIsPartOfItsPanelAndBelowThoseAboveIt) {
    const auto addPanel = [&](const char* name, int order, Vector2 position, const Color& color) {
        auto* panel = Add<Canvas>(name, position, {400, 400});
        panel->SetOverridesSorting(true);
        panel->SetSortingOrder(order);
        Add<Image>("back", {}, {400, 400}, &panel->GetRectTransform())->SetColor(color);
        return &panel->GetRectTransform();
    };
    // The book covers -200 to 200 and the box 0 to 400, so they overlap to the right of the
    // middle. The white one is made last and lies lowest all the same, since its order is 50.
    RectTransform* book = addPanel("book", 100, {}, {1, 0, 0});
    addPanel("box", 200, {200, 0}, {0, 0, 1});
    addPanel("below", 50, {0, 0}, {1, 1, 1});
    SceneObject* model = SceneObject::Create("model");
    model->SetLayer(Layers::UI);
    model->SetParent(&book->GetSceneObject(), false);
    model->GetTransform().SetLocalScale({300, 100, 100});
    // Nearer to the camera than all three panels, so by depth alone the model would cover the box
    // as well.
    model->GetTransform().SetLocalPosition({0, 0, -400});
    auto* material = new Material(Shader::Find("Model/Unlit"));
    material->SetMainColor({0, 1, 0});
    model->AddComponent<Shape>()->SetSharedMaterial(material);
    for (const int queue : {2000, 3000}) {  // opaque, and transparent
        SCOPED_TRACE(queue);
        material->SetRenderQueue(queue);
        Draw();
        // The model lies over its own panel here. Above it the panel is red, so the white one
        // stays hidden, and at 100 the box covers whatever is part of the book.
        EXPECT_EQ(PixelAt(-100, 0), Color(0, 1, 0));
        EXPECT_EQ(PixelAt(-100, 100), Color(1, 0, 0));
        EXPECT_EQ(PixelAt(100, 0), Color(0, 0, 1));
    }
}

// Name plates are canvases of equal sorting order, nested in a world canvas that shows nothing itself.
TEST_F(InterfacePicture, TheNearerOfTwoPlatesCoversTheOtherAndTakesItsTaps) {
    AddEvents();
    Surface->SetMode(CanvasMode::World);
    Surface->GetTransform().SetPosition({0, 0, 20});
    const auto addPlate = [&](const char* name, const Color& color) {
        auto* plate = Add<Canvas>(name);
        // No order is set, so both plates keep the same one and the distance has to decide.
        plate->SetOverridesSorting(true);
        plate->GetSceneObject().AddComponent<CanvasCaster>();
        // The image is named like its plate and its colour, so the name of the object that is hit
        // can be compared with the colour seen.
        Image* const image = Add<Image>(name, {}, {100, 100}, &plate->GetRectTransform());
        image->SetColor(color);
        return &plate->GetRectTransform();
    };
    RectTransform* red = addPlate("red", {1, 0, 0});
    RectTransform* green = addPlate("green", {0, 1, 0});
    const auto inFront = [&] {
        Draw();
        // Whatever isn't red counts as green here, even an empty screen. The ray below catches
        // that case, since it then finds nothing.
        const std::string seen = PixelAt(0, 0).r > 0.5f ? "red" : "green";
        const PointerHit hit = RayCaster::CastFirst(RectTransform::WorldToScreenPoint(Root->Position(), Eye));
        EXPECT_EQ(hit.Object ? hit.Object->Name() : "nothing", seen);
        return seen;
    };
    EXPECT_EQ(inFront(), "green") << "the later of two that lie in one plane";
    red->SetLocalPosition({0, 0, -3});
    EXPECT_EQ(inFront(), "red");
    green->SetLocalPosition({0, 0, -6});
    EXPECT_EQ(inFront(), "green");
}

TEST_F(InterfacePicture, CanvasesOfEqualOrderKeepTheirPlaces) {
    const auto addScreen = [&](const Color& color) {
        auto* canvas = SceneObject::Create("screen")->AddComponent<Canvas>();
        Add<Image>("image", {}, {400, 400}, &canvas->GetRectTransform())->SetColor(color);
        return &canvas->GetSceneObject();
    };
    SceneObject* lower = addScreen({1, 0, 0});
    addScreen({0, 1, 0});
    Draw();
    EXPECT_EQ(PixelAt(0, 0), Color(0, 1, 0));
    lower->SetActive(false);
    // A frame without the canvas, so that it is really gone before it returns. Coming back must
    // not put it on top; only the move among its siblings does.
    Draw();
    lower->SetActive(true);
    Draw();
    EXPECT_EQ(PixelAt(0, 0), Color(0, 1, 0));
    lower->SetAsLastSibling();
    Draw();
    EXPECT_EQ(PixelAt(0, 0), Color(1, 0, 0));
}

TEST_F(InterfacePicture, ALongListCostsWhatIsSeenOfIt) {
    RectTransform& window = AddRect("window", {}, {600, 500});
    window.GetSceneObject().AddComponent<RectMask>();
    RectTransform& list = AddRect("list", {}, {600, 50'000}, &window);
    Sprite* const plate = MakePlate();
    auto* const portrait = new Texture2D(8, 8);
    for (int i = 0; i < 500; ++i) {
        // Rows are 100 apart, and the first lies 50 below the upper edge of the list, at 25000 -
        // 50.
        Image* row = Add<Image>("row", {0, 24'950 - 100.0f * static_cast<float>(i)}, {580, 90}, &list);
        row->SetSprite(plate);
        Add<RawImage>("portrait", {-200, 0}, {64, 64}, &row->GetRectTransform())->SetTexture(portrait);
        Add<Image>("line", {100, 0}, {200, 30}, &row->GetRectTransform());
    }
    for (int frame = 0; frame < 3; ++frame) {
        // In the last frame the list is 60 higher. Rows then have their middles at 210, 110, 10,
        // -90, -190 and -290, and six of the 500 touch the window, the lowest with just 5 units.
        list.SetAnchoredPosition({0, 30.0f * static_cast<float>(frame)});
        Draw();
        PixelAt(0, 0);
    }
    // One call for each of plate, portrait and line, so equal looks are joined across rows though
    // they alternate in the tree.
    EXPECT_EQ(Rendering::LastCounts().DrawCalls, 3);
    // Six rows with three images of two triangles each.
    EXPECT_LE(Rendering::LastCounts().Triangles, 6 * 6);
    EXPECT_LT(Rendering::LastCounts().SentBytes, 20'000u);
}

TEST_F(InterfacePicture, AScreenFullOfElementsNeedsADrawCallForEachChangeOfLook) {
    RectTransform* windows[] = {&AddRect("left", {-300, 0}, {500, 700}), &AddRect("right", {300, 0}, {500, 700})};
    auto* shown = new Texture2D(8, 8);
    for (RectTransform* window : windows) {
        window->GetSceneObject().AddComponent<RectMask>();
        for (int i = 0; i < 1000; ++i) {
            auto* image =
                Add<RawImage>("image", {static_cast<float>(i % 40 - 20) * 12, static_cast<float>(i / 40 - 12) * 25}, {10, 20}, window);
            if (i >= 500)
                image->SetTexture(shown);
        }
    }
    Draw();
    PixelAt(0, 0);
    EXPECT_EQ(Rendering::LastCounts().DrawCalls, 4) << "two pictures in each of two masks";
    // 2000 images of two triangles each.
    EXPECT_EQ(Rendering::LastCounts().Triangles, 4000);
}

TEST_F(InterfacePicture, AnOverlayIsDrawnWhereItIsTouched) {
    Surface->SetMode(CanvasMode::Overlay);
    Image* const spot = Add<Image>("spot", {-400, 200}, {10, 10});
    spot->SetColor({1, 0, 0, 1});
    Draw();
    Graphic* touched = nullptr;
    // The pointer stored is never null, so the callback returns false each time.
    Surface->VisitHits({267, 575}, [&](Graphic& element) { return !(touched = &element); });
    EXPECT_EQ(touched, spot);
    Texture2D picture(1, 1);
    // Read directly and not with PixelAt, which goes through Eye. From the middle of the screen,
    // (667, 375), the spot lies at (667 - 400, 375 + 200), the same point that is touched above.
    picture.ReadPixels({267, 575, 1, 1}, 0, 0);
    EXPECT_EQ(picture.GetPixel(0, 0), Color(1, 0, 0, 1));
}
