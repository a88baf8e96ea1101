#include "engine/math/Curve.h"
#include "engine/model/Animation.h"
#include "engine/object/SceneObject.h"
#include "tests/script/ScriptFixture.h"

class ModelScript : public ScriptFixture {};

TEST_F(ModelScript, PlaysClips) {
    NodeMotion motion;
    motion.PositionX = Curve({{0, 0, 0, 1}, {2, 2, 1, 0}});
    auto* clip = new AnimationClip({motion});
    clip->SetName("Walk");
    auto* player = SceneObject::Create("Model")->AddComponent<Animation>();
    player->AddClip(clip, "Walk");
    EXPECT_EQ(Run(R"(
        local player = SceneObject.Find("Model"):GetComponent(Animation)
        player:AddClip(player.clip, "Run")
        local run = player:GetState("Run")
        run.wrapMode, run.speed, run.layer = WrapMode.Loop, 2, 1
        player:Play()
        player:CrossFade("Run", 0.2)
        local text = tostring(player.isPlaying) .. tostring(player:IsPlaying("Run")) .. run.length .. run.name .. run.speed
        player:Stop("Run")
        player.clip:SampleAnimation(player.sceneObject, 0.5)
        return text .. tostring(player:IsPlaying("Run")) .. player.states.Count .. player.transform.localPosition.x
    )"), "truetrue2Run2false20.5");
}
