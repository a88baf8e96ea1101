#include "engine/base/Files.h"
#include "tests/Folders.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <cstdlib>

using testing::HasSubstr;

namespace {

std::string MakeReference(const std::string& folder) {
    const std::string members = Quoted(folder + "/members"), out = folder + "/reference.md";
    const std::string command =
        Quoted(BuildFolder + "/omni") + " --members " + members + " && luajit " + Quoted(SourceFolder + "/tools/reference/make.lua") + " " +
        members + " " + Quoted(SourceFolder) + " " + Quoted(out);
    EXPECT_EQ(std::system(command.c_str()), 0);
    return Files::ReadText(out);
}

// Returns what the reference says of a class: from its heading to the next one.
std::string Entry(const std::string& reference, const std::string& name) {
    const std::size_t start = reference.find("\n### " + name + "\n");
    return start == reference.npos ? "" : reference.substr(start, reference.find("\n### ", start + 1) - start);
}

}  // namespace

TEST(Reference, SaysWhatMembersTakeAndMean) {
    const PackedContent content({});
    const std::string reference = MakeReference(content.Folder);
    const std::pair<const char*, const char*> cases[] = {
        // A field with its default value and the comment from the header; a function with its parameters and result.
        {"AudioSource", "- `MaxDistance` number = 500 — Fades no further from here on; silent with linear rolloff and SpatialBlend 1.\n"},
        {"RectTransform", "- `AnchoredPosition` Vector3 = {0, 0, 0}, for scripts Vector2 — "},
        {"Transform", "- `TransformDirection`(direction: Vector3) → Vector3"},
        {"Camera", "- `Clearing` [ClearMode](#clearmode) = \"Sky\" — "},
        {"Camera", "- `Camera.Main` [Camera](#camera) — "},
        {"Slider", "From [TrackControl](#trackcontrol): `Value` number"},
        {"Toggle", "- `OnValueChanged` event(boolean)"},
        // An overload with its own parameter names; the comment of a class, to its end.
        {"VantorFramework.LuaBehaviour", "- `AddClick`(control: [SceneObject](#sceneobject), press: function, owner: table)\n"},
        {"EffectPlayer", "a child \"Image_Icon\".\n"},
        {"Motiva.uTweenAlpha", "From [Motiva.uTweener](#motivautweener): "},
        {"BuiltInShape", "- `Capsule`\n"},
        {"AnimType", "- `HURT` — `_Hurt_01`.\n"},  // the ending of the clip's name
        {"Vector3", "- `Vector3.Lerp(a, b, t)`\n"},
        {"Quaternion", "- `Quaternion.AngleAxis`(degrees: number, axis: Vector3) → Quaternion\n"},
    };
    for (const auto& [name, line] : cases)
        EXPECT_THAT(Entry(reference, name), HasSubstr(line));
    for (const char* line : {"- .ttf, .otf, .ttc: [Font](#font)\n", "`_Progress` Number = 0", "- `ScreenDpi` number = 326"})
        EXPECT_THAT(reference, HasSubstr(line));
}

TEST(Reference, ItsFirstExampleCanBePacked) {
    const std::string intro = Files::ReadText(SourceFolder + "/tools/reference/intro.md"), start = "```lua\n";
    const std::size_t code = intro.find(start) + start.size();
    const PackedContent content({{"ui/Shop.lua", intro.substr(code, intro.find("```", code) - code)}});
    EXPECT_THAT(content.Messages, HasSubstr("2 of 2 packs written"));
}
