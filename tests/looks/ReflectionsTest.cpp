/*
 * Checks two kinds of reflections by rendering small pictures: Mirror for upright surfaces and
 * MirrorReflection for flat water. A surface makes its reflection while a camera is drawing it, so
 * one render starts others inside it; the tests therefore count renders as well as look at pixels.
 * They also make sure that helper cameras and pictures come and go with their owners, that
 * surfaces which see each other come to an end, and that global render settings are restored. The
 * last test mixes all of this at random.
 */
#include "client/looks/Mirror.h"
#include "client/looks/MirrorReflection.h"
#include "client/looks/Reflection.h"
#include "engine/draw/CameraRender.h"
#include "engine/draw/DrawHooks.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/SkyBox.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "engine/object/Layers.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/Print.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"

#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr Color32 Red{255, 0, 0, 255}, Gray{128, 128, 128, 255}, Black{0, 0, 0, 255};

// Calls Then whenever a camera is about to draw the component's object.
class Prank final : public Behaviour, public BeforeDrawHook {
public:
    // May be empty, and then drawing goes on undisturbed. It runs in the middle of a render, so
    // what it does to objects happens while the camera is still at work.
    std::function<void()> Then;
    void OnBeforeDraw(Camera&) override {
        if (Then)
            Then();
    }

private:
    static const Class<Prank> s_Class;
};
const Class<Prank> Prank::s_Class("Prank", [](Builder<Prank>& c) { c.Base<Behaviour>(); });

class Reflections : public DrawTest {
protected:
    // The water's helper camera has a name that ends in this one, "TileReflectionCam", and tests
    // find it by that name.
    Reflections() { Eye->GetSceneObject().SetName("Cam"); }

    // Adds a surface that only shows what it mirrors. With a Mirror, it is upright and faces the cameras that AddCamera makes; with a
    // MirrorReflection, it lies flat.
    template <class T> static T* Add(const Vector3& position, const std::string& fields = "{}") {
        SceneObject* const object = SceneObject::Create("Tile");
        object->GetTransform().SetPosition(position);
        auto* const shape = object->AddComponent<Shape>();
        shape->SetSharedMaterial(new Material(Shader::Find("Surface/Mirror")));
        if constexpr (std::is_same_v<T, MirrorReflection>) {
            shape->Drawn = Mesh::Plane();
            // The water's helper camera leaves out this layer, which keeps the tile from being
            // drawn into its own picture.
            object->SetLayer(Layers::Water);
        } else {
            object->GetTransform().SetLocalScale({4, 4, 1});
        }
        auto* const look = object->AddComponent<T>();
        FieldJson::Read(Json::Parse(fields), *look);
        return look;
    }
    // Adds a square that faces away from the cameras that AddCamera makes: they can only see it in a mirror.
    static Shape* AddBack(const Vector3& position, const Color& color) {
        Shape* const square = AddSquare(position, color);
        square->GetTransform().SetEulerAngles({0, 180, 0});
        return square;
    }
    // From a height of 4, a pitch of 35 degrees meets the water after 4 / tan 35° = 5.7, at z of
    // about -0.3, so the tile at the origin is in the middle of the view.
    void LookDown() {
        Eye->SetOrthographic(false);
        Eye->GetTransform().SetPosition({0, 4, -6});
        Eye->GetTransform().SetEulerAngles({35, 0, 0});
    }
    // Renders anew on each call, which matters to tests that count renders. To look at a
    // reflection, pass the place where the mirror image seems to be, behind the mirror or below
    // the water.
    Color32 Seen(const Vector3& point) {
        Eye->Render();
        const Vector3 pixel = Eye->WorldToScreenPoint(point);
        return PixelAt(Picture, static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    }
    // The counter runs on across tests, so only the difference tells something. It includes the
    // renders that reflections start within `draw`.
    int RendersOf(const std::function<void()>& draw) {
        const int before = CameraRender::Count();
        draw();
        return CameraRender::Count() - before;
    }

    RenderTexture* Picture = MakeTarget(64);
    Camera* Eye = AddCamera(Picture);
};

}  // namespace

TEST_F(Reflections, MirrorPointsAndPlanes) {
    // The plane is y = 2, given as a normal and a distance term of -2. A point at height 5 goes to
    // 2 * 2 - 5 = -1.
    const Matrix mirror = Reflection::BuildReflectionMatrix({0, 1, 0, -2});
    EXPECT_EQ(mirror.Point({3, 5, 7}), Vector3(3, -1, 7));
    Eye->GetTransform().SetPosition({0, 5, 0});  // looks along z
    // The offset lifts the plane from y = 2 to 2.5, which is 2.5 below the camera. In camera space
    // that is y + 2.5 = 0, hence the last element.
    const Vector4 plane = Reflection::ClipPlaneInCameraSpace(*Eye, {1, 2, 3}, {0, 1, 0}, 1, 0.5f);
    EXPECT_EQ(plane, (Vector4{0, 1, 0, 2.5f}));
}

TEST_F(Reflections, InAMirrorAreOfWhatStandsInFrontOfIt) {
    Add<Mirror>({0, 0, 0});
    AddBack({-1, 1, -3}, Color{1, 0, 0});
    AddBack({1, 1, 3}, Color{0, 1, 0});  // behind the mirror
    for (const bool isOrthographic : {true, false}) {
        Eye->SetOrthographic(isOrthographic);
        Eye->SetFieldOfView(30);
        // The mirroring plane lies 0.07 in front of the surface, which shifts images by twice as
        // much: z = -3 appears at 3 - 0.14.
        EXPECT_EQ(Seen({-1, 1, 3 - 2 * 0.07f}), Red);
        // The green square is behind the mirror. The mirror hides it from the eye, and the
        // reflection must clip it away.
        EXPECT_EQ(Seen({1, 1, 3}), Black);
        EXPECT_EQ(Seen({-1, -1, 3}), Black) << "the right way up";
    }
    // Mirroring turns the winding of triangles around, so culling is inverted for the reflection
    // and has to be set back after it.
    EXPECT_FALSE(RenderSettings::InvertCulling);
}

TEST_F(Reflections, InAMirrorNeedOnePictureAndACameraForEach) {
    auto* const mirror = Add<Mirror>({0, 0, 0});
    const Material& material = *mirror->GetSceneObject().GetComponent<Shape>()->SharedMaterial();
    // Null both when the material has no such texture and when it has one of another kind.
    const auto picture = [&] { return dynamic_cast<RenderTexture*>(material.GetTexture("_ReflectionTex")); };
    const auto help = [&](const Camera* camera) {
        return SceneObject::Find("Mirror Refl Camera id" + std::to_string(mirror->Id()) + " for " + std::to_string(camera->Id()));
    };
    // Just below the limit of 200 from which mirrors work: the eye's own render is the only one,
    // and nothing is created.
    RenderSettings::ShaderDetailLimit = 199;
    EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 1);
    EXPECT_FALSE(picture() || help(Eye));

    RenderSettings::ShaderDetailLimit = 200;
    Camera* const other = AddCamera(MakeTarget());
    // Three renders with one reflection each. Unlike the water, a mirror draws again for each
    // render, even for the same camera.
    EXPECT_EQ(RendersOf([&] { Eye->Render(), other->Render(), Eye->Render(); }), 6);
    ASSERT_TRUE(picture());
    EXPECT_EQ(picture()->Name(), "__MirrorReflection" + std::to_string(mirror->Id()));
    EXPECT_EQ(picture()->Width(), 256);
    const Ref<SceneObject> first = help(Eye), second = help(other);
    ASSERT_TRUE(first && second);

    // A helper that somebody else destroyed must be replaced at the next render, while the one for
    // the other camera stays the same.
    DestroyNow(first.Get());
    // The Ref turns empty when its object is destroyed, which shows that a new size doesn't leave
    // the old picture behind.
    const Ref<RenderTexture> old = picture();
    FieldJson::Read(Json::Parse(R"({"textureSize": 32})"), *mirror);
    Eye->Render();
    EXPECT_TRUE(help(Eye));
    EXPECT_EQ(help(other), second.Get());
    EXPECT_EQ(picture()->Width(), 32);
    EXPECT_FALSE(old);

    // Switching the mirror off must remove the picture and the helpers of all cameras, and
    // switching it on must build them again when needed.
    mirror->SetEnabled(false);
    EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 1);
    EXPECT_FALSE(picture() || help(Eye) || help(other));
    mirror->SetEnabled(true);
    Eye->Render();
    EXPECT_TRUE(picture() && help(Eye));
}

TEST_F(Reflections, InMirrorsThatFaceEachOtherEnd) {
    Add<Mirror>({0, 0, 0});
    Add<Mirror>({0, 3, -5})->GetTransform().SetEulerAngles({180, 0, 0});  // faces the first one
    // The eye's own render and two for reflections; a mirror seen within those starts no more. The
    // second call shows that whatever stopped the chain is released afterwards.
    EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 3) << "a thousand of them would leave no stack";
    EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 3);
}

TEST_F(Reflections, InWaterAreOfWhatIsAboveIt) {
    LookDown();
    auto* const tile = Add<MirrorReflection>({0, 0, 0}, R"({"reflectSkybox": false})");
    AddSquare({-1, 1, 2}, Color{1, 0, 0});
    AddSquare({1, -1, 2}, Color{0, 1, 0});                      // below the water
    AddSquare({1, 1, 2}, Color{0, 1, 0}, 2000, Layers::Water);  // seen, but not mirrored
    // As with the mirror, the plane is 0.07 above the surface, so height 1 appears at -1 + 0.14.
    EXPECT_EQ(Seen({-1, -1 + 2 * 0.07f, 2}), Red);
    // Neither the square under the water nor the one in the water layer is in the reflection,
    // which leaves its plain background.
    EXPECT_EQ(Seen({1, -1, 2}), Gray);

    const SceneObject* const help = SceneObject::Find("TileReflectionCam");
    ASSERT_TRUE(help);
    // All layers but the fourth bit, counted from 0: 0xFFFFFFFF without 0x10, the water's layer.
    EXPECT_EQ(help->GetComponent<Camera>()->CullingMask(), 0xFFFFFFEF);
    EXPECT_FALSE(help->GetComponent<SkyBox>());
    EXPECT_EQ(help->GetComponent<Camera>()->Target()->Width(), 32);
    // Another water tile with the same name shares the picture.
    const auto picture = [](const MirrorReflection& one) {
        return one.GetSceneObject().GetComponent<Shape>()->SharedMaterial()->GetTexture("_ReflectionTex");
    };
    auto* const twin = Add<MirrorReflection>({0, 0, 8});
    EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 2);
    EXPECT_EQ(picture(*twin), picture(*tile));
    // The picture of a tile is half as wide and high as that of the camera that first had the tile in view.
    auto* const other = Add<MirrorReflection>({0, 0, 9});
    other->SetName("Other");
    Camera* const large = AddCamera(new RenderTexture(1001, 601, 24));
    large->CopyFrom(*Eye);
    // Set again after CopyFrom, so that the size is 1001 by 601 whatever was taken over from the
    // eye. Half of it, rounded down, is 500 by 300.
    large->SetTarget(new RenderTexture(1001, 601, 24));
    large->Render();
    // The eye's picture is only 64 wide, but the tile must keep the size it got from the first
    // camera.
    Eye->Render();
    EXPECT_EQ(picture(*other)->Width(), 500);
    EXPECT_EQ(picture(*other)->Height(), 300);
}

TEST_F(Reflections, InWaterAreDrawnOnceAFrameForEachCamera) {
    FrameLoop loop;
    Eye->SetEnabled(false);  // draws only when Render is called
    LookDown();
    auto* const tile = Add<MirrorReflection>({0, 0, 0}, R"({"m_DisablePixelLights": true})");
    auto* const prank = AddSquare({0, 1, 2}, Color{1, 0, 0})->GetSceneObject().AddComponent<Prank>();
    std::vector<int> lights;
    prank->Then = [&lights] { lights.push_back(RenderSettings::PixelLightCount); };
    loop.Run();
    // Two renders of the eye share one reflection, as they are in the same frame.
    EXPECT_EQ(RendersOf([&] { Eye->Render(), Eye->Render(); }), 3);
    // The red square is drawn once in the reflection, with pixel lights off, and twice for the
    // eye, with the usual 4. The order isn't fixed because it depends on whether the tile or the
    // square is drawn first.
    EXPECT_THAT(lights, testing::UnorderedElementsAre(0, 4, 4));
    loop.Run();
    // With this setting each render of the eye gets its own reflection again, so there are 4
    // instead of 3.
    FieldJson::Read(Json::Parse(R"({"UpdateSceneView": true})"), *tile);
    EXPECT_EQ(RendersOf([&] { Eye->Render(), Eye->Render(); }), 4);

    // A sky that the camera gets later appears in the reflection, too.
    const auto sky = [] { return SceneObject::Find("TileReflectionCam")->GetComponent<SkyBox>(); };
    EXPECT_FALSE(sky());
    auto* const dusk = new Material(Shader::Find("Sky/Gradient"));
    Eye->GetSceneObject().AddComponent<SkyBox>()->SetMaterial(dusk);
    Eye->Render();
    ASSERT_TRUE(sky());
    EXPECT_EQ(sky()->GetMaterial(), dusk);
}

TEST_F(Reflections, InWaterOutsideItsLayerEnd) {
    LookDown();
    // In layer 0 the tile is no longer hidden from its helper camera, and the offset of -0.5 keeps
    // it from being clipped. So the water sees itself, and the chain must stop after one
    // reflection.
    Add<MirrorReflection>({0, 0, 0}, R"({"clipPlaneOffset": -0.5})")->GetSceneObject().SetLayer(0);
    EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 2);
}

// A mirror and water reflect each other. In both of them, the camera still has to see the right reflection.
TEST_F(Reflections, AreRightThoughMirrorAndWaterSeeEachOther) {
    LookDown();
    Eye->SetFieldOfView(90);
    // Whichever is made first may also be drawn first and interrupt the other, so both orders are
    // tried.
    for (const bool isMirrorFirst : {true, false}) {
        const auto addMirror = [] { return Add<Mirror>({0, 2, 3}, R"({"clipPlaneOffset": 0})"); };
        Mirror* mirror = isMirrorFirst ? addMirror() : nullptr;
        auto* const water = Add<MirrorReflection>({0, 0, 0}, R"({"reflectSkybox": false, "clipPlaneOffset": 0})");
        if (!mirror)
            mirror = addMirror();
        Shape* const back = AddBack({1, 1, 0}, Color{1, 0, 0});
        Shape* const front = AddSquare({-1, 1, 1}, Color{1, 0, 0});
        // The second pass would show anything that the first left in a wrong state.
        for (int picture = 0; picture < 2; ++picture) {
            EXPECT_EQ(Seen({1, 1, 6}), Red) << "in the mirror";
            EXPECT_EQ(Seen({-1, -1, 1}), Red) << "in the water";
            EXPECT_EQ(RendersOf([&] { Eye->Render(); }), 2) << "the water is drawn once a frame";
        }
        const Material& surface = *water->GetSceneObject().GetComponent<Shape>()->SharedMaterial();
        // Half of the eye's 64. The mirror's picture is 256 wide by default, so 128 would mean
        // that the water had taken its size from the mirror's helper camera.
        EXPECT_EQ(dynamic_cast<RenderTexture&>(*surface.GetTexture("_ReflectionTex")).Width(), 32)
            << "half of the picture, not of the mirror";
        for (const Component* const each : std::initializer_list<Component*>{mirror, water, back, front})
            DestroyNow(&each->GetSceneObject());
    }
    EXPECT_FALSE(RenderSettings::InvertCulling);
}

// Random mirrors, water and cameras are created, destroyed, enabled and disabled between renders, and also in the middle of one.
TEST_F(Reflections, LeaveEverythingAsItWasWhateverComesAndGoes) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // A plain remainder instead of a standard distribution, whose results may differ between
    // libraries. With mt19937, a seed then gives the same numbers everywhere.
    const auto pick = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    FrameLoop loop;
    LookDown();
    Logged logged(Log::Level::Error);
    std::vector<Ref<SceneObject>> all;
    // How many renders started by `change` are running inside each other; at 2 it starts no more.
    int depth = 0;
    // Captures by reference, so the copies in the pranks work on the same list, depth and random
    // numbers. They must not run once this test has returned.
    std::function<void()> change = [&] {
        // Values in braces are evaluated from left to right, so the random numbers go to the same
        // coordinates with each compiler.
        const Vector3 place{static_cast<float>(pick(5) - 2), static_cast<float>(pick(3)), static_cast<float>(pick(5) - 2)};
        // Only 0 to 9 do something. The others leave the scene alone, as do 4 to 8 when no object
        // was picked.
        const int what = pick(24);
        const Ref<SceneObject> one = all.empty() ? nullptr : all[static_cast<std::size_t>(pick(static_cast<int>(all.size())))];
        if (what == 0 && all.size() < 12)
            all.emplace_back(&Add<Mirror>(place, R"({"textureSize": 16})")->GetSceneObject());
        else if (what == 1 && all.size() < 12)
            all.emplace_back(&Add<MirrorReflection>(place)->GetSceneObject());
        else if (what == 2 && all.size() < 12)
            all.emplace_back(&AddCamera(MakeTarget(8))->GetSceneObject());
        else if (what == 3 && all.size() < 12) {
            auto* const prank = AddSquare(place, Color{0, 1, 0})->GetSceneObject().AddComponent<Prank>();
            // From now on, drawing this square makes a random change in the middle of a render,
            // perhaps to the square itself.
            prank->Then = change;
            all.emplace_back(&prank->GetSceneObject());
        } else if (what == 4 && one)
            DestroyNow(one.Get());
        else if (what == 5 && one)
            Destroy(one.Get());
        else if (what == 6 && one)
            one->SetActive(!one->IsActive());
        else if (what == 7 && one)
            one->SetLayer(one->GetComponent<MirrorReflection>() ? pick(2) * 4 : 0);
        else if (what == 8 && one) {
            if (auto* const look = one->GetComponent<Mirror>())
                look->SetEnabled(!look->IsEnabled());
        } else if (what == 9 && depth < 2) {
            ++depth;
            // Goes over a copy because a render can run pranks that add to or erase from the list,
            // which would invalidate its iterators. Objects may also be gone by the time their
            // turn comes, hence the test for null.
            for (const Ref<SceneObject>& each : std::vector(all))
                if (Camera* const camera = each ? each->GetComponent<Camera>() : nullptr)
                    camera->Render();
            --depth;
        }
        // Drops entries whose objects were destroyed. Those passed to Destroy may stay for a
        // while, until it takes effect.
        std::erase_if(all, [](const auto& each) { return !each; });
    };
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 150); round < rounds; ++round) {
        change();
        Eye->Render();
        PixelAt(Picture, 0, 0);
        if (pick(3) == 0)
            loop.Run();
        // These two are changed during reflections and have to be back after each render, also if
        // a mirror or tile vanished in the middle of its own.
        ASSERT_FALSE(RenderSettings::InvertCulling) << round;
        ASSERT_EQ(RenderSettings::PixelLightCount, 4) << round;
    }
    EXPECT_THAT(logged.Take(), IsEmpty());
    for (const Ref<SceneObject>& each : all)
        Destroy(each.Get());
    // Gives the delayed destruction time to happen before checking that nothing destroyed is still
    // held.
    loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
}
