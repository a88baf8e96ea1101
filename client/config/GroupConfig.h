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
            std::vector<std::string> urls;  // where a newer client is to be had
        };

        int id = 0;
        std::optional<std::string> name;     // in the addresses of function switches
        std::optional<std::string> version;  // the highest that it serves, by its first two numbers
        std::optional<std::string> group;    // the folder with its files
        OrderedMap<int, Channel> channels;   // by id

        bool HasChannel(int channel) const { return channels.contains(channel); }
    };

    // False, with error lines, when something in the file can't be used. Everything else is there.
    bool Load(const std::string& path);
    void Clear() { groups.clear(); }

    // The first group that serves this version and has the channel, or null. Groups without a version come after all others.
    const Group* FindGroup(std::string_view version, int channel) const;

private:
    std::vector<Group> groups;
};
