#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

// Messages as the game's servers write and read them: protocol buffers with rules of their own. Works on classes that the
// schema compiler has generated, and on dynamic messages.
//
// - An optional field that equals its default isn't sent. A `bytes` field is sent whenever it is set, also when it is empty.
// - Fields that this side doesn't know are kept, and sent on behind all others.
// - A value that an enumeration lacks makes the whole message invalid, for Encode as for Decode.
namespace MessageCodec {

// Both throw FormatError for an invalid message.
std::string Encode(const google::protobuf::Message& message);
void Decode(google::protobuf::Message& message, std::string_view bytes);  // in place of what it held

// Clears all fields that equal their default, also in inner messages, except `bytes` fields, required fields, and keys and
// values of maps.
void LeaveOutDefaults(google::protobuf::Message& message);

}  // namespace MessageCodec
