/*
 * Runs omni-pack on small content folders and checks its messages and the packs it writes.
 * PackedContent writes the given files and packs them at once. A test may then change files with
 * Write and Remove, set Options and call Pack again, which returns whether it succeeded and
 * replaces Messages with those of the new run. So a test that needs earlier messages has to copy
 * them first. Where the packs themselves matter, they are opened with the engine's own classes or
 * compared byte by byte.
 */
#include "tests/pack/PackedContent.h"

#include "client/assets/XORFileStream.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/codec/Digest.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "engine/pack/PackManifest.h"
#include "engine/picture/Picture.h"
#include "tests/Folders.h"

#include <gmock/gmock.h>

#include <filesystem>

// PackTest.cpp has the class Test.Door and the types of its fields.

using testing::HasSubstr;
using testing::Not;

TEST(OmniPack, WhatIsWrongIsToldWithFileAndLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"Test.Door {m_Opne = true}", "3: Test.Door has no field m_Opne; did you mean m_Open?"},
        {"Test.Door {Keys = 1}", "3: Test.Door has no field Keys; did you mean m_Keys?"},
        {"Test.Door {m_Sign = 'x',\n\n m_Open = 1}", "5: m_Open is true or false, not 1"},
        {"Test.Door {m_Keys = 1.5}", "3: m_Keys is a whole number, not 1.5"},
        {"Test.Door {m_Keys = 2^32}", "3: m_Keys is a whole number, not 4294967296"},
        {"Test.Door {m_Width = '2'}", "3: m_Width is a number, not \"2\""},
        {"Test.Door {m_Sign = {}}", "3: m_Sign is a text, not a table"},
        {"Test.Door {m_Wood = 'Ash'}", "3: m_Wood is one of \"Oak\", \"Pine\", not \"Ash\""},
        {"Test.Door {m_Handle = {1}}", "3: m_Handle is 3 numbers {...}, not {1}"},
        {"Test.Door {m_Hinge = 90}", "3: m_Hinge is {x, y, z} in degrees, not 90"},
        {"Test.Door {m_Paint = 'red'}", "3: m_Paint is {red, green, blue} or \"#rrggbb\", not \"red\""},
        {"Test.Door {m_Creak = {{1, 0}, {0, 0}}}", "3: m_Creak is a curve {{time, value}, ...}"},
        {"Test.Door {m_Nails = 5}", "3: m_Nails is a list {...}, not 5"},
        {"Test.Door {m_Planks = {{Size = 1}}}", "3: Plank has no field Size; it has "},
        {"Test.Door {m_Next = 'Hall'}", "3: m_Next: there is no object or template \"Hall\""},
        {"Object 'A', Test.Door {m_Next = 'A'}", "3: m_Next: the object \"A\" has no Test.Door"},
        {"Object 'A' {}, Object 'A' {}, Test.Door {m_Guest = 'A'}", "3: m_Guest: several objects near by are named \"A\""},
        {"Test.Door {m_Guest = Object 'Lost'}", "3: m_Guest refers to the object \"Lost\", which stands nowhere"},
        {"Test.Door {m_Poem = 'lua/None'}", "3: m_Poem: there is no TextAsset \"lua/None\""},
        {"Test.Window {}", "3: there is no class Test.Window"},
        {"Doors {}", "3: there is no class, function or variable Doors"},
        {"TextAsset {}", "3: TextAsset is no component that an object can have"},
        {"5", "2: in \"House 22\" stands something that is no object and no component"},
        {"Transform {LocalPosition = 1}, Transform {}", "3: \"House 23\" has a Transform already"},
        {"Object {}", "3: an object begins with its name: Object \"Door\" {...}"},
        {"Copy 'houses/25'", "3: houses/25.lua asks for itself"},
        {"Copy 'none'", "3: there is no file none.lua"},
        {"Copy '../../secret'", "3: "},
        {"(function() while true do end end)()", "3: this takes too long"},
        {"(function() local t = {} for i = 1, 1e9 do t[i] = {} end end)()", "3: this takes too much memory"},
        {"('x'):rep(2^30)", "3: this text would be too long"},
        {"os.exit()", "3: there is no class, function or variable os"},
        {"(loadstring or load)('')", "3: there is no class, function or variable loadstring"},
        {"= 1", "3: unexpected symbol near '='"},
        {"Test.Door {m_Width = 0/0}", "3: m_Width is a number, not NaN"},
        {"(function() local s = 'x' while true do s = s .. s end end)()", " not enough memory"},
        {"LocalPosition = 1, RectTransform", "3: RectTransform has no field LocalPosition; did you mean AnchoredPosition?"},
        {"Layer = 'Watr'", "3: the game has no layer \"Watr\"; did you mean Water?"},
        {"Test.Door {m_Open = function() end}", "3: m_Open: a function stands where a value is expected"},
        {"BlacksmithCtrl {}", "3: there is no class, function or variable BlacksmithCtrl\n"},  // suggests no other name ending in Ctrl
    };
    // omni-pack only checks values when all files run without an error. So the test removes the files that failed, and packs again.
    std::map<std::string, std::string> files;
    // The number of files so far is the index of the case. The cases with "House 22", "House 23"
    // and "houses/25" contain their own index, so a case put in before them changes what they have
    // to say.
    for (const auto& [text, message] : cases) {
        const std::string number = std::to_string(files.size());
        files["houses/" + number + ".lua"] = "-- A house.\nreturn Object 'House " + number + "' {\n" + std::string(text) + "\n}";
    }
    PackedContent content(files);
    // The next Pack replaces Messages, so those of the first run are kept here.
    const std::string whileRunning = content.Messages;
    // The ending .lua belongs to the path, so houses/1.lua isn't found in a message about
    // houses/11.lua.
    for (const auto& [path, text] : files)
        if (whileRunning.find(path) != std::string::npos)
            content.Remove(path);
    // Still fails, now because of the wrong values in the files that are left.
    EXPECT_FALSE(content.Pack());
    // A case may be told in either run, so both are searched together.
    const std::string messages = whileRunning + content.Messages;
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_THAT(messages, HasSubstr("houses/" + std::to_string(i) + ".lua:" + cases[i].second));
}

TEST(OmniPack, ASearchThatWouldNeverEndIsToldToo) {
    PackedContent content({{"scenes/Town.lua",
                            "local text = ('a'):rep(100)\nlocal b = text:find('a')\n"
                            "return {text:match(('a*'):rep(20) .. 'b')}"}});
    EXPECT_THAT(content.Messages, HasSubstr("scenes/Town.lua:3: this takes too long"));
}

TEST(OmniPack, WhatCannotWorkInTheGameIsToldBefore) {
    // The mistakes lie in files of several kinds and are told in one run, so one of them must not
    // hide the others.
    PackedContent content(
        {{"lua/Main.lua", "print(1)\nprint(2"},
         {"lua/Fight_c2s.lua", "return {}"},
         {"lua/Config/Goods.json", "{\n\"id\": [1,}"},
         {"server/meadow/notice.json", "[\n}"},
         {"resources/First.lua", "return Object 'First' {\n Test.Door {m_Next = 'props/Door'}}"},
         {"props/Door.lua", "return Object 'Door' {Test.Door}"}});
    EXPECT_THAT(content.Messages, HasSubstr("lua/Main.lua:2: ')' expected near '<eof>'\n"));
    EXPECT_THAT(content.Messages, HasSubstr("lua/Fight_c2s.lua: scripts with such an ending are for servers"));
    // Column 10 is the closing brace in the second line, which stands where a value should follow
    // the comma.
    EXPECT_THAT(content.Messages, HasSubstr("lua/Config/Goods.json:2: Bad JSON in line 2, column 10"));
    EXPECT_THAT(content.Messages, HasSubstr("server/meadow/notice.json:2: Bad JSON"));
    // The template exists, but in another pack. A reference from resources/ can't count on that
    // pack being open.
    EXPECT_THAT(content.Messages, HasSubstr("resources/First.lua:2: m_Next: \"props/Door\" is in props.vantor3d, which may not be open"));
    // Damaged pictures and sounds, misspelt names, and components that lack what they need.
    const std::vector<Color32> pixels(64 * 64, Color32{10, 20, 30, 255});
    const std::string picture = Picture::EncodePng(64, 64, pixels);
    // The whole picture is there for comparison: it must not be named in any message, while its
    // first half is.
    content.Write("props/Whole.png", picture);
    content.Write("props/Cut.png", picture.substr(0, picture.size() / 2));
    content.Write("sounds/Cut.ogg", "OggS and nothing more");
    content.Write("props/Skin.lua", "return Material {\n Shader = 'UI/Defualt'}");
    // In Colour.r only the part before the dot is wrong, and only that part is told. The same
    // motion with Color.r is right.
    content.Write(
        "props/Glow.lua",
        "return AnimationClip {Fields = {\n {Component = 'Camrea', Field = 'Depth', Values = {{0, 1}}},\n"
        " {Component = 'Light', Field = 'Colour.r', Values = {{0, 1}}}, {Component = 'Light', Field = 'Color.r', Values = {{0, 1}}}}}");
    content.Write("props/Bell.lua", "return Object 'Bell' {Button {OnClick = {{Target = 'Bell', Method = 'SetActiv'}}}}");
    content.Write("props/Gong.lua",
                  "return Object 'Gong' {\n Object 'Still' {Button, Text {RaycastTarget = false}},\n"
                  " Object 'Loud' {Button, Object 'Disc' {Image}}, Object 'Slow' {Scrollbar}}");
    // Only btn_ok is given, so the message has to list the other references that the component
    // needs.
    content.Write("resources/Box.lua", "return Object 'Box' {\n Object 'OK' {}, UI_MessageBox_Update {btn_ok = 'OK'}}");
    content.Pack();
    EXPECT_THAT(content.Messages, HasSubstr("props/Cut.png: The PNG picture is damaged"));
    EXPECT_THAT(content.Messages, HasSubstr("sounds/Cut.ogg: This is no sound that can be read"));
    EXPECT_THAT(content.Messages, HasSubstr("props/Skin.lua:2: Material has no Shader \"UI/Defualt\"; did you mean UI/Default?\n"));
    EXPECT_THAT(content.Messages, HasSubstr("props/Glow.lua:1: FieldMotion: there is no Component \"Camrea\"; did you mean Camera?\n"));
    EXPECT_THAT(content.Messages, HasSubstr("props/Glow.lua:1: FieldMotion: Light has no Field \"Colour\"; did you mean Color?\n"));
    EXPECT_THAT(content.Messages, HasSubstr("props/Bell.lua:1: StoredListener has no Method \"SetActiv\"; did you mean SetActive?\n"));
    EXPECT_THAT(
        content.Messages, HasSubstr("props/Gong.lua:2: no finger can hit this Button: \"Still\" needs an Image or a BlockingGraphic\n"));
    EXPECT_THAT(content.Messages, Not(HasSubstr("props/Gong.lua:3")));
    EXPECT_THAT(content.Messages, HasSubstr("resources/Box.lua:2: UI_MessageBox_Update needs btn_bg, btn_close, text_btn_ok"));
    EXPECT_THAT(content.Messages, Not(HasSubstr("Whole.png")));
    // The game finds templates by name, regardless of letter case, so two of them can't have the same name.
    content.Write("props/Gate.lua", "return Object 'door' {}");
    // The name "door" differs from the "Door" in the other file only in the case of its first
    // letter, and the file names have no part in this.
    content.Pack();
    EXPECT_THAT(content.Messages, HasSubstr("props/Gate.lua: there is a template \"door\" in props/Door.lua already"));
}

TEST(OmniPack, WarnsOfWhatHardlyDoesWhatItsMakerWants) {
    // Mistakes that don't stop the packing stand here beside similar content that is right. In
    // skills/Whole.lua, a Length of 36 frames at 30 a second is 1.2 seconds, just enough for its
    // command. In skills/Bump.lua, 3 frames are 0.1 seconds, but the last command ends at 1.2. The
    // sound "bell" is found as Bell in spite of its letter case, and "Bel" isn't.
    PackedContent content(
        {{"props/Box.lua",
          "return Object 'Box' {\n MeshRenderer,\n BoxCollider {Size = {14, 1}},\n Animation {Clips = {'props/Wave'}},\n Object 'Hand' {}}"},
         {"props/Wave.lua",
          "return AnimationClip {Nodes = {{Node = 'Hand', RotationZ = {{0, 5}}}, {Node = 'Hnad', RotationZ = {{0, 5}}}}}"},
         {"ui/Shop.lua",
          "return Object 'Shop' {\n Button,\n Object 'Name' {RectTransform, InputField, ScrollRect, Image},\n LanguageText {Type = 'HINT', ID = 3}}"},
         {"skills/Bump.lua",
          "return Object 'Bump' {\n VantorCmtTimeLineCtrl {Length = 3},\n Object 'Run' {VantorCmtAnimation {End = 0.4}},\n"
          " Object 'Hit' {VantorCmtAnimation {Start = 0.4, End = 1.2}}}"},
         {"skills/Whole.lua", "return Object 'Whole' {VantorCmtTimeLineCtrl {Length = 36}, VantorCmtAnimation {End = 1.2}}"},
         {"skills/Bell.lua", "return Object 'Bell' {VantorCmtTimeLineCtrl {Length = 6}, VantorCmtAudio {Audio = 'se/Bell'}}"},
         {"scenes/Town.lua",
          "return {\n Object 'Town' {GameTownSceneControl},\n Object 'Floor' {BoxCollider},\n Object 'PF_root' {Object 'PF_Arena', Object 'PF_Hoem'}}"},
         {"se/Bell.lua", "return AudioClip {}"},
         {"PkgCustomCfg.json", R"({"splashShowTme": 0, "SplashType": 1})"},
         {"lua/Config/client/AudioConfig.json",
          R"({"id": [1, 2], "content": [[{"path": "Bel", "times": 1, "volume": 1}], [{"path": "bell", "times": 1, "volume": 1}]]})"},
         {"lua/Config/string.en/StringConfig_Hint.json", R"({"id": [1, 2], "string": ["one", "two"]})"},
         {"lua/Config/string.de/StringConfig_Hint.json", R"({"id": [1], "string": ["eins"]})"},
         {"lua/Config/string.fr/StringConfig_Hint.json", R"({"id": [1, 2], "string": ["un", "deux"]})"},
         {"lua/Config/shop/Goods.json", "{}"},
         {"resources/ClientConfig.lua", "return ClientConfig {Languages = {'English', 'French', 'Thai', 'ChineseSimplified'}}"}});
    // This is compared as one piece, so the order counts too: by path, with capitals before small
    // letters, and by line within a file. A warning about right content, such as skills/Whole.lua
    // or the place PF_Arena, would stand between these lines and break the match.
    const char* const warnings =
        "PkgCustomCfg.json: the client knows no splashShowTme; did you mean splashShowTime?\n"
        "lua/Config/client/AudioConfig.json: there is no sound Bel; did you mean Bell?\n"
        "lua/Config/shop: the game doesn't open this; it has client, normal, proto, string, ui\n"
        "lua/Config/string.de/StringConfig_Hint.json: other languages also have the texts 2\n"
        "lua/Config/string.fr: the client knows no language fr; it has cn, tw, en, de, kr, th\n"
        "props/Box.lua:2: a MeshRenderer without SharedMaterials isn't seen\n"
        "props/Box.lua:3: Size has only two numbers: the third is 0\n"
        "props/Box.lua:4: the clip props/Wave moves \"Hnad\", which isn't there\n"
        "resources/ClientConfig.lua: no phone asks for ChineseSimplified, but for Chinese\n"
        "resources/ClientConfig.lua: the client knows no language French; it has Chinese, ChineseTraditional, English, German, Korean, "
        "Thai\n"
        "resources/ClientConfig.lua: there are no texts in ChineseSimplified, whose folders end in .cn\n"
        "resources/ClientConfig.lua: there are no texts in Thai, whose folders end in .th\n"
        "scenes/Town.lua:2: nobody can walk here: GameTownSceneControl needs a NavMeshSurface around the ground of its scene\n"
        "scenes/Town.lua:4: a town has no place PF_Hoem; did you mean PF_Home?\n"
        "skills/Bump.lua:2: this timeline ends after 0.1 seconds, before its commands, which need 1.2: Length is in frames, 30 a second\n"
        "ui/Shop.lua:2: a Button without a RectTransform beside it is 100 units wide and high, in the middle\n"
        "ui/Shop.lua:3: a ScrollRect without Content moves nothing\n"
        "ui/Shop.lua:3: an InputField without TextComponent shows nothing of what is typed\n"
        "ui/Shop.lua:4: no language has the text 3 of the kind HINT\n";
    EXPECT_THAT(content.Messages, HasSubstr(warnings));
    // Nothing has changed since the first run, so warnings must not depend on a file being packed
    // again.
    EXPECT_TRUE(content.Pack());  // and gives the same warnings again
    EXPECT_THAT(content.Messages, HasSubstr(warnings));
}

TEST(OmniPack, WarnsOfScriptVariablesThatNobodySets) {
    // Vectors.lua sets Vector3 through _G with a name that is known only when it runs, so looking
    // for plain assignments isn't enough. Shop.lua uses that variable, one from another script, a
    // class of the engine, a Lua library and a field of self, and none of them may be told.
    PackedContent content(
        {{"lua/Bridge/Vectors.lua", "for _, name in ipairs {'Vector3'} do _G[name] = {} end"},
         {"lua/Shop.lua", "Shop = {}\nfunction Shop:Open()\n return Vector3, Camera.Main, Mail, math.pi, self.Owner\nend"},
         {"lua/Mail.lua", "Mail = function()\n local count = 1\n return function() return count + Shpo.Count + io end\nend"}});
    // The local count, used by the inner function, isn't told either. The end of the last line is
    // left open, in case a suggestion follows.
    EXPECT_THAT(content.Messages, HasSubstr("lua/Mail.lua:3: there is no variable Shpo; did you mean Shop?\n"
                                            "lua/Mail.lua:3: there is no variable io"));
    EXPECT_THAT(content.Messages, Not(HasSubstr("lua/Shop.lua")));
}

TEST(OmniPack, FunctionsInOtherFilesNameBothLines) {
    // The same function is called from two files, and its mistake has to be told for each of them,
    // since either call may be the one to change.
    PackedContent content({{"parts/Lamp.lua", "return function(name)\n return Object(name) {Test.Door {\n m_Keys = 'x'}}\nend"},
                           {"props/Lantern.lua", "return (require 'parts/Lamp') 'B'"},
                           {"scenes/Town.lua", "local Lamp = require 'parts/Lamp'\nreturn {\n Lamp 'A',\n}"}});
    // The first place is where the wrong value stands, the second where the scene calls the
    // function.
    EXPECT_THAT(content.Messages, HasSubstr("parts/Lamp.lua:3 (for scenes/Town.lua:3): m_Keys is a whole number, not \"x\"\n"));
    // No line is given for the caller here. The file returns the result of the call directly,
    // which is a tail call in Lua, and such a call drops the caller's frame and its line with it.
    // In the scene, the call stands inside a table and keeps its frame.
    EXPECT_THAT(content.Messages, HasSubstr("parts/Lamp.lua:3 (for props/Lantern.lua): m_Keys"));
    // Both files are also named when the function itself fails.
    content.Write("parts/Bulb.lua", "return function(watts)\n return watts > 9 or error 'too dark'\nend");
    // Bulb(1) fails the comparison with 9 and reaches error. Torch.lua passes nothing, so there
    // the comparison with nil fails, again in a tail call without a line.
    content.Write("scenes/Sea.lua", "local Bulb = require 'parts/Bulb'\nreturn {\n Object(Bulb(1)),\n}");
    content.Write("props/Torch.lua", "return (require 'parts/Bulb')()");
    content.Pack();
    EXPECT_THAT(content.Messages, HasSubstr("parts/Bulb.lua:2 (for scenes/Sea.lua:3): too dark\n"));
    EXPECT_THAT(content.Messages, HasSubstr("parts/Bulb.lua:2 (for props/Torch.lua): attempt to compare"));
}

TEST(OmniPack, PacksAgainOnlyWhatHasChanged) {
    // Five packs come from this: town, sea, props, the scripts and the manifest Android. Files in
    // parts/ go into the packs that use them, and the two JSON files are copied as they are.
    PackedContent content(
        {{"parts/Lamp.lua", "return function() return Object 'Lamp' {} end"},
         {"scenes/Town.lua", "return {(require 'parts/Lamp')()}"},
         {"scenes/Sea.lua", "return {Object 'Wave' {}}"},
         {"props/Boat.lua", "return Object 'Boat' {}"},
         {"lua/Main.lua", "print(1)"},
         {"Settings.json", "{}"},
         {"Old.json", "{}"}});
    // Changes one file, packs, and returns what that run alone said.
    const auto messagesOf = [&](const std::string& path, const std::string& text) {
        content.Write(path, text);
        content.Pack();
        return content.Messages;
    };
    // Maps each path below the folder to the file's bytes, so that two results can be compared as
    // a whole, including files that are missing or left over.
    const auto filesOf = [](const std::string& folder) {
        std::map<std::string, std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(folder)] = Files::ReadBytes(entry.path());
        return files;
    };
    EXPECT_EQ(content.Messages, "5 of 5 packs written\n");
    EXPECT_TRUE(content.Pack());
    // The second run finds its own result unchanged and writes nothing.
    EXPECT_EQ(content.Messages, "0 of 5 packs written\n");
    EXPECT_EQ(messagesOf("lua/Main.lua", "print(2)"), "1 of 5 packs written\n");
    // Lamp.lua has no pack of its own. Only the town requires it, so only that pack is written,
    // which shows that required files are remembered with their users.
    EXPECT_EQ(messagesOf("parts/Lamp.lua", "return function() return Object 'Light' {} end"), "1 of 5 packs written\n");
    // Files in other packs may refer to the new object.
    EXPECT_EQ(messagesOf("props/Ship.lua", "return Object 'Ship' {}"), "4 of 5 packs written, 2 of them changed\n");
    content.Remove("scenes/Sea.lua");
    content.Remove("Old.json");
    // While a content file has a mistake, the packs and copies of removed files stay. Once the mistake is mended, they are deleted.
    EXPECT_THAT(messagesOf("props/Boat.lua", "return Object 'Boat' {"), HasSubstr("props/Boat.lua:1: "));
    // The same wrong text comes twice on purpose. The second run finds the file unchanged and must
    // still tell the mistake, not take the file for done.
    for (const char* const text : {"return {1}", "return {1}", "return false"})
        EXPECT_THAT(messagesOf("props/Boat.lua", text), HasSubstr("props/Boat.lua: it has to return"));
    EXPECT_TRUE(Files::Exists(content.Out() + "/Old.json"));
    content.Write("props/Boat.lua", "return Object 'Boat' {}");
    // Boat.lua has its first text again, so its pack needn't be written. Settings.json has
    // changed, but it is no pack and isn't counted. Without the sea, four packs are left.
    EXPECT_EQ(messagesOf("Settings.json", "[1]"), "0 of 4 packs written\n");
    EXPECT_FALSE(Files::Exists(content.PackFile("sea.vantor3d")));
    EXPECT_FALSE(Files::Exists(content.Out() + "/Old.json"));
    EXPECT_EQ(Files::ReadText(content.Out() + "/Settings.json"), "[1]");

    // The result has the same bytes as if everything were packed anew, and FileList.json lists the packs.
    const auto files = filesOf(content.Out());
    // The folder now comes from many small runs with additions, mistakes and removals. Packing
    // into an empty place must give the same files, or what players get would depend on the
    // history of the folder.
    Files::DeleteFolder(content.Out());
    content.Pack();
    EXPECT_EQ(filesOf(content.Out()), files);
    const Json list = Json::Parse(files.at("Android/FileList.json"));
    EXPECT_EQ(list["town.vantor3d"]["size"].Integer(), static_cast<std::int64_t>(files.at("Android/town.vantor3d").size()));
    // An MD5 is 16 bytes, written as 32 hex digits.
    EXPECT_EQ(list["Android"]["MD5"].Text().size(), 32u);
    EXPECT_EQ(list.Count(), 5u);
}

TEST(OmniPack, TwoFoldersCannotMakeOnePack) {
    // The scene Town and the folder town both give the name town.vantor3d, since names are in
    // small letters. The message is checked without what stands at its two ends, so either of the
    // two may be told as the first.
    PackedContent content({{"scenes/Town.lua", "return {}"}, {"town/a.txt", ""}});
    EXPECT_THAT(content.Messages, HasSubstr(": there is a pack town.vantor3d already, made of "));
}

TEST(OmniPack, PacksNeverLieInTheContent) {
    PackedContent content({{"Settings.json", "{}"}});
    // The path leaves the content folder by ".." and enters it again, so it ends in content/packs.
    // Packs written there would be taken for content by the next run.
    content.Options = "--server " + content.Folder + "/content/../content/packs";
    EXPECT_FALSE(content.Pack());
    EXPECT_THAT(content.Messages, HasSubstr("which belongs to the content"));
}

TEST(OmniPack, AVariantHasItsOwnPictures) {
    // Both languages get the same picture, so the pixels can't tell the variants apart. The test
    // looks at which objects the references lead to.
    const std::string picture = Files::ReadBytes(SourceFolder + "/content/resources/UIPrefab/Egg.png");
    std::map<std::string, std::string> files{{"frames/Frame.lua", "return Object 'Frame' {SpriteRenderer {Sprite = 'ui/main/Title'}}"}};
    for (const char* language : {"cn", "en"}) {
        const std::string folder = "ui/main." + std::string(language);
        files[folder + "/Title.png"] = picture;
        // Panel names the picture of its own folder in both ways: briefly, and by the path without
        // a language, as files of other packs do.
        files[folder + "/Panel.lua"] =
            "return Object 'Panel' {SpriteRenderer {Sprite = 'Title'}, Object 'Far' {SpriteRenderer {Sprite = 'ui/main/Title'}}}";
    }
    PackedContent content(files);
    ASSERT_EQ(content.Messages, "4 of 4 packs written\n");
    // Opens only the English variant, so a reference to another pack would find nothing.
    Pack* const english = Pack::Open(content.PackFile("ui_main.vantor3d.en"));
    const Sprite* const title = english->Load<Sprite>("Title");
    ASSERT_TRUE(title && title->GetTexture());
    const SceneObject* const panel = english->Load<SceneObject>("Panel");
    // Compares pointers: both ways of writing the reference have to give the very sprite that the
    // pack itself loads.
    EXPECT_EQ(panel->GetComponent<SpriteRenderer>()->GetSprite(), title);
    EXPECT_EQ(panel->Child(0)->GetComponent<SpriteRenderer>()->GetSprite(), title);
    Pack* const manifest = Pack::Open(content.PackFile("Android"));
    // The path without a language must not count as a reference to another pack, or the variant
    // would depend on itself or on the other language.
    EXPECT_THAT(manifest->Load<PackManifest>("AssetBundleManifest")->DirectDependencies("ui_main.vantor3d.en"), testing::IsEmpty());
    // A picture in only one variant, or in the folder without a language, isn't in the other variants.
    for (const char* place : {"ui/main.en/Frame.png", "ui/main/Frame.png"}) {
        // Frame.lua doesn't know which variant will be open, so its picture has to be in each one.
        // The message names the file that was found and the variant without it. In the second
        // round the English picture of the first is still there.
        content.Write(place, picture);
        content.Write("frames/Frame.lua", "return Object 'Frame' {SpriteRenderer {Sprite = 'ui/main/Frame'}}");
        content.Pack();
        EXPECT_THAT(content.Messages, HasSubstr("frames/Frame.lua:1: Sprite: \"ui/main/Frame\" is in " + std::string(place) +
                                                ", but not in the variant ui_main.vantor3d.cn"));
    }
}

// Installed packs are masked with the client's XORKey, and their file names are hashes of its DESKey and the packs' names. The server has
// the packs plain, under their own names.
TEST(OmniPack, WritesInstalledPacksAsTheClientsSettingsWantThem) {
    // The text stops before the last value, so that the runs below can add true or false and leave
    // the keys the same.
    const std::string config = "return ClientConfig {XORKey = 0x15a, DESKey = 'names', IncludeAssetBundle = ";
    PackedContent content({{"resources/ClientConfig.lua", config + "true}"},
                           {"lua/Config/client/client.json.bytes", R"({"id": [1], "version": ["1.0.2"]})"},
                           {"lua/Main.lua", "print(1)"}});
    // With this option a second folder is written. The client's files still go to out.
    content.Options = "--server " + content.Folder + "/server";
    ASSERT_TRUE(content.Pack()) << content.Messages;
    const auto read = [&](const std::string& path) { return Files::ReadText(content.Folder + path); };
    // The server's list tells of the packs under their own names. The dictionary leads from these
    // names to the file names in the installed folder.
    const Json list = Json::Parse(read("/server/Android/FileList.json")), names = Json::Parse(read("/out/Android/ABDESNameDict.json"));
    ASSERT_EQ(list.Count(), 3u);
    // The installed list describes the plain packs too, so its sizes and sums are those from
    // before the masking.
    EXPECT_EQ(read("/out/Android/FileList.json"), read("/server/Android/FileList.json"));
    EXPECT_EQ(read("/server/Android/FileList.json.md5"), Digest::Of(read("/server/Android/FileList.json")) + "\n");
    // Goes through each listed pack twice: plain in the server's folder, where size and MD5 must
    // fit the list, and masked in the installed folder, where it must open with the key.
    for (const auto& [pack, about] : list.Members()) {
        const std::string plain = Files::ReadBytes(content.Folder + "/server/Android/" + pack);
        EXPECT_EQ(about["MD5"].Text(), Digest::Of(plain));
        EXPECT_EQ(about["size"].Integer(), static_cast<std::int64_t>(plain.size()));
        EXPECT_EQ(about["name"].Text(), pack);
        // Under its own name the pack must not lie in the installed folder, where only the hashed
        // name is used.
        EXPECT_FALSE(Files::Exists(content.PackFile(pack)));
        // The stream takes the mask off while reading, with the same number that the settings
        // above give as XORKey. A pack masked with another key wouldn't open.
        const auto opened = Pack::OpenLater(std::make_shared<XORFileStream>(content.PackFile(std::string(names[pack].Text())), 0x15a));
        // The opening moves on when FinishReads is called, so the test has to call it until the
        // result is there.
        while (!opened->IsDone())
            Pack::FinishReads();
        ASSERT_TRUE(opened->Result()) << pack;
        // The name comes from inside the pack, so it is right although the file is called
        // something else.
        EXPECT_EQ(opened->Result()->Name(), pack);
    }

    // Without IncludeAssetBundle, only the pack with the client's version is installed. The client downloads the others.
    content.Write("resources/ClientConfig.lua", config + "false}");
    ASSERT_TRUE(content.Pack()) << content.Messages;
    const Json installed = Json::Parse(read("/out/Android/FileList.json"));
    ASSERT_EQ(installed.Count(), 1u);
    // The entry is the same as in the run before, as the pack itself hasn't changed, only the
    // choice of what is installed.
    EXPECT_EQ(installed["lua_config_client.vantor3d"], list["lua_config_client.vantor3d"]);
    // Counting the files shows that the packs installed by the run before are gone and not just
    // missing from the list.
    EXPECT_EQ(Files::List(content.Out() + "/Android").size(), 4u);
    // Three packs, the list and its MD5.
    EXPECT_EQ(Files::List(content.Folder + "/server/Android").size(), 5u);

    // Without a folder for the server, all packs are installed, also if IncludeAssetBundle is false.
    content.Options = "";
    // Otherwise the packs that aren't installed would lie nowhere, and the client would have
    // nothing to download.
    ASSERT_TRUE(content.Pack()) << content.Messages;
    EXPECT_EQ(Json::Parse(read("/out/Android/FileList.json")).Count(), 3u);
}

// The folders and files that docs/making-a-game.md copies for another game, except for se, music and shader.
TEST(OmniPack, PacksWhatAnotherGameBeginsWith) {
    // These two files lie directly in the content folder, so the walk over the folders below
    // doesn't find them.
    std::vector<std::string> paths{"extra.json", "PkgCustomCfg.json"};
    const std::string root = SourceFolder + "/content/";
    // By default the walk doesn't enter folders that are links, and their files would silently be
    // left out.
    constexpr auto Links = std::filesystem::directory_options::follow_directory_symlink;
    for (const char* folder : {"resources", "parts", "screens", "finds", "ui", "server", "lua/Bridge", "lua/VantorEngine", "lua/Config"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root + folder, Links))
            if (entry.is_regular_file())
                paths.push_back(entry.path().string().substr(root.size()));
    PackedContent content(FilesOfTheGame(paths));
    // The constructor has packed already but returns nothing, so a second run is needed to learn
    // whether it succeeded. Its messages are shown if it didn't.
    EXPECT_TRUE(content.Pack()) << content.Messages;
}

TEST(OmniPack, SaysWhichPacksTheGameWaitsFor) {
    // Three of the folders that the game waits for are here, each with one small file. The message
    // must list only the rest, so the folders found here must not appear in the matched part.
    PackedContent content({{"resources/a.txt", ""}, {"shader/a.txt", ""}, {"lua/Config/string.en/Texts.json", "{}"}});
    EXPECT_THAT(content.Messages, HasSubstr("packs of se/, lua/Config/client/, lua/Config/normal/, lua/Config/proto/, lua/Config/ui/\n"));
    EXPECT_THAT(content.Messages, HasSubstr("in lua/Config/client/client.json.bytes"));
    // The word evaluation has the letters lua in its middle, and that is enough for the game to
    // treat the pack as one of scripts.
    content.Write("evaluation/a.txt", "");
    EXPECT_FALSE(content.Pack());
    EXPECT_THAT(content.Messages, HasSubstr("evaluation/a.txt: the game would take the pack evaluation for scripts"));
}

TEST(OmniPack, RefusesTablesThatTheClientCannotRead) {
    // Each row has a file below lua/Config/, its text and the problem to be told. Rows in the
    // messages count from 1, so for the ids 1, 2, 1 the repeated one is in row 3. An empty problem
    // means that the file must not be mentioned.
    const struct {
        const char *File, *Text, *Problem;
    } tables[] = {
        {"string.en/StringConfig_Hint.json", R"({"id": [1, 2], "string": ["One"]})", R"(column "string" has 1 rows, and "id" has 2)"},
        {"string.en/StringConfig_Item.json", R"({"id": [1, 2, 1], "string": ["a", "b", "c"]})",
         R"(column "id", row 3: there is a row 1 already)"},
        {"string.en/StringConfig_Task.json", R"({"id": [1, 2], "string": ["One", 2]})",
         R"(column "string", row 2: a text is expected, not 2)"},
        {"string.en/StringConfig_Unit.json", R"({"id": [1], "strnig": ["One"]})", R"(column "strnig" has to be "string")"},
        {"client/ABFileConfigHead.json", R"({"id": ["one"], "ab_name": ["heads"], "asset_name": ["Mole"]})",
         R"(column "id", row 1: a whole number)"},
        {"client/AudioConfig.json", R"({"id": [1, 1], "content": [[], [{"path": "Hatch", "volume": 100}]]})",
         R"(column "content", row 2: a list of clips)"},
        {"client/client.json.bytes", R"({"id": [1], "version": [1.0]})",
         R"(column "version", row 1: a version, such as "1.0.0", is expected, not 1.0)"},
        {"ui/UIPanelConfig.json", R"({"id": [1], "layer_name": ["Default"], "layer_order": ["low"]})",
         R"(column "layer_order", row 1: a whole number)"},
        {"ui/UIEmojiConfig.json", R"([{"Key": "[hi]", "X": 0, "Y": "0.5", "Size": 1}, {"Key": "[hi]", "X": 0, "Y": 0, "Size": 1}])",
         R"(column "Key", row 2: there is an emoji "[hi]" already)"},
        // The client can read these tables, or never tries to.
        {"string.de/StringConfig_Hint.json", R"({"id": [1, 2], "string": ["Eins", null], "note": [1, []]})", ""},
        {"normal/BadWords.json", R"({"id": [1, 1], "string": ["dummkopf", "stinker"]})", ""},
        {"normal/items.json", R"({"id": [1, 1, "x"], "price": []})", ""},
    };
    // The tables lie in one content folder and are packed once, so each of them has to be told
    // although others are wrong too.
    std::map<std::string, std::string> files;
    for (const auto& [file, text, problem] : tables)
        files["lua/Config/" + std::string(file)] = text;
    const PackedContent content(files);
    // For a table without a problem, folder and file name together are looked for. The German
    // StringConfig_Hint.json has the same name as the wrong English one and is told apart from it
    // only by its folder.
    for (const auto& [file, text, problem] : tables)
        if (*problem)
            EXPECT_THAT(content.Messages, HasSubstr("lua/Config/" + std::string(file) + ": " + problem));
        else
            EXPECT_THAT(content.Messages, testing::Not(HasSubstr(file)));
}

TEST(OmniPack, SaysWhatPlayersDoNotGetWithAnUpdate) {
    // Makes the client's version table: 0 gives the version "1.0.0", 1 gives "1.0.1".
    const auto version = [](int last) { return R"({"id": [1], "version": ["1.0.)" + std::to_string(last) + "\"]}"; };
    PackedContent content({{"lua/Config/client/client.json.bytes", version(0)}, {"resources/Ground.txt", "grass"}});
    // Packs with the given version and text and returns whether the notice appeared. The notice
    // alone must not make the packing fail, which is checked here as well.
    const auto isTold = [&](int last, const std::string& ground) {
        content.Write("lua/Config/client/client.json.bytes", version(last));
        content.Write("resources/Ground.txt", ground);
        EXPECT_TRUE(content.Pack()) << content.Messages;
        return content.Messages.find("resources/ isn't as in the last version") != std::string::npos;
    };
    EXPECT_FALSE(isTold(0, "moss")) << "no player has it yet";
    // The folder is compared with what the version before had when it was last packed. For 1.0.0
    // that was "moss", and not the "grass" of its first run.
    EXPECT_FALSE(isTold(1, "moss"));
    EXPECT_TRUE(isTold(1, "sand"));
    // Packing the same again must not make "sand" the new measure while the version stays 1.0.1.
    EXPECT_TRUE(isTold(1, "sand"));
    // Back at the text of 1.0.0, there is nothing left to tell.
    EXPECT_FALSE(isTold(1, "moss"));
    // The last run of 1.0.1 had "moss", so "sand" is a change for 1.0.2. The version after that
    // starts from "sand" and is quiet.
    EXPECT_TRUE(isTold(2, "sand"));
    EXPECT_FALSE(isTold(3, "sand"));
}

TEST(OmniPack, WarnsOfAVersionThatNoServersLetIn) {
    // 1.2.0 lies above the highest version 1.1.9 that the one server list lets in.
    PackedContent content({{"lua/Config/client/client.json.bytes", R"({"id": [1], "version": ["1.2.0"]})"},
                           {"server/old/server_list.json", R"({"version_min": "1.0.0", "version_max": "1.1.9"})"}});
    EXPECT_THAT(content.Messages,
                HasSubstr("no servers let the version 1.2.0 of lua/Config/client/client.json.bytes in: server/old/server_list.json"));
    // One list that lets the version in is enough, although the old one still doesn't. "1.2"
    // counts as 1.2.0, so the lowest version is let in itself, and null sets no upper end.
    content.Write("server/new/server_list.json", R"({"version_min": "1.2", "version_max": null})");
    EXPECT_TRUE(content.Pack());
    EXPECT_THAT(content.Messages, testing::Not(HasSubstr("1.2.0")));
}
