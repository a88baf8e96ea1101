/*
 * Fills a drop-down from a script through its helper, chooses entries by number and checks which
 * choices the script's callback hears. The steps share one drop-down, so later ones count on the
 * entries and the value that are already there.
 */
#include "client/ui/elements/DropDownHelper.h"

#include "engine/ui/Text.h"
#include "tests/ui/elements/ElementPanel.h"

using testing::HasSubstr;
using DropDownHelperTest = ElementPanel;

TEST_F(DropDownHelperTest, ScriptsFillItAndHearWhatIsChosen) {
    auto* const helper = Place<DropDownHelper>("choice");
    auto* const dropdown = helper->GetSceneObject().GetComponent<Dropdown>();
    ASSERT_TRUE(dropdown) << "it never comes alone";
    dropdown->SetCaption(Add<Text>("caption"));
    const auto captions = [&] {
        std::string text;
        for (const DropdownEntry& entry : dropdown->Entries())
            text += entry.Caption;
        return text;
    };
    Run("choice.OnOptionsChanged = hear");
    EXPECT_EQ(Run("choice:SetValue(1) return choice:GetDropDownValue()"), "0") << "there is nothing to choose";
    // The first flag begins a new list and the second adds the whole list to the drop-down. Below,
    // 'A' with both flags adds A, then 'B' adds A and B, which makes ABCAAB.
    Run("choice:AddOption('A', true, false) choice:AddOption('B', false, false) choice:AddOption('C', false, true) choice:SetValue(1)");
    EXPECT_EQ(captions(), "ABC");
    EXPECT_EQ(dropdown->Caption()->GetText(), "B");
    EXPECT_EQ(Heard(), "") << "its first frame is still to come";
    Loop.Run();
    // The number asked for is compared with the current value before it is limited: 7 becomes 2
    // and is heard although 2 was chosen already. Fractions are cut off, so 2.9 gives 2.
    const struct {
        const char *Value, *Heard;
    } cases[] = {{"1", ""}, {"2.9", "2"}, {"7", "2"}, {"-0.5", "0"}, {"-3", "0"}};
    for (const auto& [value, heard] : cases) {
        Run("choice:SetValue(" + std::string(value) + ")");
        EXPECT_EQ(Heard(), heard) << value;
    }
    Run("choice:AddOption('A', true, true) choice:AddOption('B', false, true)");
    EXPECT_EQ(captions(), "ABCAAB") << "the drop-down keeps what it has";
    EXPECT_THAT(Run("choice:AddOption('A')"), HasSubstr("no overload for method takes"));
    Run("choice.OnOptionsChanged = function() error('no such thing') end");
    EXPECT_THAT(Run("choice:SetValue(3)"), HasSubstr("no such thing"));
    EXPECT_EQ(Run("choice.OnOptionsChanged = nil choice:SetValue(4) return choice:GetDropDownValue()"), "4");
}
