/*
 * Tests how the tables of texts are read, looked up and shown on labels. Texts builds one JSON
 * table per kind, some with faults, and the fixture packs them into a small game. The tables are
 * read when a script first asks for LanguageService.Instance, so faults in them are logged at that
 * moment, while later lookups log only warnings. Clear ends an instance, and the next request
 * makes a new one.
 */
#include "client/assets/texts/LanguageService.h"

#include "client/ui/language/LanguageText.h"
#include "engine/object/Class.h"
#include "engine/ui/Text.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Hint has the id 5 twice and a null text, Dialogue has two ids but one string, and there is no
// table of names. The empty tables keep their kinds from being reported as missing. tasks is a
// parameter because one fixture damages just this table.
std::map<std::string, std::string> Texts(const std::string& tasks) {
    const std::string empty = R"({"id": []})";
    std::map<std::string, std::string> files{
        {"Interface", R"({"id": [16, 17, 18, 19], "string": [" s", " min ", " h ", " d "]})"},
        {"Hint", R"({"id": [0, 5, 6, 5, 7], "string": ["Zero", "{0}/{1}", null, "Again", "Lost"]})"},
        {"Dialogue", R"({"id": [1, 2], "string": ["Hello!"]})"},
        {"Task", tasks},
        {"Item", empty},
        {"Unit", empty},
        {"Skill", empty},
        {"Activity", empty},
    };
    std::map<std::string, std::string> content;
    for (const auto& [kind, text] : files)
        content["lua/Config/string.en/StringConfig_" + kind + ".json.bytes"] = text;  // without ".bytes", omni-pack would check the table
    return content;
}

class GameWithTexts : public GameWithPacks {
protected:
    explicit GameWithTexts(const std::string& tasks = R"({"id": []})") : GameWithPacks(Texts(tasks)) {}

    // Takes the whole log, errors included, so each call sees only what came since the last one.
    // Lines about loading the tables are left out, since they don't concern a lookup.
    std::vector<std::string> Warnings() {
        std::vector<std::string> warnings;
        for (const Log::Entry& entry : std::exchange(Logged, {}))
            if (entry.Kind == Log::Level::Warning && !entry.Text.starts_with("LoadMultiLngConfigBytes:"))
                warnings.push_back(entry.Text);
        return warnings;
    }
};

// An array stands where an object with columns is expected: this is valid JSON, but no table.
struct GameWithBrokenTexts : GameWithTexts {
    GameWithBrokenTexts() : GameWithTexts("[\"no table\"]") {}
};

}  // namespace

TEST_F(GameWithTexts, HasThemByKindAndNumber) {
    Run("texts = LanguageService.Instance");
    EXPECT_THAT(Errors(), ElementsAre("There are two texts with this id.", "[ReadTextAsset]string/StringConfig_Hint format error,id:5",
                                      HasSubstr("has no row 1"), "[ReadTextAsset]string/StringConfig_Dialogue format error,id:2",
                                      "Localization Files Not Found :string/StringConfig_Name"));
    // Reading Hint ends at the second 5: the first text of 5 stays, and 7, which comes after it,
    // isn't found. A null text counts as an empty one. A failed lookup gives ERROR_TEXT and a
    // warning, but too few parameters give the red message as the text, without a warning.
    const struct {
        const char* Arguments;
        std::string Text, Warning;
    } cases[] = {
        {"FromFile(TextType.HINT, 0)", "Zero", ""},
        {"FromFile(TextType.HINT, 0, 'whatever')", "Zero", ""},
        {"FromFile(TextType.HINT, 0, nil)", "Zero", ""},
        {"FromFile(TextType.HINT, 6)", "", ""},
        {"FromFile(TextType.HINT, 7)", "ERROR_TEXT", "HINT Localization ID Not Found : 7"},
        {"FromFile(TextType.DIALOGUE, 1)", "Hello!", ""},
        {"FromFile(TextType.DESC, 1)", "ERROR_TEXT", "Localization Type Not Found : DESC"},
        {"FromFile(TextType.NAME, 1)", "ERROR_TEXT", "Localization Type Not Found : NAME"},
        {"FromFile(TextType.REVIEW, 1)", "ERROR_TEXT", "Localization Type Not Found : REVIEW"},
        {"FromFileWithParam(TextType.HINT, 5, 3, 'ten')", "3/ten", ""},
        {"FromFileWithParam(TextType.HINT, 99)", "ERROR_TEXT", "HINT Localization ID Not Found : 99"},
        {"FromFileWithParam(TextType.HINT, 5, 3)", "<color=red>GetFromFileWithParam Error:HINT,5</color>", ""},
    };
    for (const auto& [arguments, text, warning] : cases) {
        EXPECT_EQ(Run(std::string("return texts:Get") + arguments), text) << arguments;
        const auto warnings = Warnings();
        EXPECT_EQ(warnings.empty() ? "" : warnings[0], warning);
        EXPECT_EQ(warnings.size(), warning.empty() ? 0 : 2) << "with the scripts' stack";
    }
    // 90061 s are 1 day, 1 hour, 1 minute and 1 second, of which the two largest units are shown.
    // The space at the end belongs to the text for hours.
    EXPECT_EQ(Run("return VantorFramework.Util.ConvertSecondToString(90061, true)"), "01 d 01 h ");
    EXPECT_EQ(Run("return VantorFramework.Util.ConvertSecondToString(65, true)"), "01 min 05 s");
}

TEST_F(GameWithTexts, ReadsThemAnewForAnotherLanguage) {
    EXPECT_EQ(Run("old = LanguageService.Instance return old.Language .. LanguageService.Default"), "ChineseChinese");
    Errors();
    Run("old.Language = 'English'");
    // The language is reported as invalid and is taken all the same: the next instance has it.
    EXPECT_THAT(Errors(), testing::Contains("Invalid Language English"));
    EXPECT_EQ(Run("old:Clear() return LanguageService.Instance.Language"), "English");
    EXPECT_EQ(Run("return LanguageService.Instance == old"), "False");
    // old keeps its texts after Clear, and New starts with the language that was set before.
    EXPECT_EQ(Run("return old:GetFromFile(TextType.HINT, 0) .. LanguageService.New().Language"), "ZeroEnglish");
}

TEST_F(GameWithBrokenTexts, HasAllOthers) {
    EXPECT_EQ(Run("return LanguageService.Instance:GetFromFile(TextType.HINT, 0)"), "Zero");
    EXPECT_THAT(Errors(), testing::Contains(testing::StartsWith("[ReadTextAsset]string/StringConfig_Task format error:")));
}

TEST_F(GameWithTexts, LabelsHaveTheirs) {
    const struct {
        int Id;
        TextType Type;
        std::string Shown;
    } cases[] = {{0, TextType::HINT, "Zero"}, {-1, TextType::HINT, "as made"}, {1, TextType::DESC, "ERROR_TEXT"}};
    for (const auto& [id, type, shown] : cases) {
        SceneObject* const label = SceneObject::Create("Label");
        label->AddComponent<Text>()->SetText("as made");
        auto* const language = label->AddComponent<LanguageText>();
        language->ID = id;
        language->Type = type;
        // ID and Type have to be set before this frame, in which the label takes its text. An id
        // of -1 leaves the text as it was.
        Loop.Run();
        EXPECT_EQ(label->GetComponent<Text>()->GetText(), shown);
    }
}
