#include "client/ui/effects/EffectPlayer.h"

#include "engine/base/Random.h"
#include "engine/pack/Resources.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// An effect that flies from (1, 0) to (9, 8), along a curve with the control point (1, 8). Scripts know it as `effect`.
// A frame lasts an eighth of a second.
class EffectPlayerTest : public ScriptFixture {
protected:
    EffectPlayerTest() {
        EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
        Make();
        Loop.Run();
        Logged.clear();
    }
    void Make() {
        Panel = SceneObject::Copy(Resources::Load<SceneObject>("Panel"));
        Effect = Panel->FindChild("Effect");
        State->Globals().Set("effect", Effect->GetComponent<EffectPlayer>());
    }

    // Runs so many frames. Returns which parts of the effect were visible, and for how many frames in a row: "Hold x3, Move x20".
    std::string Watch(int frames) {
        std::string seen, last;
        int count = 0;
        const auto add = [&] {
            if (count)
                seen += (seen.empty() ? "" : ", ") + last + " x" + std::to_string(count);
            count = 0;
        };
        for (int i = 0; i < frames; ++i) {
            Loop.Run();
            std::string now;
            for (const char* part : {"Image_Icon", "Hold", "Move", "Shine"})
                if (Effect->FindChild(part)->IsActiveInHierarchy())
                    now += (now.empty() ? "" : "+") + std::string(part);
            if (now != last)
                add();
            last = now;
            ++count;
        }
        add();
        return seen;
    }
    Vector3 Place() const { return Effect->GetTransform().Position(); }

    FrameLoop Loop{0.125};
    PackedContent Content{{
        {"resources/Start.lua", "return {}"},
        {"resources/Panel.lua", R"(return Object "Panel" {
            Object "Effect" {
                LocalPosition = {1, 0, 0}, Active = false,
                EffectPlayer {holdEffect = "Hold", moveEffect = "Move", highlightEffect = "Shine", intervalTrans = "Way", toTrans = "End"},
                Animator {Enabled = false},
                Object "Image_Icon", Object "Hold", Object "Move", Object "Shine" {DelayTimeRemove},
            },
            Object "Way" {LocalPosition = {1, 8, 0}},
            Object "End" {LocalPosition = {9, 8, 0}},
        })"},
    }};
    SceneObject *Panel = nullptr, *Effect = nullptr;
};

}  // namespace

TEST_F(EffectPlayerTest, HoldsAnIconAndCarriesItToItsPlace) {
    Run("effect:PlayEffect(0, 0, 0, 5, 0.5, 0.25)");
    EXPECT_EQ(Run("return tostring(effect:GetComponent(Animator).Enabled)"), "true");
    EXPECT_EQ(Watch(4), "Image_Icon+Hold x3, Move x1");
    EXPECT_EQ(Run("return tostring(effect:GetComponent(Animator).Enabled)"), "false");
    // The curve consists of 20 straight parts, each flown in two frames.
    Loop.Run(1);
    const Vector3 first{1 + 8 * 0.0025f, 8 * (1 - 0.95f * 0.95f)};
    EXPECT_EQ(Place(), (Vector3{1, 0, 0} + first) / 2);
    Loop.Run(1);
    EXPECT_EQ(Place(), first);
    Panel->FindChild("End")->GetTransform().SetPosition({0, 0, 0});  // changes nothing: the path was computed at the start
    Loop.Run(18);
    EXPECT_EQ(Place(), (Vector3{3, 6, 0}));
    EXPECT_EQ(Watch(19), "Move x19");
    EXPECT_EQ(Watch(9), "Shine x3,  x6");
    EXPECT_FALSE(Effect->IsActive());
    EXPECT_EQ(Place(), (Vector3{1, 0, 0}));

    // The highlight lasts half a second, unless the script gives another time.
    Run("effect:PlayEffect(0, 0, 0, 0, 0)");
    EXPECT_EQ(Watch(30), "Move x20, Shine x4,  x6");
    for (const std::string arguments : {"1, 2, 3, 4", "1, 2, 3, 4, 5, 6, 7", "1, 2, 3, 4, {}"})
        EXPECT_EQ(Run("effect:PlayEffect(" + arguments + ")"), "invalid arguments to method: EffectPlayer.PlayEffect");
    EXPECT_THAT(Logged, IsEmpty());
}

// The panel manager copies a panel first, and then moves it to its place. The flight has to begin and end where the panel is then.
TEST_F(EffectPlayerTest, FliesWhereItsPanelIs) {
    Resources::Load<SceneObject>("Panel")->FindChild("Effect")->SetActive(true);
    Make();
    Panel->GetTransform().SetPosition({10, 0, 0});
    Run("effect:PlayEffect(0, 0, 0, 0, 0)");
    EXPECT_EQ(Watch(21), "Move x20, Shine x1");
    EXPECT_EQ(Place(), (Vector3{19, 8, 0}));
    Loop.Run(9);
    EXPECT_EQ(Place(), (Vector3{11, 0, 0}));
}

TEST_F(EffectPlayerTest, IsStoppedByWhoeverHidesIt) {
    const Vector3 home{1, 0, 0};
    // An effect that is hidden while it holds its icon never flies. One that is disabled in flight goes back to its start at once. But
    // its present part of the flight still runs to the end, unseen. After that, the effect is back for good.
    Run("effect:PlayEffect(0, 0, 0, 5, 0.5)");
    Loop.Run(2);
    Panel->SetActive(false);
    Panel->SetActive(true);
    EXPECT_EQ(Watch(20), " x20");
    EXPECT_FALSE(Effect->IsActive());
    Run("effect:PlayEffect(0, 0, 0, 10, 0.5)");
    Loop.Run(14);
    EXPECT_NE(Place(), home);
    Run("effect.Enabled = false");
    EXPECT_EQ(Place(), home);
    Loop.Run();
    EXPECT_NE(Place(), home);
    Loop.Run(4);
    EXPECT_EQ(Place(), home);
    EXPECT_EQ(Watch(20), " x20");

    // When the effect is played again, at any moment of an earlier run, only the new run is seen, from its start.
    Run("effect.Enabled = true effect:PlayEffect(0, 0, 0, 0, 0)");
    Loop.Run(30);
    for (const int frames : {2, 8, 26, 28}) {
        Run("effect:PlayEffect(0, 0, 0, 0, 0.5, 9)");
        Loop.Run(frames);
        if (frames == 28)
            Panel->SetActive(false);
        Panel->SetActive(true);
        Run("effect:PlayEffect(0, 0, 0, 0, 0.5)");
        EXPECT_EQ(Place(), home);
        EXPECT_EQ(Watch(40), "Image_Icon+Hold x3, Move x20, Shine x4,  x13") << frames;
    }
    EXPECT_THAT(Logged, IsEmpty());
}

// Whatever happens to an effect, a later run is complete.
TEST_F(EffectPlayerTest, SurvivesEverything) {
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); ++round) {
        switch (Random::Integer(0, 9)) {
        case 0:
        case 1: Run("effect:PlayEffect(0, 0, 0, 0.5, 0.25, 0.25)"); break;
        case 2: Panel->SetActive(!Panel->IsActive()); break;
        case 3: Effect->SetActive(!Effect->IsActive()); break;
        case 4: Run("effect.Enabled = not effect.Enabled"); break;
        case 5:
            Random::Integer(0, 2) ? Destroy(Panel) : DestroyNow(Panel);
            Make();
            break;
        default: Loop.Run(Random::Integer(1, 12));
        }
        if (round % 50 == 49) {
            Panel->SetActive(true);
            Run("effect.Enabled = true effect:PlayEffect(0, 0, 0, 0, 0.25, 0.25)");
            EXPECT_THAT(Watch(30), testing::MatchesRegex("Image_Icon.Hold x1, Move x20, Shine x[23],  x[67]"));
            EXPECT_EQ(Place(), (Vector3{1, 0, 0}));
        }
    }
    for (const Log::Entry& entry : Logged)  // PlayEffect can't start while the panel is inactive
        EXPECT_THAT(entry.Text, testing::HasSubstr("it is not active"));
    Loop.Run();
    EXPECT_THAT(ObjectTable::KeptDestroyed(), IsEmpty());
}
