#include "client/scenes/ShadowProjector.h"

#include "client/actors/ShadowUtils.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/draw/Projector.h"
#include "engine/draw/Rendering.h"
#include "engine/object/FieldJson.h"
#include "engine/object/Layers.h"
#include "tests/Print.h"
#include "tests/draw/Shapes.h"
#include "tests/frame/Witness.h"

#include <cmath>

namespace {

// A camera looks down on the ground. The light falls at 45 degrees, so the shadow of an object one unit above the
// ground lies one unit farther up in the picture.
class ShadowTest : public DrawTest {
protected:
    ShadowTest() {
        Ground->GetTransform().SetEulerAngles({90, 0, 0});
        Ground->GetTransform().SetLocalScale({4, 4, 1});
        SceneObject* const light = SceneObject::Create("Parkour_light_Cha");
        light->SetParent(Place);
        light->GetTransform().SetEulerAngles({45, 0, 0});
        Eye->GetTransform().SetPosition({0, 10, 0});
        Eye->GetTransform().SetEulerAngles({90, 0, 0});
    }

    static ShadowProjector* AddProjector(SceneObject* place) {
        SceneObject* const object = SceneObject::Create("ShadowProjector");
        object->SetParent(place);
        auto* const projector = object->AddComponent<Projector>();
        projector->SetOrthographic(true);
        projector->SetMaterial(MakeMaterial("Shadow/Projector", Color::White));
        auto* const shadows = object->AddComponent<ShadowProjector>();
        FieldJson::Read(Json::Parse(R"({"boundsOffset": 1.5, "m_ShadowFactor": 1})"), *shadows);
        return shadows;
    }
    // Adds a model one unit above the ground, with a flat shadow of its own.
    static SceneObject* AddModel(float x = 0) {
        SceneObject* const model = SceneObject::Create("Model");
        SceneObject& body = AddSquare({x, 1, -1}, {1, 0, 0, 1})->GetSceneObject();
        body.GetTransform().SetEulerAngles({90, 0, 0});
        body.SetParent(model);
        SceneObject::Create("Shadow")->SetParent(model);
        return model;
    }
    // Whether the ground is dark at this pixel in the next picture.
    bool IsDark(int x) {
        Loop.Run();
        return PixelAt(Picture, x, 8).r < 100;
    }

    FrameLoop Loop;
    RenderTexture* const Picture = MakeTarget();
    Camera* const Eye = AddCamera(Picture);
    Shape* const Ground = AddSquare({}, Color::White, 2000, Layers::Number("ShadowReceive"));
    SceneObject* const Place = SceneObject::Create("Place");
};

}  // namespace

TEST_F(ShadowTest, FallOnTheGroundFromWhoeverIsToCastThem) {
    EXPECT_FALSE(ShadowProjector::AddShadowCasterList(AddModel(), true, true)) << "there is none";
    const Ref<ShadowProjector> shadows = AddProjector(Place);
    EXPECT_FALSE(shadows->GetSceneObject().GetComponent<Projector>()->IsEnabled()) << "a scene that hasn't started would lie in the dark";
    SceneObject* const model = AddModel();
    EXPECT_FALSE(IsDark(8));
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(ShadowProjector::AddShadowCasterList(model, true, true));
        EXPECT_TRUE(IsDark(8));
        EXPECT_FALSE(IsDark(13));
        EXPECT_FALSE(model->FindChild("Shadow")->IsActive());
        ShadowProjector::RemoveAllShadowCasterList();
        EXPECT_FALSE(IsDark(8));
        EXPECT_EQ(model->Child(0)->Layer(), Layers::Number("Character"));
        EXPECT_TRUE(model->FindChild("Shadow")->IsActive());
    }

    // Two models cast shadows. Then one of them is used elsewhere, and the other is hidden.
    SceneObject* const second = AddModel(1.25f);
    shadows->SetShadowCasterList(model, false);
    shadows->SetShadowCasterList(second, true);
    EXPECT_TRUE(IsDark(8) && IsDark(13));
    model->SetLayerOfTree(Layers::UI);
    model->GetTransform().SetPosition({0, 5000, 0});
    EXPECT_TRUE(IsDark(13)) << "as sharp as before";
    second->SetActive(false);
    EXPECT_FALSE(IsDark(13));
    DestroyNow(Place);
    EXPECT_EQ(model->Layer(), Layers::UI);
    EXPECT_EQ(second->Layer(), Layers::Number("Character"));
    EXPECT_TRUE(second->FindChild("Shadow")->IsActive());
}

// The device compiles the shader programs for shadows in advance. Otherwise, the first shadow would hold up a frame.
TEST_F(ShadowTest, AreKnownToTheDeviceBeforeTheyFall) {
    Rendering::SavePictureOf(1'000'000, "");  // without a picture to save, nothing would be prepared
    const auto countPrograms = [] { return Files::List(Folders::Persistent() + "/programs").size(); };
    AddProjector(Place);
    AddSquare({0, -50, 0}, Color::White, 2000, Layers::Number("ShadowReceive"))->GetSceneObject().SetParent(Place);
    Place->SetActive(false);
    SceneObject* const model = AddModel();
    EXPECT_FALSE(IsDark(8)) << "the player sees only him so far";
    while (Rendering::DrawAhead())
        Loop.Run();
    const std::size_t programs = countPrograms();
    EXPECT_GT(programs, 0u);
    Place->SetActive(true);
    ShadowProjector::AddShadowCasterList(model, true, true);
    EXPECT_TRUE(IsDark(8));
    EXPECT_EQ(countPrograms(), programs);
}

// Without a boundsOffset, the light camera's view ends exactly at the model's feet, where the ground is. The ground
// still gets the shadow, at any height.
TEST_F(ShadowTest, FallOnFlatGroundFromStraightAbove) {
    ShadowProjector* const shadows = AddProjector(Place);
    FieldJson::Read(Json::Parse(R"({"boundsOffset": 0})"), *shadows);
    Place->FindChild("Parkour_light_Cha")->GetTransform().SetEulerAngles({90, 0, 0});
    SceneObject* const model = AddModel();
    AddSquare({0, 0.5f, -1}, Color::White)->GetSceneObject().SetParent(model);  // legs
    shadows->SetShadowCasterList(model, true);
    Eye->SetCullingMask(~Layers::MaskOfNames({"ShadowCaster"}));
    for (const float height : {0.0f, 0.3f, 1.7f, 7.7f, 33.3f}) {
        Ground->GetTransform().SetPosition({0, height, 0});
        model->GetTransform().SetPosition({0, height, 1});
        Eye->GetTransform().SetPosition({0, height + 10, 0});
        EXPECT_TRUE(IsDark(8)) << height;
    }
}

// Scenes that the player has left stay loaded, and each has its own ShadowProjector.
TEST_F(ShadowTest, FallInTheSceneThatIsShown) {
    SceneObject* const town = SceneObject::Create("Town");
    ShadowProjector* const inTown = AddProjector(town);
    EXPECT_EQ(ShadowProjector::GetInstance(true), inTown);
    ShadowProjector* const atHome = AddProjector(Place);
    town->SetActive(false);
    EXPECT_EQ(ShadowProjector::GetInstance(false), inTown);
    EXPECT_EQ(ShadowProjector::GetInstance(true), atHome);
    town->SetActive(true);
    Place->SetActive(false);
    EXPECT_EQ(ShadowProjector::GetInstance(true), inTown);
}

TEST_F(ShadowTest, AreAsLargeAsWhoCastsThem) {
    const struct {
        Vector3 Extents, Turn;
        Vector3 Eye;
        float Aspect, Size, Far;
    } cases[] = {
        {{1, 2, 3}, {}, {0, 0, -3}, 0.5f, 2, 6},
        {{1, 2, 3}, {90, 0, 0}, {0, 2, 0}, 1.0f / 3, 3, 4},
        {{1, 1, 1}, {0, 45, 0}, {-1, 0, -1}, std::sqrt(2.0f), 1, 2 * std::sqrt(2.0f)},
        {{1, 0, 1}, {}, {0, 0, -1}, 1, 1, 2},  // no division by its height of 0
        {{}, {}, {}, 1, 1, 0.1f},
    };
    for (const auto& [extents, turn, eye, aspect, size, far] : cases) {
        auto* const camera = SceneObject::Create("Light")->AddComponent<Camera>();
        camera->GetTransform().SetEulerAngles(turn);
        ShadowUtils::SetLightCamera({{5, 5, 5}, extents}, *camera);
        EXPECT_LT(Distance(camera->GetTransform().Position(), eye + Vector3(5, 5, 5)), 1e-4f);
        EXPECT_NEAR(camera->Aspect(), aspect, 1e-4);
        EXPECT_NEAR(camera->OrthographicSize(), size, 1e-4);
        EXPECT_NEAR(camera->Far(), far, 1e-4);
    }
}
