/*
 * Checks that LauangeChange sets the captions of several groups of texts in Chinese or English. A
 * script builds the screen and calls the component, and all captions are compared as one line.
 */
#include "client/publisher/LauangeChange.h"

#include "tests/ui/controls/ControlScreen.h"

using AccountCaptions = ControlScreen;

TEST_F(AccountCaptions, AnAccountPageSpeaksEnglishAndChinese) {
    Open(R"(
        LauangeChange {_lauange = "Chinese", guide1 = {"Terms"}, pay = {"Pay", "Also pay"}, enter = {"Both"}, teamOfService = {"Both"}},
        Object "Terms" {Text}, Object "Pay" {Text}, Object "Also pay" {Text}, Object "Both" {Text}, Object "Other" {Text {Text = "?"}})");
    const auto texts = [&] {
        return Run(
            "return Terms:GetComponent(Text).Text .. '|' .. Pay:GetComponent(Text).Text .. '|' .. _G['Also pay']:GetComponent(Text).Text"
            " .. '|' .. Both:GetComponent(Text).Text .. '|' .. Other:GetComponent(Text).Text");
    };
    // "Both" is in two groups and shows the caption of teamOfService. "Other" is in none and keeps
    // its "?".
    EXPECT_EQ(texts(), "<color=black>通过点击\"注册\"按钮，同意 </color><color=blue>我们的条款</color>|支   付|支   付|服务条款|?");
    EXPECT_EQ(Run("_G['Screen(Clone)']:GetComponent(LauangeChange):english()"), "");
    EXPECT_EQ(texts(), "<color=black>Click Register and agree </color><color=blue>Terms of User</color>|Pay|Pay|Terms of Service|?");
    // One text of the group "pay" is destroyed first; the others must still change.
    Run("Object.DestroyNow(Pay) _G['Screen(Clone)']:GetComponent(LauangeChange):chinese()");
    EXPECT_EQ(Run("return _G['Also pay']:GetComponent(Text).Text .. Both:GetComponent(Text).Text"), "支   付服务条款");
}
