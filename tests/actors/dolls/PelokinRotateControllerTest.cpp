#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::IsEmpty;

namespace {

// A monster in front of the main camera.
class Turning : public GameWithPacks {
protected:
    Turning() : GameWithPacks({}) {
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetMain(true);
        eye->GetTransform().SetPosition({0, 0, -10});
        EXPECT_EQ(Run(R"(
            function thing(name, parent, x)
                local object = SceneObject.New(name)
                object.Transform:SetParent(parent, false)
                object.Transform.LocalPosition = Vector3(x, 0, 0)
                return object
            end
            monster = thing('Monster', nil, 0)
            part = thing('Part', monster.Transform, 0)
            part:AddComponent(BoxCollider).Size = Vector3(2, 2, 2)
            turner = SceneObject.New('Turner'):AddComponent(PelokinRotateController)
            turner.rotateGameObject = monster
        )"),
                  "");
        Loop.Run();
    }
    // Returns by how many degrees the monster turns when a finger drags from this x to the right, for 300 pixels.
    float Drag(float x) {
        const float y = 375;
        Run("monster.Transform.LocalRotation = Quaternion.Identity");
        InputFeed::FingerDown(1, {x, y});
        for (const float way : {100.0f, 300.0f}) {
            Loop.Run();
            InputFeed::FingerMove(1, {x + way, y + way / 10});
        }
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run(2);
        const float yaw = SceneObject::Find("Monster")->GetTransform().LocalEulerAngles().y;
        return yaw > 180 ? yaw - 360 : yaw;
    }
};

}  // namespace

TEST_F(Turning, ADragOnTheMonsterTurnsIt) {
    EXPECT_NEAR(Drag(667), -120, 0.01f);
    EXPECT_EQ(Drag(100), 0) << "beside it";
    // Only colliders of direct children count.
    Run("part.Transform:SetParent(thing('Between', monster.Transform, 0).Transform)");
    EXPECT_EQ(Drag(667), 0);
    Run("part.Transform:SetParent(monster.Transform) turner.Enabled = false");
    EXPECT_EQ(Drag(667), 0);
    Run("turner.Enabled = true");
    EXPECT_NEAR(Drag(667), -120, 0.01f);
    Run("turner.rotateGameObject = nil");
    EXPECT_EQ(Drag(667), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Turning, ThePictureOfAMonsterTurnsItToo) {
    Run("picture = thing('Picture', SceneObject.FindWithTag('GUIRoot').Transform, -400)"
        "thing('Area', picture.Transform, 0):AddComponent(BoxCollider).Size = Vector3(100, 100, 1)"
        "turner.RTTextureObj = picture");
    EXPECT_EQ(Drag(267), 0);
    Run("turner.CanUICamera = true");
    EXPECT_NEAR(Drag(267), -120, 0.01f);
    // A rock in the scene is under the finger, too. Then the finger touches the rock, and not the picture.
    Run("thing('Rock', nil, Camera.Main:ScreenToWorldPoint(Vector3(267, 375, 10)).x):AddComponent(BoxCollider)");
    EXPECT_EQ(Drag(267), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}
