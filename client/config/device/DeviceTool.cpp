/*
 * Turns a graphic level into a drawing size, a shader detail limit and a texture limit, and gives
 * scripts access to these settings and to facts about the device. A resolution level is fitted to
 * the shape of the raw screen size, passed on as the target size, and then handed to
 * DynamicResolution as its upper limit. The target size, the raw size and the last level are
 * shared state of the whole program. When the screen is resized, the raw size is read anew and the
 * last level is applied again.
 */
#include "client/config/device/DeviceTool.h"

#include "client/config/device/DynamicResolution.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/object/Class.h"

#include <cmath>
#include <iterator>
#include <optional>

namespace {

// Indexed by the resolution level minus 1, so both arrays need the same length. Levels 3 and 4
// differ only in what ApplyGraphicLevel derives from them.
constexpr int ResolutionWidths[] = {1040, 1334, 1920, 1920};
constexpr int ResolutionHeights[] = {585, 750, 1080, 1080};

constexpr int OldestAndroid = 19;

// Empty until the first call of RawResolution, and again after each resize.
std::optional<Resolution> s_RawResolution;
// A side below 1 means that there is no target, and KeepResolution then does nothing.
int s_TargetWidth = 0, s_TargetHeight = 0;
std::optional<int> s_ResolutionLevel;  // that was chosen last
std::optional<DeviceLevel> s_DeviceLevel;
AntiAliasingLevel s_AntiAliasingLevel = AntiAliasingLevel::Low;

std::string SizeText(int width, int height) { return ToText(Vector2{static_cast<float>(width), static_cast<float>(height)}); }

// Called when the screen's size has changed: applies the same resolution level to the new size.
void FollowScreen() {
    // Both resets have to come before ResolutionLevel: it would otherwise fit the level to the old
    // screen size, and without a chosen level KeepResolution could bring back a target meant for
    // the old screen.
    s_RawResolution.reset();
    s_TargetWidth = s_TargetHeight = 0;
    if (s_ResolutionLevel)
        DeviceTool::ResolutionLevel(*s_ResolutionLevel);
}

}  // namespace

// With MaxResolutionLv at 4, graphic level 1 gives resolution level 3, shader detail 300 and
// texture quality 0. Level 3 gives 1, 100 and 2. For level 0, the shader detail would be 400,
// which SetShaerLodLevel ignores, and the texture quality -1, which counts as full size.
void DeviceTool::ApplyGraphicLevel(int level) {
    // The subtraction is done in 64 bits because an extreme level from a script could overflow an
    // int.
    const int resolution = static_cast<int>(std::int64_t(MaxResolutionLv) - level);
    // Comes first, so that a wrong level leaves shader detail and textures as they were.
    ResolutionLevel(resolution);  // throws when there is no such level
    SetShaerLodLevel(resolution * 100);
    // Little memory overrides the level: such a device gets the smaller textures even at the best
    // graphic level.
    SetTextureQuality(MemoryLevel() == DeviceLevel::Low ? 2 : level - 1);
}

// Keeps the table's size on one side and stretches the other. On a screen of 2000 x 1000, level 2
// starts as 1334 x 750 and becomes 1500 x 750. Level 3 would become 2160 x 1080, which is more
// than the screen has, so the raw size is used.
void DeviceTool::ResolutionLevel(int level) {
    Log::Info("ResolutionScale:" + ToText(level));
    // The raw size has to be known before SetResolution changes the screen; read afterwards, it
    // would be the reduced size.
    const Resolution raw = RawResolution();
    if (level < 1 || level > std::ssize(ResolutionWidths))
        throw RangeError("There is no resolution level " + ToText(level) + ".");
    // Stored only after the check, so that FollowScreen can't repeat a level that throws.
    s_ResolutionLevel = level;
    const float rawWidth = static_cast<float>(raw.width), rawHeight = static_cast<float>(raw.height);
    float width = static_cast<float>(ResolutionWidths[level - 1]), height = static_cast<float>(ResolutionHeights[level - 1]);
    const float screenAspect = rawWidth / rawHeight, aspect = width / height;
    if (aspect < screenAspect)
        width = screenAspect * height;
    else if (aspect > screenAspect)
        height = width / screenAspect;
    // Takes over both sides together, which keeps the shape of the screen.
    if (width >= rawWidth || height >= rawHeight) {
        width = rawWidth;
        height = rawHeight;
    }
    // Rounds up: level 2 on a screen of 2048 x 1536 gives a height of 1000.5, which becomes 1001.
    const int wholeWidth = static_cast<int>(std::ceil(width)), wholeHeight = static_cast<int>(std::ceil(height));
    SetResolution(wholeWidth, wholeHeight);
    // Also resets the steps that DynamicResolution has taken so far, so each call starts again
    // from the full size of the level.
    DynamicResolution::SetMaxSize(wholeWidth, wholeHeight);
}

// DynamicResolution calls this directly for its steps, since going through ResolutionLevel would
// replace its upper limit. The target is stored even if KeepResolution finds nothing to change.
void DeviceTool::SetResolution(int width, int height) {
    s_TargetWidth = width;
    s_TargetHeight = height;
    Screen::OnResized(FollowScreen);
    Log::Info("Resolution:" + ToText(width) + "," + ToText(height));
    KeepResolution();
}

void DeviceTool::KeepResolution() {
    if (s_TargetWidth < 1 || s_TargetHeight < 1)
        return;
    // One equal side counts as unchanged: a request for 1920 x 1080 does nothing on a screen of 2340 x 1080.
    if (const Resolution now = RelResolution(); now.width == s_TargetWidth || now.height == s_TargetHeight)
        return;
    Log::Info("ResolutionScale:" + SizeText(s_TargetWidth, s_TargetHeight));
    Screen::SetResolution(s_TargetWidth, s_TargetHeight);
}

void DeviceTool::SetShaerLodLevel(int level) {
    if (level == 100 || level == 200 || level == 300)
        RenderSettings::ShaderDetailLimit = level;
    Log::Info("[SetShaerLodLevel]" + ToText(RenderSettings::ShaderDetailLimit));
}

// Only two results exist: -1, 0 and 1 give full size, 2 and more give the limit 1.
void DeviceTool::SetTextureQuality(int quality) {
    RenderSettings::TextureMipLimit = quality >= 2 ? 1 : 0;
    Log::Info("[SetTextureQuality]" + ToText(RenderSettings::TextureMipLimit));
}

void DeviceTool::SetAntiAliasing(int level) {
    if (level >= 1 && level <= 3) {
        // Levels count from 1, the enum from 0: level 2 becomes Medium, which has no samples, just
        // like Low.
        s_AntiAliasingLevel = static_cast<AntiAliasingLevel>(level - 1);
        RenderSettings::SampleCount = s_AntiAliasingLevel == AntiAliasingLevel::High ? 2 : 0;
    }
    Log::Info("[SetAntiAliasing]" + ToText(RenderSettings::SampleCount));
}

// Leaves the stored level alone, which is how a later call with true knows that there is something
// to turn on again.
void DeviceTool::EnableAntiAliasing(bool on) {
    if (s_AntiAliasingLevel == AntiAliasingLevel::High)
        RenderSettings::SampleCount = on ? 2 : 0;
    Log::Info("[EnableAntiAliasing]" + ToText(RenderSettings::SampleCount));
}

void DeviceTool::PowerSaveMode(bool on) {
    Clock::SetTargetFrameRate(on ? 30 : 60);
    Log::Info("[PowerSaveMode]" + ToText(Clock::TargetFrameRate()));
}

// Worked out once and then kept. The limits belong to the lower level: 1024 MB is still Low and
// 2048 MB still Medium, while 3000 MB is High.
DeviceLevel DeviceTool::MemoryLevel() {
    if (s_DeviceLevel)
        return *s_DeviceLevel;
    const int megabytes = Device::Profile().MemoryMegabytes;
    DeviceLevel level = DeviceLevel::Low;
    if (!IsLowAndroidLevel() && megabytes > 1024)
        level = megabytes > 2048 ? DeviceLevel::High : DeviceLevel::Medium;
    Log::Info("[DeviceTool]DeviceLevel:" + ToText(level) + ", memory:" + ToText(megabytes));
    s_DeviceLevel = level;
    return level;
}

bool DeviceTool::IsLowAndroidLevel() {
    if (Device::Profile().Kind != Platform::Android)
        return false;
    const int version = Device::Profile().ApiLevel;
    Log::Info("[DeviceTool]android version:" + ToText(version));
    // Tests for exactly this API level; any other version is judged by its memory.
    return version == OldestAndroid;
}

AntiAliasingLevel DeviceTool::eAALevel() { return s_AntiAliasingLevel; }

Resolution DeviceTool::RelResolution() {
    Resolution now{Screen::Width(), Screen::Height(), Screen::RefreshRate()};
    if (Device::Profile().IsEditor) {
        // In the editor, the game's picture is only a part of the screen.
        const std::vector<Camera*> cameras = Camera::All();
        // Prefers the main camera, then the first one found. Without a camera, the size of the
        // whole screen stays.
        const Camera* const camera = Camera::Main() ? Camera::Main() : cameras.empty() ? nullptr : cameras.front();
        if (camera) {
            // Viewport coordinates run from 0 to 1, so this is the top right corner of the
            // picture. Its position in pixels serves as width and height.
            const Vector3 corner = camera->ViewportToScreenPoint({1, 1, 1});
            now.width = static_cast<int>(corner.x);
            now.height = static_cast<int>(corner.y);
        }
    }
    return now;
}

// Keeps the first reading, because RelResolution reports the reduced size once a lower resolution
// is set. FollowScreen is registered here too, so that the kept value is dropped on a resize.
Resolution DeviceTool::RawResolution() {
    if (!s_RawResolution) {
        Screen::OnResized(FollowScreen);
        s_RawResolution = RelResolution();
        Log::Info("RawResolution:" + SizeText(s_RawResolution->width, s_RawResolution->height));
    }
    return *s_RawResolution;
}

std::string DeviceTool::GPUName() { return Device::Profile().GraphicsDevice; }
std::string DeviceTool::DeviceModel() { return Device::Profile().Model; }

const Class<DeviceTool> DeviceTool::s_Class("DeviceTool", [](Builder<DeviceTool>& c) {
    c.New<>();
    c.Function("ApplyGraphicLevel", &DeviceTool::ApplyGraphicLevel);
    c.Function("ResolutionLevel", &DeviceTool::ResolutionLevel);
    c.Function("SetResolution", &DeviceTool::SetResolution);
    c.Function("KeepResolution", &DeviceTool::KeepResolution);
    c.Function("SetShaerLodLevel", &DeviceTool::SetShaerLodLevel);
    c.Function("SetTextureQuality", &DeviceTool::SetTextureQuality);
    c.Function("SetAntiAliasing", &DeviceTool::SetAntiAliasing);
    c.Function("EnableAntiAliasing", &DeviceTool::EnableAntiAliasing);
    c.Function("PowerSaveMode", &DeviceTool::PowerSaveMode);
    // ApplyGraphicLevel reads this at each call. With a value of 3, graphic level 0 would give
    // resolution level 3, and graphic level 3 would throw.
    c.Variable("MaxResolutionLv", &MaxResolutionLv);
    c.Property("MemoryLevel", &DeviceTool::MemoryLevel);
    c.Property("IsLowAndroidLevel", &DeviceTool::IsLowAndroidLevel);
    c.Property("RelResolution", &DeviceTool::RelResolution);
    c.Property("RawResolution", &DeviceTool::RawResolution);
    c.Property("RealWidth", [] { return RelResolution().width; });    // the width of RelResolution
    c.Property("RealHeight", [] { return RelResolution().height; });  // the height of RelResolution
    c.Property("eAALevel", &DeviceTool::eAALevel);
    c.Property("GPUName", &DeviceTool::GPUName);
    c.Property("DeviceModel", &DeviceTool::DeviceModel);
    c.Property("iOSGeneration", [] { return std::string("Unknown"); });  // always "Unknown"
});

const Class<Resolution> Resolution::s_Class("Resolution", [](Builder<Resolution>& c) {
    c.Variable("width", &Resolution::width);
    c.Variable("height", &Resolution::height);
    c.Variable("refreshRate", &Resolution::refreshRate);
});

namespace {

const Class<DeviceLevel> s_DeviceLevelClass("DeviceLevel");
const Class<AntiAliasingLevel> s_AntiAliasingLevelClass("AntiAliasingLevel");

}  // namespace
