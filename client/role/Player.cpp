/*
 * Keeps the one player object and passes its events on to the scripts, with the LuaPlayer as the
 * first argument; only a remote script call carries nothing but its bytes.
 */
#include "client/role/Player.h"

#include "client/role/LuaPlayer.h"
#include "client/scripting/Util.h"
#include "engine/base/Format.h"
#include "engine/object/Class.h"
#include "engine/platform/PlatformService.h"

Player& Player::Self() {
    static const std::shared_ptr<Player> self(new Player);
    return *self;
}

// Making the LuaPlayer calls Guild::Self(), so the guild is built first. The guild's constructor
// must therefore never ask for Player::Self().
Player::Player()
    : _lua_player(std::make_shared<LuaPlayer>(*this)), _player_values([this](std::uint32_t key, std::int64_t change, std::int32_t source) {
          Util::CallMethod("Player", "OnValueChange", _lua_player, key, change, source);
          OnValueChanged(key, change, source);
      }) {}

void Player::Init() {
    _player_values.Init();
    _player_vars.Init();
}

void Player::OnLogin() {
    Util::CallMethod("Player", "OnLogin", _lua_player);
    // Comes after the scripts' OnLogin, so a nickname that they set there is the one reported,
    // such as "id:7 name:Ann".
    PlatformService::CrashAgent().Call("SetUser", {Format("id:{0} name:{1}", Id, NickName)});
}

void Player::OnLogout() { Util::CallMethod("Player", "OnLogout", _lua_player); }
void Player::Release() { Util::CallMethod("Player", "OnRelease", _lua_player); }
void Player::OnRemoteScriptCall(std::string_view bytes) { Util::CallMethod("Rpc", "OnCallScript", bytes); }

// Not "Player": that is the scripts' own table.
const Class<Player> Player::s_Class("VantorFramework.Player", [](Builder<Player>& c) { c.Property("Self", [] { return &Self(); }); });
