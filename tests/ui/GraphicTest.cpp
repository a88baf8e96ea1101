/*
 * Checks how graphics make their meshes: when a mesh is made anew, who hears of a change, and how
 * effects, masks and sprites shape the result. A test changes a component, calls UiUpdate::Run and
 * then reads Drawn(), since setters just mark things dirty. Tracked counts calls and can fail on
 * demand, while Lift records the order in which effects run. The expected numbers are in the
 * graphic's own space, with the pivot in the middle.
 */
#include "engine/draw/Material.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/ui/BlockingGraphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/UiUpdate.h"
#include "engine/ui/VertexBuffer.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;

namespace {

// Counts how often its mesh is made, and how often its vertices are marked dirty.
class Tracked : public MaskableGraphic {
public:
    int Fills = 0, Hooks = 0;
    bool Fails = false;

    void SetVerticesDirty() override {
        ++Hooks;
        MaskableGraphic::SetVerticesDirty();
    }

protected:
    void FillMesh(VertexBuffer& mesh) override {
        ++Fills;
        MaskableGraphic::FillMesh(mesh);
        // Throws after the base class has filled the mesh, so the failure comes in the middle of
        // an update with vertices already there.
        if (Fails)
            throw std::runtime_error("no mesh today");
    }

private:
    static const Class<Tracked> s_Class;
};
const Class<Tracked> Tracked::s_Class("Tracked", [](Builder<Tracked>& c) { c.Base<MaskableGraphic>(); });

std::vector<std::string> s_Effects;
// Adds a vertex to the mesh, and notes in s_Effects how many there were before.
class Lift : public MeshEffect {
public:
    std::string Name;
    void ModifyMesh(VertexBuffer& mesh) override {
        s_Effects.push_back(Name + " " + std::to_string(mesh.VertexCount()));
        mesh.AddVertex(Vertex{});
    }

private:
    static const Class<Lift> s_Class;
};
const Class<Lift> Lift::s_Class("Lift", [](Builder<Lift>& c) { c.Base<MeshEffect>(); });

// Reads the mesh that was made last, so UiUpdate::Run has to come between a change and this call.
std::vector<Vector3> PositionsOf(const Graphic& graphic) {
    std::vector<Vector3> positions;
    for (const Vertex& vertex : graphic.Drawn()->Vertices())
        positions.push_back(vertex.Position);
    return positions;
}

}  // namespace

class Graphic_ : public UiTest {};

TEST_F(Graphic_, IsMadeAnewOnceAFrameAndOnlyWhenSomethingChanged) {
    auto* graphic = Add<Tracked>("graphic");
    RectTransform& rect = graphic->GetRectTransform();
    UiUpdate::Run();
    EXPECT_THAT(PositionsOf(*graphic), ElementsAre(Vector3(-50, -50), Vector3(-50, 50), Vector3(50, 50), Vector3(50, -50)));
    struct Case {
        const char* What;
        std::function<void()> Change;
        int Fills;
    };
    // The cases run in this order on one graphic, and each starts from what the one before left
    // behind.
    for (const Case& c :
         {Case{"nothing", [] {}, 0},
          Case{"the same values",
               [&] {
                   graphic->SetColor(graphic->GetColor());
                   graphic->SetMaterial(nullptr);
                   rect.SetSizeDelta(rect.SizeDelta());
                   rect.SetAnchoredPosition(rect.AnchoredPosition());
                   rect.SetLocalPosition(rect.LocalPosition());
               },
               0},
          Case{"only moved", [&] { rect.SetAnchoredPosition({10, 10}); }, 0},
          Case{"colour and size",
               [&] {
                   graphic->SetColor({2, 0, 0, 1});
                   rect.SetSizeDelta({10, 10});
                   rect.SetSizeDelta({20, 20});
               },
               1},
          Case{"another material", [&] { graphic->SetMaterial(new Material); }, 0},
          Case{"switched off and on",
               [&] {
                   graphic->SetEnabled(false);
                   graphic->SetEnabled(true);
               },
               1}}) {
        SCOPED_TRACE(c.What);
        graphic->Fills = 0;
        c.Change();
        UiUpdate::Run();
        // The second run must find nothing to do, or a graphic that stays dirty would go
        // unnoticed.
        UiUpdate::Run();
        EXPECT_EQ(graphic->Fills, c.Fills);
    }
    // The red of 2 set above is cut to 255 and doesn't wrap around.
    EXPECT_EQ(graphic->Drawn()->Vertices()[0].Color, Color32(255, 0, 0)) << "colours may exceed what can be shown";
}

TEST_F(Graphic_, HearsOfEveryChangeAndTellsOthersOnlyWhileActive) {
    auto* graphic = Add<Tracked>("graphic");
    int told = 0;
    // SetColor(Clear) calls the hook and this listener, which sets black and so causes the second
    // call of both. The count ends it there, as the listener changes nothing when told is 2.
    graphic->OnVerticesDirty.Add([&] {
        if (++told == 1)
            graphic->SetColor(Color::Black);  // a listener may change it again
    });
    graphic->Hooks = 0;
    graphic->SetColor(Color::Clear);
    EXPECT_EQ(graphic->Hooks, 2);
    EXPECT_EQ(told, 2);
    graphic->GetSceneObject().SetActive(false);
    graphic->SetColor(Color::White);
    // The hook still runs on an inactive graphic, which makes 3, but the listener isn't told.
    EXPECT_EQ(graphic->Hooks, 3);
    EXPECT_EQ(told, 2);
}

TEST_F(Graphic_, OneThatFailsLeavesTheOthersAlone) {
    auto* first = Add<Tracked>("first");
    auto* second = Add<Tracked>("second");
    first->Fails = true;
    UiUpdate::Run();
    EXPECT_EQ(second->Drawn()->Vertices().size(), 4u);
    first->Fails = false;
    // Fails is a plain field and marks nothing dirty, so the new mesh has to be asked for.
    first->SetAllDirty();
    UiUpdate::Run();
    EXPECT_EQ(first->Drawn()->Vertices().size(), 4u);

    // When the scale of the canvas changes, UiUpdate::Run calls the listeners of OnVerticesDirty. If one throws, Run has to go on.
    first->OnVerticesDirty.Add([] { throw std::runtime_error("a listener's own fault"); });
    Scaler->SetReferenceResolution({2668, 1500});
    EXPECT_NO_THROW(UiUpdate::Run());
}

TEST_F(Graphic_, EffectsChangeTheMeshOneAfterTheOther) {
    Image* image = Add<Image>("image");
    for (const char* name : {"a", "b", "c"})
        image->GetSceneObject().AddComponent<Lift>()->Name = name;
    UiUpdate::Run();
    // An image has 4 vertices and each Lift adds one, so a sees 4, b sees 5 and c sees 6.
    EXPECT_THAT(s_Effects, ElementsAre("a 4", "b 5", "c 6"));
    s_Effects.clear();
    // GetComponent finds the first Lift, which is a. Without its vertex the others see one less.
    image->GetSceneObject().GetComponent<Lift>()->SetEnabled(false);
    UiUpdate::Run();
    EXPECT_THAT(s_Effects, ElementsAre("b 4", "c 5"));
}

TEST_F(Graphic_, ShadowsAndOutlinesLieBehind) {
    Image* image = Add<Image>("image");
    image->SetColor({1, 0, 0, 0.5f});
    auto* outline = image->GetSceneObject().AddComponent<Outline>();
    outline->SetEffectDistance({2, -3});
    outline->SetEffectColor({0, 1, 0, 1});
    EXPECT_EQ(image->GetSceneObject().GetComponent<Shadow>(), outline);
    UiUpdate::Run();
    const auto& vertices = image->Drawn()->Vertices();
    const auto& triangles = image->Drawn()->Triangles();
    // Four shifted copies and the image make 5 quads, with 4 vertices and 6 indices each.
    ASSERT_EQ(vertices.size(), 20u);
    ASSERT_EQ(triangles.size(), 30u);
    // The first copy is shifted by (2, -3), which takes the corner (-50, -50) to (-48, -53). Its
    // alpha is that of the effect times that of the image, 1 * 0.5, which gives 128.
    EXPECT_EQ(vertices[triangles[0]].Position, Vector3(-48, -53));
    EXPECT_EQ(vertices[triangles[0]].Color, Color32(0, 255, 0, 128));
    EXPECT_EQ(vertices[triangles[24]].Position, Vector3(-50, -50)) << "the image itself comes last";
    EXPECT_EQ(vertices[triangles[24]].Color, Color32(255, 0, 0, 128));
}

TEST_F(Graphic_, MasksAboveItCutItOffUntilSomebodyKnowsBetter) {
    RectTransform& window = AddRect("window", {100, 0}, {200, 100});
    auto* mask = window.GetSceneObject().AddComponent<RectMask>();
    RectTransform& inner = AddRect("inner", {50, 0}, {200, 50}, &window);
    inner.GetSceneObject().AddComponent<RectMask>();
    Image* image = Add<Image>("image", {}, {500, 500}, &inner);
    UiUpdate::Run();
    EXPECT_EQ(mask->CanvasRect(), (Rect{0, -50, 200, 100}));
    // The window spans x from 0 to 200 and inner from 50 to 250, of which 50 to 200 is common to
    // both. In height the smaller inner decides, with -25 to 25.
    EXPECT_EQ(image->ClipRect(), (Rect{50, -25, 150, 50}));

    // A rectangle set by hand stays while the masks stand still. Once the window moves, the masks
    // work out theirs again and replace it.
    image->SetClipRect({0, 0, 10, 10});
    UiUpdate::Run();
    EXPECT_EQ(image->ClipRect(), (Rect{0, 0, 10, 10}));
    window.SetAnchoredPosition({0, 0});
    UiUpdate::Run();
    EXPECT_EQ(image->ClipRect(), (Rect{-50, -25, 150, 50}));
    image->ClearClipRect();
    UiUpdate::Run();
    EXPECT_EQ(image->ClipRect(), std::nullopt);
    image->SetMaskable(false);
    UiUpdate::Run();
    EXPECT_EQ(image->ClipRect(), std::nullopt);
}

// What images show of their sprites, checked by the vertices.

TEST_F(Graphic_, ImagesShowTheirSpriteInEveryWay) {
    auto* picture = new Texture2D(40, 20);
    auto* sprite = new Sprite(picture, {0, 0, 40, 20}, {0.5f, 0.5f}, 100, {10, 5, 10, 5});
    Image* image = Add<Image>("image", {}, {100, 100});
    EXPECT_EQ(image->PreferredWidth(), 0);
    image->SetSprite(sprite);
    EXPECT_EQ(image->PreferredWidth(), 40);

    const auto box = [&] {
        UiUpdate::Run();
        // Starts out empty and takes the first vertex as it is, because a box that began at the
        // origin would include a point the mesh may not have. A mesh without vertices gives
        // Rect{}.
        std::optional<Bounds> box;
        for (const Vector3& position : PositionsOf(*image))
            box ? box->Include(position) : void(box = Bounds{position, {}});
        return box ? Rect::FromCorners(static_cast<Vector2>(box->Min()), static_cast<Vector2>(box->Max())) : Rect{};
    };
    // Counts in the mesh made last, so box() has to be called first to bring it up to date.
    const auto quads = [&] { return image->Drawn()->Triangles().size() / 6; };
    EXPECT_EQ(box(), (Rect{-50, -50, 100, 100}));
    image->SetPreservesAspect(true);
    // The sprite is 40 by 20, so a width of 100 leaves a height of 50.
    EXPECT_EQ(box(), (Rect{-50, -25, 100, 50}));

    image->SetType(ImageType::Filled);
    image->SetFillAmount(0.25f);
    EXPECT_EQ(box(), (Rect{-50, -25, 25, 50}));
    image->SetFillsBackwards(true);
    image->SetFillMethod(ImageFill::Vertical);
    // Backwards fills from the top: a quarter of the height of 50 is 12.5, which reaches from 12.5
    // to 25.
    EXPECT_EQ(box(), (Rect{-50, 12.5f, 100, 12.5f}));
    image->SetFillMethod(ImageFill::Radial);
    EXPECT_NEAR(box().x, -50, 1e-3f);
    EXPECT_NEAR(box().y, 0, 1e-3f);
    EXPECT_NEAR(box().width, 50, 1e-3f);
    image->SetFillAmount(-1);
    EXPECT_EQ(box(), Rect());

    image->SetType(ImageType::Sliced);
    EXPECT_EQ(box(), (Rect{-50, -50, 100, 100}));
    EXPECT_EQ(quads(), 9u);
    EXPECT_EQ(image->Drawn()->Vertices()[2].Position, Vector3(-40, -45)) << "borders keep their size";
    // The border of 10 by 5 pixels on a picture of 40 by 20 is a quarter each way.
    EXPECT_EQ(image->Drawn()->Vertices()[2].Uv[0], Vector2(0.25f, 0.25f));
    image->SetFillsCenter(false);
    box();
    EXPECT_EQ(quads(), 8u);
    image->GetRectTransform().SetSizeDelta({10, 100});
    // Two borders of 10 need 20 but have just 10, so the mesh must not stick out of the rectangle.
    EXPECT_EQ(box(), (Rect{-5, -50, 10, 100})) << "borders that don't fit share the room";

    image->SetType(ImageType::Tiled);
    image->SetFillsCenter(true);
    image->GetRectTransform().SetSizeDelta({70, 20});
    EXPECT_EQ(box(), (Rect{-35, -10, 70, 20}));
    // Between the borders 50 of the 70 are left, and the sprite's middle is 20 wide, so 2.5 tiles
    // take 3 columns. With the borders that makes 5 columns, and 3 rows, as the height holds one
    // tile.
    EXPECT_EQ(quads(), 5 * 3u) << "two and a half tiles between the borders";
    image->GetRectTransform().SetSizeDelta({1e9f, 1e9f});
    box();
    EXPECT_LE(quads(), 102 * 102u) << "no size makes a mesh without end";

    image->SetNativeSize();
    EXPECT_EQ(image->GetRectTransform().Size(), Vector2(40, 20));
    image->SetOverrideSprite(new Sprite(picture, {0, 0, 10, 10}));
    EXPECT_EQ(image->PreferredWidth(), 10);
    image->SetOverrideSprite(nullptr);
    EXPECT_EQ(image->PreferredWidth(), 40);
}

TEST_F(Graphic_, ABlockerHasNoMeshButIsHit) {
    auto* blocker = Add<BlockingGraphic>("blocker");
    auto* effect = blocker->GetSceneObject().AddComponent<Lift>();
    effect->Name = "gets";
    UiUpdate::Run();
    EXPECT_THAT(s_Effects, ElementsAre("gets 0"));
    EXPECT_TRUE(blocker->Drawn()->Triangles().empty());
    const Graphic* hit = nullptr;
    // Notes the graphic and returns false, since the address of a graphic isn't null.
    Surface->VisitHits({667, 375}, [&](Graphic& graphic) { return (hit = &graphic) == nullptr; });
    EXPECT_EQ(hit, blocker);
}

TEST(VertexBuffer_, NeverReachesBeyondItself) {
    VertexBuffer mesh;
    // The mesh is still empty, so index 3 doesn't exist and the call must change nothing.
    mesh.SetVertex(3, {});
    EXPECT_EQ(mesh.GetVertex(-1).Position, Vector3());
    mesh.AddTriangle(-1, 0, 1);
    EXPECT_EQ(mesh.TriangleCount(), 0);
    const Vertex corners[4];
    for (int i = 0; i < 20000; ++i)
        mesh.AddQuad(corners);
    EXPECT_EQ(mesh.VertexCount(), 80000);
    // All 80000 vertices are kept, but the quads that begin at or beyond MaxVertices get no
    // triangles. Each quad below it has two.
    EXPECT_EQ(mesh.TriangleCount(), 2 * (VertexBuffer::MaxVertices / 4));
}
