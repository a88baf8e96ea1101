/*
 * Feeds lists of notices to NoticeMgr as JSON, shows single notices and reads the result back from
 * the scene, where title, text and button are found by the names of their objects. Load replaces
 * the manager's list, ShowNoticeUI picks the notice of a type from it, and a frame has to run
 * before the screen is read. A notice appears as a panel, read with Shown, or as a message box,
 * read with TextOf. The manager is a single instance, so its list passes from one test to the
 * next.
 */
#include "client/login/notices/NoticeMgr.h"

#include "client/framework/Client.h"
#include "client/config/LanguageMgr.h"
#include "client/ui/text/TextPic.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/ScrollRect.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/device/Preferences.h"
#include "engine/frame/WallClock.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Text.h"
#include "tests/Logged.h"
#include "tests/boot/StartScreens.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
using enum NoticeInfoType;

namespace {

class LoginNotices : public testing::Test {
protected:
    // EXPECT, because ASSERT can't be used in a constructor. The members are made before this
    // body, so the content is already packed.
    LoginNotices() { EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages; }

    bool Load(const std::string& list) const {
        const std::string path = Folders::Persistent() + "/notice.json";
        Files::Write(path, list);
        return Manager.Load(path);
    }
    // An object that is found must have a Text, since the component is used without a check.
    static std::string TextOf(const char* object) {
        const SceneObject* const found = SceneObject::Find(object);
        return found ? found->GetComponent<Text>()->GetText() : "none";
    }
    // Title, text and button; "none" when no notice is on the screen.
    std::string Shown() {
        // The frame lets a notice that was just opened or closed take effect. An empty notice
        // without a button gives "||none", no notice at all gives "none".
        Loop.Run();
        return SceneObject::Find("UI_ServerNotice_Panel") ? TextOf("Title") + "|" + TextOf("Content") + "|" + TextOf("Caption") : "none";
    }
    static void Press(const char* button) { SceneObject::Find(button)->GetComponent<Button>()->OnClick(); }

    FrameLoop Loop;
    // Built by a lambda that is called at once, because the file has to be added before the
    // constant member is made.
    const PackedContent Content{[] {
        auto files = StartScreens();
        files["resources/ClientConfig.lua"] = "return ClientConfig {}";
        return files;
    }()};
    NoticeMgr& Manager = NoticeMgr::Instance();
};

}  // namespace

// A notice with onceoneday is held back if one was shown on the same day, unless it is forced or
// has a newer version. 1.0.2 comes after 1.0.1 on the same day, but then 1.0.1 doesn't come again.
// Version 0.0.0 is shown twice running. The last case is held back because the case before it was
// already shown on the new day, and 1.0.2 had been seen the day before.
TEST_F(LoginNotices, ThoseOfOneDayComeAgainWithANewVersion) {
    WallClock::StartAt("2024-03-09T12:00:00");
    const struct {
        const char *Now, *Version;  // Now: the time from this case on; empty: as before
        NoticeInfoType Type;
        bool Force, IsShown;
    } cases[] = {
        {"", "1.0.1", LoginNotice, false, true},   {"", "1.0.1", LoginNotice, false, false},
        {"", "1.0.1", LoginNotice, true, true},    {"", "1.0.2", LoginNotice, false, true},
        {"", "1.0.1", LoginNotice, false, false},  {"", "", UpdateNotice, false, false},  // today's LoginNotice counts for all types
        {"", "0.0.0", UpdateNotice, false, true},  {"", "0.0.0", UpdateNotice, false, true},
        {"", "spring", UpdateNotice, false, true}, {"2024-03-10T00:00:01", "", UpdateNotice, false, true},
        {"", "1.0.2", LoginNotice, false, false},
    };
    int number = 0;
    for (const auto& [now, version, type, force, isShown] : cases) {
        ++number;
        // The second date is only about twelve hours after the first, but past midnight: the
        // calendar day counts, not 24 hours.
        if (*now)
            WallClock::StartAt(now);
        ASSERT_TRUE(Load(
            R"([{"type": )" + std::to_string(static_cast<int>(type)) + R"(, "onceoneday": 1, "noticeversion": ")" + version + R"("}])"));
        EXPECT_EQ(Manager.ShowNoticeUI(type, {}, "", "", force), isShown) << "case " << number;
        EXPECT_EQ(Shown(), isShown ? "||none" : "none") << "case " << number;
        // Clears the screen, or the next case would find this notice and take it for its own.
        Manager.CloseNoticeUI();
    }
    // The same notice was held back in the last case, so it is the clearing that brings it back.
    NoticeMgr::ClearNoticeVersion();
    ASSERT_TRUE(Load(R"([{"type": 3, "onceoneday": 1, "noticeversion": "1.0.2"}])"));
    EXPECT_TRUE(Manager.ShowNoticeUI(LoginNotice, {}, "", "", false));
    // Saved text that can't be parsed must not make a later Load fail.
    Preferences::SetText("NoticePrefsKey", "[{");
    EXPECT_TRUE(Load("[]"));
}

TEST_F(LoginNotices, SpeakThePlayersLanguageAndDoWhatTheirButtonSays) {
    ASSERT_TRUE(Load(R"([
        {"type": 1, "title": "A", "content": "B", "btntext": "C", "url": "https://example.org/a", "skip": 1,
         "multilingual": "{\"German\": {\"title\": \"Ä\", \"content\": null, \"url\": \"https://example.org/b\"}}"},
        {"type": 2, "title": "No button", "url": "https://example.org/c"},
        {"type": 4}])"));
    // The translation replaces only what it has: the title is its own, while the null content and
    // the missing caption come from the notice.
    LanguageMgr::Instance().SetSavedLanguage("German");
    Manager.ShowNoticeUI(CloseServerNotice, {}, "", "", false);
    EXPECT_EQ(Shown(), "Ä|B|C");
    Press("Go");
    // The address of the notice, not the one in the translation.
    EXPECT_THAT(OpenedAddresses(), ElementsAre("https://example.org/a"));
    EXPECT_EQ(Shown(), "none");

    LanguageMgr::Instance().SetSavedLanguage("English");
    // The caption that is passed in wins over btntext. A handler takes the place of the address:
    // it gets the button, and no page is opened.
    Manager.ShowNoticeUI(CloseServerNotice, {nullptr, [](SceneObject* button) { See(button->Name()); }}, "D", "", false);
    EXPECT_EQ(Shown(), "A|B|D");
    Press("Go");
    EXPECT_THAT(Happened(), ElementsAre("Go"));
    EXPECT_EQ(OpenedAddresses().size(), 1u);

    // An address alone makes no button; it takes a caption or, as in the next call, a handler,
    // which brings the caption CONFIRM.
    Manager.ShowNoticeUI(UpdateNotice, {}, "", "", false);
    EXPECT_EQ(Shown(), "No button||none");
    Manager.ShowNoticeUI(UpdateNotice, {nullptr, [](SceneObject*) {}}, "", "", false);
    EXPECT_EQ(Shown(), "No button||CONFIRM") << "somebody waits for the answer";
    // This notice has no content, so a built-in text with the client's version appears, and "-"
    // stands where no server version was given.
    Manager.ShowNoticeUI(ForceUpdateNotice, {}, "", "", false);
    EXPECT_THAT(Shown(), HasSubstr("Current client version [" + Client::Version + "],server version [-]|UPDATE"));
    Manager.ShowNoticeUICustom("T", "C", "B", "file:///etc/passwd", {}, false);
    EXPECT_EQ(Shown(), "T|C|B");
    Press("Go");
    const auto& linkTapped = SceneObject::Find("Content")->GetComponent<TextPic>()->onHrefClick;
    linkTapped("file:///etc/passwd");
    // Still the one page from the start of the test: neither the button nor the link has opened
    // the file address.
    EXPECT_EQ(OpenedAddresses().size(), 1u) << "web pages alone";
    linkTapped("https://example.org/news");
    EXPECT_EQ(OpenedAddresses().back(), "https://example.org/news");
}

TEST_F(LoginNotices, CanBeReadToTheEndHoweverLongTheyAre) {
    const auto show = [&](const std::string& text) { Manager.ShowNoticeUICustom("", text, "", "", {}, false); };
    // Opens the panel, so that its objects exist and can be found. The later calls have to reuse
    // them, because the references below are kept.
    show("");
    SceneObject& text = *SceneObject::Find("Content");
    // The parent of the text is the view, whose height the text is measured against.
    RectTransform &all = RectTransform::OfOrMake(text), &view = RectTransform::OfOrMake(*text.Parent());
    view.SetSize(RectAxis::Vertical, 100);
    auto* const scroll = view.GetSceneObject().AddComponent<ScrollRect>();
    scroll->SetContent(&all);
    std::string poem;
    for (int i = 0; i < 1000; ++i)
        poem += "Roses are red\n";
    show(poem);
    // The text grows with its thousand lines, to more than ten units for each.
    EXPECT_GT(all.Size().y, 10000);
    EXPECT_EQ(scroll->NormalizedPosition(RectAxis::Vertical), 1);
    show("Violets are blue");
    // A short text gets the height of the view and no less.
    EXPECT_EQ(all.Size().y, 100);
    // Now the text has no parent and is its own scroll content, so there is no view to measure.
    // The call only has to get through.
    text.SetParent(nullptr);
    text.AddComponent<ScrollRect>()->SetContent(&all);
    show(poem);  // the text is no longer in a view
}

// UpdateNotice puts the value into a sentence, 12.5 as 12.50MB. With stringconst the content is
// the pattern instead: "{0:0} parts" makes "3 parts" of 3.2, takes "some" as it is, and a pattern
// that can't be used is shown unchanged. ForceUpdateNotice shows its content only with
// stringconst, CloseServerNotice also without.
TEST_F(LoginNotices, AsMessageBoxesTellOfANumberOrSpeakForThemselves) {
    const struct {
        NoticeInfoType Type;
        const char *Notice, *Value, *Text;
    } cases[] = {
        {UpdateNotice, "", "12.5", "12.50MB file need to be updated\nplease make sure to have WIFI"},
        {UpdateNotice, R"(, "stringconst": 1, "content": "{0:0} parts")", "3.2", "3 parts"},
        {UpdateNotice, R"(, "stringconst": 1, "content": "{0:0} parts")", "some", "some parts"},
        {UpdateNotice, R"(, "stringconst": 1, "content": "{some} parts %s")", "3", "{some} parts %s"},
        {CloseServerNotice, R"(, "content": "Back at noon")", "", "Back at noon"},
        {ForceUpdateNotice, R"(, "content": "Get it")", "https://example.org", "The current version is out of date"},
        {ForceUpdateNotice, R"(, "stringconst": 1, "content": "Get it")", "https://example.org", "Get it"},
    };
    for (const auto& [type, notice, value, text] : cases) {
        // Doubled braces stand for single ones, and the extra members bring their own comma.
        // Braces inside them are safe from Format, as they come in as an argument.
        ASSERT_TRUE(Load(Format(R"([{{"type": {0}, "messagebox": 1{1}}}])", static_cast<int>(type), notice)));
        // A message box calls the handler with null, where a panel passes its button.
        EXPECT_TRUE(Manager.ShowNoticeUI(type, {nullptr, [](SceneObject* button) { See(button ? "button" : "agreed"); }}, "", value, true));
        Loop.Run();
        EXPECT_THAT(TextOf("Question"), StartsWith(text));
        Press("OK");
        Loop.Run();
        EXPECT_FALSE(SceneObject::Find("UI_MessageBox_Local"));
        EXPECT_THAT(Happened(), ElementsAre("agreed"));
    }
}

TEST_F(LoginNotices, FaultyListsLeaveNobodyWaiting) {
    Logged log(Log::Level::Error);
    // Even force can't show a type that isn't in the list. No earlier test may leave a LoginNotice
    // in the manager.
    EXPECT_FALSE(Manager.ShowNoticeUI(LoginNotice, {}, "", "", true));
    EXPECT_THAT(log.Take(), ElementsAre("error: ShowNoticeUI Error: can't find _eNoticeType[LoginNotice]"));

    // Null entries and types outside the known ones are skipped without an error. The text "2"
    // counts as the number 2, so the third entry is reported as a second UpdateNotice.
    EXPECT_TRUE(Load(
        R"([null, {"type": 2, "show": 0, "title": "first"}, {"type": "2", "show": 1}, {"type": 0, "show": 1}, {"type": 5, "show": 1}])"));
    EXPECT_THAT(log.Take(), ElementsAre("error: ShowNoticeUI Error: Notice Type [UpdateNotice] is exist!"));
    for (int type = -1; type <= 6; ++type)
        EXPECT_EQ(Manager.CheckNoticeExist(static_cast<NoticeInfoType>(type)), type == 2) << type;

    // Text that can't be parsed and JSON that isn't a list end in the same error, yet Load returns
    // true.
    for (const char* list : {"", "{", "{}"}) {
        EXPECT_TRUE(Load(list)) << list;
        EXPECT_THAT(log.Take(), Contains("error: Notice Parse Error:base node is not list")) << list;
    }
    // An entry that is neither null nor an object makes Load return false, but the entries after
    // it are still taken.
    EXPECT_FALSE(Load(R"([7, {"type": 3, "show": 1}])"));
    EXPECT_THAT(log.Take(), ElementsAre("error: notice.json[0]: A notice should be an object."));
    EXPECT_TRUE(Manager.CheckNoticeExist(LoginNotice));

    // One wrong value at a time: the rest of the notice is shown.
    for (const char* member : {"multilingual", "skip", "messagebox", "stringconst", "onceoneday", "noticeversion", "url"})
        for (const char* value : {R"("{")", "[]", "true", "null"}) {
            ASSERT_TRUE(Load(Format(R"([{{"type": 1, "show": 1, "title": "Closed", "{0}": {1}}}])", member, value)));
            EXPECT_TRUE(Manager.ShowNoticeUI(CloseServerNotice, {}, "", "", true)) << member << value;
            // Only true for messagebox opens a box, which has to be answered; all other pairs show
            // the panel. The string_views compare the letters, where plain pointers would compare
            // addresses.
            if (member == std::string_view("messagebox") && value == std::string_view("true"))
                Press("OK");
            else
                EXPECT_EQ(Shown(), "Closed||none") << member << value;
        }
    EXPECT_THAT(log.Take(), Contains(StartsWith("error: notice.json[0].skip: ")));
}
