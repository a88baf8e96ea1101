#pragma once

#include "client/role/SyncedValues.h"
#include "client/role/SyncedVars.h"
#include "engine/script/Event.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class LuaPlayer;
template <class T> class Class;

// The player, as the servers describe them. Scripts read this by LuaHelper.GetMe(). The same object serves every login. Its values and
// vars are emptied when a login begins.
class Player : public std::enable_shared_from_this<Player> {
public:
    static Player& Self();

    // The role: the player's character on this server.
    std::uint64_t Id = 0;
    std::uint32_t Role = 0;     // its class
    std::string NickName;
    std::string AutoGraph;      // its signature line
    std::uint64_t GuildId = 0;  // 0 without a guild. Only scripts set it

    // The account.
    std::uint64_t Accid = 0;
    std::string Accname;

    const std::shared_ptr<LuaPlayer>& GetLua() const { return _lua_player; }
    // Called for each change of a value, after the scripts' function Player.OnValueChange(player, key, change, source). Neither is called
    // when the source is negative.
    Event<std::uint32_t /*key*/, std::int64_t /*change*/, std::int32_t /*source*/> OnValueChanged;
    SyncedValues& GetValues() { return _player_values; }
    SyncedVars& GetVars() { return _player_vars; }

    void Init();  // empties the values and vars; called when a login begins

    // Each tells the scripts: Player.OnLogin(player), Player.OnLogout(player), Player.OnRelease(player).
    void OnLogin();
    void OnLogout();
    void Release();
    // Calls the scripts' function Rpc.OnCallScript with bytes that the server's scripts have sent.
    void OnRemoteScriptCall(std::string_view bytes);

private:
    static const Class<Player> s_Class;

    Player();

    std::shared_ptr<LuaPlayer> _lua_player;
    SyncedValues _player_values;
    SyncedVars _player_vars;
};
