/*
 * Gives the network code its milliseconds, shuffles and splits server addresses, and logs packets
 * as hex text. The functions share no state. The two printing functions parse the head first, so a
 * packet shorter than a head throws before anything is logged.
 */
#include "client/net/NetUtil.h"

#include "client/net/PacketHead.h"
#include "engine/base/Format.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/frame/Clock.h"
#include "engine/frame/WallClock.h"
#include "engine/log/Log.h"

#include <algorithm>

namespace {

// Ids of messages whose bodies hold a player's password, token or activation code.
constexpr std::uint16_t SecretMessages[] = {3, 4, 5, 17};

std::string Now() { return Format("{0:yyyy-MM-dd HH:mm:ss.ffff}", WallClock::Local()); }

std::string Dump(const PacketHead& head, std::string_view data) {
    // Cuts such a packet to its head, so the log still shows its id and numbers.
    if (std::ranges::find(SecretMessages, head._id) != std::end(SecretMessages))
        data = data.substr(0, PacketHead::Length);
    std::string text;
    // Goes through unsigned char, since a byte such as 0xF0 may be a negative char and would
    // become a negative int.
    for (const char byte : data)
        text += Format("{0:X2} ", static_cast<int>(static_cast<unsigned char>(byte)));
    return text;
}

}  // namespace

// The small addition keeps rounding from costing a millisecond: 1004.9999999999999 counts as 1005,
// not 1004.
std::uint64_t NetUtil::GetTickCount() { return static_cast<std::uint64_t>(Clock::SinceStart() * 1000 + 1e-4); }

std::vector<std::string> NetUtil::InRandomOrder(std::vector<std::string> urls) {
    // Draws for each place one of the urls not placed yet. The condition adds to i, since size() -
    // 1 would wrap around for an empty list.
    for (std::size_t i = 0; i + 1 < urls.size(); ++i)
        std::swap(urls[i], urls[static_cast<std::size_t>(Random::Integer(static_cast<int>(i), static_cast<int>(urls.size())))]);
    return urls;
}

std::optional<std::pair<std::string, int>> NetUtil::ParseAddress(const std::string& url) {
    // Splits at the last colon, so a host may contain colons itself: "[::1]:80" gives "[::1]" and
    // 80.
    const std::size_t colon = url.rfind(':');
    const std::optional<int> port = colon == std::string::npos ? std::nullopt : ParseInt32(url.substr(colon + 1));
    if (port && *port >= 1 && *port <= 65535)
        return {{url.substr(0, colon), *port}};
    Log::Error("This is no address of a server: " + url);
    return {};
}

void NetUtil::PrintDataSend(std::string_view data) {
    PacketHead head;
    head.ParseFromArray(data);
    Log::Info(Format("{0}：[消息发送]，消息ID:{1}, 消息序号:{2}, 确认序号:{3}", Now(), head._id, head._seq, head._ack));
    Log::Info(Format("{0}：[发送数据], 长度:{1}, 内容:{2}", Now(), data.size(), Dump(head, data)));
}

void NetUtil::PrintDataRecv(std::string_view data) {
    PacketHead head;
    head.ParseFromArray(data);
    Log::Info(Format("{0}：[消息接收], 消息ID:{1}, 消息序号:{2}, 确认序号:{3}", Now(), head._id, head._seq, head._ack));
    Log::Info(Format("{0}：[接收数据], 内容:{1}", Now(), Dump(head, data)));
}
