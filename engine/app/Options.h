#pragma once

#include "engine/device/Device.h"
#include "engine/input/InputTrace.h"

#include <cstdint>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class OptionError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// What `omni` was asked to do on its command line.
struct Options {
    std::string Content;                   // empty: the sample game
    std::string Data;                      // empty: the user's data folder
    std::string Install, Directory;        // folders that the game takes for the program's own and for its working directory
    bool Headless = false;
    double FrameTime = 0;                  // in seconds; 0: frames take their real time
    std::string Date;                      // "2024-03-09T15:07:42", local time; empty: the system's clock
    std::optional<std::uint64_t> Seed;
    int Frames = 0;                        // 0: until somebody quits
    std::optional<InputTrace> Input;
    std::optional<DeviceProfile> Device;
    std::string Script;
    std::string Accounts;                  // address of the server that logs players in as a platform would; empty: none does
    std::map<std::string, std::string> Detours;  // where web requests go instead of the "HOST:PORT" that is the key
    std::map<int, std::string> Pictures;   // screenshots to take: the PNG file by frame number
    std::string Classes, Members;          // `omni` writes class descriptions to these files and ends; Members also has what scripts see

    // Throws OptionError that names the option and what is wrong with it. The arguments begin with the program's path.
    // "-NAME:VALUE", and everything behind "--", is left to the game, which reads the process's arguments itself.
    static Options Parse(const std::vector<std::string>& arguments);
    // The same for main(): an error ends the program with status 2 and says why, --help with status 0. --seed may restart the program
    // (see TableOrder::KeepAddresses).
    static Options ParseOrExit(const std::vector<std::string>& arguments);
    static std::string_view Usage();
};
