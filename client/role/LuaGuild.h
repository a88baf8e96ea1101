#pragma once

#include "client/role/Guild.h"

#include <cstdint>
#include <string>

// The player's guild, as scripts see it: LuaHelper.GetMyGuild() returns it. What scripts set isn't sent to the server.
class LuaGuild {
public:
    explicit LuaGuild(Guild& guild) : m_Guild(guild) {}

    std::uint64_t Id() const { return m_Guild.id; }
    const std::string& Name() const { return m_Guild.name; }
    void SetName(const std::string& name) { m_Guild.name = name; }
    const std::string& GetDeclaration() const { return m_Guild.declaration; }
    void SetDeclaration(const std::string& text) { m_Guild.declaration = text; }
    std::int32_t GetJionLvlLimit() const { return m_Guild.joinlimit; }  // the level that a role needs to join
    void SetJoinLvlLimit(std::int32_t level) { m_Guild.joinlimit = level; }

    std::int64_t GetVar(std::uint32_t type, std::uint32_t id) const { return m_Guild.GetVars().GetVar(type, id); }
    std::int64_t GetValue(std::uint32_t id) const { return m_Guild.GetValues().GetValue(id); }
    void Clear() { m_Guild.Init(); }

private:
    static const Class<LuaGuild> s_Class;

    Guild& m_Guild;
};
