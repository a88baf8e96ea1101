#include "engine/device/Device.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/Screen.h"

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <openssl/evp.h>
#include <span>
#include <stdexcept>
#include <string_view>
#include <utility>
#include <variant>

namespace Device {
namespace {

using Field = std::variant<bool DeviceProfile::*, int DeviceProfile::*, float DeviceProfile::*, std::string DeviceProfile::*,
                           Platform DeviceProfile::*, Reachability DeviceProfile::*>;

const std::pair<std::string_view, Field> Fields[] = {
    {"Kind", &DeviceProfile::Kind},
    {"Is64Bit", &DeviceProfile::Is64Bit},
    {"IsEditor", &DeviceProfile::IsEditor},
    {"ApplicationId", &DeviceProfile::ApplicationId},
    {"Version", &DeviceProfile::Version},
    {"VersionCode", &DeviceProfile::VersionCode},
    {"Language", &DeviceProfile::Language},
    {"MemoryMegabytes", &DeviceProfile::MemoryMegabytes},
    {"GraphicsDevice", &DeviceProfile::GraphicsDevice},
    {"Model", &DeviceProfile::Model},
    {"ApiLevel", &DeviceProfile::ApiLevel},
    {"Type", &DeviceProfile::Type},
    {"UniqueId", &DeviceProfile::UniqueId},
    {"Network", &DeviceProfile::Network},
    {"TrustedCertificate", &DeviceProfile::TrustedCertificate},
    {"ScreenWidth", &DeviceProfile::ScreenWidth},
    {"ScreenHeight", &DeviceProfile::ScreenHeight},
    {"ScreenRefreshRate", &DeviceProfile::ScreenRefreshRate},
    {"ScreenDpi", &DeviceProfile::ScreenDpi},
};

constexpr std::string_view PlatformNames[] = {"Android", "IPhone", "Windows", "MacOs", "WebGl"};
constexpr std::string_view ReachabilityNames[] = {"None", "Mobile", "Local"};

// Turns a JSON value into the type of the field that it is for. Throws an exception whose text says what was expected.
struct Value {
    const Json& Source;

    void To(bool& field) const { field = Source.Bool(); }
    void To(std::string& field) const { field = Source.Text(); }

    void To(int& field) const {
        const std::int64_t value = Source.Integer();
        if (value < 0 || value > std::numeric_limits<int>::max())
            throw std::runtime_error("must not be negative or larger than 2147483647");
        field = static_cast<int>(value);
    }

    void To(float& field) const {
        if (Source.Real() < 0)
            throw std::runtime_error("must not be negative");
        field = static_cast<float>(Source.Real());
    }

    void To(Platform& field) const { field = static_cast<Platform>(IndexIn(PlatformNames)); }
    void To(Reachability& field) const { field = static_cast<Reachability>(IndexIn(ReachabilityNames)); }

    int IndexIn(std::span<const std::string_view> names) const {
        const auto name = std::find(names.begin(), names.end(), Source.Text());
        if (name != names.end())
            return static_cast<int>(name - names.begin());
        std::string expected;
        for (const std::string_view each : names)
            expected.append(expected.empty() ? "" : ", ").append(each);
        throw std::runtime_error("must be one of " + expected);
    }
};

// Returns an Id that is the same in every run on one machine, but doesn't reveal the machine's own Id.
std::string MachineId() {
    std::string machine;
    try {
        machine = Files::ReadText("/etc/machine-id");
    } catch (const FileError&) {
        // All machines without this file have the same Id.
    }
    machine += "omni";
    unsigned char digest[EVP_MAX_MD_SIZE];
    EVP_Digest(machine.data(), machine.size(), digest, nullptr, EVP_sha256(), nullptr);
    std::string id(32, '0');
    for (int i = 0; i < 16; ++i)
        std::snprintf(id.data() + 2 * i, 3, "%02x", digest[i]);
    return id;
}

// Returns the name of the locale's language: "ChineseTraditional" for "zh_TW.UTF-8". Languages that aren't listed count as "English".
std::string SystemLanguage() {
    static constexpr std::pair<std::string_view, std::string_view> names[] = {
        {"zh_TW", "ChineseTraditional"},
        {"zh_HK", "ChineseTraditional"},
        {"zh_MO", "ChineseTraditional"},
        {"zh", "ChineseSimplified"},
        {"ar", "Arabic"},
        {"cs", "Czech"},
        {"da", "Danish"},
        {"de", "German"},
        {"el", "Greek"},
        {"es", "Spanish"},
        {"fi", "Finnish"},
        {"fr", "French"},
        {"he", "Hebrew"},
        {"hu", "Hungarian"},
        {"id", "Indonesian"},
        {"it", "Italian"},
        {"ja", "Japanese"},
        {"ko", "Korean"},
        {"nl", "Dutch"},
        {"pl", "Polish"},
        {"pt", "Portuguese"},
        {"ro", "Romanian"},
        {"ru", "Russian"},
        {"sv", "Swedish"},
        {"th", "Thai"},
        {"tr", "Turkish"},
        {"uk", "Ukrainian"},
        {"vi", "Vietnamese"}};
    for (const char* const setting : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* const value = std::getenv(setting);
        if (!value || !*value)
            continue;
        const std::string_view locale = value;
        for (const auto& [start, name] : names)
            if (locale.starts_with(start) &&
                (locale.size() == start.size() || !std::isalpha(static_cast<unsigned char>(locale[start.size()]))))
                return std::string(name);
        break;
    }
    return "English";
}

DeviceProfile Completed(DeviceProfile profile) {
    if (profile.UniqueId.empty())
        profile.UniqueId = MachineId();
    if (profile.Language.empty())
        profile.Language = SystemLanguage();
    return profile;
}

DeviceProfile& Current() {
    static DeviceProfile profile = Completed({});
    return profile;
}

}  // namespace

const DeviceProfile& Profile() { return Current(); }

void SetProfile(DeviceProfile profile) { Current() = Completed(std::move(profile)); }

DeviceProfile ReadProfile(const std::string& file) {
    DeviceProfile profile;
    std::string member;
    try {
        const Json json = Json::Parse(Files::ReadBytes(file));
        if (!json.IsObject())
            throw std::runtime_error("is not a JSON object");
        for (const auto& [name, value] : json.Members()) {
            member = " " + name;
            const auto field = std::find_if(std::begin(Fields), std::end(Fields), [&](const auto& entry) { return entry.first == name; });
            if (field == std::end(Fields))
                throw std::runtime_error("is not known");
            std::visit([&](auto target) { Value{value}.To(profile.*target); }, field->second);
            if (!Screen::IsPossible(profile.ScreenWidth) || !Screen::IsPossible(profile.ScreenHeight))
                throw std::runtime_error("is no size that a screen can have");
        }
    } catch (const FileError&) {
        throw;
    } catch (const std::exception& error) {
        throw std::runtime_error("Device profile " + file + ":" + member + " " + error.what());
    }
    return profile;
}

bool IsReachable() { return Current().Network != Reachability::None; }

void SetReachability(Reachability network) { Current().Network = network; }

}  // namespace Device
