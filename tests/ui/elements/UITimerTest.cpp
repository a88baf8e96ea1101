#include "client/ui/elements/UITimer.h"

#include "engine/ui/Text.h"
#include "tests/ui/elements/ElementPanel.h"

namespace {

class SimpleCountdown : public ElementPanel {
protected:
    // Adds a text that says "soon", as if a layout had set it, and a UITimer with these fields on the same object.
    Text* Show(const std::string& name, const std::string& fields) {
        Text* const text = Add<Text>(name);
        text->SetText("soon");
        PlaceOn<UITimer>(text->GetRectTransform(), fields);
        return text;
    }
};

}  // namespace

TEST_F(SimpleCountdown, ShowsMinutesAndSeconds) {
    const struct {
        const char *Fields, *AtOnce, *Later;
    } cases[] = {
        {R"({"LeftTime": 90, "AutoStart": true})", "01 : 29", "01 : 27"},
        {R"({"LeftTime": 3725, "AutoStart": true})", "62 : 04", "62 : 02"},
        {R"({"LeftTime": 0.02, "AutoStart": true})", "00 : 00", "00 : 00"},
        {R"({"LeftTime": 0, "AutoStart": true})", "soon", "soon"},
        {R"({"LeftTime": 90})", "soon", "soon"},
    };
    std::vector<Text*> texts;
    for (const auto& one : cases)
        texts.push_back(Show("timer " + ToText(texts.size()), one.Fields));
    const std::size_t logged = Logged().size();
    PlaceOn<UITimer>(AddRect("textless"), R"({"LeftTime": 90, "AutoStart": true})");
    Loop.Run();
    for (std::size_t i = 0; i < texts.size(); ++i)
        EXPECT_EQ(texts[i]->GetText(), cases[i].AtOnce) << cases[i].Fields;
    Wait(2);
    Clock::SetTimeScale(0);
    Wait(2);
    for (std::size_t i = 0; i < texts.size(); ++i)
        EXPECT_EQ(texts[i]->GetText(), cases[i].Later) << cases[i].Fields;
    EXPECT_EQ(Logged().size(), logged);
}
