/*
 * Runs the check of all packs on a build that contains the cases it has to tell apart, and
 * compares the lines that it logs. The test first builds the packs, damages one and links their
 * folder to a place beside the data folder; then the component works by itself while four frames
 * run. At the end, the same component gets a file and a folder that it has to refuse.
 */
#include "client/assets/packs/TestLoadAllAssetBundle.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <filesystem>

using testing::Contains;
using testing::HasSubstr;

TEST(TestLoadAllAssetBundle, TriesEverythingThatABuildHas) {
    FrameLoop loop;
    const PackedContent content({
        {"paint.cn/Red.lua", "return Material {Shader = 'UI/Default'}"},
        {"paint.en/Red.lua", "return Material {Shader = 'UI/Default'}"},
        {"doors/Door.lua", "return Object 'Door' {LocalPosition = {1, 2, 3}, Image {Material = 'paint/Red'}}"},
        {"gates/Gate.lua", "return Object 'Gate' {Image {Material = 'paint.en/Red'}}"},
        {"broken/Red.lua", "return Material {Shader = 'UI/Default'}"},
        {"inns/Inn.lua", "return Object 'Inn' {Image {Material = 'taverns/Ale'}}"},  // inns and taverns need each other
        {"inns/Beds.lua", "return Material {Shader = 'UI/Default'}"},
        {"taverns/Tavern.lua", "return Object 'Tavern' {Image {Material = 'inns/Beds'}}"},
        {"taverns/Ale.lua", "return Material {Shader = 'UI/Default'}"},
        {"scenes/Town.lua", "return {Object 'Well'}"},
        {"scenes/Moon.lua", "return {Object 'Crater'}"},
    });
    // The pack was built properly and is now overwritten with plain text, so it exists under its
    // name but can't be loaded.
    Files::Write(content.PackFile("broken.vantor3d"), "nothing");
    std::filesystem::create_directory_symlink(content.Out(), content.Folder + "/AssetBundles");
    Folders::SetData(content.Folder + "/Assets");
    Files::MakeFolder(Folders::Data());
    // Town is listed in another letter case and is still found, Moon is in the build but not in
    // this table, and Bridge is in the table but not in the build.
    Files::Write(Folders::Data() + "/scenes.json", R"({"id": [1, 2], "scene_name": ["Bridge", "TOWN"]})");
    // This pack is open before the check starts, and its objects are still expected to be tried
    // like the others.
    ASSERT_TRUE(Pack::Open(content.PackFile("doors.vantor3d"))) << content.Messages;

    const Logged log;
    auto* const check = SceneObject::Create("Check")->AddComponent<TestLoadAllAssetBundle>();
    check->scene_config = "Assets/scenes.json";
    loop.Run(4);

    for (const char* line :
         {"info: 开始加载资源doors.vantor3d的所有资源", "warning: 实例化资源:Door成功", "warning: 实例化资源:Gate成功",
          "info: 【资源包gates.vantor3d】引用了非CN的变体资源paint.vantor3d.en",
          "info: 移除相同的变体资源：paint.vantor3d.en另一个变体资源：paint.vantor3d.cn",
          "error: 【加载AssetBundle】broken.vantor3d加载失败", "info: 开始加载场景 2：TOWN",
          "error: 在场景配置SceneInfo.json中未找到场景:moon", "info: 已经加载出来资源：town.vantor3d"})
        EXPECT_THAT(log.Lines, Contains(line));
    // Door names paint without a variant, so only Gate, which names paint.en, may be reported.
    EXPECT_THAT(log.Lines, testing::Not(Contains(HasSubstr("doors.vantor3d】引用了非CN"))));
    EXPECT_THAT(log.Lines, testing::Not(Contains(HasSubstr("isn't there"))));
    EXPECT_TRUE(Scenes::IsLoaded("TOWN"));
    // These are Door, Gate, Inn and Tavern. The objects of the scenes aren't among the children.
    ASSERT_EQ(check->GetSceneObject().ChildCount(), 4);
    EXPECT_EQ(check->GetTransform().Child(0)->Position(), (Vector3{1, 2, 3}));

    // Reading this device would never come to an end.
    check->scene_config = "/dev/zero";
    EXPECT_THROW(check->LoadSceneConfig(), FileAccessDenied);

    // Without a folder of packs, the check throws an error, after it has closed all open packs.
    Folders::SetData(content.Folder + "/Nowhere");
    TestLoadAllAssetBundle::assetBundlePath = check->GetAssetsBundlePath();
    EXPECT_THROW(check->CheckLoadAllABIsNormal(), std::exception);
    EXPECT_THAT(Pack::All(), testing::IsEmpty());
}
