#pragma once

#include <string>

template <class T> class Class;

enum class DeviceLevel : int { Low = 0, Medium = 1, High = 2 };
enum class AntiAliasingLevel : int { Low = 0, Medium = 1, High = 2 };

// In pixels, and frames per second.
struct Resolution {
    int width = 0, height = 0, refreshRate = 0;

private:
    static const Class<Resolution> s_Class;
};

// What this phone can do, and how well the game is drawn on it.
class DeviceTool {
public:
    // Sets resolution, shader detail and texture quality at once: 0 is the best level, 3 the fastest. Throws RangeError for other levels.
    static void ApplyGraphicLevel(int level);

    // Sets the resolution by a level from 1 to 4: as many pixels as the level allows, in the shape of this screen, but no more than it
    // has.
    static void ResolutionLevel(int level);
    static void SetResolution(int width, int height);
    static void KeepResolution();  // sets the resolution again, if the system has changed it
    static inline int MaxResolutionLv = 4;

    static void SetShaerLodLevel(int level);    // 100, 200 or 300; others change nothing
    static void SetTextureQuality(int quality); // from 2 on, textures have half their size
    static void SetAntiAliasing(int level);     // 1, 2 or 3; others change nothing
    static void EnableAntiAliasing(bool on);    // switches it off or on again, if the level of SetAntiAliasing has any
    static void PowerSaveMode(bool on);

    static DeviceLevel MemoryLevel();           // worked out at the first call, from the memory and the system's version
    static bool IsLowAndroidLevel();            // whether the system is too old for more than the lowest level
    static AntiAliasingLevel eAALevel();
    static Resolution RelResolution();          // the present resolution
    static Resolution RawResolution();          // the screen's own resolution, as it was at the first call or the latest resize
    static std::string GPUName();
    static std::string DeviceModel();

private:
    static const Class<DeviceTool> s_Class;
};
