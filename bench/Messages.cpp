#include "bench/Measure.h"

#include "client/net/messages/Packet.pb.h"
#include "engine/codec/MessageCodec.h"

// Measures how long a player's values take to decode. After the login, the game server sends all of them in one message.

namespace {

void DecodeValues(benchmark::State& state) {
    Packet::PlayerValuesSync values;
    for (int key = 1; key <= 100; ++key) {
        Packet::PlayerValuesSync::Value& value = *values.add_values();
        value.set_key(key);
        value.set_value(key * 1000);
    }
    const std::string bytes = MessageCodec::Encode(values);
    for (auto _ : state) {
        MessageCodec::Decode(values, bytes);
        benchmark::DoNotOptimize(values);
    }
}

const Each s_Decode("Decoding one of 100 values of a player", 150, 100, DecodeValues);

}  // namespace
