/*
 * Checks how a screen size, an amount of memory and a system level turn into a drawing resolution,
 * a device level and render settings. The tests hand a made-up profile to Device, call DeviceTool,
 * and read the outcome back from Screen, RenderSettings and the log. The profile has to be in
 * place before DeviceTool is asked, because the device level is settled once in a process. Tables
 * of cases therefore run each row through InFreshProcess.
 */
#include "client/config/device/DeviceTool.h"

#include "engine/base/Errors.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/draw/RenderSettings.h"
#include "engine/object/Class.h"
#include "tests/FreshProcess.h"
#include "tests/Logged.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;

namespace {

// The defaults lie above the memory limits tested below, so a test about resolution can pass a
// size alone.
void SetDevice(int width, int height, int megabytes = 4096, int apiLevel = 30) {
    DeviceProfile profile;
    profile.ScreenWidth = width;
    profile.ScreenHeight = height;
    profile.MemoryMegabytes = megabytes;
    profile.ApiLevel = apiLevel;
    Device::SetProfile(profile);
}

}  // namespace

TEST(DeviceTool, ResolutionLevelsKeepTheShapeOfTheScreen) {
    // The sizes for level 2 agree with shrinking the screen until it just covers 1334 x 750 and
    // rounding up: 1920 x 1080 scales by 1334 / 1920 to 1334 x 750.375, hence 751, while 2340 x
    // 1080 is bound by its height and becomes 1625 x 750. A screen of 1280 x 720 is already
    // smaller and isn't enlarged.
    const struct {
        int Width, Height, Level, FittedWidth, FittedHeight;
    } cases[] = {{2340, 1080, 1, 1268, 585}, {2340, 1080, 2, 1625, 750}, {2340, 1080, 3, 2340, 1080}, {2340, 1080, 4, 2340, 1080},
                 {1920, 1080, 2, 1334, 751}, {1280, 720, 2, 1280, 720},  {2048, 1536, 2, 1334, 1001}};
    for (const auto& [width, height, level, fittedWidth, fittedHeight] : cases)
        InFreshProcess([&] {
            SetDevice(width, height);
            DeviceTool::ResolutionLevel(level);
            EXPECT_EQ(Screen::Width(), fittedWidth) << width << " level " << level;
            EXPECT_EQ(Screen::Height(), fittedHeight) << width << " level " << level;
            // The raw size stays that of the device after the drawing size has shrunk.
            EXPECT_EQ(DeviceTool::RawResolution().width, width);
        });
}

TEST(DeviceTool, MemoryAndSystemDecideTheLevelOfTheDevice) {
    ClassInfo::DescribeAll();
    // The memory limits are inclusive: 1024 is still Low and 2048 still Medium. System 19 gives
    // Low even with 8192 MB.
    const std::tuple<int, int, DeviceLevel> cases[] = {
        {1024, 30, DeviceLevel::Low},  {1025, 30, DeviceLevel::Medium}, {2048, 30, DeviceLevel::Medium},
        {2049, 30, DeviceLevel::High}, {8192, 19, DeviceLevel::Low},    {8192, 18, DeviceLevel::High}};
    for (const auto& [megabytes, apiLevel, level] : cases)
        InFreshProcess([&] {
            SetDevice(1920, 1080, megabytes, apiLevel);
            EXPECT_EQ(DeviceTool::MemoryLevel(), level) << megabytes << " MB, system " << apiLevel;
        });
    // The rows above ran in processes of their own, so the level is still open here. 2000 MB
    // settles it as Medium, and the later 9000 MB neither changes it nor logs again.
    Logged logged;
    SetDevice(1920, 1080, 2000);
    DeviceTool::MemoryLevel();
    SetDevice(1920, 1080, 9000);
    EXPECT_EQ(DeviceTool::MemoryLevel(), DeviceLevel::Medium) << "settled once";
    EXPECT_THAT(logged.Take(), ElementsAre("info: [DeviceTool]android version:30", "info: [DeviceTool]DeviceLevel:Medium, memory:2000"));
}

TEST(DeviceTool, AGraphicLevelSetsEverything) {
    SetDevice(2340, 1080);
    Logged logged;
    DeviceTool::KeepResolution();
    // Before a resolution has been set there is nothing to restore, so the call is silent.
    EXPECT_THAT(logged.Take(), ElementsAre());

    DeviceTool::ApplyGraphicLevel(2);
    EXPECT_EQ(Screen::Width(), 1625);
    EXPECT_EQ(RenderSettings::ShaderDetailLimit, 200);
    EXPECT_EQ(RenderSettings::TextureMipLimit, 0);
    // Graphic levels count the other way round from resolution levels: 0 gives the full width, 2
    // gives 1625 and 3 gives 1268, the widths of resolution levels 2 and 1.
    DeviceTool::ApplyGraphicLevel(3);
    EXPECT_EQ(Screen::Width(), 1268);
    EXPECT_EQ(RenderSettings::ShaderDetailLimit, 100);
    EXPECT_EQ(RenderSettings::TextureMipLimit, 1);
    DeviceTool::ApplyGraphicLevel(0);
    EXPECT_EQ(Screen::Width(), 2340);
    EXPECT_EQ(RenderSettings::ShaderDetailLimit, 100) << "the best level leaves it alone";
    // The levels just outside 0 to 3 throw before the resolution is touched.
    for (const int level : {-1, 4}) {
        EXPECT_THROW(DeviceTool::ApplyGraphicLevel(level), RangeError);
        EXPECT_EQ(Screen::Width(), 2340);
    }

    // DeviceTool remembers 1000 x 500, while the direct call to Screen changes the size behind its
    // back. KeepResolution steps in when both sides differ, as with 2000 x 900 below.
    DeviceTool::SetResolution(1000, 500);
    Screen::SetResolution(2000, 500);
    DeviceTool::KeepResolution();
    EXPECT_EQ(Screen::Width(), 2000) << "one equal side is enough";
    Screen::SetResolution(2000, 900);
    // Drops the lines logged so far, so that the check below sees those of KeepResolution alone.
    logged.Take();
    DeviceTool::KeepResolution();
    EXPECT_EQ(Screen::Width(), 1000);
    EXPECT_THAT(logged.Take(), ElementsAre("info: ResolutionScale:(1000.0, 500.0)"));

    // The argument is a level, not a number of samples: 2 gives none and 3 gives two.
    DeviceTool::SetAntiAliasing(2);
    DeviceTool::EnableAntiAliasing(true);
    EXPECT_EQ(RenderSettings::SampleCount, 0);
    DeviceTool::SetAntiAliasing(3);
    EXPECT_EQ(RenderSettings::SampleCount, 2);
    DeviceTool::EnableAntiAliasing(false);
    DeviceTool::SetAntiAliasing(7);
    EXPECT_EQ(RenderSettings::SampleCount, 0);
}

TEST(DeviceTool, FitsTheLevelToAResizedScreen) {
    SetDevice(2340, 1080);
    const auto size = [] { return std::pair(Screen::Width(), Screen::Height()); };
    // Graphic level 3 covers 1040 x 585. The unfolded 1600 x 1200 is bound by its width, 1040 /
    // 1600 = 0.65, which gives 1040 x 780.
    DeviceTool::ApplyGraphicLevel(3);
    EXPECT_EQ(size(), std::pair(1268, 585));
    Screen::Resize(1600, 1200);  // unfolded
    EXPECT_EQ(size(), std::pair(1040, 780));
    EXPECT_EQ(DeviceTool::RawResolution().width, 1600);
    Screen::Resize(640, 360);
    // 640 x 360 is below the size of the level, so it stays as it is, and KeepResolution doesn't
    // bring back the earlier 1040 x 780.
    DeviceTool::KeepResolution();
    EXPECT_EQ(size(), std::pair(640, 360));
}

using DeviceToolScript = ScriptFixture;

TEST_F(DeviceToolScript, ScriptsAskAndSet) {
    // On a screen of 1334 x 750 the width 1041 is that of the lowest resolution level: 585 / 750 =
    // 0.78, and 1334 * 0.78 = 1040.52, rounded up. The middle level would have kept 1334, so the
    // settings made before ApplyGraphicLevel count.
    EXPECT_EQ(Run(R"(
        DeviceTool.PowerSaveMode(true)
        DeviceTool.MaxResolutionLv = 3
        DeviceTool.ApplyGraphicLevel(2)
        local raw = DeviceTool.RawResolution
        return table.concat({raw.width, raw.height, DeviceTool.RealWidth, DeviceTool.MemoryLevel, DeviceTool.eAALevel,
                             DeviceTool.iOSGeneration, tostring(DeviceTool.IsLowAndroidLevel)}, ' '))"),
              "1334 750 1041 2 0 Unknown false");
}
