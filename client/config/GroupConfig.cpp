#include "client/config/GroupConfig.h"

#include "client/config/json/JsonMembers.h"
#include "client/config/VersionText.h"

namespace {

using Group = GroupConfig::Group;

Group ReadGroup(const Json& element) {
    Group group{JsonMembers::GetInteger(element, "id"), JsonMembers::FindText(element, "name"),
                JsonMembers::FindText(element, "version"), JsonMembers::FindText(element, "group"), {}};
    for (const Json& channel : JsonMembers::Get(element, "channels").Elements()) {
        const int id = JsonMembers::GetInteger(channel, "id");
        group.channels.insert_or_assign(id, Group::Channel{id, JsonMembers::GetTexts(channel, "urls")});
    }
    return group;
}

}  // namespace

bool GroupConfig::Load(const std::string& path) {
    groups.clear();
    return JsonMembers::ForEachInFile(path, [this](const Json& element) { groups.push_back(ReadGroup(element)); });
}

const Group* GroupConfig::FindGroup(std::string_view version, int channel) const {
    for (const Group& group : groups)
        if (CompareVersionTexts(version, group.version.value_or(""), 2) <= 0 && group.HasChannel(channel))
            return &group;
    return nullptr;
}
