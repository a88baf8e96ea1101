/*
 * Checks, against built vertices and drawn pixels, how a UIImageMirror completes the picture of
 * the Image on its object by reflecting it sideways, upwards or both ways. The fixture paints a
 * small sprite, and AddMirror makes an object that shows it. Corners and Colors bring the
 * interface up to date before they read anything, so a test can change the image or the mirror and
 * ask again at once.
 */
#include "client/ui/fitting/UIImageMirror.h"

#include "engine/base/Text.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/FieldJson.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiUpdate.h"
#include "tests/ui/Screen.h"

using MirrorDir = UIImageMirror::MirrorDir;

namespace {

// A picture of four colours: r g above, b w below.
class MirroredImage : public UiTest {
protected:
    // Rows count from below, so y under 64 is the lower half. The four quarters differ in colour,
    // so a reflection along the wrong axis shows in the letters of Colors.
    MirroredImage() {
        auto* const picture = new Texture2D(64, 128);
        for (int x = 0; x < 64; ++x)
            for (int y = 0; y < 128; ++y)
                picture->SetPixel(x, y, y < 64 ? (x < 32 ? Color{0, 0, 1} : Color::White) : (x < 32 ? Color{1, 0, 0} : Color{0, 1, 0}));
        picture->Apply();
        Sprite_ = new Sprite(picture, {0, 0, 64, 128});
    }
    UIImageMirror* AddMirror(MirrorDir direction, Vector2 position = {}, Vector2 size = {100, 50}) {
        auto* const mirror = Add<UIImageMirror>("mirror", position, size);
        // The direction goes in by its number, through the reader of JSON fields.
        FieldJson::Read(Json::Parse("{\"_direction\": " + ToText(static_cast<int>(direction)) + "}"), *mirror);
        ImageOf(*mirror).SetSprite(Sprite_.Get());
        // Asks for a new mesh, as the direction was written straight into the field.
        mirror->SetVerticesDirty();
        return mirror;
    }
    static Image& ImageOf(const UIImageMirror& mirror) { return *mirror.GetSceneObject().GetComponent<Image>(); }
    // Gives the vertices in the order of the mesh, then the number of triangles, with three
    // indices to a triangle.
    static std::string Corners(const UIImageMirror& mirror) {
        UiUpdate::Run();
        std::string text;
        for (const Vertex& vertex : ImageOf(mirror).Drawn()->Vertices())
            text += ToText(vertex.Position.x) + "," + ToText(vertex.Position.y) + " ";
        return text + ToText(ImageOf(mirror).Drawn()->Triangles().size() / 3);
    }
    // Returns the colours of the mirror's rectangle at 4 x 4 points, row by row from above.
    std::string Colors(const UIImageMirror& mirror) {
        UiUpdate::Run();
        Rendering::DrawFrame();
        const Rect& rect = mirror.RectTrans().GetRect();
        std::string text;
        for (const float y : {0.9f, 0.6f, 0.4f, 0.1f}) {
            for (const float x : {0.1f, 0.4f, 0.6f, 0.9f}) {
                // Goes from a share of the rectangle to local, world and screen coordinates, so
                // the samples follow the mirror wherever its pivot puts it.
                const Vector2 pixel =
                    RectTransform::WorldToScreenPoint(mirror.RectTrans().TransformPoint(rect.Position() + Scale(rect.Size(), {x, y})), Eye);
                Texture2D look(1, 1);
                look.ReadPixels({pixel.x, pixel.y, 1, 1}, 0, 0);
                const Color color = look.GetPixel(0, 0);
                // Red and green together count as white, without a look at blue. A dot means that
                // no part is above one half.
                text += color.r > 0.5f ? (color.g > 0.5f ? 'w' : 'r') : color.g > 0.5f ? 'g' : color.b > 0.5f ? 'b' : '.';
            }
            text += ' ';
        }
        return text;
    }

    Use<Sprite> Sprite_;
};

}  // namespace

// The picture itself fills the left half, the lower half or the lower left quarter. With
// Horizontal, the columns at 0.1, 0.4, 0.6 and 0.9 read r g g r in the upper rows. Both halves
// share the two vertices at x 0, so six vertices are enough for four triangles.
TEST_F(MirroredImage, IsWhole) {
    const struct {
        MirrorDir Direction;
        const char *Corners, *Colors;
    } cases[] = {
        {MirrorDir::Horizontal, "-50,-25 -50,25 0,25 0,-25 50,-25 50,25 4", "rggr rggr bwwb bwwb "},
        {MirrorDir::Vertical, "-50,-25 -50,0 50,0 50,-25 -50,25 50,25 4", "bbww rrgg rrgg bbww "},
        {MirrorDir::Quater, "-50,-25 -50,0 0,0 0,-25 50,-25 50,0 -50,25 0,25 50,25 8", "bwwb rggr rggr bwwb "},
    };
    for (const auto& [direction, corners, colors] : cases) {
        UIImageMirror* const mirror = AddMirror(direction);
        EXPECT_EQ(Corners(*mirror), corners);
        EXPECT_EQ(Colors(*mirror), colors);
        // Vertices are counted from the pivot and would now have other numbers, so just the
        // colours are compared.
        mirror->RectTrans().SetPivot({0, 0});
        EXPECT_EQ(Colors(*mirror), colors) << "wherever its pivot is";
        // The next mirror stands at the same place, so this one has to go before pixels are read
        // again.
        DestroyNow(&mirror->GetSceneObject());
    }
}

// Only simple images are mirrored, while the mirror is enabled. It does nothing for an image without an area, or for a text.
TEST_F(MirroredImage, OnlyTakesPlainImages) {
    UIImageMirror* const mirror = AddMirror(MirrorDir::Horizontal);
    // Four corners and two triangles: the mesh without a reflection.
    constexpr const char* Plain = "-50,-25 -50,25 50,25 50,-25 2";
    ImageOf(*mirror).SetType(ImageType::Filled);
    EXPECT_EQ(Corners(*mirror), Plain);
    ImageOf(*mirror).SetType(ImageType::Simple);
    EXPECT_NE(Corners(*mirror), Plain);
    mirror->SetEnabled(false);
    EXPECT_EQ(Corners(*mirror), Plain);
    mirror->SetEnabled(true);
    ImageOf(*mirror).GetRectTransform().SetSizeDelta({-5, 10});
    // No vertices are left, so the text is just the count of triangles.
    EXPECT_EQ(Corners(*mirror), "0");

    auto* const text = Add<Text>("text", {0, 200});
    text->GetSceneObject().AddComponent<Outline>();
    // There is no Image here to take a size from. The case passes if this call and the update
    // return without an exception.
    text->GetSceneObject().AddComponent<UIImageMirror>()->SetNativeSize();
    UiUpdate::Run();
}

// The sprite is 64 x 128, and its size doubles along each mirrored axis.
TEST_F(MirroredImage, HasTheSizeOfItsWholePicture) {
    const struct {
        MirrorDir Direction;
        Vector2 Size;
    } cases[] = {
        {MirrorDir::Horizontal, {128, 128}},
        {MirrorDir::Vertical, {64, 256}},
        {MirrorDir::Quater, {128, 256}},
    };
    for (const auto& [direction, size] : cases) {
        UIImageMirror* const mirror = AddMirror(direction);
        // The anchors start apart. SetNativeSize moves the upper one onto the lower one at (0.25,
        // 0), so the size no longer depends on the parent.
        mirror->RectTrans().SetAnchors({0.25f, 0}, {1, 1});
        mirror->SetNativeSize();
        EXPECT_EQ(mirror->RectTrans().Size(), size);
        EXPECT_EQ(mirror->RectTrans().AnchorMax(), Vector2(0.25f, 0));
        ImageOf(*mirror).SetSprite(nullptr);
        mirror->RectTrans().SetAnchors({0, 0}, {1, 1});
        mirror->SetNativeSize();
        EXPECT_EQ(mirror->RectTrans().AnchorMax(), Vector2(1, 1)) << "there is nothing to see";
    }
}
