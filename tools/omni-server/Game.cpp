#include "tools/omni-server/Game.h"

#include <google/protobuf/unknown_field_set.h>

#include <cstdio>
#include <stdexcept>
#include <utility>

namespace {

enum Message : uint16_t { ClientPing = 1, TokenLoginReq = 5, TokenLoginRep = 6, ScriptCallNtf = 101 };
constexpr uint64_t VerifyError = 2;

using Fields = google::protobuf::UnknownFieldSet;

}  // namespace

void GameConnection::OnPacket(const Packet& packet) {
    std::fprintf(stderr, "%.3f GAME %d number=%d\n", double(Now().count()) / 1e9, packet.Id, packet.Number);
    if (packet.Id == TokenLoginReq)
        return LogIn(packet);
    if (!m_Player || m_Player->Link != this)
        return;
    Forget(packet.Confirmed);
    if (packet.Number != uint16_t(m_Player->Heard + 1))
        return;
    m_Player->Heard = packet.Number;
    if (packet.Id == ClientPing)
        Tell(ClientPing);
    else if (packet.Id == ScriptCallNtf)
        TellSurely(ScriptCallNtf, packet.Body);
}

void GameConnection::LogIn(const Packet& packet) {
    Fields request;
    if (!request.ParseFromString(packet.Body))
        throw std::runtime_error("its login makes no sense");
    std::string token;
    bool isFirst = false;
    for (int i = 0; i < request.field_count(); ++i) {
        const auto& field = request.field(i);
        if (field.number() == 1 && field.type() == field.TYPE_LENGTH_DELIMITED)
            token = field.length_delimited();
        if (field.number() == 2 && field.type() == field.TYPE_VARINT)
            isFirst = field.varint() != 0;
    }

    const bool isKnown = m_World.Players.count(token) != 0;
    m_Player = &m_World.Players[token];
    m_Player->Link = this;
    if (isFirst) {
        *m_Player = {.Link = this, .Heard = packet.Number};
        return Tell(TokenLoginRep);
    }
    if (!isKnown) {
        Fields refusal;
        refusal.AddVarint(1, VerifyError);
        std::string body;
        refusal.SerializeToString(&body);
        Tell(TokenLoginRep, body);
        m_World.Players.erase(token);
        m_Player = nullptr;
        return;
    }
    // He is back. The number of this message doesn't count, and ours go on behind the last one that he has.
    Forget(packet.Confirmed);
    m_Player->Said = packet.Confirmed;
    Tell(TokenLoginRep);
    for (Packet& lost : std::exchange(m_Player->Unconfirmed, {}))
        TellSurely(lost.Id, std::move(lost.Body));
}

void GameConnection::Tell(uint16_t id, std::string body) {
    Say({id, ++m_Player->Said, m_Player->Heard, std::move(body)});
}

void GameConnection::TellSurely(uint16_t id, std::string body) {
    Tell(id, body);
    m_Player->Unconfirmed.push_back({id, m_Player->Said, 0, std::move(body)});
}

void GameConnection::Forget(uint16_t confirmed) {
    auto& waiting = m_Player->Unconfirmed;
    while (!waiting.empty() && int16_t(confirmed - waiting.front().Number) >= 0)
        waiting.pop_front();
}
