/*
 * Draws small scenes with real cameras and compares single pixels of the result. The fixture gives
 * each test a target and a camera that draws into it, and Middle renders anew before it reads the
 * centre. Tests add coloured squares, change the camera or the materials, and tell from the colour
 * what was drawn, in which order and with which blending. Two components defined here hook into
 * the drawing: one is called before its object is drawn, the other changes the finished picture.
 */
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/draw/DrawHooks.h"
#include "engine/draw/ImagePass.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/SortingLayers.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Class.h"
#include "tests/Logged.h"
#include "tests/draw/Shapes.h"

namespace {

constexpr Color32 Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};

// Calls `Then` each time a camera is about to draw the watcher's object.
class Watcher : public Behaviour, public BeforeDrawHook {
public:
    // Must be set before a camera sees the object, since calling an empty std::function throws.
    std::function<void(Camera&)> Then;
    void OnBeforeDraw(Camera& camera) override { Then(camera); }

private:
    static const Class<Watcher> s_Class;
};
const Class<Watcher> Watcher::s_Class("Watcher", [](Builder<Watcher>& c) { c.Base<Behaviour>(); });

// Takes the colour out of a camera's finished picture.
class GrayFilter : public Behaviour, public ImageHook {
public:
    void OnImage(RenderTexture& source, RenderTexture* target) override { ImagePass::Copy(&source, target, *Gray); }
    Use<Material> Gray = new Material(Shader::Find("UI/Gray"));

private:
    static const Class<GrayFilter> s_Class;
};
const Class<GrayFilter> GrayFilter::s_Class("GrayFilter", [](Builder<GrayFilter>& c) { c.Base<Behaviour>(); });

}  // namespace

class CameraRender_ : public DrawTest {
protected:
    // Has to stay above the camera, because members are initialized in the order of their
    // declaration and the camera is made with this target.
    RenderTexture* m_Target = MakeTarget();
    Camera* m_Camera = AddCamera(m_Target);

    Color32 Middle() {
        m_Camera->Render();
        return PixelAt(m_Target, 8, 8);
    }
};

TEST_F(CameraRender_, DrawsTheLayersInItsMaskTheRightWayUp) {
    // One unit is 4 pixels and the origin is at pixel 8, so x = -1 is at pixel 4 and x = 1 at 12.
    // Rows count from the bottom: red, the lower square, is found at y = 4.
    AddSquare({-1, -1, 0}, Color{1, 0, 0});
    AddSquare({1, 1, 0}, Color{0, 1, 0});
    AddSquare({1, -1, 0}, Color{0, 0, 1}, 2000, 5);
    // Takes out layer 5 alone, which is where the blue square is.
    m_Camera->SetCullingMask(~(1u << 5));
    m_Camera->Render();
    EXPECT_EQ(PixelAt(m_Target, 4, 4), Red);
    EXPECT_EQ(PixelAt(m_Target, 12, 12), Green);
    EXPECT_EQ(PixelAt(m_Target, 12, 4), Black);
}

TEST_F(CameraRender_, PutsTheRightThingOnTop) {
    // Later names lie above earlier ones, so Panels covers Default.
    SortingLayers::SetNames({"Default", "Panels"});
    struct Case {
        const char* What;
        int FirstQueue, SecondQueue;
        float FirstZ, SecondZ;
        const char* FirstLayer;
        int FirstOrder;
        Color32 Top;  // first: red, second: green
    };
    // The camera looks along +z, so z = 1 is nearer than z = 2. Flat things are sorted by layer,
    // then order, then queue, then distance: in the seventh case Panels wins although its order is
    // -5, its queue is lower and it is farther away. The second square keeps the default layer and
    // order throughout.
    for (const Case& c :
         {Case{"solid: the near one", 2000, 2000, 1, 2, "Default", 0, Red},
          Case{"solid in front of flat", 2000, 3000, 1, 2, "Default", 0, Red},
          Case{"flat in front of solid", 3000, 2000, 1, 2, "Default", 0, Red},
          Case{"flat: the near one", 3000, 3000, 1, 2, "Default", 0, Red},
          Case{"flat: the higher queue, though far", 3001, 3000, 2, 1, "Default", 0, Red},
          Case{"flat: the higher order, before the queue", 3000, 3100, 2, 1, "Default", 1, Red},
          Case{"flat: the higher layer, before the order", 3000, 3100, 2, 1, "Panels", -5, Red},
          Case{"flat: the lower order goes below", 3000, 3000, 1, 2, "Default", -1, Green}}) {
        Shape* first = AddSquare({0, 0, c.FirstZ}, Color{1, 0, 0}, c.FirstQueue);
        first->SetSortingLayerName(c.FirstLayer);
        first->SetSortingOrder(c.FirstOrder);
        Shape* second = AddSquare({0, 0, c.SecondZ}, Color{0, 1, 0}, c.SecondQueue);
        EXPECT_EQ(Middle(), c.Top) << c.What;
        // Both squares must go before the next case, or they would cover its squares.
        DestroyNow(&first->GetSceneObject());
        DestroyNow(&second->GetSceneObject());
    }
}

TEST_F(CameraRender_, BlendsAndKeepsOpacityForLater) {
    m_Camera->SetBackground(Color::Clear);
    AddSquare({0, 0, 2}, Color{1, 0, 0, 0.5f}, 3000);
    // Half of 255 rounds to 128. The alpha is 128 as well and not about 64, so it is added without
    // being multiplied by itself.
    EXPECT_EQ(Middle(), (Color32{128, 0, 0, 128}));
    AddSquare({0, 0, 3}, Color{0, 0, 1});
    // The solid square is drawn first although it was added later and lies behind. Half of its
    // blue remains under the red, and the alpha fills up to 0.5 + 0.5 = 1.
    EXPECT_EQ(Middle(), (Color32{128, 0, 127, 255}));
}

TEST_F(CameraRender_, ClearsWhatItIsToldTo) {
    m_Camera->SetBackground({0, 0, 1, 1});
    Shape* square = AddSquare({0, 0, 0}, Color{1, 0, 0});
    EXPECT_EQ(Middle(), Red);
    square->SetEnabled(false);
    m_Camera->SetClearing(ClearMode::DepthOnly);
    // The square is off, so this red is left over from the picture before: only depth was cleared.
    EXPECT_EQ(Middle(), Red);
    // The near square's depth is gone, so a far one shows.
    AddSquare({0, 0, 5}, Color{0, 1, 0});
    EXPECT_EQ(Middle(), Green);
    AddSquare({0, 0, 7}, Color{1, 0, 0});
    m_Camera->SetClearing(ClearMode::Nothing);
    // Nothing was cleared, so the depth of the green square at 5 still hides the new one at 7.
    EXPECT_EQ(Middle(), Green);
    m_Camera->SetCullingMask(0);
    m_Camera->SetClearing(ClearMode::Sky);
    // With nothing in the mask the cleared colour is all there is, and Sky falls back to the
    // background here.
    EXPECT_EQ(Middle(), Blue);
}

TEST_F(CameraRender_, LooksAlongTheMirroredForwardAxisWithoutFlippingThePicture) {
    SceneObject* parent = SceneObject::Create("Mirrored");
    parent->GetTransform().SetLocalScale({-2, 2, 2});
    m_Camera->GetSceneObject().SetParent(parent, false);
    // The parent's scale of -2 turns this into x = -10 in the world, so the squares at x = -15 are
    // 5 in front of the camera.
    m_Camera->GetTransform().SetLocalPosition({5, 0, 0});
    m_Camera->GetTransform().SetLocalEulerAngles({0, 90, 0});  // +x of the parent, so -x of the world
    AddSquare({-15, 0, -1}, Color{1, 0, 0})->GetTransform().SetEulerAngles({0, -90, 0});
    AddSquare({-15, 0, 1}, Color{0, 1, 0})->GetTransform().SetEulerAngles({0, -90, 0});
    m_Camera->Render();
    // Someone who looks along -x has -z on the left, so red belongs at the left. Through the
    // mirrored parent the camera's own right axis points to -z, and using it unchanged would swap
    // the two colours.
    EXPECT_EQ(PixelAt(m_Target, 4, 8), Red);
    EXPECT_EQ(PixelAt(m_Target, 12, 8), Green);
}

TEST_F(CameraRender_, CullsBacksAlsoOfMirroredThings) {
    Shape* square = AddSquare({0, 0, 0}, Color{1, 0, 0});
    // A negative scale reverses the winding of the triangles, so culling has to take the mirroring
    // into account to keep the front visible.
    square->GetTransform().SetLocalScale({-1, 1, 1});
    EXPECT_EQ(Middle(), Red);
    square->GetTransform().SetLocalEulerAngles({0, 180, 0});
    EXPECT_EQ(Middle(), Black);
    RenderSettings::InvertCulling = true;
    EXPECT_EQ(Middle(), Red);
}

TEST_F(CameraRender_, TellsObjectsBeforeItDrawsThemAndSurvivesAnotherCameraInThere) {
    RenderTexture* inner = MakeTarget();
    Camera* mirror = AddCamera(inner);
    // Switched off, it draws only when the hook calls Render.
    mirror->SetEnabled(false);
    mirror->SetBackground({0, 0, 1, 1});
    // The mirror sees layer 5 and so not the surface. Otherwise its own drawing would call the
    // watcher again.
    mirror->SetCullingMask(1u << 5);
    AddSquare({0, 1, 0}, Color{0, 1, 0}, 2000, 5);

    Shape* surface = AddSquare({0, 0, 0}, Color{1, 1, 1});
    // Four units are 16 pixels, so the surface fills the view and shows the inner picture pixel
    // for pixel.
    surface->GetTransform().SetLocalScale({4, 4, 4});
    std::vector<Camera*> calls;
    auto* watcher = surface->GetSceneObject().AddComponent<Watcher>();
    watcher->Then = [&](Camera& camera) {
        calls.push_back(&camera);
        EXPECT_EQ(Camera::Current(), &camera);
        camera.Render();  // already drawing: does nothing, and logs it once
        camera.Render();
        mirror->Render();
        // The nested drawing has to put the outer camera back as the current one.
        EXPECT_EQ(Camera::Current(), &camera);
        // The picture set here must already show in the drawing that is under way: blue in the
        // middle, green where the mirror saw its square.
        surface->SharedMaterial()->SetMainTexture(inner);
    };
    Logged logged(Log::Level::Warning);
    EXPECT_EQ(Middle(), Blue);
    EXPECT_THAT(logged.Take(), testing::ElementsAre(testing::HasSubstr("\"Camera\" can't draw while it is drawing")));
    EXPECT_EQ(PixelAt(m_Target, 8, 12), Green);
    EXPECT_THAT(calls, testing::ElementsAre(m_Camera));
    EXPECT_EQ(Camera::Current(), nullptr);

    surface->GetTransform().SetPosition({10, 0, 0});  // out of view
    m_Camera->Render();
    PixelAt(m_Target, 0, 0);
    EXPECT_EQ(calls.size(), 1u);
}

TEST_F(CameraRender_, GivesAHookThePictureOfTheScreenWhileItIsBeingDrawn) {
    AddCamera(nullptr)->SetBackground({0, 0, 1, 1});
    Shape* square = AddSquare({0, 0, 0}, Color{1, 0, 0});
    int calls = 0;
    Texture2D picture(1, 1);
    square->GetSceneObject().AddComponent<Watcher>()->Then = [&](Camera&) {
        ++calls;
        picture.ReadPixels({0, 0, 1, 1}, 0, 0);
    };
    // Reading the screen outside of any drawing makes the cameras draw it first, which runs the
    // hook. The read inside the hook must take the picture as it is so far, as another drawing
    // would raise the count above 1.
    picture.ReadPixels({0, 0, 1, 1}, 0, 0);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Color32(picture.GetPixel(0, 0)), Blue);
}

TEST_F(CameraRender_, GoesOnWhenAHookDestroysWhatIsInView) {
    Shape* square = AddSquare({0, 0, 0}, Color{1, 0, 0});
    Shape* other = AddSquare({1, 1, 0}, Color{0, 1, 0});
    // Destroys one object that is still to be drawn and also the one whose hook is running, so the
    // camera can't count on either of them after the call.
    other->GetSceneObject().AddComponent<Watcher>()->Then = [&](Camera&) {
        DestroyNow(&square->GetSceneObject());
        DestroyNow(&other->GetSceneObject());
    };
    EXPECT_EQ(Middle(), Black);
}

TEST_F(CameraRender_, GoesOnWhenARendererFails) {
    Shape* broken = AddSquare({0, 0, 0}, Color{1, 0, 0});
    broken->Drawn = new Mesh;
    // The renderer still refers to the mesh after it is destroyed. Its square is the nearer one,
    // so green in the middle means that it was passed over and the rest was drawn.
    DestroyNow(broken->Drawn.Get());
    AddSquare({0, 0, 1}, Color{0, 1, 0});
    EXPECT_EQ(Middle(), Green);
}

TEST_F(CameraRender_, DrawsWithAReplacementShaderWhatHasItsTag) {
    // The clear background tells the two cases apart: black with full alpha was drawn by the
    // replacement, while black with alpha 0 was never touched.
    m_Camera->SetBackground(Color::Clear);
    m_Camera->SetReplacementShader(Shader::Find("Shadow/Caster"), "RenderType");
    AddSquare({0, 0, 0}, Color{1, 0, 0});
    AddSquare({1, 1, 0}, Color{1, 0, 0}, 3000);
    EXPECT_EQ(Middle(), Black);
    EXPECT_EQ(PixelAt(m_Target, 12, 12), (Color32{0, 0, 0, 0}));
}

TEST_F(CameraRender_, DrawsTheLastPartAgainWithEachExtraMaterial) {
    Shape* square = AddSquare({0, 0, 0}, Color{1, 0, 0});
    // The square has one part, so the materials after the first draw that part again. The empty
    // entry is skipped, and red plus added blue gives 255, 0, 255.
    square->SetSharedMaterials({square->SharedMaterial(), nullptr, MakeMaterial("Effect/Add", {0, 0, 1, 1})});
    EXPECT_EQ(Middle(), (Color32{255, 0, 255, 255}));
    PropertyBlock overrides;
    overrides.SetColor("_Color", {0, 1, 0, 1});
    square->SetOverrides(overrides);
    // The override reaches both passes: green plus green stays at 255. If it reached just the
    // first, the added blue would show as well. The material itself keeps its red.
    EXPECT_EQ(Middle(), Green);
    EXPECT_EQ(square->SharedMaterial()->MainColor(), (Color{1, 0, 0, 1}));
}

TEST_F(CameraRender_, SkipsWhatIsNowhere) {
    const float nan = std::numeric_limits<float>::quiet_NaN(), infinite = std::numeric_limits<float>::infinity();
    for (const Vector3& place : {Vector3{nan, 0, 0}, Vector3{infinite, 0, 0}, Vector3{0, -infinite, nan}})
        AddSquare(place, Color{1, 0, 0});
    AddSquare({0, 0, 0}, Color{1, 0, 0})->GetTransform().SetLocalScale({nan, 1, 1});
    AddSquare({0, 0, 0}, Color{1, 0, 0})->GetTransform().SetLocalScale({0, 0, 0});
    // None of the squares can be placed, and the camera must still clear its target. The two steps
    // below spoil the camera itself in the same way.
    EXPECT_EQ(Middle(), Black);
    m_Camera->SetOrthographicSize(nan);
    EXPECT_EQ(Middle(), Black);
    m_Camera->GetTransform().SetPosition({nan, 0, 0});
    EXPECT_EQ(Middle(), Black);
}

TEST_F(CameraRender_, PassesItsPictureThroughEnabledImageHooks) {
    AddSquare({0, 0, 0}, Color{1, 0, 0});
    auto* filter = m_Camera->GetSceneObject().AddComponent<GrayFilter>();
    // Red counts for 0.299 in the gray, and 0.299 * 255 is about 76.
    EXPECT_EQ(Middle(), (Color32{76, 76, 76, 255}));
    filter->SetEnabled(false);
    EXPECT_EQ(Middle(), Red);
}

TEST_F(CameraRender_, KnowsLooksBeforeTheyComeIntoView) {
    Rendering::SavePictureOf(1'000'000, "");  // without a window or a picture to save, DrawAhead prepares nothing
    AddSquare({1.5f, 1.5f, 0}, Color::White);
    Shape* const square = AddSquare({}, {1, 0, 0, 1});
    square->SetSharedMaterial(MakeMaterial("Model/Hologram", Color::White));
    square->GetSceneObject().SetActive(false);
    // Drawing once before counting makes the programs for what is already visible, so that they
    // don't add to the difference below.
    const Color32 before = Middle();
    const auto countPrograms = [] { return Files::List(Folders::Persistent() + "/programs").size(); };
    const std::size_t programs = countPrograms();
    // DrawAhead does a part of the work per call and says whether to go on. The limit keeps a call
    // that never finishes from hanging the test.
    for (int frame = 0; Rendering::DrawAhead(); ++frame)
        ASSERT_LT(frame, 100) << "there is always something left";
    EXPECT_GT(countPrograms(), programs) << "the device keeps those that it has made";
    EXPECT_EQ(Middle(), before) << "nobody sees it";
    const std::size_t all = countPrograms();
    square->GetSceneObject().SetActive(true);
    EXPECT_NE(Middle(), before);
    // The square looks different now, yet no program was added, so everything it needs was made
    // while it was inactive.
    EXPECT_EQ(countPrograms(), all);
}
