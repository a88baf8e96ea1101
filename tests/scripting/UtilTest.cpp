/*
 * Runs the Util functions that scripts use, mostly as pieces of Lua whose result comes back from
 * Run as text. An error in a script comes back as text too, so an expectation can look for part of
 * a message, and an empty result after a script of asserts means that they held. The state lasts
 * from one Run to the next within a test, so globals set by one are there for those after it.
 */
#include "client/framework/AppFacade.h"
#include "client/scripting/Util.h"
#include "engine/base/Files.h"
#include "engine/device/Device.h"
#include "engine/device/Folders.h"
#include "engine/device/OpenAddress.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/frame/WallClock.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Pack.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

namespace {

class UtilTest : public ScriptFixture {
protected:
    UtilTest() { Run("Util = VantorFramework.Util"); }
};

TEST_F(UtilTest, GivesScriptsTheseValues) {
    // Positive times show at most two units: 90061 s is 1 day, 1 h, 1 min and 1 s, so 01D01H. Zero
    // and negative ones take another form: -2147483648 s is 24855 days, 3 h, 14 min and 8 s below
    // zero. The format string gets a time of day, so 90125 s wraps at 86400 to 3725 s, which is
    // 01:02:05.
    const struct {
        // Int rounds halves to the even number: 2.5 gives 2, 3.5 gives 4, and with nil as 0, true
        // as 1 and the trimmed 12 the joined text is 240112. Float does so at two decimals, 0.125
        // to 0.12. EncryptBuff uses the low byte of its key: 0x61 xor 0xA5 is 196, and since -7
        // and 249 share that byte, the second call undoes the first.
        const char* Expression;
        std::string Result;
    } cases[] = {
        {"Util.VersionCompare('1.2', '1.2', 3)", "0"},
        {"Util.VersionCompare('1.2', '1.2.0', 3)", "-1"},
        {"Util.VersionCompare('1.10.0', '1.9.9', 3)", "1"},
        {"Util.VersionCompare('1.2.9', '1.2.0', 2)", "0"},
        {"Util.VersionCompare('2', '1', 0)", "0"},
        {"Util.VersionCompare('1.x', '1.2', 3)", "x"},
        {"Util.ConvertSecondToString(90061, false)", "01D01H"},
        {"Util.ConvertSecondToString(3725, false)", "01H02M"},
        {"Util.ConvertSecondToString(86400, false)", "01D00H"},
        {"Util.ConvertSecondToString(65, false)", "01M05S"},
        {"Util.ConvertSecondToString(59, false)", "59S"},
        {"Util.ConvertSecondToString(8658000, false)", "100D05H"},
        {"Util.ConvertSecondToString(0, false)", "00:00:00"},
        {"Util.ConvertSecondToString(-5, false)", "-00:00:05"},
        {"Util.ConvertSecondToString(-2147483648, false)", "-24855.03:14:08"},
        {"Util.ConvertSecondToFormatString('{0:HH:mm:ss} h', 90000 + 125)", "01:02:05 h"},
        {"Util.ConvertSecondToFormatString('{0:HH}', -5)", "calendar"},
        {"Util.Int(2.5) .. Util.Int(3.5) .. Util.Int(nil) .. Util.Int(true) .. Util.Int(' 12 ')", "240112"},
        {"Util.Int('1.5')", "1.5"},
        {"Util.Int(2^31)", "2147483648"},
        {"Util.Int({})", "table"},
        {"Util.Long(2^40)", "1099511627776"},
        {"string.format('%.4g %.4g %g', Util.Float(0.125), Util.Float(0.375), Util.Float('-1.5'))", "0.12 0.38 -1.5"},
        {"Util.Uid('a_b_c') .. Util.Uid('plain')", "cplain"},
        {"Util.GetFileExtName('a.tar.gz') .. '|' .. Util.GetFileExtName('a')", "gz|"},
        {"Util.IsAbsoluteHttpPath('https://a') and not Util.IsAbsoluteHttpPath('HTTP://a')", "True"},
        {"Util.md5('')", "d41d8cd98f00b204e9800998ecf8427e"},
        {"Util.EncryptBuff('ab', 0x1A5)[0] .. ' ' .. Util.EncryptBuff('', 1).Length", "196 0"},
        {"Util.EncryptBuff(Util.EncryptBuff('ab', -7), 249)[1]", "98"},
        {"#Util.OpenedAddresses", "1"},
        {"Util.New(1)", "invalid arguments to ctor method: VantorFramework.Util.New"},
        {"Util.Child(1, 2, 3)", "invalid arguments to method: VantorFramework.Util.Child"},
        {"Util.GetTime() == 1000 * os.time{year = 2024, month = 3, day = 9, hour = 15, min = 7, sec = 42}", "True"},
        {"tostring(Util.CallMethod('string', 'rep', 'ab', 2))", "nil"},  // there is no LuaManager yet
    };
    OpenAddress("https://example.org");
    Clock::SetFixedFrameTime(0.1);  // time only passes with frames, and none run in this test
    WallClock::StartAt("2024-03-09T15:07:42");
    for (const auto& [expression, result] : cases)
        EXPECT_THAT(Run(std::string("return ") + expression), testing::HasSubstr(result)) << expression;
}

TEST_F(UtilTest, CallsFunctionsOfTheScriptsByPath) {
    SceneObject::Create("GameManager");
    // Makes the managers, without which CallMethod gives nil, as the last row of the test above
    // shows.
    AppFacade::Instance().StartUp();
    Logged.clear();
    Run("Shop = {Sum = function(a, b, ...) return a + b, select('#', ...) end, Fail = function() error('torn') end}");
    // Results are counted from 0: r[0] is 1 + 2, and r[1] is the number of further arguments, 2,
    // so nils at the end are passed on.
    EXPECT_EQ(Run("local r = Util.CallMethod('Shop', 'Sum', 1, 2, nil, nil) return r[0] .. ' ' .. r[1]"), "3 2");
    EXPECT_EQ(Run("return tostring(Util.CallMethod('Shop', 'Missing'))"), "nil");
    EXPECT_TRUE(Logged.empty());
    EXPECT_EQ(Run("return tostring(Util.CallMethod('Shop', 'Fail'))"), "nil");
    // A missing function is passed over without an entry, a failing one is logged once; both give
    // nil.
    EXPECT_EQ(Logged.size(), 1u);
    EXPECT_EQ(Run("Util.ClearMemory()"), "");
}

TEST_F(UtilTest, FindsAndChangesObjects) {
    // The tree is a/b/c and a/d. Child follows a path from the object itself, so c isn't found
    // directly below a, while FindInChildren looks deeper but leaves out the start. Peer begins at
    // the parent: from d it reaches b/c, and for a, which has none, it raises an error. d is
    // inactive when the cameras below a are switched off, so its camera stays enabled.
    EXPECT_EQ(Run(R"(
        local deep = Util.GetOrCreateObjByPath('a/b/c')
        assert(Util.GetOrCreateObjByPath('a/b/c') == deep and Util.GetGameObjectNodePath(deep) == 'a/b/c')
        local a = SceneObject.Find('a')
        assert(Util.Child(a, 'b/c') == deep and Util.Child(a.Transform, 'c') == nil)
        local d = Util.GetOrCreateObjByPath('a/d')
        assert(Util.FindInChildren(a.Transform, 'c') == deep.Transform and Util.FindObjectInChildren(a.Transform, 'a') == nil)
        assert(Util.Peer(d, 'b/c') == deep and Util.Peer(d.Transform, 'x') == nil and not pcall(Util.Peer, a, 'b'))
        assert(Util.GetOrAddComponent('a/b', Camera) == Util.GetOrAddComponent(SceneObject.Find('b'), Camera))
        local gone = SceneObject.New()
        gone:DestroyNow()
        assert(Util.GetOrAddComponent(gone, Camera) == nil and Util.GetOrAddComponent(nil, Camera) == nil)
        Util.GetOrAddComponent(d, Camera)
        Util.GetOrAddComponent(a, BoxCollider)
        d:SetActive(false)
        Util.SetAllSubNodeComponentsState(a, false, Camera)
        assert(not a:GetComponentInChildren(Camera).Enabled and d:GetComponent(Camera).Enabled)
        Util.SetLayer(a, 5)
        assert(deep.Layer == 5 and d.Layer == 5)
        Util.SetLayer(nil, 5)
        Util.ClearChild(nil)
        assert(Util.GetGameObjectNodePath(nil) == '')

        local eye = Util.GetOrAddComponent('eye', Camera)
        assert(not Util.TouchObjectbyName(Vector2(667, 375), 'a'))
        Eye = eye
        a.Transform.Position = Vector3(0, 0, 5)
    )"),
              "");
    // The touch in the script came before a was moved to z = 5 and before the eye was the main
    // camera, and hit nothing; the same point now hits a's box. b was given no collider, and (1,
    // 1) lies far from the box.
    State->Find("Eye").As<Ref<Camera>>()->SetMain(true);
    EXPECT_EQ(Run("return Util.TouchObjectbyName(Vector2(667, 375), 'a')"), "True");
    EXPECT_EQ(Run("return Util.TouchObjectbyName(Vector2(667, 375), 'b')"), "False");
    EXPECT_EQ(Run("return Util.TouchObjectbyName(Vector2(1, 1), 'a')"), "False");
    EXPECT_EQ(Run("return Util.GetUICamera().Name"), "UICamera");
}

TEST_F(UtilTest, KnowsFoldersAndDevice) {
    const std::string data = Folders::Persistent() + "/omniprj/";
    EXPECT_EQ(Run("return Util.DataPath"), data);
    EXPECT_EQ(Run("return Util.GetRelativePath()"), "file:///" + data);
    EXPECT_EQ(Run("return Util.GetVersionCodeOrBuildNumber()"), "1");
    EXPECT_EQ(Run("return Util.CheckRuntimeFile()"), "0");
    EXPECT_EQ(Run("return tostring(Util.NetAvailable) .. tostring(Util.IsWifi)"), "truetrue");
    Device::SetReachability(Reachability::Mobile);
    EXPECT_EQ(Run("return tostring(Util.NetAvailable) .. tostring(Util.IsWifi)"), "truefalse");

    Files::MakeFolder(data + "inner");
    Files::Write(data + "plain", "a");
    Files::Write(data + "inner/kept.txt", "\xEF\xBB\xBFtext");
    // Files directly in the folder go, as plain does, but inner/kept.txt stays. A folder that
    // doesn't exist is no error.
    EXPECT_EQ(Run("Util.CheckAndDeleteAllFilesInDir(Util.DataPath) Util.CheckAndDeleteAllFilesInDir(Util.DataPath .. 'none')"), "");
    EXPECT_FALSE(Files::Exists(data + "plain"));
    EXPECT_EQ(Run("return Util.GetFileText(Util.DataPath .. 'inner/kept.txt')"), "text");
    EXPECT_THAT(Run("return Util.GetFileText(Util.DataPath .. 'none')"), testing::HasSubstr("none"));
    // The size is that of the file as it lies: 3 bytes of byte order mark and 4 of text, though
    // GetFileText drops the mark.
    EXPECT_EQ(Run("local digest, size = Util.md5file(Util.DataPath .. 'inner/kept.txt') return #digest .. ' ' .. size"), "32 7");
    EXPECT_EQ(Run("local digest, size = Util.md5file(Util.DataPath .. 'none') return digest .. size"), "0");

    // With these functions, scripts can only read files that were downloaded or shipped with the game, and only delete downloaded ones.
    const std::string secret = Folders::Persistent() + "/secret";
    Files::Write(secret, "a");
    // Each % becomes the path of the file just written, which lies beside the data folder, not in
    // it. It is tried both directly and by way of .. from the data folder.
    for (const char* call : {"GetFileText('%')", "md5file('%')", "CheckAndDeleteAllFilesInDir('%/..')",
                             "GetFileText(Util.DataPath .. '../secret')", "CheckAndDeleteAllFilesInDir(Util.DataPath .. '..')"})
        EXPECT_THAT(Run("return Util." + Replace(call, "%", secret)),
                    testing::AnyOf(testing::HasSubstr("no file of the game"), testing::HasSubstr("leads out")))
            << call;
    // Both delete calls aim at the folder that holds this file, so it would be gone if one of them
    // had worked.
    EXPECT_TRUE(Files::Exists(secret));

    Util::ListToJsonFile(std::vector<std::string>{"a", "b"}, data + "list.json");
    EXPECT_EQ(Json::Parse(Files::ReadText(data + "list.json")).Write(), R"(["a","b"])");
}

TEST_F(UtilTest, ReadsTextsOfPacks) {
    const PackedContent content({{"rules/Fight.txt", "return 1"}});
    Pack* const pack = Pack::Open(content.PackFile("rules.vantor3d"));
    ASSERT_TRUE(pack) << content.Messages;
    State->Globals().Set("pack", pack);
    // The third argument chooses by its type what is wanted: a string asks for the text, a table
    // for the bytes, and a number matches no method.
    EXPECT_EQ(Run("local found, text = Util.ReadAssetFromABFile(pack, 'Fight.txt', '') return tostring(found) .. text"), "truereturn 1");
    EXPECT_EQ(Run("local found, bytes = Util.ReadAssetFromABFile(pack, 'Fight.txt', {}) return bytes.Length"), "8");
    // Without the asset there are still two results; the second is nil for bytes and an empty text
    // otherwise, which joins to 2nil.
    EXPECT_EQ(Run("return select('#', Util.ReadAssetFromABFile(pack, 'None', {})) .. "
                  "tostring(select(2, Util.ReadAssetFromABFile(pack, 'None', {}))) .. "
                  "tostring(select(2, Util.ReadAssetFromABFile(pack, 'None', '')))"),
              "2nil");
    EXPECT_EQ(Run("Util.ReadAssetFromABFile(pack, 'None', 1)"), "invalid arguments to method: VantorFramework.Util.ReadAssetFromABFile");
}

}  // namespace
