/*
 * Checks how a draw list turns its pieces into draw calls, by the number of batches, by the number
 * of copied pieces and by the pixels of a small target. The fixture owns the pieces and gives the
 * list pointers to them; a camera then draws the list into the target. Calling BatchCount brings
 * the list up to date without drawing, so tests call it before they read CopiedPieces.
 */
#include "engine/device/Screen.h"
#include "engine/draw/DrawList.h"
#include "tests/Fuzz.h"
#include "tests/draw/Shapes.h"

#include <algorithm>
#include <deque>
#include <random>

namespace {

constexpr Color32 Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};

void FillQuad(DrawPiece& piece, const Rect& area, const Color32& color) {
    std::vector<Vertex> vertices(4);
    const Vector2 corners[] = {{area.x, area.y}, {area.x, area.Top()}, {area.Right(), area.Top()}, {area.Right(), area.y}};
    for (int i = 0; i < 4; ++i) {
        vertices[i].Position = corners[i];
        vertices[i].Color = color;
    }
    piece.SetGeometry(std::move(vertices), {0, 1, 2, 2, 3, 0});
}

}  // namespace

class DrawListTest : public DrawTest {
protected:
    RenderTexture* m_Target = MakeTarget();
    Camera* m_Camera = AddCamera(m_Target);
    // A deque leaves its elements in place when it grows at the end, so the list's pointers and
    // the references from Add stay valid. The list is declared after the pieces and is therefore
    // destroyed before them.
    std::deque<DrawPiece> m_Pieces;
    DrawList m_List;

    DrawPiece& Add(const Rect& area, const Color32& color) {
        FillQuad(m_Pieces.emplace_back(), area, color);
        std::vector<DrawPiece*> all;
        for (DrawPiece& piece : m_Pieces)
            all.push_back(&piece);
        m_List.SetPieces(all);
        return m_Pieces.back();
    }
    Color32 At(int x, int y) {
        m_Camera->Render();
        return PixelAt(m_Target, x, y);
    }
};

TEST_F(DrawListTest, DeletedPiecesLeaveIt) {
    Add({0, 0, 1, 1}, Red);
    m_Pieces.clear();
    EXPECT_TRUE(m_List.Pieces().empty());
}

TEST_F(DrawListTest, JoinsNeighboursAndCopiesOnlyWhatChanged) {
    // The list is brought up to date once, after the tenth piece, so ten pieces are copied and not
    // 1 + 2 + ... + 10 = 55.
    for (int i = 0; i < 10; ++i)
        Add({0, 0, 1, 1}, Red);
    EXPECT_EQ(m_List.BatchCount(), 1);
    EXPECT_EQ(m_List.CopiedPieces(), 10u);

    DrawLook clipped;
    clipped.Clip = Rect{0, 0, 1, 1};
    // The pieces cover the same area, so their order counts and the clipped ones split the run in
    // three: 0 to 2, 3 and 4, 5 to 9. A new look alone copies no vertices.
    m_Pieces[3].SetLook(clipped);
    m_Pieces[4].SetLook(clipped);
    EXPECT_EQ(m_List.BatchCount(), 3);
    m_Pieces[4].SetLook(clipped);
    m_Pieces[5].SetPlacement({});
    m_Pieces[5].SetTint(Color::White);
    EXPECT_EQ(m_List.BatchCount(), 3);
    EXPECT_EQ(m_List.CopiedPieces(), 10u);

    FillQuad(m_Pieces[7], {0, 0, 2, 2}, Red);
    m_Pieces[8].SetTint({1, 1, 1, 0.5f});
    m_List.BatchCount();
    EXPECT_EQ(m_List.CopiedPieces(), 12u);
    m_Pieces[8].SetVisible(false);  // the next piece moves up in the vertex buffer, so it is copied
    m_List.BatchCount();
    EXPECT_EQ(m_List.CopiedPieces(), 13u);
}

// Pieces that share draw calls look the same as pieces that are drawn one by one.
TEST_F(DrawListTest, LooksAsIfPiecesWereDrawnOneByOne) {
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1), rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 30);
    std::mt19937 random(static_cast<unsigned>(seed));
    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    // Gives a random step of sixteenths between the two ends, both included. From -2 to 2 the
    // steps are quarter units, so edges often meet exactly.
    const auto part = [&](float from, float to) { return from + (to - from) * static_cast<float>(pick(17)) / 16; };
    DrawLook looks[4];
    looks[1].DrawnWith = MakeMaterial("Effect/Add", Color::White);
    looks[2].DrawnWith = MakeMaterial("UI/Gray", Color::White);
    looks[3].Clip = Rect{-1, -1, 2, 1.5f};
    int pieces = 0, batches = 0;
    for (int round = 0; round < rounds; ++round) {
        SCOPED_TRACE(round);
        std::deque<DrawPiece> alone(1 + pick(40));
        std::deque<DrawList> lists(alone.size());
        m_Pieces.clear();
        for (std::size_t i = 0; i < alone.size(); ++i) {
            const Rect area{part(-2, 2), part(-2, 2), part(0, 1), part(0, 1)};
            const Color32 color{
                static_cast<std::uint8_t>(pick(256)), static_cast<std::uint8_t>(pick(256)), 90, static_cast<std::uint8_t>(pick(256))};
            const Quaternion turn = pick(4) ? Quaternion::Identity : Quaternion::Euler(pick(2) ? 60 : 0, pick(2) ? 40 : 0, part(0, 360));
            const Matrix place = Matrix::Placement({part(-1, 1), part(-1, 1), pick(6) ? 0 : part(-3, 3)}, turn);
            const DrawLook& look = looks[pick(4)];
            // Both twins get the same content. The first is drawn by a list of its own, whose
            // sorting order keeps its turn; the second goes into the shared list later.
            for (DrawPiece* piece : {&alone[i], &m_Pieces.emplace_back()}) {
                FillQuad(*piece, area, color);
                piece->SetPlacement(place);
                piece->SetLook(look);
            }
            lists[i].SetPieces({&alone[i]});
            lists[i].SortingOrder = static_cast<int>(i);
        }
        const Texture2D* const wanted = (m_Camera->Render(), Read(m_Target));
        // The single lists must go before the second picture, or their pieces would be in it, too.
        // For the same reason the shared list is emptied at the end of the round.
        lists.clear();
        std::vector<DrawPiece*> all;
        for (DrawPiece& piece : m_Pieces)
            all.push_back(&piece);
        m_List.SetPieces(all);
        m_Camera->Render();
        ASSERT_TRUE(std::ranges::equal(Read(m_Target)->Pixels(), wanted->Pixels()));
        // Moves a piece and draws again, which mustn't crash. This picture isn't compared.
        m_Pieces[pick(static_cast<int>(all.size()))].SetPlacement(Matrix::Placement({0, 0, 0}, {}));
        m_Camera->Render();
        pieces += static_cast<int>(all.size());
        batches += m_List.BatchCount();
        m_List.SetPieces({});
    }
    // Equal pictures would also come from a list that joins nothing. This makes sure that draw
    // calls are saved: 600 pieces must need fewer than 450.
    EXPECT_LT(batches, pieces * 3 / 4);
}

TEST_F(DrawListTest, JoinsPiecesOfOneLookAcrossOthersBesideThem) {
    DrawLook other;
    other.DrawnWith = MakeMaterial("Effect/Add", Color::White);
    // Rows with a frame and a picture on it.
    for (int row = 0; row < 4; ++row) {
        // Even pieces are frames and odd ones pictures. No frame touches a picture of another row,
        // so all frames can be drawn first and then all pictures, in two batches.
        Add({0, static_cast<float>(row), 4, 1}, Red);
        Add({1, row + 0.25f, 0.5f, 0.5f}, Green).SetLook(other);
    }
    EXPECT_EQ(m_List.BatchCount(), 2);
    // The frame now spans 0.5 to 1.5 in height and covers part of the first picture, which spans
    // 0.25 to 0.75. So it must come after that picture, which makes four batches: frame, picture,
    // frames, pictures.
    m_Pieces[2].SetPlacement(Matrix::Placement({0, -0.5f, 0}, {}));  // over the picture of the row below
    EXPECT_EQ(m_List.BatchCount(), 4);
    m_Pieces[2].SetPlacement(Matrix::Placement({0, 0, -1}, {}));  // out of the plane, where it may cover anything
    EXPECT_EQ(m_List.BatchCount(), 4);
    m_Pieces[2].SetPlacement({});
    EXPECT_EQ(m_List.BatchCount(), 2);
    // A piece outside of its clip rectangle is left out: a new tint doesn't copy its vertices.
    other.Clip = Rect{0, 0, 4, 2};
    for (int i = 1; i < 8; i += 2)
        m_Pieces[i].SetLook(other);
    const std::uint64_t copied = m_List.CopiedPieces();
    m_List.BatchCount();
    m_Pieces[7].SetTint({1, 1, 1, 0.5f});
    m_Pieces[1].SetTint({1, 1, 1, 0.5f});
    m_List.BatchCount();
    EXPECT_LE(m_List.CopiedPieces(), copied + 3);
}

TEST_F(DrawListTest, ShrinksBeforeItWasEverDrawn) {
    for (int i = 0; i < 500; ++i)
        Add({-2, -2, 4, 4}, Green);
    // Prepares all 500 pieces without drawing them. If the green ones were still in use
    // afterwards, the pixel would not be red.
    m_List.BatchCount();
    FillQuad(m_Pieces.back(), {-2, -2, 4, 4}, Red);
    m_List.SetPieces({&m_Pieces.back()});
    EXPECT_EQ(At(8, 8), Red);
}

TEST_F(DrawListTest, DrawsPiecesInOrderWithTintPlacementAndClip) {
    Add({-2, -2, 4, 4}, Red);
    DrawPiece& piece = Add({-0.5f, -0.5f, 1, 1}, Green);
    EXPECT_EQ(At(8, 8), Green);
    EXPECT_EQ(At(4, 4), Red);
    piece.SetPlacement(Matrix::Placement({-1, -1, 0}, {}));
    piece.SetTint({0, 0.5f, 0, 1});
    EXPECT_EQ(At(8, 8), Red);
    EXPECT_EQ(At(4, 4), (Color32{0, 128, 0, 255}));
    DrawLook look;
    // The clip isn't moved along with the piece. The piece spans -1.5 to -0.5; pixel 3 has its
    // middle at -1.125, outside the clip that starts at -1, and pixel 4 at -0.875, inside.
    look.Clip = Rect{-1, -2, 4, 4};
    piece.SetLook(look);
    EXPECT_EQ(At(3, 4), Red);
    EXPECT_EQ(At(4, 4), (Color32{0, 128, 0, 255}));
}

// A canvas that stands askew in the scene is clipped along its own edges.
TEST_F(DrawListTest, ClipsTurnedCanvasesAlongTheirOwnEdges) {
    DrawLook look;
    look.Clip = Rect{-1, -1, 2, 2};
    Add({-2, -2, 4, 4}, Red).SetLook(look);
    m_List.Placement = Matrix::Placement({}, Quaternion::Euler(0, 0, 45));
    // Turned by 45 degrees, the clip reaches up to about 1.41. This pixel is at a height of 1.125,
    // which an unturned clip would cut off. The next one is inside the diamond's bounding box, but
    // beyond its edges.
    EXPECT_EQ(At(8, 12), Red);  // inside the diamond's upper corner
    EXPECT_EQ(At(12, 12), Black);
}

TEST_F(DrawListTest, StandsAmongSpritesByLayerAndOrder) {
    Add({-2, -2, 4, 4}, Red);
    Shape* sprite = AddSquare({0, 0, 5}, Color{0, 1, 0}, 3000);
    sprite->SetSortingOrder(1);
    EXPECT_EQ(At(8, 8), Green);
    m_List.SortingOrder = 2;
    EXPECT_EQ(At(8, 8), Red);
    // A solid model in front of the panel stays in front, though the panel is drawn later.
    AddSquare({0, 0, -5}, Color{0, 0, 1});
    EXPECT_EQ(At(8, 8), Blue);
}

TEST_F(DrawListTest, IsSeenOnlyByTheCamerasItIsMeantFor) {
    Add({-2, -2, 4, 4}, Red);
    m_List.Layer = 5;
    m_Camera->SetCullingMask(1u << 5);
    EXPECT_EQ(At(8, 8), Red);
    // With this place, the list isn't seen until OnlyCamera names the camera, and its layer must
    // still be in that camera's mask.
    m_List.Place = DrawList::Where::Camera;
    EXPECT_EQ(At(8, 8), Black);
    m_List.OnlyCamera = m_Camera;
    EXPECT_EQ(At(8, 8), Red);
    m_Camera->SetCullingMask(1);
    EXPECT_EQ(At(8, 8), Black);
}

// A mask marks its area in the stencil buffer. An effect whose material tests for that mark is seen only there.
TEST_F(DrawListTest, KeepsEffectsInsideAMarkedArea) {
    DrawLook mask;
    mask.DrawnWith = new Material(Shader::Find("UI/Mask"));
    Add({-2, -2, 2, 4}, {255, 255, 255, 255}).SetLook(mask);
    Shape* effect = AddSquare({0, 0, 0}, Color{0, 1, 0}, 3000);
    effect->SetSharedMaterial(MakeMaterial("Effect/Alpha", {0, 1, 0, 1}));
    // Puts the effect after the mask, as the mark must be there before the effect is tested
    // against it.
    effect->SetSortingOrder(1);
    EXPECT_EQ(At(9, 8), Green);
    effect->OwnMaterial()->SetInt("_Stencil", 2);
    effect->OwnMaterial()->SetInt("_StencilComp", 4);
    EXPECT_EQ(At(9, 8), Black);
    EXPECT_EQ(At(7, 8), Green);
    EXPECT_EQ(At(4, 8), Black);  // the mask itself isn't seen
}

TEST_F(DrawListTest, LiesOnTheFinishedScreenAsAnOverlay) {
    Screen::SetResolution(64, 32);
    // An overlay is measured in pixels of the screen: the piece covers 10 to 13 across and 20 to
    // 23 up, so 14 already shows the camera's background.
    Add({10, 20, 4, 4}, Red);
    m_List.Place = DrawList::Where::Overlay;
    Camera* camera = AddCamera(nullptr);
    camera->SetBackground({0, 0, 1, 1});
    AddSquare({0, 0, 0}, Color{0, 1, 0});
    Texture2D picture(64, 32);
    picture.ReadPixels({0, 0, 64, 32}, 0, 0);
    EXPECT_EQ(Color32(picture.GetPixel(10, 20)), Red);
    EXPECT_EQ(Color32(picture.GetPixel(13, 23)), Red);
    EXPECT_EQ(Color32(picture.GetPixel(14, 23)), Blue);
    EXPECT_EQ(Color32(picture.GetPixel(32, 16)), Green);
}
