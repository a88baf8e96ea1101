// What the file server says of builds, groups and servers.
#include "client/config/GroupConfig.h"
#include "client/config/package/EnhancedPackageConfig.h"
#include "client/config/package/PackageConfig.h"
#include "client/config/ServerListConfig.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "tests/Logged.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::string FileWith(const std::string& text) {
    const std::string path = Folders::Persistent() + "/list.json";
    Files::Write(path, text);
    return path;
}

}  // namespace

// The device's build is com.omni.client, version code 1.
TEST(PackageLists, PreferTheEntryForThisVeryBuild) {
    const struct {
        const char* Packages[3];  // of the groups 1 to 3
        int Group;                // 0: none
    } cases[] = {
        {{R"(["other"])", R"(["com.omni.client", "com.omni.client"])", R"(["com.omni.client"])"}, 2},
        {{R"(["com.omni.client"])", "[]", R"(["com.omni.client@1"])"}, 3},
        {{R"(["com.omni.client@2"])", R"(["COM.omni.client"])", R"(["com.omni.client@1.0"])"}, 0},
    };
    for (const auto& [packages, group] : cases) {
        std::string plain = "[", products = R"([{"ids": ["com.omni.client@1"], "sURL": "x"})";
        for (int i = 0; i < 3; ++i) {
            const std::string number = std::to_string(i + 1);
            plain += (i ? ", " : "") + (R"({"id": )" + number + R"(, "packages": )") + packages[i] + "}";
            products += R"(, {"surl": ")" + number + R"(", "ids": )" + packages[i] + "}";
        }
        PackageConfig config;
        EXPECT_TRUE(config.Load(FileWith(plain + "]")));
        const auto* const found = config.FindPackage("com.omni.client");
        EXPECT_EQ(found ? found->id : 0, group) << plain;

        EnhancedPackageConfig enhanced;
        EXPECT_TRUE(enhanced.Load(FileWith(products + "]")));
        const auto* const product = enhanced.FindProductPackage();
        EXPECT_EQ(product ? product->productUrl : "0", std::to_string(group)) << products;
    }
}

TEST(GroupList, FindsTheFirstThatServesTheVersionAndTheChannel) {
    GroupConfig config;
    EXPECT_TRUE(config.Load(FileWith(R"([
        {"id": 1, "version": "1.3", "channels": [{"id": 7, "urls": ["old"]}, {"id": 7, "urls": ["new", "other"]}]},
        {"id": 2, "version": "1.9", "channels": null},
        {"id": 3, "version": "1.9", "channels": [{"id": 7, "urls": []}, {"id": 8, "urls": []}]},
        {"id": 4, "version": "2", "channels": [{"id": 7, "urls": []}]},
        {"id": 5, "channels": [{"id": 9, "urls": []}]}])")));
    const struct {
        const char* Version;
        int Channel, Group;
    } cases[] = {{"1.2.7", 7, 1}, {"1.3.9", 7, 1}, {"1.4.0", 7, 3}, {"1.2", 8, 3}, {"1.10", 7, 4}, {"2", 7, 4},
                 {"2.1", 7, 0},   {"1.10", 8, 0},  {"", 7, 1},      {"x.4", 7, 1}, {"1.0", 9, 0}};
    for (const auto& [version, channel, id] : cases) {
        const auto* const group = config.FindGroup(version, channel);
        EXPECT_EQ(group ? group->id : 0, id) << version << " in " << channel;
    }
    EXPECT_THAT(config.FindGroup("1.0", 7)->channels.at(7).urls, testing::ElementsAre("new", "other"));
}

TEST(ServerList, TellsServersAndVersions) {
    ServerListConfig& list = ServerListConfig::Instance();
    EXPECT_EQ(list.GetPatchServerUrl(), "");
    ASSERT_TRUE(list.Load(FileWith(R"({"id": 1, "name": null, "version_min": "1.2.0", "version_max": "1.10.3", "servers": [
        {"id": 1, "name": "Brook", "state": 5, "urls_login": ["a:1"], "urls_game": ["b:2", "c:3"]},
        {"id": 1, "name": "Other", "state": 2, "urls_login": [], "urls_game": []},
        {"id": 2, "state": 1, "urls_login": [], "urls_game": []}]})")));
    EXPECT_EQ(list.GetServerNameByID(1), "Brook");
    EXPECT_EQ(list.GetServerNameByID(2), std::nullopt);
    EXPECT_EQ(list.GetServerNameByID(3), "Error");
    EXPECT_EQ(list.GetServerState(1), 5);
    EXPECT_EQ(list.GetServerState(3), 0);
    EXPECT_EQ(list.GetServerList().size(), 3u);

    const struct {
        const char* Version;
        bool IsIn, IsLatest, IsNewer;
    } cases[] = {
        {"1.2.0", true, false, false},   {"1.1.9", false, false, false}, {"1.2", false, false, false}, {"1.9.9", true, false, false},
        {"1.10.3.7", true, true, false}, {"1.10.4", false, true, true},  {"", false, false, false},
    };
    for (const auto& [version, isIn, isLatest, isNewer] : cases) {
        EXPECT_EQ(list.InVersion(version), isIn) << version;
        EXPECT_EQ(list.IsLatestVersion(version), isLatest) << version;
        EXPECT_EQ(list.ClientVersionNewThenServer(version), isNewer) << version;
    }
}

TEST(ServerFiles, WhatCannotBeUsedIsToldAndEndsTheReading) {
    Logged log(Log::Level::Error);
    const auto expectError = [&](bool isLoaded, const std::string& text) {
        EXPECT_FALSE(isLoaded) << text;
        EXPECT_THAT(log.Take(), Contains(HasSubstr("error: "))) << text;
    };
    const std::string group = R"({"id": 1, "version": "1", "channels": [{"id": 7, "urls": []}]})";
    for (const char* broken : {"null", "7", R"({"version": "1", "channels": []})", R"({"id": "x", "channels": []})", R"({"id": null, "channels": []})",
                               R"({"id": 1})", R"({"id": 1, "name": [], "channels": []})", R"({"id": 1, "channels": [7]})",
                               R"({"id": 1, "channels": [{"id": 7}]})", R"({"id": 1, "channels": [{"id": 7, "urls": [7]}]})"}) {
        GroupConfig config;
        expectError(config.Load(FileWith("[" + group + ", " + broken + ", " + group + "]")), broken);
        EXPECT_TRUE(config.FindGroup("1", 7)) << "what stands before it is there";
    }
    for (const char* file : {"", "{", "{}", "null", "7"}) {
        expectError(PackageConfig().Load(FileWith(file)), file);
        expectError(EnhancedPackageConfig().Load(FileWith(file)), file);
        expectError(GroupConfig().Load(FileWith(file)), file);
        expectError(ServerListConfig::Instance().Load(FileWith(file)), file);
    }
    const std::string start = R"({"id": 1, "name": "", "version_min": "1", "version_max": "2", "servers": [)";
    const std::string server = R"({"id": 1, "state": 1, "urls_login": [], "urls_game": []})";
    expectError(ServerListConfig::Instance().Load(FileWith(start + server + R"(, {"id": 2, "state": 1, "urls_login": []}]})")), "no urls_game");
    EXPECT_EQ(ServerListConfig::Instance().GetServerList().size(), 1u);
    expectError(ServerListConfig::Instance().Load(FileWith(R"({"id": 1, "name": "", "version_min": 1})")), "a number");
    EXPECT_THAT(ServerListConfig::Instance().GetServerList(), IsEmpty());
}
