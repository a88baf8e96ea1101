/*
 * Shows battle texts from Lua over a fox and an owl and reads them back as strings such as
 * "250@1,0 ", which is what the text says and where it stands. Templates made in memory are loaded
 * like game assets. The fixture keeps a copy of the object with TextHPValueCtrl in the script
 * global `texts`, and the tests call it there, SetPoolItemData before the display calls. Frames
 * last 0.25 s, so a text is gone after four of them. The countdown at the end is tested with a
 * frame loop of its own.
 */
#include "client/assets/pools/PoolCtrl.h"
#include "client/assets/pools/PoolModule.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/battle/overlay/BattleCountDown.h"
#include "client/battle/overlay/BattleTextPoolCtrl.h"
#include "client/battle/overlay/TextHPValueCtrl.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/picture/Picture.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Templates of the battle's texts: one for numbers, whose digits are pictures of one pixel, and one for words. Both texts stay for a
// second. The template Icon is no text.
std::map<std::string, std::string> Files() {
    std::map<std::string, std::string> files = {
        {"texts/Number.lua", R"(return Object 'Number' {
            BattleTextPoolCtrl {ImgText = 'Digits'}, Object 'Digits' {RectTransform, UIImageText {RawImg = 'Num'}, Object 'Num' {Image}},
            Animation {Clips = {'texts/Rise'}, PlaysAutomatically = true},
        })"},
        {"texts/Rise.lua", "return AnimationClip {Nodes = {{Node = 'Digits', PositionY = {{0, 0}, {1, 1}}}}}"},
        {"texts/Words.lua", "return Object 'Words' {BattleTextPoolCtrl {textComponent = 'Words'}, Text}"},
        {"texts/Icon.lua", "return Object 'Icon'"},
        {"texts/Texts.lua", R"(return Object 'Texts' {TextHPValueCtrl {
            m_kTextDamage = 'Number', m_kTextRecover = 'Number', m_kTextCritical = 'Number', m_kTextAbsorb = 'Icon', m_kImgDefense = 'Number',
            m_kTextSkillDescribe = 'Words', m_kTextBuffBenefit = 'Words', m_kTextBuffHarmful = 'Words', m_kImageBuffIcon = 'Icon',
            m_damageOffset = {0, 0.5, 0},
        }})"},
        {"lua/Config/string.en/StringConfig_Skill.json", R"({"id": [7], "string": ["Brave"]})"},
    };
    // The other kinds of strings get empty tables. Only the skill table has an entry, number 7, so
    // a buff text for 8 finds nothing.
    for (const char* const kind : {"Hint", "Interface", "Dialogue", "Task", "Item", "Unit", "Activity", "Name"})
        files["lua/Config/string.en/StringConfig_" + std::string(kind) + ".json"] = R"({"id": [], "string": []})";
    std::string ids, packs, names;
    // The pictures are called D0 to D9. Shown() relies on the last character of a name being the
    // digit itself.
    for (int digit = 0; digit < 10; ++digit) {
        const std::string name = "D" + std::to_string(digit), comma = digit ? ", " : "";
        files["digits/" + name + ".png"] = Picture::EncodePng(1, 1, std::array{Color32{255, 255, 255, 255}});
        ids += comma + std::to_string(digit);
        packs += comma + "\"digits\"";
        names += comma + "\"" + name + "\"";
    }
    // The table is stored by columns: the entries at the same place in the three lists belong
    // together. For digit 3 these are 3, "digits" and "D3".
    files["lua/Config/client/ABFileConfigUI.json"] =
        "{\"id\": [" + ids + "], \"ab_name\": [" + packs + "], \"asset_name\": [" + names + "]}";
    return files;
}

// Texts over a fox and an owl. Frames last a quarter of a second.
class CombatTexts : public GameWithPacks {
protected:
    CombatTexts() : GameWithPacks(Files()) {
        // The copy is made in a callback, so `texts` exists only once the loads are finished.
        Run("VantorFramework.ResourceManager.LoadPrefabAsync('Texts', function(made) texts = SceneObject.Copy(made):GetComponent(TextHPValueCtrl) end)");
        FinishLoads();
        // The fox is moved and turned, so that a text's place shows whether it follows the
        // target's position. The owl stays at the origin.
        Fox->GetTransform().SetPosition({1, 0, 0});
        Fox->GetTransform().SetEulerAngles({0, 90, 0});
        State->Globals().Set("fox", Fox);
        State->Globals().Set("owl", SceneObject::Create("Owl"));
        Clock::SetFixedFrameTime(0.25);
        Loop.Run();
    }

    // Returns what each visible text says, and its x and y.
    static std::string Shown() {
        // Each text adds its words or its digits, then its position. Images that are switched off
        // are skipped, so 250 comes from the sprites D2, D5 and D0 alone.
        std::string shown;
        for (Component* const component : SceneObject::FindComponents(Class<BattleTextPoolCtrl>::Info())) {
            const SceneObject& text = component->GetSceneObject();
            if (const auto* const words = text.GetComponent<Text>())
                shown += words->GetText();
            for (Component* const image : text.GetComponentsInChildren(Class<Image>::Info()))
                if (static_cast<Image*>(image)->IsEnabled())
                    shown += static_cast<Image*>(image)->GetSprite()->Name().back();
            shown += "@" + ToText(text.GetTransform().Position().x) + "," + ToText(text.GetTransform().Position().y) + " ";
        }
        return shown;
    }
    std::string Show(const std::string& what) {
        EXPECT_EQ(Run(what), "");
        return Shown();
    }

    SceneObject* const Fox = SceneObject::Create("Fox");
};

}  // namespace

// Checks the place, wording and lifetime of each kind of text. A display call before
// SetPoolItemData only logs an error and shows nothing. The ten digits shown first use each digit
// picture once, and the four frames after them let that text end before the cases begin.
TEST_F(CombatTexts, StandOverWhoeverTheyAreAbout) {
    EXPECT_EQ(Show("texts:DisplayTextDamage(1, fox)"), "");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("SetPoolItemData has to come first:Text_Damage")));
    Run("texts:SetPoolItemData() texts:DisplayTextDamage(1234567890, owl)");
    FinishLoads();
    Loop.Run(4);
    // The cases run in this order on the same two animals: the skill case moves the fox to (3, 2,
    // 0), where the buff case after it expects it. Numbers lose their sign, also the lowest 32-bit
    // integer, whose positive counterpart does not fit into 32 bits. Several damages on one target
    // stack by m_damageOffset, at heights 0, 0.5 and 1, while the owl has a count of its own and
    // recovery texts do not stack.
    const struct {
        const char* What;
        const char* Shown;
    } cases[] = {
        {"texts:DisplayTextDamage(-250, fox)", "250@1,0 "},
        {"texts:DisplayTextDamage(-2147483648, fox)", "2147483648@1,0 "},
        {"texts:DisplayTextDamage(1, fox) texts:DisplayTextDamage(2, fox) texts:DisplayTextDamage(3, fox) texts:DisplayTextDamage(4, owl)",
         "1@1,0 2@1,0.5 3@1,1 4@0,0 "},
        {"texts:DisplayTextRecover(5, fox) texts:DisplayTextRecover(6, fox)", "5@1,0 6@1,0 "},
        {"texts:DisplayTexCritical(7, fox)", "7@1,0 "},
        {"texts:DisplayImgDefense(8, fox)", "8@1,0 "},
        {"texts:DisplayTexSkillDescribe('Hop', fox) fox.Transform.Position = Vector3(3, 2, 0)", "Hop@3,2 "},
        {"texts:DisplayTexBuffBenefit(7, fox)", "Brave@3,2 "},
        {"texts:DisplayTexBuffHarmful(8, owl)", "ERROR_TEXT@0,0 "},
    };
    PoolCtrl::IsBattlePaused = true;  // texts go on in a pause
    for (const auto& [what, shown] : cases) {
        // Without this, the height reached by the damages of one case could carry over into the
        // next.
        Run("texts:ResetDamageOffset()");
        EXPECT_EQ(Show(what), shown) << what;
        // Three frames are 0.75 s, when the text must still be there. The fourth completes the
        // second and takes it away.
        Loop.Run(3);
        EXPECT_EQ(Shown(), shown) << what;
        Loop.Run();
        EXPECT_EQ(Shown(), "") << what;
    }
    EXPECT_EQ(Fox->ChildCount(), 0) << "what went along with it is back";
    EXPECT_THAT(Errors(), IsEmpty());
}

// Shows the same number three times, each for its full second, so that later rounds can get a text
// that was used before. Its animation has to start from 0 again: after two frames, 0.5 s, the
// curve from (0, 0) to (1, 1) gives 0.5.
TEST_F(CombatTexts, RiseEachTime) {
    Run("texts:SetPoolItemData()");
    for (int i = 0; i < 3; ++i) {
        Run("texts:DisplayTextDamage(1, fox)");
        const Transform& digits = SceneObject::Find("Digits")->GetTransform();
        EXPECT_EQ(digits.LocalPosition().y, 0);
        Loop.Run(2);
        EXPECT_EQ(digits.LocalPosition().y, 0.5f);
        Loop.Run(2);
    }
}

// Goes through the ways in which texts, targets and pools can disappear: a target destroyed with
// its text, setup and teardown called twice, a battle cleared by scripts, and the owner itself
// destroyed. After each of these, a new setup or the next display has to work.
TEST_F(CombatTexts, LeaveNothingBehind) {
    Run("texts:SetPoolItemData() texts:SetPoolItemData() texts:DisplayTexSkillDescribe('Hop', fox)");
    DestroyNow(Fox);  // and the text, which is the fox's child
    EXPECT_EQ(Show("texts:DisplayTexSkillDescribe('Hop', owl)"), "Hop@0,0 ");
    // The template for absorbed damage is Icon, which has no BattleTextPoolCtrl, so nothing is
    // added. The "Hop" is the earlier text, as no frame has run since.
    EXPECT_EQ(Show("texts:DisplayTexAbsorb('All', owl)"), "Hop@0,0 ");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("no BattleTextPoolCtrl:Text_Absorb")));
    Run("texts:OnDestroy() texts:OnDestroy()");
    Loop.Run();
    EXPECT_EQ(Shown(), "");
    EXPECT_TRUE(PoolModule::Instance().GetPools().empty());
    // After OnDestroy, a display call is refused as it was before the first setup.
    EXPECT_EQ(Show("texts:DisplayTextDamage(1, owl)"), "");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("SetPoolItemData")));

    // A template for words has no place for a number.
    EXPECT_EQ(Run("texts.m_kTextRecover = texts.m_kTextSkillDescribe texts:SetPoolItemData() texts:DisplayTextRecover(1, owl)"), "");
    EXPECT_EQ(Errors().size(), 1U);
    // The text that could not take its number still ends after its second and does not stay on the
    // screen.
    Loop.Run(4);
    EXPECT_EQ(Shown(), "");

    // Scripts clear the battle, and the owl is inactive, as if back in its pool.
    Run("texts:SetPoolItemData() VantorBattleEngine.Clear() owl:SetActive(false)");
    EXPECT_EQ(Show("texts:DisplayTexSkillDescribe('Hop', owl)"), "Hop@0,0 ");
    // The text stands at the owl's place without being its child. As a child of an inactive object
    // it would be inactive too, and not seen.
    EXPECT_EQ(Run("return owl.Transform.ChildCount"), "0");
    Run("texts:OnDestroy()");
    Loop.Run();
    EXPECT_EQ(Shown(), "");

    EXPECT_EQ(Show("texts:SetPoolItemData() texts:DisplayTexBuffBenefit(7, owl)"), "Brave@0,0 ");
    // Destroying the object has to empty the pools just as the script's call of OnDestroy did.
    DestroyNow(SceneObject::Find("Texts(Clone)"));
    EXPECT_TRUE(PoolModule::Instance().GetPools().empty());
    EXPECT_THAT(Errors(), IsEmpty());
}

// --- The countdown ---

TEST(BattleCountDown, LosesOneWithEachSecondOfGameTime) {
    FrameLoop loop(0.25);
    SceneObject* const object = SceneObject::Create("Clock");
    const auto* const label = object->AddComponent<Text>();
    auto* const countDown = object->AddComponent<BattleCountDown>();
    // Runs frames one by one and lists what the label says after each, so four equal entries stand
    // for one second.
    const auto run = [&](int frames) {
        std::string shown;
        for (int i = 0; i < frames; ++i) {
            loop.Run();
            shown += label->GetText() + " ";
        }
        return shown;
    };
    loop.Run(2);
    countDown->SetStartTime(2);
    run(3);
    EXPECT_EQ(run(10), "2 2 2 2 1 1 1 1 0 0 ");
    EXPECT_EQ(run(10), "0 0 0 0 0 0 0 0 0 0 ") << "nothing below";
    // With the time scale at 0, one frame brings the new number to the label, and then it stays at
    // 5 because no game time passes.
    countDown->m_countNumber = 5;
    Clock::SetTimeScale(0);
    loop.Run();
    EXPECT_EQ(run(9), "5 5 5 5 5 5 5 5 5 ");
    Clock::SetTimeScale(1);
    // Twelve frames are three seconds, but an inactive countdown does not make up for them.
    object->SetActive(false);
    loop.Run(12);
    object->SetActive(true);
    EXPECT_EQ(run(1), "4 ") << "one, however long that was";
}
