/*
 * Draws a random world with a random screen in front of it twice, the second time with a page
 * whose material has a property of its own, and compares the pixels. The rounds share one random
 * sequence. Triangle counts, summed over the rounds, show that the first drawing did leave
 * something out, as equal pictures alone wouldn't prove it.
 */
#include "engine/base/Random.h"
#include "engine/device/Screen.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/Rendering.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

namespace {

// What lies behind a large opaque image, a page, isn't drawn, unless the page's material has a property of its own. The screen has to look
// the same with and without such a property.
class CoveredScreen : public UiTest {
protected:
    static Color SomeColor() {
        return {Random::Float(0, 1), Random::Float(0, 1), Random::Float(0, 1), Random::Float(0, 1) < 0.5f ? 1 : 0.5f};
    }
    static Vector2 Within(Vector2 size) { return {Random::Float(-size.x, size.x) / 2, Random::Float(-size.y, size.y) / 2}; }

    void AddImages(int count) {
        for (int i = 0; i < count; ++i) {
            auto* const image = Add<Image>("Image", Within({1334, 750}), {Random::Float(20, 1400), Random::Float(20, 800)});
            image->SetColor(SomeColor());
            Random::Float(0, 1) < 0.3f ? image->GetRectTransform().SetEulerAngles({0, 0, Random::Float(0, 360)}) : void();
        }
    }

    // Returns a copy of the pixels, so that the first picture stays as it was while the second is
    // drawn.
    static std::vector<Color32> Picture() {
        const Keep<Texture2D> picture = new Texture2D(Screen::Width(), Screen::Height());
        picture->ReadPixels({0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}, 0, 0);
        return {picture->Pixels().begin(), picture->Pixels().end()};
    }

    FrameLoop Loop;
};

}  // namespace

TEST_F(CoveredScreen, LooksTheSame) {
    // The world's camera has the lower depth and draws first, so this one may clear just the
    // depth, or the world would be wiped out.
    Eye->SetClearing(ClearMode::DepthOnly);
    auto* const eye = SceneObject::Create("World")->AddComponent<Camera>();
    eye->SetDepth(-1);
    eye->GetTransform().SetPosition({0, 0, -10});
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    int saved = 0;
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 12); round < rounds; ++round) {
        RenderSettings::SampleCount = round % 2 * 4;
        std::vector<SceneObject*> world;
        for (int i = 0; i < 12; ++i) {
            auto* const square = SceneObject::Create("Square")->AddComponent<Shape>();
            auto* const material = new Material(Shader::Find(i % 2 ? "Model/Unlit" : "Model/Transparent"));
            material->SetColor("_Color", SomeColor());
            square->SetSharedMaterial(material);
            const Vector2 place = Within({20, 12});
            square->GetTransform().SetPosition({place.x, place.y, Random::Float(0, 10)});
            square->GetTransform().SetLocalScale(Vector3::One * Random::Float(0.5f, 9));
            world.push_back(&square->GetSceneObject());
        }
        AddImages(3);
        auto* const page = Add<Image>("Page", Within({200, 100}), {Random::Float(900, 1500), Random::Float(600, 900)});
        // Rounds 4 and 9 make the page slightly transparent, so what lies behind it has to show
        // through.
        page->SetColor({0.9f, 0.8f, 0.7f, round % 5 == 4 ? 0.99f : 1});
        AddImages(3);
        Loop.Run();
        const std::vector<Color32> covered = Picture();
        // Has to be read before the second Loop.Run, which counts anew.
        const int triangles = Rendering::LastCounts().Triangles;

        auto* const other = new Material(Shader::Find("UI/Default"));
        // White leaves the page's look alone, but setting it gives the material a property.
        other->SetColor("_Color", Color::White);
        page->SetMaterial(other);
        Loop.Run();
        ASSERT_TRUE(Picture() == covered) << "round " << round;
        // Positive when the second drawing needed more triangles than the first.
        saved += Rendering::LastCounts().Triangles - triangles;

        for (SceneObject* const square : world)
            DestroyNow(square);
        // Takes the first child each time, as the children move up when one is destroyed.
        while (Root->ChildCount())
            DestroyNow(&Root->Child(0)->GetSceneObject());
    }
    EXPECT_GT(saved, 0) << "nothing was left out";
}
