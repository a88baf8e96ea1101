// Reading the lists of builds, groups and servers that the file server publishes.
#include "client/config/GroupConfig.h"
#include "client/config/package/EnhancedPackageConfig.h"
#include "client/config/package/PackageConfig.h"
#include "client/config/ServerListConfig.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "tests/Logged.h"

#include <gmock/gmock.h>

using testing::Contains;
using testing::ElementsAre;
using testing::StartsWith;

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
    EXPECT_FALSE(config.Load(FileWith(R"([
        {"id": 1, "version": "1.3", "channels": [{"id": 7, "urls": ["old"]}, {"id": 7, "urls": ["new", "other"]}]},
        {"id": 2, "version": "1.9", "channels": null},
        {"id": 3, "version": "1.9", "channels": [{"id": 7, "urls": []}, {"id": 8, "urls": []}]},
        {"id": 4, "version": "2", "channels": [{"id": 7, "urls": []}]},
        {"id": 5, "channels": [{"id": 8, "urls": []}, {"id": 9, "urls": []}]}])")))
        << "the last one has no version";
    const struct {
        const char* Version;
        int Channel, Group;
    } cases[] = {{"1.2.7", 7, 1}, {"1.3.9", 7, 1}, {"1.4.0", 7, 3}, {"1.2", 8, 3}, {"1.10", 7, 4}, {"2", 7, 4},
                 {"2.1", 7, 0},   {"1.10", 8, 5},  {"", 7, 1},      {"x.4", 7, 1}, {"1.0", 9, 5}};
    for (const auto& [version, channel, id] : cases) {
        const auto* const group = config.FindGroup(version, channel);
        EXPECT_EQ(group ? group->id : 0, id) << version << " in " << channel;
    }
    EXPECT_THAT(config.FindGroup("1.0", 7)->channels.at(7).urls, ElementsAre("new", "other"));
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

// Most lists here have one faulty entry among sound ones, which still have to be read.
TEST(ServerFiles, AFaultCostsItsOwnEntryAtMostAndIsToldWithFileAndKey) {
    Logged log(Log::Level::Error);
    const struct {
        const char *Group, *Place;
        bool IsThere;
    } groups[] = {
        {"null", "list.json[1]", false},
        {"7", "list.json[1]", false},
        {R"({"version": "1"})", "list.json[1].channels", false},
        {R"({"version": "1", "channels": [7]})", "list.json[1].channels[0]", false},
        {R"({"version": "1", "channels": [{"id": null, "urls": []}]})", "list.json[1].channels[0].id", false},
        {R"({"version": "1", "channels": [{"urls": []}, {"id": "8", "urls": []}]})", "list.json[1].channels[0].id", true},
        {R"({"version": "1", "channels": [{"id": 8}]})", "list.json[1].channels[0].urls", true},
        {R"({"version": "1", "channels": [{"id": 8, "urls": [7, "a"]}]})", "list.json[1].channels[0].urls[0]", true},
        {R"({"version": null, "channels": [{"id": 8, "urls": []}]})", "list.json[1].version", true},
        {R"({"version": "x", "channels": [{"id": 8, "urls": []}]})", "list.json[1].version", true},
        {R"({"id": "x", "version": 1.0, "channels": [{"id": 8, "urls": []}]})", "list.json[1].id", true},
        {R"({"version": "1", "name": [], "channels": [{"id": 8, "urls": []}]})", "list.json[1].name", true},
    };
    const std::string sound = R"({"id": 1, "version": "1", "channels": [{"id": 7, "urls": []}]})";
    for (const auto& [group, place, isThere] : groups) {
        GroupConfig config;
        EXPECT_FALSE(config.Load(FileWith("[" + sound + ", " + group + ", " + Replace(sound, "7", "9") + "]"))) << group;
        EXPECT_THAT(log.Take(), Contains(StartsWith(std::string("error: ") + place + ": "))) << group;
        EXPECT_TRUE(config.FindGroup("1", 7) && config.FindGroup("1", 9)) << group;
        EXPECT_EQ(config.FindGroup("1", 8) != nullptr, isThere) << group;
    }

    const struct {
        const char *Member, *Place;
        std::size_t Count;  // of servers
    } servers[] = {
        {R"("name": 7)", "", 2},
        {R"("name": {})", ".name", 2},
        {R"("id": null)", ".id", 1},
        {R"("state": null)", ".state", 2},
        {R"("state": 9)", ".state", 2},
        {R"("urls_login": null)", ".urls_login", 1},
        {R"("urls_game": [" a:1 ", ""])", ".urls_game[1]", 2},
        {R"("urls_game": [7])", ".urls_game", 1},
    };
    ServerListConfig& list = ServerListConfig::Instance();
    const std::string start = R"({"id": 1, "name": 1, "version_min": "1", "version_max": "2", "servers": [)";
    const std::string server = R"({"id": 2, "name": "x", "state": 1, "urls_login": ["a:1"], "urls_game": ["a:1"]})";
    for (const auto& [member, place, count] : servers) {
        Json faulty = Json::Parse(server);
        const Json change = Json::Parse("{" + std::string(member) + "}");
        faulty.Set(change.Members()[0].Name, change.Members()[0].Value);
        EXPECT_EQ(list.Load(FileWith(start + faulty.Write() + ", " + server + "]}")), *place == 0) << member;
        if (*place)
            EXPECT_THAT(log.Take(), Contains(StartsWith("error: list.json.servers[0]" + std::string(place) + ": "))) << member;
        ASSERT_EQ(list.GetServerList().size(), count) << member;
        EXPECT_THAT(list.GetServerList()[0].urls_game, ElementsAre("a:1")) << member;
    }
    for (const char* limit : {"null", R"("x")", R"("1.x")", "[]"}) {
        EXPECT_FALSE(list.Load(FileWith(R"({"id": 1, "version_min": "1", "version_max": )" + std::string(limit) + R"(, "servers": []})")));
        EXPECT_THAT(log.Take(), ElementsAre(StartsWith("error: list.json.version_max: "))) << limit;
        EXPECT_TRUE(list.InVersion("3.0.0")) << limit;
        EXPECT_FALSE(list.IsLatestVersion("3.0.0") || list.ClientVersionNewThenServer("3.0.0")) << limit;
    }

    for (const char* product :
         {R"({"surl": null, "ids": ["com.omni.client"]})", R"({"surl": "x", "ids": null})", R"({"surl": 7, "ids": ["com.omni.client"]})"}) {
        EnhancedPackageConfig config;
        EXPECT_FALSE(config.Load(FileWith("[" + std::string(product) + R"(, {"surl": " goods ", "ids": ["com.omni.client"]}])")))
            << product;
        EXPECT_EQ(config.FindProductPackage()->productUrl, "goods") << product;
    }
    log.Take();
    for (const char* file : {"", "{", "null", "7", R"("x")"}) {
        EXPECT_FALSE(PackageConfig().Load(FileWith(file)) || EnhancedPackageConfig().Load(FileWith(file)) ||
                     GroupConfig().Load(FileWith(file)) || list.Load(FileWith(file)))
            << file;
        EXPECT_THAT(log.Take(), Contains(StartsWith("error: list.json: ")).Times(4)) << file;
    }
}
