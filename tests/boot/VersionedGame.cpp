/*
 * Builds the files of a game from a version text, so that two calls give games that differ just
 * where the version is written. Tests pack such games, update from one to the other and read the
 * version back. The files without it, such as the stone, stay the same and show whether unchanged
 * packs are left alone.
 */
#include "tests/boot/VersionedGame.h"

#include "tests/boot/StartScreens.h"

// The version is pasted into JSON and Lua without escaping, so it must not contain quotes or
// backslashes. 1.0.2 gives {"id": [1], "version": ["1.0.2"]}.
std::map<std::string, std::string> VersionedGame(const std::string& version) {
    // A table with an id column but no rows.
    const std::string empty = R"({"id": []})";
    return {
        {"extra.json", "{}"},
        {"resources/ClientConfig.lua", "return ClientConfig {IncludeAssetBundle = true}"},
        {"resources/Scenes_Login.lua", "return {Object 'Login'}"},
        {"resources/UIPrefab/UI_ResUpdate_Panel.lua", "return Object 'Update screen' {RectTransform}"},
        {"resources/UIPrefab/UI_MessageBox_Local.lua", StartScreens().at("resources/UIPrefab/UI_MessageBox_Local.lua")},
        {"shader/Plain.lua", "return Material {Shader = 'UI/Default'}"},
        {"se/Click.lua", "return Object 'Click'"},
        {"lua/Config/client/client.json.bytes", R"({"id": [1], "version": [")" + version + R"("]})"},
        {"lua/Config/client/words.json", R"({"id": [1], "word": [")" + version + R"("]})"},
        {"lua/Config/client/ABFileConfigHead.json", empty},
        {"lua/Config/client/ABFileConfigIcon.json", empty},
        {"lua/Config/client/ABFileConfigSkill.json", empty},
        {"lua/Config/client/ABFileConfigUI.json", empty},
        {"lua/Config/normal/BadWords.json", empty},
        {"lua/Config/normal/CodeRanges.json", empty},
        {"lua/Config/proto/none.json", empty},
        {"lua/Config/ui/none.json", empty},
        {"lua/Config/string.en/none.json", empty},
        {"lua/Main.lua", "return '" + version + "'"},
        {"signs/Sign.lua", "return Object 'Sign' {RectTransform, Text {Text = '" + version + "'}}"},
        {"stones/Stone.lua", "return Object 'Stone'"},
    };
}
