/*
 * Measures the longest frame while large content arrives: two templates, one with pictures and one
 * with meshes, and a scene. Files generates the content, and With packs it once, opens the packs,
 * runs one measurement and clears everything away again. The loading itself is asynchronous, so
 * the measurements keep running frames until it is done.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Rendering.h"
#include "engine/frame/Clock.h"
#include "engine/object/Passes.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/picture/Picture.h"
#include "tests/pack/PackedContent.h"

#include <map>
#include <random>
#include <stdexcept>
#include <vector>

namespace {

// Width and height of the pictures, in pixels.
constexpr int Size = 1024;

// A picture with some noise, so that its file is as large as that of a painted one.
std::string Painting(unsigned seed) {
    // The number of the picture is the seed, so the pictures differ from each other but are the
    // same in each run.
    std::mt19937 random(seed);
    std::vector<Color32> pixels(Size * Size);
    for (int i = 0; i < Size * Size; ++i) {
        // Row 1023 gives 127 and the noise adds at most 7, so the tone stays within a byte at 134.
        // The noise is what keeps PNG from shrinking the smooth gradient to almost nothing.
        const auto tone = static_cast<std::uint8_t>(i / Size / 8 + random() % 8);
        pixels[i] = {tone, static_cast<std::uint8_t>(255 - tone), static_cast<std::uint8_t>(i % Size / 8), 255};
    }
    return Picture::EncodePng(Size, Size, pixels);
}

// Maps paths to contents. The templates and the scene refer to pictures and meshes by path without
// the ending, so the names and the counts of 20 and 30 must agree with the loops.
std::map<std::string, std::string> Files() {
    std::map<std::string, std::string> files;
    for (int i = 1; i <= 20; ++i)
        files["art/Picture" + std::to_string(i) + ".png"] = Painting(i);
    // Each rock has 20,000 points on a grid 141 wide and 30,000 corners, that is 10,000 triangles.
    // Lua counts the entries from 1, while the corner values from i * 7 % 20000 lie between 0 and
    // 19,999.
    for (int i = 1; i <= 30; ++i)
        files["rocks/Rock" + std::to_string(i) + ".lua"] = R"(
            local points, corners = {}, {}
            for i = 1, 20000 do points[i] = {i % 141, math.floor(i / 141), i % 7} end
            for i = 1, 30000 do corners[i] = i * 7 % 20000 end
            return Mesh {Vertices = points, Normals = points, Triangles = {corners}})";
    files["screens/Gallery.lua"] =
        "return Object 'Gallery' {Repeat(20, function(i) return Object('P' .. i) {SpriteRenderer {Sprite = 'art/Picture' .. i}} end)}";
    files["screens/Mountain.lua"] =
        "return Object 'Mountain' {Repeat(30, function(i) return Object('R' .. i) {MeshFilter {Mesh = 'rocks/Rock' .. i}} end)}";
    files["scenes/Museum.lua"] =
        "return {Repeat(20, function(i) return Object('P' .. i) {SpriteRenderer {Sprite = 'art/Picture' .. i}} end)}";
    return files;
}

// Opens all packs, calls `look`, which loads something from them, and closes them.
template <class F> void With(F look) {
    // Static, so the costly painting and packing happen once and all three measurements use the
    // same packs.
    static const PackedContent s_Content(Files());
    MainLoop::Start();
    // No fixed frame time, as with one everything would be prepared for drawing in a single long
    // frame.
    Clock::SetFixedFrameTime(0);
    Rendering::SavePictureOf(1'000'000'000, "");  // pictures are prepared as with a window
    // The order counts: "art" and "rocks" come before "screens", whose templates use them, and
    // Load finds "screens" by its position.
    for (const char* name : {"art", "rocks", "screens", "museum"})
        if (!Pack::Open(s_Content.PackFile(std::string(name) + ".vantor3d")))
            throw std::runtime_error(s_Content.Messages);
    // A frame before `look`, so that work left over from opening the packs isn't counted as part
    // of the arrival.
    MainLoop::RunFrame();
    look();
    // Objects are destroyed before their packs are unloaded, and the destroyed ones are removed
    // last. The next measurement then has to load everything again.
    Passes::DestroyEverything();
    Pack::UnloadAll(true);
    Passes::RemoveDestroyed();
}

void Load(const char* name) {
    With([name] {
        // Index 2 is "screens", the third pack that With opens. This holds only if no other pack
        // was open before.
        const auto read = Pack::All()[2]->LoadLater(name);
        // Frames go on while the template loads, so a frame held up by the loading shows in the
        // result.
        while (!read->IsDone())
            LongestFrame::Frame();
        // Loading alone shows nothing. The copy brings the template into the scene, and the frame
        // after it covers its first appearance.
        SceneObject::Copy(static_cast<SceneObject*>(read->Results().at(0)));
        LongestFrame::Frame();
    });
}

const LongestFrame s_Screen("A screen with 20 pictures of 1024 x 1024 comes", 10, [] { Load("Gallery"); });
const LongestFrame s_Model("A template with 30 meshes of 20,000 vertices comes", 10, [] { Load("Mountain"); });
const LongestFrame s_Scene("A scene with 20 pictures of 1024 x 1024 comes", 10, [] {
    With([] {
        // The scene needs no copy: its objects come with the loading, so the frames up to its end
        // are the ones of interest.
        const auto load = Scenes::LoadAdditive("Museum");
        while (!load->IsDone())
            LongestFrame::Frame();
    });
});

}  // namespace
