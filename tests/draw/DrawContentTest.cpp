/*
 * Packs content from Lua and PNG files, opens the result and checks what the engine loads and
 * draws from it. The first tests look at the sample game's materials and at the pixels of a small
 * scene. The others measure time: they load four slow pictures in the background, through a pack
 * or a scene, and compare the first draw of the pictures with the cost of decoding them. Content
 * must be packed and opened before anything is loaded from it.
 */
#include "engine/app/MainLoop.h"
#include "engine/device/Folders.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Rendering.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/picture/Picture.h"
#include "tests/SecondsOfWork.h"
#include "tests/draw/Shapes.h"
#include "tests/pack/PackedContent.h"

#include <chrono>
#include <map>
#include <random>
#include <thread>

class DrawContentTest : public DrawTest {};

// The sample game has the materials that code refers to by name. The shader of each has the property that is listed beside it, and isn't
// the plain "Model/Unlit".
TEST_F(DrawContentTest, HoldsTheBuiltInMaterials) {
    const std::string packed = Folders::Persistent() + "/draw-content";
    ASSERT_TRUE(PackSampleGame(packed));
    ASSERT_TRUE(Resources::Open(packed));
    // Only the first entry names std::pair; the others are bare braces and take their type from
    // it.
    for (const auto& [path, property] :
         {std::pair{"Material/DefaultGray", "_MainTex"},
          {"Material/MatOverlay", "_MainTex"},
          {"Material/UI_NoAlpha", "_EnableMask"},
          {"Material/UI_PSMask", "_MainTex"},
          {"Material/S_GT_Town_01", "_Color"}}) {
        auto* material = Resources::Load<Material>(path);
        ASSERT_NE(material, nullptr) << path;
        EXPECT_TRUE(material->HasProperty(property)) << path;
        EXPECT_NE(material->GetShader()->Name(), "Model/Unlit") << path;
    }
}

// Shapes, pictures and materials as content files describe them, and a camera that sees them.
TEST_F(DrawContentTest, DrawsWhatAContentFolderDescribes) {
    // The camera sees four units in height, from -2 to 2, and the tile spans -1 to 1, so there is
    // background around it. The picture has two pixels, red and then blue. Multiplying them by the
    // tint #ff00ff leaves both as they are.
    PackedContent content({
        {"resources/Start.lua", R"(return {
            Object "Eye" {LocalPosition = {0, 0, -10}, Camera {IsMain = true, Orthographic = true, OrthographicSize = 2,
                          Clearing = "Color", Background = "#000000"}},
            Object "Tile" {Shape {Drawn = "Tile", SharedMaterials = {"Paint"}}},
        })"},
        {"resources/Tile.lua", R"(return Mesh {
            Vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}}, Uv = {{0, 0}, {0, 1}, {1, 1}, {1, 0}},
            Triangles = {{0, 1, 2, 2, 3, 0}},
        })"},
        {"resources/Paint.lua", R"(return Material {Shader = "Model/Unlit", Properties = {
            {Name = "_MainTex", Picture = "Flag"}, {Name = "_Color", Vector = "#ff00ff"},
        }})"},
        {"resources/Flag.png", Picture::EncodePng(1, 2, std::vector<Color32>{{255, 0, 0}, {0, 0, 255}})},
    });
    ASSERT_TRUE(content.Pack()) << content.Messages;
    ASSERT_TRUE(Resources::Open(content.Out()));
    ASSERT_TRUE(Scenes::Replace("Start"));
    MainLoop::RunFrame();

    ASSERT_NE(Camera::Main(), nullptr);
    RenderTexture* target = MakeTarget();
    Camera::Main()->SetTarget(target);
    Camera::Main()->Render();
    // Red, the first pixel given to EncodePng, appears in the lower half of the tile, where Uv has
    // y = 0, and blue above it. The third point lies left of the tile.
    EXPECT_EQ(PixelAt(target, 8, 4), (Color32{255, 0, 0, 255}));
    EXPECT_EQ(PixelAt(target, 8, 11), (Color32{0, 0, 255, 255}));
    EXPECT_EQ(PixelAt(target, 1, 8), (Color32{0, 0, 0, 255}));
    const auto* flag = Resources::Load<Sprite>("Flag");
    ASSERT_NE(flag, nullptr);
    EXPECT_EQ(flag->PixelRect(), (Rect{0, 0, 1, 2}));
}

namespace {

// Makes four pictures that take long to decode.
std::map<std::string, std::string> Pictures(const std::string& folder) {
    std::mt19937 random(1);
    std::map<std::string, std::string> files;
    for (const char* name : {"A", "B", "C", "D"}) {
        std::vector<Color32> pixels(512 * 512);
        // Noise hardly compresses, so the PNG data stays large and takes long to decode.
        for (Color32& pixel : pixels)
            pixel = {static_cast<std::uint8_t>(random()), static_cast<std::uint8_t>(random()), 0, 255};
        files[folder + name + ".png"] = Picture::EncodePng(512, 512, pixels);
    }
    return files;
}

// While there is a window, or a picture of the screen is to be saved, packs and scenes that load in the background decode their pictures
// there, too. The frame that first shows such a picture then has little to do.
class ReadyPictures : public DrawContentTest {
protected:
    // The camera and the square come first, because Show uses both. It draws a tiny picture here,
    // so that the cost of the very first draw isn't counted in the times that Expect takes.
    ReadyPictures() {
        m_Camera = AddCamera(MakeTarget());
        m_Square = AddSquare({0, 0, 0}, Color::White);
        Rendering::SavePictureOf(1'000'000'000, "");  // has the same effect as a window
        Show(new Texture2D(1, 1));
    }
    // Adds up the time for drawing each picture and the time for reading a pixel, which stands for
    // decoding. If decoding takes 40 ms in all, drawing must stay below 20 ms, which a draw that
    // still had to decode would miss. The draw comes first, so that GetPixel can't prepare the
    // picture for it.
    void Expect(const std::vector<Texture2D*>& pictures) {
        ASSERT_EQ(pictures.size(), 4u);
        double drawing = 0, decoding = 0;
        for (Texture2D* picture : pictures) {
            drawing += SecondsOfWork([&] { Show(picture); });
            decoding += SecondsOfWork([&] { picture->GetPixel(0, 0); });
        }
        EXPECT_LT(drawing, decoding / 2);
    }

private:
    void Show(Texture2D* picture) {
        m_Square->SharedMaterial()->SetMainTexture(picture);
        m_Camera->Render();
    }

    Camera* m_Camera;
    Shape* m_Square;
};

}  // namespace

TEST_F(ReadyPictures, ThoseOfAPackThatWasLoadedInTheBackground) {
    PackedContent content(Pictures("art/"));
    Pack* pack = Pack::Open(content.PackFile("art.vantor3d"));
    ASSERT_TRUE(pack) << content.Messages;
    const auto read = pack->LoadAllLater(&Class<Texture2D>::Info());
    // No frames run in this test, so the loop calls FinishReads itself. Progress must not go back
    // from one pass to the next.
    for (float progress = 0; !read->IsDone(); progress = read->Progress()) {
        EXPECT_GE(read->Progress(), progress);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Pack::FinishReads();
    }
    // Loading in the background has to give the same objects in the same order as LoadAll, not
    // second copies.
    EXPECT_EQ(read->Results(), pack->LoadAll(&Class<Texture2D>::Info()));
    std::vector<Texture2D*> pictures;
    for (Object* picture : read->Results())
        pictures.push_back(static_cast<Texture2D*>(picture));
    Expect(pictures);
}

TEST_F(ReadyPictures, ThoseOfASceneThatWasLoadedByName) {
    std::map<std::string, std::string> files = Pictures("scenes/Gallery/");
    files["scenes/Gallery/Gallery.lua"] = R"(return {
        Object "A" {SpriteRenderer {Sprite = "A"}}, Object "B" {SpriteRenderer {Sprite = "B"}},
        Object "C" {SpriteRenderer {Sprite = "C"}}, Object "D" {SpriteRenderer {Sprite = "D"}},
    })";
    PackedContent content(files);
    ASSERT_TRUE(Pack::Open(content.PackFile("gallery.vantor3d"))) << content.Messages;
    const auto load = Scenes::LoadAdditive("Gallery");
    ASSERT_TRUE(load);
    // Frames of the main loop run until the scene has come in; the pause leaves time to the
    // background work.
    while (!load->IsDone()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        MainLoop::RunFrame();
    }
    std::vector<Texture2D*> pictures;
    for (SceneObject* object : Scenes::Find("Gallery")->Roots())
        pictures.push_back(static_cast<Texture2D*>(object->GetComponent<SpriteRenderer>()->GetSprite()->GetTexture()));
    Expect(pictures);
}
