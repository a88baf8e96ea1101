/*
 * Feeds the player and guild singletons with value syncs, vars and script calls, and checks what
 * the Lua handlers and getters make of them. The fixture's handlers print a line per call, and the
 * tests compare the lines Printed hands over, each of them once. Try covers the other direction,
 * from scripts to the objects. Both singletons carry state from step to step, so the order within
 * a test matters.
 */
#include "client/role/Player.h"

#include "client/net/messages/Packet.pb.h"
#include "client/role/Guild.h"
#include "client/role/LuaPlayer.h"
#include "engine/object/Class.h"
#include "engine/platform/RecordingService.h"
#include "tests/scripting/GameWithScripts.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PlayerTest : public GameWithScripts {
protected:
    // Source 13 makes the player's handler fail only after it has printed, so a test can see both
    // the call and what follows the failure. `try` is global because Try looks it up by name.
    PlayerTest()
        : GameWithScripts({{"Base/Game_C.lua", R"(
              local function note(name)
                  return function(of, ...)
                      print('> ' .. name .. ' ' .. table.concat({tostring(of.Id), ...}, ' '))
                  end
              end
              Player = {OnLogin = note 'login', OnLogout = note 'logout', OnRelease = note 'release'}
              function Player.OnValueChange(me, key, change, source)
                  note 'player' (me, key, change, source, 'now', me:GetValue(1), me:GetValue(2))
                  if source == 13 then error('unlucky') end
              end
              Guild = {OnValueChange = note 'guild'}
              Rpc = {OnCallScript = function(bytes) print('> called ' .. #bytes .. ' ' .. bytes:byte(1, -1)) end}
              Me = LuaHelper.GetMe()
              function try(code)
                  local ok, result = pcall(loadstring('return ' .. code))
                  print('> ' .. tostring(result))
              end)"}}) {
        Begin();
        Printed();
    }

    // An error comes back as its message, since pcall returns that in place of the result. Only
    // the last printed line counts.
    std::string Try(const std::string& code) {
        ScriptState::Current()->Globals().Get<ScriptFunction>("try")(code);
        const std::vector<std::string> printed = Printed();
        return printed.empty() ? "nothing" : printed.back();
    }

    template <class Sync>
    static Sync Totals(std::vector<std::pair<std::uint32_t, std::int64_t>> totals, std::optional<int> source = {}) {
        Sync sync;
        for (const auto& [key, value] : totals) {
            auto& entry = *sync.add_values();
            entry.set_key(key);
            entry.set_value(value);
        }
        if (source)
            sync.set_source(*source);
        return sync;
    }
    static void Sync(std::vector<std::pair<std::uint32_t, std::int64_t>> totals, std::optional<int> source = {}) {
        Player::Self().GetValues().OnValuesSync(Totals<Packet::PlayerValuesSync>(std::move(totals), source));
    }

    Player& Me = Player::Self();
};

}  // namespace

TEST_F(PlayerTest, ScriptsHearOfEachChangeAtOnceUnlessTheServerKeepsItQuiet) {
    Me.Id = 7;
    Sync({{1, 10}, {2, 0}}, -1);
    EXPECT_THAT(Printed(), IsEmpty());
    // Entries are totals and the handler gets the difference: 4 after 10 is -6. Key 2 stays 0 at
    // first, so nothing is printed. Each handler runs before the next entry is stored, hence "now
    // 4 0" before "now 4 5".
    Sync({{1, 4}, {2, 0}, {2, 5}, {2, 8}});
    EXPECT_THAT(Printed(), ElementsAre("player 7 1 -6 0 now 4 0", "player 7 2 5 0 now 4 5", "player 7 2 3 0 now 4 8"));
    Sync({{1, 5}, {2, 9}}, 13);  // the script's function fails, and is still called for the next change
    EXPECT_THAT(Printed(), ElementsAre("player 7 1 1 13 now 5 8", "player 7 2 1 13 now 5 9"));
    Sync({{5, 5}}, -1);
    Sync({{5, INT64_MIN}, {5, INT64_MAX}}, 1);  // differences that don't fit into 64 bits
    EXPECT_EQ(Printed().size(), 2u);

    Guild::Self().id = 3;
    Guild::Self().GetValues().OnValuesSync(Totals<Packet::GuildValuesSync>({{1, 2}, {1, 2}}, 4));
    EXPECT_THAT(Printed(), ElementsAre("guild 3 1 2 4"));
}

TEST_F(PlayerTest, ALoginBeginsWithEmptyStoresAndKeepsTheRest) {
    Me.Id = 7;
    Me.NickName = "Ann";
    Sync({{1, 10}}, -1);
    // The key packs two numbers, the first in the upper 32 bits: GetVar(1, 2) finds 12, while
    // GetVar(2, 1) gives 0.
    Me.GetVars().OnSync((1ull << 32) + 2, 12);
    Guild::Self().GetVars().OnSync(5, 15);
    Me.OnLogin();
    EXPECT_EQ(RecordingService::Of(PlatformService::CrashAgent()).Calls().back(), R"(SetUser["id:7 name:Ann"])");
    // The explicit length keeps the zero byte from ending the text. The script prints just the
    // first byte, as a call within a concatenation yields one value.
    Me.OnRemoteScriptCall(std::string_view("\0\xff", 2));
    Me.OnLogout();
    Me.Release();
    EXPECT_THAT(Printed(), ElementsAre("login 7", "called 2 0", "logout 7", "release 7"));
    EXPECT_EQ(Try("Me:GetVar(1, 2) .. Me:GetVar(2, 1) .. Me:GetValue(1)"), "12010");
    // Init empties the player's vars and values, which logout and release left filled; the name
    // and the guild's vars stay.
    Me.Init();
    EXPECT_EQ(Try("Me:GetVar(1, 2) .. Me:GetValue(1) .. Me.NickName .. LuaHelper.GetMyGuild():GetVar(0, 5)"), "00Ann15");
}

TEST_F(PlayerTest, ScriptsChangeTheirCopyOfThePlayerAndGuildBySettersOnly) {
    Guild::Self().name = "Moles";
    Guild::Self().GetVars().OnSync(5, 15);
    // This is 2^53 + 1, which a double can't hold, so scripts get the exact id only as text.
    Me.Id = 9007199254740993;
    // The cases run in order and build on each other. Setters return nothing, so `or` goes on to
    // the expression that reads the change. Once the guild id is 0 again, the guild's vars are
    // empty but its name remains.
    const std::pair<const char*, const char*> cases[] = {
        {"Me.IdText", "9007199254740993"},
        {"Me:GetMyGuild()", "nil"},
        {"Me:SetGuildId(9) or Me:GetMyGuild() == LuaHelper.GetMyGuild()", "true"},
        {"LuaHelper.GetMyGuild():GetVar(0, 5)", "15"},
        {"LuaHelper.GetMyGuild():SetName('Voles') or LuaHelper.GetMyGuild().Name", "Voles"},
        {"LuaHelper.GetMyGuild():SetDeclaration('Dig!') or LuaHelper.GetMyGuild().GetDeclaration", "Dig!"},
        {"LuaHelper.GetMyGuild():SetJoinLvlLimit(4) or LuaHelper.GetMyGuild():GetJionLvlLimit()", "4"},
        {"Me:SetGuildId(0) or Me:GetMyGuild()", "nil"},
        {"LuaHelper.GetMyGuild():GetVar(0, 5) .. LuaHelper.GetMyGuild().Name", "0Voles"},
        {"Me:SetNickName('Bea') or Me:SetRole(3) or Me:SetAutoGraph('Hi') or Me.NickName .. Me.Role .. Me.AutoGraph", "Bea3Hi"},
        {"LuaPlayer.New(VantorFramework.Player.Self).NickName", "Bea"},
        {"LuaPlayer.New()", "invalid arguments to ctor method: LuaPlayer.New"},
        {"LuaGuild.New(Me)", "invalid arguments to ctor method: LuaGuild.New"},
        {"pcall(function() Me.NickName = 'Cid' end)", "false"},
    };
    for (const auto& [code, result] : cases)
        EXPECT_EQ(Try(code), result) << code;
}
