#pragma once

#include <string>

template <class T> class Class;

enum class DeviceLevel : int { Low = 0, Medium = 1, High = 2 };
enum class AntiAliasingLevel : int { Low = 0, Medium = 1, High = 2 };

// The size of a screen in pixels, and its refresh rate in frames per second.
struct Resolution {
    int width = 0, height = 0, refreshRate = 0;

private:
    static const Class<Resolution> s_Class;
};

// What this phone can do, and how well the game is drawn on it.
class DeviceTool {
public:
    // Sets resolution, shader detail and texture quality at once: 0 is the best level, 3 the fastest. Level 0 leaves
    // the shader detail as it is. Throws RangeError for other levels.
    static void ApplyGraphicLevel(int level);

    // Sets the resolution by a level: 1040 x 585 pixels for 1, 1334 x 750 for 2, and 1920 x 1080 for 3 and 4. One side
    // is made longer to fit the shape of the screen. The result is never larger than the screen's own resolution.
    static void ResolutionLevel(int level);
    static void SetResolution(int width, int height);  // sets how many pixels the game draws
    static void KeepResolution();                      // sets the resolution again, if the system has changed it
    static inline int MaxResolutionLv = 4;             // the resolution level of the graphic level 0

    static void SetShaerLodLevel(int level);     // 100, 200 or 300; others change nothing. With 100, Mirror components do nothing
    static void SetTextureQuality(int quality);  // from 2 on, textures with mip maps have half their size
    static void SetAntiAliasing(int level);      // 3: on; 1 and 2: off; others change nothing
    static void EnableAntiAliasing(bool on);     // turns anti-aliasing off, or on again; only has an effect after SetAntiAliasing(3)
    static void PowerSaveMode(bool on);          // true: 30 frames a second, false: 60

    // Low up to 1 GB of memory, and on the oldest supported Android; Medium up to 2 GB; else High.
    static DeviceLevel MemoryLevel();
    static bool IsLowAndroidLevel();      // whether this is the oldest supported Android: MemoryLevel is Low then
    static AntiAliasingLevel eAALevel();  // what SetAntiAliasing has set
    static Resolution RelResolution();    // the present resolution
    static Resolution RawResolution();    // the screen's own resolution, as it was at the first call or the latest resize
    static std::string GPUName();
    static std::string DeviceModel();

private:
    static const Class<DeviceTool> s_Class;
};
