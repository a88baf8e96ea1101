#pragma once

#include <string>
#include <string_view>

namespace google::protobuf {
class Message;
}

// Messages as the game's servers write and read them: protocol buffers with rules of their own. Works on classes that the
// schema compiler has made, and on any other message that knows its description.
//
// - What equals its default isn't sent. Bytes that are there are, also empty ones.
// - Fields that this side doesn't know are kept, and sent on behind all others.
// - A value that an enumeration lacks makes the whole message invalid, here and there.
namespace MessageCodec {

// Both throw FormatError.
std::string Encode(const google::protobuf::Message& message);
void Decode(google::protobuf::Message& message, std::string_view bytes);  // in place of what it held

// Required fields, and keys and values of maps, are sent in any case.
void LeaveOutDefaults(google::protobuf::Message& message);

}  // namespace MessageCodec
