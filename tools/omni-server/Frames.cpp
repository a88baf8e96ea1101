/*
 * Carries messages in encrypted frames and disturbs the traffic as the manner says. Received bytes
 * are counted by Carry, decrypted, and gathered in m_Plain until ReadFrame can take out whole
 * frames for OnMessage. In the other direction, Say builds and encrypts a frame, Pass sends it at
 * once or slowly, and SendNow applies the limits. Each direction has an RC4 state of its own,
 * which has to see every byte once and in order.
 */
#include "tools/omni-server/Frames.h"

#include "engine/codec/Zlib.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

// A frame is a word, then the payload. The low 16 bits of the word hold the payload's size as
// sent, and bit 30 says that it is compressed. The head is three 16-bit numbers.
constexpr size_t WordSize = 4, HeadSize = 6, LongestPayload = 0xFFFF, LongestPlain = 128;
constexpr uint32_t IsPacked = 1u << 30;

// The lowest byte goes first on any machine: 0x0102 becomes 02 01.
template <class Number> void Put(std::string& bytes, Number number) {
    for (size_t i = 0; i < sizeof number; ++i)
        bytes += char(number >> 8 * i);
}

// The caller makes sure that there are enough bytes. The view moves on, so calls in a row read one
// field after another. The inner cast keeps the shift by 24 out of signed int.
template <class Number> Number Take(std::string_view& bytes) {
    Number number = 0;
    for (size_t i = 0; i < sizeof number; ++i)
        number |= Number(Number(uint8_t(bytes[i])) << 8 * i);
    bytes.remove_prefix(sizeof number);
    return number;
}

}  // namespace

FrameConnection::FrameConnection(const std::string& key, const Manner& manner) : m_Manner(manner) {
    m_In.SetKey(key);
    m_Out.SetKey(key);
}

void FrameConnection::OnInput() {
    std::string bytes = std::exchange(Input, {});
    Carry(bytes);
    m_In.Crypt(bytes);
    m_Plain += bytes;
    try {
        // One read can bring several frames, or only part of one, which then waits in m_Plain for
        // more input.
        for (Message message; ReadFrame(message);)
            OnMessage(message);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "a client of the game server is cut off: %s\n", error.what());
        Close();
    }
}

// Takes the next frame out of m_Plain. Returns false when there is no whole one.
bool FrameConnection::ReadFrame(Message& message) {
    std::string_view rest = m_Plain;
    if (rest.size() < WordSize)
        return false;
    const uint32_t word = Take<uint32_t>(rest);
    // With the right key, no other bits are set. A wrong key gives random bits, which nearly
    // always show up here, before a meaningless size is waited for.
    if (word & ~(uint32_t(LongestPayload) | IsPacked))
        throw std::runtime_error("its TransportKey is another one than --key");
    const size_t size = word & LongestPayload;
    // Only the view has moved so far, so the next call starts again at the same word.
    if (rest.size() < size)
        return false;
    // Copied before the erasing, since the view points into m_Plain.
    std::string payload(rest.substr(0, size));
    m_Plain.erase(0, WordSize + size);
    if (word & IsPacked)
        payload = Zlib::Decompress(payload);
    if (payload.size() < HeadSize)
        throw std::runtime_error("its packet ends within its head");
    std::string_view head = payload;
    message.Id = Take<uint16_t>(head);
    message.Number = Take<uint16_t>(head);
    message.Confirmed = Take<uint16_t>(head);
    message.Body = head;
    return true;
}

void FrameConnection::Say(const Message& message) {
    std::string payload;
    for (const uint16_t word : {message.Id, message.Number, message.Confirmed})
        Put(payload, word);
    payload += message.Body;
    uint32_t word = 0;
    // 128 bytes still go plain, 129 are compressed. The limit below applies to the compressed
    // size, so a longer body can pass if it shrinks enough.
    if (payload.size() > LongestPlain) {
        payload = Zlib::Compress(payload);
        word = IsPacked;
    }
    if (payload.size() > LongestPayload)
        throw std::runtime_error("an answer is too long for a frame");
    std::string frame;
    Put(frame, word | uint32_t(payload.size()));
    frame += payload;
    // Encrypted now rather than when it is sent, so that the key stream follows the order of the
    // calls.
    m_Out.Crypt(frame);
    if (m_Manner.Delay == Time(0))
        Pass(std::move(frame));
    else
        After(m_Manner.Delay, [this, frame] { Pass(frame); });
}

void FrameConnection::Pass(std::string bytes) {
    if (m_Manner.Rate == 0)
        return SendNow(std::move(bytes));
    m_Slow += bytes;
    // The sizes are equal only if nothing was waiting. Otherwise SendSlowly is already under way
    // and will reach these bytes too; a second run would double the rate.
    if (m_Slow.size() == bytes.size())
        SendSlowly();
}

// Sends m_Slow at the manner's rate: in a hundred pieces a second, or byte by byte at a low rate.
void FrameConnection::SendSlowly() {
    // A rate of 5000 gives 50 bytes every 0.01 seconds, a rate of 20 gives one byte every 0.05
    // seconds.
    const size_t size = std::min<size_t>(m_Slow.size(), std::max<uint64_t>(m_Manner.Rate / 100, 1));
    After(Seconds(double(size) / double(m_Manner.Rate)), [this, size] {
        SendNow(m_Slow.substr(0, size));
        m_Slow.erase(0, size);
        if (!m_Slow.empty())
            SendSlowly();
    });
}

void FrameConnection::SendNow(std::string bytes) {
    // With Mute at 100 and 90 bytes said, 10 bytes of a frame of 30 still go out. m_Said never
    // passes Mute, so the subtraction can't wrap.
    if (m_Manner.Mute)
        bytes.resize(std::min<uint64_t>(bytes.size(), *m_Manner.Mute - m_Said));
    Carry(bytes);
    m_Said += bytes.size();
    Send(Bytes::Of(std::move(bytes)));
}

// Counts the bytes, and keeps only those that pass before the manner cuts the connection.
void FrameConnection::Carry(std::string& bytes) {
    // With Cut at 1000 and 950 bytes carried, 50 of the next 80 are kept and the connection
    // closes. From then on the difference is 0 and nothing more is kept.
    if (m_Manner.Cut && bytes.size() >= *m_Manner.Cut - m_Carried) {
        bytes.resize(*m_Manner.Cut - m_Carried);
        Close();
    }
    m_Carried += bytes.size();
}
