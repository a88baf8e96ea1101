#include "bench/Measure.h"
#include "client/net/PacketData.h"
#include "client/net/TcpClient.h"
#include "client/net/messages/Packet.pb.h"
#include "client/net/messages/ProtoUtil.h"

#include <cstring>
#include <openssl/rc4.h>
#include <zlib.h>

// Measures the client's work for a call of the scripts to the game server and for an answer. The call is encoded, compressed if it is
// long, framed and encrypted. Then the same frame stands for the server's answer, and is decrypted, decompressed and decoded.

namespace {

constexpr std::string_view Key = "01234567";
constexpr std::size_t Word = 4;

Packet::ScriptCallNtf CallOf(int words) {
    std::string text;
    for (int i = 0; i < words; ++i)
        text += "monster " + std::to_string(i * 7919 % 1000) + ",";
    Packet::ScriptCallNtf call;
    call.set_buff(text);
    return call;
}

struct Client : TcpClient {
    Client() : TcpClient("", 0, true) {  // gets its cipher below, as if it were connected
        _crypt = std::make_unique<Crypt>();
        _crypt->SetKey(Key);
    }
    std::string Frame(std::string_view payload) {
        std::string frame = BuildFrame(payload);
        _crypt->Encrypt(frame);
        return frame;
    }
    std::string Payload(std::string_view frame) {
        char word[Word];
        std::memcpy(word, frame.data(), Word);
        _crypt->Decrpty(word);
        std::uint32_t length = 0;
        std::memcpy(&length, word, Word);
        std::string body(frame.substr(Word));
        _crypt->Decrpty(body);
        return TcpClient::Frame{length, std::move(body)}.Unpack();
    }
};

template <int Words> void Ours(benchmark::State& state) {
    const Packet::ScriptCallNtf call = CallOf(Words);
    Client client;
    for (auto _ : state) {
        const PacketData sent(std::make_shared<PacketHead>(Packet::SCRIPTCALL_NTF, 1, 1), *ProtoUtil::Serialize(call));
        const PacketData received(client.Payload(client.Frame(sent.ToArray())));
        benchmark::DoNotOptimize(ProtoUtil::Deserialize<Packet::ScriptCallNtf>(received._body));
    }
}

// Calls only the libraries. The streams of zlib are reset for each message, not created anew.
void Plain(benchmark::State& state) {
    const Packet::ScriptCallNtf call = CallOf(100);
    RC4_KEY out, in;
    RC4_set_key(&out, Key.size(), reinterpret_cast<const unsigned char*>(Key.data()));
    in = out;
    z_stream pack{}, unpack{};
    deflateInit(&pack, 6);
    inflateInit(&unpack);
    const std::size_t size = 6 + call.ByteSizeLong();
    std::vector<unsigned char> payload(size), frame(Word + deflateBound(&pack, size)), received(size);
    for (auto _ : state) {
        call.SerializeToArray(payload.data() + 6, static_cast<int>(size - 6));
        deflateReset(&pack);
        pack.next_in = payload.data(), pack.avail_in = static_cast<uInt>(size);
        pack.next_out = frame.data() + Word, pack.avail_out = static_cast<uInt>(frame.size() - Word);
        deflate(&pack, Z_FINISH);
        const std::size_t length = pack.total_out;
        RC4(&out, Word + length, frame.data(), frame.data());

        RC4(&in, Word + length, frame.data(), frame.data());
        inflateReset(&unpack);
        unpack.next_in = frame.data() + Word, unpack.avail_in = static_cast<uInt>(length);
        unpack.next_out = received.data(), unpack.avail_out = static_cast<uInt>(size);
        inflate(&unpack, Z_FINISH);
        Packet::ScriptCallNtf answer;
        benchmark::DoNotOptimize(answer.ParseFromArray(received.data() + 6, static_cast<int>(size - 6)));
    }
    deflateEnd(&pack);
    inflateEnd(&unpack);
}

const Ratio s_Long("A message to the game server and back, to the bare libraries", 1.5, Ours<100>, Plain);
// No ratio: if a message is too short to be compressed, the libraries need less time for it than it takes to allocate a few strings.
const Each s_Short("A short message to the game server and back", 1500, 1, Ours<5>);

}  // namespace
