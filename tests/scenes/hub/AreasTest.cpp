/*
 * Walks a player in and out of an area and checks the animated lights there, then checks which
 * collider a NodeRange builds for its type, lengths and scale. NodeRange provides the trigger, the
 * player's callbacks start or stop each AreaEffectConfig of the area, and the animators move the
 * lights. The height of a light therefore shows whether the whole chain has worked. No collider
 * exists until a script asks for one.
 */
#include "client/scenes/hub/AreaEffectConfigObj.h"
#include "client/scenes/hub/NodeRange.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/physics/BoxCollider.h"
#include "engine/pack/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "tests/scenes/hub/HubTest.h"

// A market whose lantern rises while the player is there.
class AreasTest : public HubTest {
protected:
    // The controller goes round: Start leads from Default to Lit, where Rise lifts the light to 3
    // within half a second, Stop leads to Out, where Sink lowers it, and the end of Sink leads
    // back to Default. The third config is empty, so starting and stopping must cope with one that
    // names no animator.
    AreasTest()
        : HubTest({{"resources/Market.lua", R"(return Object "Market" {
              LocalPosition = {0, 0, 8}, NodeRange {m_RangeLength = 6},
              AreaEffectConfigObj {m_Configs = {{m_EffectAnimator = "Lantern"}, {m_EffectAnimator = "Lamp", m_StopParam = ""}, {}}},
              Object "Lantern" {Animator {Controller = "Lights"}}, Object "Lamp" {Animator {Controller = "Lights"}},
          })"},
                   {"resources/Rise.lua", "return AnimationClip 'Rise' {Nodes = {{Node = '', PositionY = {{0, 0}, {0.5, 3}}}}}"},
                   {"resources/Sink.lua", "return AnimationClip 'Sink' {Nodes = {{Node = '', PositionY = {{0, 3}, {0.5, 0}}}}}"},
                   {"resources/Lights.lua", R"(return AnimatorController {States = {
                       {Name = "Default", Transitions = {{To = "Lit", If = {"Start"}}}},
                       {Name = "Lit", Clip = "Rise", Transitions = {{To = "Out", If = {"Stop"}}}},
                       {Name = "Out", Clip = "Sink", Transitions = {{To = "Default", AfterEnd = true}}},
                   }})"}}) {
        Market = SceneObject::Copy(Resources::Load<SceneObject>("Market"));
        Set("range", Market->GetComponent<NodeRange>());
        Loop.Run();
    }

    void Set(const char* name, Object* object) { State->Globals().Set(name, object); }
    float Height(const char* light) { return Market->FindChild(light)->GetTransform().LocalPosition().y; }

    SceneObject* Market;
};

TEST_F(AreasTest, ItsLanternsLightUpWhileThePlayerIsThere) {
    PlayerMoveController* const own = Add("Own", {}, true);
    // Starts and stops the effects of areas, as scenes do.
    own->EnterAreaFunc = {own, [](Collider* area) {
                              See("enters");
                              for (const AreaEffectConfig& config : area->GetSceneObject().Need<AreaEffectConfigObj>().Configs())
                                  config.StartEffect();
                          }};
    own->ExitAreaFunc = {own, [](Collider* area) {
                             See("leaves");
                             for (const AreaEffectConfig& config : area->GetSceneObject().Need<AreaEffectConfigObj>().Configs())
                                 config.StopEffect();
                         }};
    // Forgets what was seen while the player was made.
    Seen();
    // Waits until he has stopped within one unit of z, then 12 frames more. These are 0.6 s,
    // enough for a clip of 0.5 s to end, so the heights can be compared exactly.
    const auto walk = [&](float z) {
        own->SetStopDistance(0.3f);
        ASSERT_TRUE(own->GotoTarget({0, 0, z}, true));
        FramesUntil([&] { return !own->IsWalkingAniPlay() && std::abs(Place(own).z - z) < 1; });
        Loop.Run(12);
    };
    walk(8);
    EXPECT_THAT(Happened(), IsEmpty()) << "no script has asked for it";
    walk(0);

    Run("range:ReCreateCollider()");
    // The second round shows that the animators are back in Default and can start again.
    for (int round = 0; round < 2; ++round) {
        walk(8);
        EXPECT_THAT(Happened(), ElementsAre("enters"));
        EXPECT_EQ(Height("Lantern"), 3);
        walk(0);
        EXPECT_THAT(Happened(), ElementsAre("leaves"));
        EXPECT_EQ(Height("Lantern"), 0);
        EXPECT_EQ(Height("Lamp"), 3) << "nothing ends it";
        auto* const lantern = Market->FindChild("Lantern")->GetComponent<Animator>();
        // Neither parameter may stay set, or the controller would go on by itself the next time it
        // reaches a state that waits for it.
        EXPECT_FALSE(lantern->GetBool("Stop") || lantern->GetBool("Start"));
    }
    // The first config now points to an animator that is gone. Entering the area must not log an
    // error.
    Destroy(Market->FindChild("Lantern"));
    walk(8);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(AreasTest, ScriptsChooseTheirShape) {
    // Writes down the colliders in the order of the components. A trigger ends with ", " and
    // another collider with " solid, ", so one text shows number, kind, size and trigger state.
    const auto shape = [this] {
        std::string text;
        for (Component* const each : Market->GetComponents(Class<Collider>::Info())) {
            if (const auto* const sphere = dynamic_cast<SphereCollider*>(each))
                text += "sphere " + ToText(sphere->Radius());
            else if (const auto* const box = dynamic_cast<BoxCollider*>(each))
                text += "box " + ToText(box->Size());
            text += static_cast<Collider*>(each)->IsTrigger() ? ", " : " solid, ";
        }
        return text;
    };
    struct Case {
        const char *Script, *Shape;
    };
    // The cases build on each other, so their order matters. Lengths are whole widths: 8 gives a
    // sphere of radius 4. A box takes 8, 6, 4 as z, x, y and becomes (6, 4, 8). A scale of 2 along
    // x halves all three sides, to (3, 2, 4), and the radius to 2, so that the area keeps its size
    // in the world. A length of 0 leaves no collider, and the -1 doesn't matter to a sphere.
    for (const auto& [script, expected] : {
             Case{"range:SetRangeType(eNodeRangeType.Circle)", ""},
             Case{"range:SetRangeLength(8, 6, 4)", "sphere 4, "},
             Case{"range:SetRangeType(eNodeRangeType.Box)", "box (6.0, 4.0, 8.0), "},
             Case{"range.Transform.LocalScale = Vector3(2, 1, 1) range:SetRangeLength(8, 6, 4)", "box (3.0, 2.0, 4.0), "},
             Case{"range:SetRangeLength(0, 6, 4)", ""},
             Case{"range:SetRangeType(eNodeRangeType.Circle)", "box (3.0, 2.0, 0.0), "},
             Case{"range:SetRangeLength(8, -1, 4)", "sphere 2, "},
             Case{"range:SetRangeType(1)", "sphere 2, "},
             Case{"range:RemoveCollider() range:RemoveCollider()", ""},
             Case{"range:SetRangeType(1)", ""},
         }) {
        Run(script);
        EXPECT_EQ(shape(), expected) << script;
    }
    // The length as it was set, without the division by the scale.
    EXPECT_EQ(Run("return range:GetRangeLength()"), "8");
    // RemoveCollider leaves a collider that the NodeRange doesn't use yet. SetRangeLength replaces the sphere, since the area is a box.
    Market->AddComponent<SphereCollider>();
    Run("range:RemoveCollider()");
    EXPECT_EQ(shape(), "sphere 0.5 solid, ");
    Run("range:SetRangeLength(8, 6, 4)");
    EXPECT_EQ(shape(), "box (3.0, 2.0, 4.0), ");
    EXPECT_THAT(Errors(), IsEmpty());
}
