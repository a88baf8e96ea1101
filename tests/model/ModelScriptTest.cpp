/*
 * Drives the animation player from a script, using a clip built in C++. The script adds the clip
 * again under a second name, changes that state and returns what it reads as one string.
 */
#include "engine/math/Curve.h"
#include "engine/model/Animation.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/script/ScriptFixture.h"

class ModelScript : public ScriptFixture {};

TEST_F(ModelScript, PlaysClips) {
    NodeMotion motion;
    // The curve rises evenly from 0 to 2 in two seconds, so its value at 0.5 is 0.5.
    motion.PositionX = Curve({{0, 0, 0, 1}, {2, 2, 1, 0}});
    auto* clip = new AnimationClip({motion});
    clip->SetName("Walk");
    auto* player = SceneObject::Create("Model")->AddComponent<Animation>();
    player->AddClip(clip, "Walk");
    // No frame runs here, so the final 0.5 comes from Sample alone. The length stays 2 although
    // the speed is 2.
    EXPECT_EQ(Run(R"(
        local player = SceneObject.Find("Model"):GetComponent(Animation)
        player:AddClip(player.DefaultClip, "Run")
        local run = player:FindState("Run")
        run.Wrap, run.Speed, run.Layer = WrapMode.Loop, 2, 1
        player:Play()
        player:CrossFade("Run", 0.2)
        local text = tostring(player:IsPlaying()) .. tostring(player:IsPlaying("Run")) .. run.Length .. run.Name .. run.Speed
        player:Stop("Run")
        player.DefaultClip:Sample(player.SceneObject, 0.5)
        return text .. tostring(player:IsPlaying("Run")) .. player.States.Count .. player.Transform.LocalPosition.x
    )"),
              "truetrue2Run2false20.5");
}
