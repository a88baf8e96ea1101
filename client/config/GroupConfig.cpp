/*
 * Reads the list of server groups and picks the one for a client's version and channel. Load keeps
 * the groups in the file's order, and FindGroup depends on that order.
 */
#include "client/config/GroupConfig.h"

#include "client/config/json/JsonMembers.h"
#include "client/config/VersionText.h"

namespace {

using Group = GroupConfig::Group;

constexpr int ComparedNumbers = 2;

Group ReadGroup(const JsonMembers& element) {
    Group group{element.FindInteger("id").value_or(0),
                element.FindText("name"),
                element.FindVersion("version", ComparedNumbers),
                element.FindText("group"),
                {}};
    element.ForEach("channels", [&](const JsonMembers& channel) {
        const int id = channel.GetInteger("id");
        // When an id comes twice in one group, the later channel's addresses win.
        group.channels.insert_or_assign(id, Group::Channel{id, channel.FindTexts("urls")});
    });
    return group;
}

}  // namespace

bool GroupConfig::Load(const std::string& path) {
    groups.clear();
    return JsonMembers::ForEachInFile(path, [this](const JsonMembers& element) { groups.push_back(ReadGroup(element)); });
}

// The first group that fits wins, not the one with the closest limit: with groups for 2.0 and then
// 1.5, client 1.4 gets the former. Client 1.5.9 still fits 1.5. The pointer is valid until the
// next Load or Clear.
const Group* GroupConfig::FindGroup(std::string_view version, int channel) const {
    const Group* unlimited = nullptr;
    for (const Group& group : groups) {
        if (!group.HasChannel(channel))
            continue;
        if (group.version && CompareVersionTexts(version, *group.version, ComparedNumbers) <= 0)
            return &group;
        // Only remembered for now, since a later group with a version may still fit.
        if (!group.version && !unlimited)
            unlimited = &group;
    }
    return unlimited;
}
