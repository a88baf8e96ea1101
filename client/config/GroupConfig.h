#pragma once

#include "engine/base/OrderedMap.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Which group of game servers serves a client: the file server's "group.json".
//
//     [{"id": 1, "name": "meadow", "version": "1.5", "group": "meadow",
//       "channels": [{"id": 51001, "urls": ["https://example.org/get-the-game"]}]}]
class GroupConfig {
public:
    struct Group {
        struct Channel {
            int id = 0;
            std::vector<std::string> urls;  // web pages where players get a newer client; only the first one is used
        };

        int id = 0;
        std::optional<std::string> name;     // part of the web address that LaunchManager::CheckFunctionState asks
        std::optional<std::string> version;  // the highest client version that the group serves; only its first two numbers count
        std::optional<std::string> group;    // the file server's folder with the group's files
        OrderedMap<int, Channel> channels;   // by id

        bool HasChannel(int channel) const { return channels.contains(channel); }
    };

    // Returns false when something in the file is wrong or missing; only "name" and "group" may be left out. Each fault is logged, and
    // everything that can be used is loaded.
    bool Load(const std::string& path);
    void Clear() { groups.clear(); }

    // The first group that serves this version and has the channel, or null. Groups without a version come after all others.
    const Group* FindGroup(std::string_view version, int channel) const;

private:
    std::vector<Group> groups;
};
