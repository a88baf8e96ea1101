#pragma once

#include <string>

template <class T> class Class;

enum class DeviceLevel : int { Low = 0, Medium = 1, High = 2 };
enum class AntiAliasingLevel : int { Low = 0, Medium = 1, High = 2 };

// In pixels, and pictures a second.
struct Resolution {
    int width = 0, height = 0, refreshRate = 0;

private:
    static const Class<Resolution> s_Class;
};

// What this phone can do, and how well the game is drawn on it.
class DeviceTool {
public:
    // All of it at once: 0 is the best, 3 the fastest. Throws RangeError for other levels.
    static void ApplyGraphicLevel(int level);

    // 1 to 4: as many pixels as the level allows in the shape of this screen, never more than it has.
    static void ResolutionLevel(int level);
    static void SetResolution(int width, int height);
    static void KeepResolution();  // again, if the system has changed it meanwhile
    static inline int MaxResolutionLv = 4;

    static void SetShaerLodLevel(int level);    // 100, 200 or 300; others change nothing
    static void SetTextureQuality(int quality); // from 2 on: pictures of half the size
    static void SetAntiAliasing(int level);     // 1, 2 or 3; others change nothing
    static void EnableAntiAliasing(bool on);    // off and on again, where the level has any
    static void PowerSaveMode(bool on);

    static DeviceLevel MemoryLevel();           // settled on the first call
    static bool IsLowAndroidLevel();            // too old a system for more than the lowest level
    static AntiAliasingLevel eAALevel();
    static Resolution RelResolution();          // now
    static Resolution RawResolution();          // that of the screen itself, when it was first asked for or resized
    static std::string GPUName();
    static std::string DeviceModel();

private:
    static const Class<DeviceTool> s_Class;
};
