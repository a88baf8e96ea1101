/*
 * Plays the login server and the game server on one kind of connection. OnMessage checks a message
 * against the session, looks up the manner that the rules want for it, and passes it to Obey, at
 * once or after a delay, which lets Refuse or Answer reply. A login yields a token, the token
 * opens a Talk in the account, and the messages about roles then work on that account. The Talk
 * belongs to the account and not to the connection; its Link says which connection holds it at
 * present. New accounts and changed roles go through World::Change, so that they can be kept.
 */
#include "tools/omni-server/Game.h"

#include "tools/omni-server/Passwords.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <stdexcept>
#include <utility>

using namespace Packet;

namespace {

// How long one place in the login queue takes: a manner with Queue 3 lets the player wait three
// seconds.
constexpr Time TurnInQueue = std::chrono::seconds(1);
// With this account name, the password field holds what the platform finds its user by.
constexpr std::string_view PlatformAccount = "undefined";
constexpr int SealField = 15;   // a field of tokens that clients don't know, but have to send back all the same

enum PlayerValue : uint32_t { Balance = 1, Level = 5, Power = 6, VipLevel = 17 };

// An id that the enum lacks goes by its number, so it can still be logged and have a rule, such as
// "game/9999".
std::string NameOf(uint16_t id) { return ID_IsValid(id) ? ID_Name(ID(id)) : std::to_string(id); }

// TokenFor and IsGenuine both take the text from here. After a change of it, tokens that clients
// still hold are refused.
std::string SignatureOf(const std::string& account) { return "signed for " + account; }

Token TokenFor(const std::string& name, const World::Account& account, const LoginReq& request) {
    Token token;
    token.set_signature(SignatureOf(name));
    token.set_accid(account.Id);
    token.set_zone(request.zone());
    token.set_platform(request.platform());
    token.set_accname(name);
    token.mutable_unknown_fields()->AddVarint(SealField, account.Id);
    return token;
}

// Exactly one unknown field must come back, so a client that drops fields it doesn't know is
// refused.
bool IsGenuine(const Token& token) {
    const auto& others = token.unknown_fields();
    return token.signature() == SignatureOf(token.accname()) && others.field_count() == 1 && others.field(0).number() == SealField;
}

// Throws before a handler has changed anything, since Answer reads the request first and then
// calls the handler.
template <class Request> Request Read(const Message& message) {
    Request request;
    if (!request.ParseFromString(message.Body))
        throw std::runtime_error("its " + NameOf(message.Id) + " makes no sense");
    return request;
}

template <class Reply> std::string Failure(typename Reply::ErrorCode code) {
    Reply reply;
    reply.set_errcode(code);
    return reply.SerializeAsString();
}

}  // namespace

World::World(PlatformAccounts& platform, Rules& orders)
    : Platform(platform),
      Orders(orders),
      m_Start(uint64_t(std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count())) {}

// The date counts as UTC, whatever the machine's time zone: "2024-03-09T15:07:42" becomes
// 1709996862.
void World::StartAt(const std::string& date) {
    tm parts{};
    const char* const end = strptime(date.c_str(), "%Y-%m-%dT%H:%M:%S", &parts);
    // strptime returns the place where it stopped, so a rest such as a final "Z" is refused too.
    if (!end || *end)
        throw std::runtime_error("not a date like 2024-03-09T15:07:42: " + date);
    m_Start = uint64_t(timegm(&parts));
}

// The connections' clock is taken to be zero at m_Start. Fractions are dropped: 2.9 seconds after
// 1709996862 it is 1709996864.
uint64_t World::SecondsSince1970(Time now) const {
    return m_Start + uint64_t(std::chrono::duration_cast<std::chrono::seconds>(now).count());
}

// The session stays in the account without a link, ready to be resumed. Otherwise Link would point
// to a destroyed connection.
GameConnection::~GameConnection() {
    if (IsPlaying())
        Playing().Link = nullptr;
}

void GameConnection::OnMessage(const Message& message) {
    const bool isAtTheDoor = message.Id == LOGIN_REQ || message.Id == LOGIN_ACTIVATE_REQ || message.Id == TOKEN_LOGIN_REQ;
    if (!isAtTheDoor) {
        if (!IsPlaying())
            return;
        // The confirmation counts even when the message is a repeat, so this comes before the
        // check of the number.
        Forget(message.Confirmed);
        // The cast lets the numbers wrap: after 65535 comes 0, where a plain int would be 65536
        // and match nothing.
        if (message.Number != uint16_t(Playing().Heard + 1))
            return;
    }
    const Manner order = m_World.Orders.Find("game/" + NameOf(message.Id));
    // A Cut of 0 loses the message itself. It isn't noted as heard, so a player who resumes the
    // session can send it again under the same number. With any other Cut, Obey still replies
    // before it closes.
    const bool isLost = order.Cut == 0u;
    std::fprintf(stderr, "%.3f GAME %s %d number=%d%s\n", double(Now().count()) / 1e9, NameOf(message.Id).c_str(), message.Id,
                 message.Number, isLost ? " lost" : "");
    if (isLost) {
        if (IsPlaying())
            Playing().Link = nullptr;
        return Close();
    }
    (isAtTheDoor ? m_Heard : Playing().Heard) = message.Number;
    // The message already counts as heard, so in a session a repeat of it is dropped as well.
    if (order.Mute)
        return;
    if (order.Delay == Time(0))
        return Obey(message, order);
    // The message and its manner are copied, as the references may be stale when the delay ends.
    After(order.Delay, [=, this] {
        // Meanwhile the client may have gone, or another connection may have taken the session.
        // The handlers for players dereference m_Account, so they need a session that is still
        // linked here.
        if (isAtTheDoor ? !m_HasGone : IsPlaying())
            Obey(message, order);
    });
}

void GameConnection::Obey(const Message& message, const Manner& order) {
    if (order.Answer || order.IsNonsense)
        Refuse(message, order);
    else
        Answer(message, order);
    if (!order.Cut)
        return;
    // Asked anew after the reply, which may have been a logout: m_Account is null then, and
    // Playing() would dereference it.
    if (IsPlaying())
        Playing().Link = nullptr;
    Close();
}

// Answers with the code that the rules want, or with a malformed message. The id of a reply follows that of its request, and replies with
// a code have it in their first field. Replies to script calls and pings keep the id, and have no code: the player is logged out instead,
// with the code as reason.
void GameConnection::Refuse(const Message& message, const Manner& order) {
    const bool isRequest = message.Id != SCRIPTCALL_NTF && message.Id != CLIENT_PING;
    // LogoutNtf merely carries the bytes here. Code 3 becomes 08 03, which any reply with its code
    // in field 1 can read.
    LogoutNtf code;
    code.mutable_unknown_fields()->AddVarint(1, uint64_t(order.Answer.value_or(0)));
    // 0xff announces a further byte of a varint, and none follows, so protobuf can't parse it.
    const std::string body = order.IsNonsense ? "\xff" : code.SerializeAsString();
    if (!isRequest && !order.IsNonsense) {
        // Has to come before LogOut, because Tell takes its numbers from the session.
        Tell(LOGOUT_NTF, body);
        return LogOut();
    }
    const auto id = uint16_t(isRequest ? message.Id + 1 : message.Id);
    // Before the login there is no session in which TellSurely could store the message.
    if (IsPlaying())
        TellSurely(id, body);
    else
        Tell(id, body);
}

// Ids without a case get no reply. Apart from the three messages at the door, a message gets here
// only with a session, and its handler relies on that.
void GameConnection::Answer(const Message& message, const Manner& order) {
    switch (message.Id) {
    case LOGIN_REQ: return LogIn(Read<LoginReq>(message));
    case LOGIN_ACTIVATE_REQ: return Activate(Read<LoginActivateReq>(message));
    case TOKEN_LOGIN_REQ: return LetIn(message, Read<TokenLoginReq>(message), order);
    case CLIENT_PING: return Tell(CLIENT_PING);
    case QUEUEINFO_REQ: return TellPlaceInQueue();
    case LOGOUT_REQ: return LogOut();
    case LISTROLE_REQ: return ListRoles();
    case CREATEROLE_REQ: return Create(Read<CreateRoleReq>(message));
    case REMOVEROLE_REQ: return Remove(Read<RemoveRoleReq>(message));
    case ENTERROLE_REQ: return Enter(Read<EnterRoleReq>(message));
    case SCRIPTCALL_NTF: return TellSurely(SCRIPTCALL_NTF, message.Body);
    }
}

// --- The login server ---

void GameConnection::LogIn(const LoginReq& request) {
    LoginRep reply;
    // AccountOf runs inside the change, after the kept file was read: another server may have
    // registered the name by now.
    m_World.Change([&] {
        const auto name = AccountOf(request, reply);
        if (!name)
            return;
        World::Account& account = m_World.Accounts[*name];
        // Id 0 marks an account that operator[] has just created. LastId is raised before use, so
        // without a kept file the first account gets 1001.
        if (account.Id == 0)
            account = {.Id = ++m_World.LastId, .Password = request.account() == PlatformAccount ? "" : Passwords::Seal(request.password())};
        *reply.mutable_token() = TokenFor(*name, account, request);
        reply.set_userid(*name);
        reply.set_username(*name);
    });
    Tell(LOGIN_REP, reply.SerializeAsString());
}

// Returns the account that logs in; or nullopt, with a code in the reply, when its credentials are wrong.
std::optional<std::string> GameConnection::AccountOf(const LoginReq& request, LoginRep& reply) {
    if (request.account() == PlatformAccount) {
        if (auto user = m_World.Platform.UserWith(request.password()))
            return user;
        reply.set_errcode(LoginRep::PASSWORD_ERROR);
        return {};
    }
    if (request.account().empty()) {
        reply.set_errcode(LoginRep::PARAM_ERROR);
        return {};
    }
    const auto known = m_World.Accounts.find(request.account());
    // An unknown name passes only in the mode that registers, and its password becomes that of the
    // new account. A known name needs the fitting password in that mode too.
    if (known == m_World.Accounts.end() ? request.mode() == LoginReq::MODE_LOGIN_REGISTER
                                        : Passwords::Fits(known->second.Password, request.password()))
        return request.account();
    reply.set_errcode(LoginRep::PASSWORD_ERROR);
    return {};
}

// insert both checks and records a code, so the second use of it fails. Describe doesn't write the
// used codes, so they last as long as this World.
void GameConnection::Activate(const LoginActivateReq& request) {
    LoginActivateRep reply;
    if (request.code().empty())
        reply.set_errcode(LoginActivateRep::PARAM_ERROR);
    else if (!m_World.UsedCodes.insert(request.code()).second)
        reply.set_errcode(LoginActivateRep::REUSE_ERROR);
    Tell(LOGIN_ACTIVATE_REP, reply.SerializeAsString());
}

// --- The game server ---

void GameConnection::LetIn(const Message& message, const TokenLoginReq& request, const Manner& order) {
    const auto known = m_World.Accounts.find(request.token().accname());
    // A first login starts a session; any other must find one in the account. After a logout or a
    // restart of the server there is none, and the client has to begin with isfirst.
    if (!IsGenuine(request.token()) || known == m_World.Accounts.end() || !(request.isfirst() || known->second.Playing))
        return Tell(TOKEN_LOGIN_REP, Failure<TokenLoginRep>(TokenLoginRep::VERIFY_ERROR));

    World::Account& account = known->second;
    if (IsPlaying())
        Playing().Link = nullptr;  // in the account that was used until now
    // The pointer stays valid while accounts are added: a map doesn't move its elements, and
    // ReadKept assigns to them in place.
    m_Account = &account;
    if (request.isfirst()) {
        // The older connection is told while Link still points to it, so that the notice gets the
        // next number of its session.
        if (account.Playing && account.Playing->Link && account.Playing->Link != this) {
            LogoutNtf notice;
            notice.set_reason(LogoutNtf::LOGOUT_REPLACE);
            account.Playing->Link->Tell(LOGOUT_NTF, notice.SerializeAsString());
        }
        // Replaces an older session with its numbers and unconfirmed messages. Said starts at 0,
        // so the reply below is number 1.
        account.Playing = {.Link = this, .Heard = message.Number, .EntersAt = Now() + order.Queue * TurnInQueue};
    } else {
        // The player is back after a lost connection. This message's number doesn't count, and the server's numbers go on after
        // the last one that the player has.
        account.Playing->Link = this;
        // Suppose that the player confirms 7 and Said was 10. Messages 8 to 10 stay, the login
        // reply takes 8, the time 9, and the lost messages go out again as 10 to 12.
        Forget(message.Confirmed);
        account.Playing->Said = message.Confirmed;
    }
    Tell(TOKEN_LOGIN_REP);

    ServerTimeSync time;
    time.set_time(int64_t(m_World.SecondsSince1970(Now())) * 1000);
    time.set_local_time(time.time());
    Tell(SERVERTIME_SYNC, time.SerializeAsString());
    // The queue is emptied first, because TellSurely appends each message to it again under a new
    // number.
    for (Message& lost : std::exchange(account.Playing->Unconfirmed, {}))
        TellSurely(lost.Id, std::move(lost.Body));
    AwaitTurn();
}

// Runs at each login or return, and once more when the wait is over. The timer of a connection
// that has lost the session stops here, and the new connection sets its own. IsReady keeps
// GAMEREADY_NTF from being issued twice in a session; if it got lost, it is among the unconfirmed
// messages.
void GameConnection::AwaitTurn() {
    if (!IsPlaying() || Playing().IsReady)
        return;
    if (Playing().EntersAt <= Now()) {
        Playing().IsReady = true;
        return TellSurely(GAMEREADY_NTF);
    }
    TellPlaceInQueue();
    After(Playing().EntersAt - Now(), [this] { AwaitTurn(); });
}

void GameConnection::TellPlaceInQueue() {
    const Time wait = Playing().EntersAt - Now();
    if (wait <= Time(0))
        return;
    QueueInfoSync place;
    // Rounds up: a wait of 2.1 seconds is place 3, one of exactly 2 seconds is place 2.
    place.set_waitnum(int32_t((wait + TurnInQueue - Time(1)) / TurnInQueue));
    TellSurely(QUEUEINFO_SYNC, place);
}

// Unconfirmed messages go with the session. The connection stays open, and a first login may
// follow on it.
void GameConnection::LogOut() {
    m_Account->Playing.reset();
    m_Account = nullptr;
}

void GameConnection::ListRoles() {
    ListRoleRep reply;
    for (const World::Role& role : m_Account->Roles) {
        ListRoleRep::RoleInfo& info = *reply.add_rolelist();
        info.set_id(role.Id);
        info.set_nickname(role.Name);
        info.set_role(role.Class);
    }
    TellSurely(LISTROLE_REP, reply);
}

void GameConnection::Create(const CreateRoleReq& request) {
    if (request.nickname().empty())
        return TellSurely(CREATEROLE_REP, Failure<CreateRoleRep>(CreateRoleRep::PARAM_ERROR));
    World::Role role{0, request.nickname(), request.role(), m_World.SecondsSince1970(Now())};
    m_World.Change([&] {
        // The Id is taken inside the change, since reading the file may have raised LastId.
        role.Id = ++m_World.LastId;
        m_Account->Roles.push_back(role);
    });
    CreateRoleRep reply;
    reply.set_roleid(role.Id);
    reply.set_nickname(role.Name);
    reply.set_create_time(role.Created);
    TellSurely(CREATEROLE_REP, reply);
}

void GameConnection::Remove(const RemoveRoleReq& request) {
    RemoveRoleRep reply;
    size_t removed = 0;
    m_World.Change([&] {
        // Only roles of this account are searched, so the Id of another player's role counts as
        // unknown.
        removed = std::erase_if(m_Account->Roles, [&](const World::Role& role) { return role.Id == request.roleid(); });
    });
    if (removed)
        reply.set_roleid(request.roleid());
    else
        reply.set_errcode(RemoveRoleRep::PARAM_ERROR);
    TellSurely(REMOVEROLE_REP, reply);
}

// Sends the data of the role before the reply that lets the player in.
void GameConnection::Enter(const EnterRoleReq& request) {
    const auto role = std::find_if(
        m_Account->Roles.begin(), m_Account->Roles.end(), [&](const World::Role& known) { return known.Id == request.roleid(); });
    if (role == m_Account->Roles.end())
        return TellSurely(ENTERROLE_REP, Failure<EnterRoleRep>(EnterRoleRep::PARAM_ERROR));
    TellOfPlayer(*role);
    TellOfGuild();
    TellSurely(ENTERROLE_REP);
}

// Id, name, class and creation date come from the role; the values are the same for everyone.
void GameConnection::TellOfPlayer(const World::Role& role) {
    PlayerBaseInfoSync player;
    player.set_id(role.Id);
    player.set_role(uint32_t(role.Class));
    player.set_nickname(role.Name);
    player.set_createtime(role.Created);
    TellSurely(PLAYER_BASEINFO_SYNC, player);

    PlayerValuesSync values;
    values.set_source(-1);
    // The first entry spells out std::pair, as the element type can't be deduced from bare braces.
    for (const auto& [key, value] : {std::pair(Balance, 250), {Level, 1}, {Power, 10}, {VipLevel, 0}}) {
        PlayerValuesSync::Value& entry = *values.add_values();
        entry.set_key(key);
        entry.set_value(value);
    }
    TellSurely(PLAYER_VALUES_SYNC, values);

    PlayerVarsSync vars;
    PlayerVarsSync::Var& firstDay = *vars.add_vars();
    // The key has a 1 in its upper and a 1 in its lower 32 bits: 4294967297.
    firstDay.set_key(uint64_t(1) << 32 | 1);
    firstDay.set_value(int64_t(role.Created));
    TellSurely(PLAYER_VARS_SYNC, vars);
}

// All players share this one guild, and its value 1 is the number of known accounts.
void GameConnection::TellOfGuild() {
    GuildBaseInfoSync guild;
    guild.set_id(1);
    guild.set_name("Gardeners");
    guild.set_declaration("We water every egg.");
    TellSurely(GUILD_BASEINFO_SYNC, guild);

    GuildValuesSync guildValues;
    guildValues.set_source(-1);
    GuildValuesSync::Value& members = *guildValues.add_values();
    members.set_key(1);
    members.set_value(int64_t(m_World.Accounts.size()));
    TellSurely(GUILD_VALUES_SYNC, guildValues);

    GuildVarsSync guildVars;
    GuildVarsSync::Var& watered = *guildVars.add_vars();
    watered.set_key(uint64_t(1) << 32 | 1);
    watered.set_value(1);
    TellSurely(GUILD_VARS_SYNC, guildVars);
}

// --- The talk ---

bool GameConnection::IsPlaying() const { return m_Account && m_Account->Playing && m_Account->Playing->Link == this; }

// Each message carries the number of the latest one heard, which confirms it. A session counts in
// its Talk, so the numbers move on to the next connection; without one, the connection counts for
// itself.
void GameConnection::Tell(uint16_t id, std::string body) {
    if (IsPlaying())
        Say({id, ++Playing().Said, Playing().Heard, std::move(body)});
    else
        Say({id, ++m_Said, m_Heard, std::move(body)});
}

// Needs a session. Tell comes first, for Said is then the number that the message got. The stored
// confirmation is a mere 0, as Tell puts in a current one when the message is sent again.
void GameConnection::TellSurely(uint16_t id, std::string body) {
    Tell(id, body);
    Playing().Unconfirmed.push_back({id, Playing().Said, 0, std::move(body)});
}

// The queue is in the order of the numbers, so it is enough to look at its front. The difference
// as int16_t survives the wrap: 2 confirms 65534, as it gives 4, while 5 doesn't confirm 7, as it
// gives -2.
void GameConnection::Forget(uint16_t confirmed) {
    auto& waiting = Playing().Unconfirmed;
    while (!waiting.empty() && int16_t(confirmed - waiting.front().Number) >= 0)
        waiting.pop_front();
}
