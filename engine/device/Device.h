#pragma once

#include <string>

enum class Platform { Android, IPhone, Windows, MacOs, WebGl };
enum class Reachability { None, Mobile, Local };  // Local: through a local-area network

// The device that the program says it runs on.
struct DeviceProfile {
    Platform Kind = Platform::Android;
    bool Is64Bit = true;
    bool IsEditor = false;

    std::string ApplicationId = "com.omni.client";
    std::string Version = "1.0.0";
    int VersionCode = 1;

    std::string Language;              // "English", "ChineseSimplified", "German", ...; empty: this system's
    int MemoryMegabytes = 4096;
    std::string GraphicsDevice = "Omni Graphics";
    std::string Model = "Omni Phone";
    int ApiLevel = 30;
    std::string Type = "Handheld";     // "Unknown", "Handheld", "Console" or "Desktop"
    std::string UniqueId;              // empty: this machine's own
    Reachability Network = Reachability::Local;

    std::string TrustedCertificate;    // a PEM file's path: servers may also show this certificate, or one signed with it

    int ScreenWidth = 1334;
    int ScreenHeight = 750;
    int ScreenRefreshRate = 60;
    float ScreenDpi = 326;             // 0: unknown
};

namespace Device {

const DeviceProfile& Profile();
void SetProfile(DeviceProfile profile);

// Reads a profile from JSON: an object whose members are named like the fields above; what it leaves out keeps its
// default. Throws std::runtime_error that names the file and the member.
DeviceProfile ReadProfile(const std::string& file);

bool IsReachable();
void SetReachability(Reachability network);

}  // namespace Device
