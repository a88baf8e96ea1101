/*
 * Tests two components that keep overlay elements in place for the camera. A health bar hangs over
 * its monster, turns as the camera does and is scaled by distance. A world text is put where the
 * UI camera sees it at the same screen point at which the main camera sees its target. Both do
 * their work when the loop runs a frame, so the tests move things, run one frame and then compare.
 */
#include "client/battle/overlay/HpBarFollow3DGameObject.h"
#include "client/battle/overlay/UI_WorldText_Update.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "tests/Print.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <cmath>

namespace {

// Only the camera called "Eye" becomes the main one, so a second camera, such as the UI's, can be
// there without taking its place.
Camera* AddEye(const char* name = "Eye") {
    auto* const eye = SceneObject::Create(name)->AddComponent<Camera>();
    eye->SetMain(std::string_view(name) == "Eye");
    return eye;
}

}  // namespace

class HealthBar : public ScriptFixture {};

TEST_F(HealthBar, FacesTheCameraAndShrinksSlowly) {
    FrameLoop loop;
    SceneObject* const monster = SceneObject::Create("Monster");
    SceneObject* const bar = SceneObject::Create("Bar");
    bar->SetParent(monster);
    State->Globals().Set("bar", bar->AddComponent<HpBarFollow3DGameObject>());
    loop.Run(2);
    EXPECT_EQ(bar->GetTransform().LocalScale().x, 0) << "there is no camera";

    Camera* const eye = AddEye();
    Run("bar:SetTransformOffset(Vector3(0, 2, 0))");
    // The monster lies on its side, yet the bar is expected at (0, 2, 0): the offset does not turn
    // with the parent.
    monster->GetTransform().SetEulerAngles({0, 0, 90});
    const struct {
        float Distance, ParentScale, Counted;
    } cases[] = {{1, 1, 1}, {10, 1, 1}, {10, 2, 2}, {50, 1.234567f, 1.23456f}, {0, 1, 1}, {10, 1, 1}};
    // The size is distance^0.4 * 0.003, divided by the parent's x scale. At distance 10 that is
    // about 0.00754, and half of it when the parent's scale is 2. The parent's scale counts with
    // five decimals, cut off and not rounded: 1.234567 becomes 1.23456. The second-last case puts
    // the camera into the bar, and the last one checks that the size recovers from that.
    for (const auto& [distance, parentScale, counted] : cases) {
        monster->GetTransform().SetLocalScale({parentScale, 1, 1});
        eye->GetTransform().SetPosition({0, 2, -distance});
        eye->GetTransform().SetEulerAngles({10, 0, 0});
        loop.Run();
        EXPECT_LT((bar->GetTransform().Position() - Vector3(0, 2, 0)).Length(), 1e-5f);
        EXPECT_LT(Angle(bar->GetTransform().Rotation(), eye->GetTransform().Rotation()), 0.1f);
        // Near distance 0 the power rises steeply: an error of 1e-7 in the distance already gives
        // a size of about 5e-6, hence the wider tolerance there.
        EXPECT_NEAR(bar->GetTransform().LocalScale().y, std::pow(distance, 0.4f) * 0.003f / counted, distance > 0 ? 1e-8f : 1e-5f)
            << distance;
    }

    // A bar that comes out of its pool is never seen in its old size, also when the camera moves in the same frame.
    bar->SetActive(false);
    bar->SetActive(true);
    EXPECT_EQ(bar->GetTransform().LocalScale().y, 0);
    eye->GetTransform().SetPosition({0, 2, -1});
    loop.Run();
    EXPECT_FLOAT_EQ(bar->GetTransform().LocalScale().y, 0.003f);
}

TEST(WorldText, IsWhereTheMainCameraSeesItsTarget) {
    FrameLoop loop;
    SceneObject* const monster = SceneObject::Create("Monster");
    auto* const label = SceneObject::Create("Name")->AddComponent<UI_WorldText_Update>();
    // The fields are set by name through the class info. The types in the casts have to match
    // those of the fields, as nothing checks them here.
    const ClassInfo& type = label->GetClass();
    *static_cast<Ref<SceneObject>*>(type.FindField("target")->In(*label)) = monster;
    *static_cast<Vector3*>(type.FindField("offset")->In(*label)) = {0, 0.25f, 0};
    Camera* const screen = AddEye("UICamera");
    screen->SetOrthographic(true);
    loop.Run();
    EXPECT_EQ(label->GetTransform().Position(), Vector3()) << "there is no main camera";

    Camera* const eye = AddEye();
    eye->GetTransform().SetPosition({0, 3, -10});
    for (const Vector3 place : {Vector3(1, 2, 3), Vector3(-4, 0, 0), Vector3(0, 0, -20)}) {
        monster->GetTransform().SetPosition(place);
        loop.Run();
        // The offset is added after the change from one camera to the other, so it is taken off
        // before comparing. The depth is compared too, also for the last place, which lies behind
        // the eye.
        const Vector3 seen = screen->WorldToScreenPoint(label->GetTransform().Position() - Vector3(0, 0.25f, 0));
        EXPECT_LT((seen - eye->WorldToScreenPoint(place)).Length(), 0.01f);
    }
    // The label outlives its target, and the next frame has to get through without it.
    DestroyNow(monster);
    loop.Run();
}
