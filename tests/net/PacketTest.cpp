/*
 * Checks the bytes that MessageCodec writes and accepts, first against bodies written by hand,
 * then against random ones. For the random part, Scribbler fills a message of a random type, which
 * must survive encoding and decoding, and then damages its bytes. Reader judges the damaged bytes
 * by walking through the wire format with the message's descriptor. Decode has to throw
 * FormatError exactly when Reader says no, and whatever it does read must encode to a stable
 * result.
 */
#include "client/net/messages/Packet.pb.h"
#include "engine/base/Errors.h"
#include "engine/codec/MessageCodec.h"
#include "tests/Fuzz.h"

#include <google/protobuf/descriptor.h>
#include <gtest/gtest.h>

#include <memory>
#include <optional>
#include <random>
#include <string>
#include <string_view>

using namespace std::string_literals;
namespace pb = google::protobuf;

namespace {

template <class T> T With(auto fill) {
    T message;
    fill(message);
    return message;
}

// Begins with an empty message, so fields that the bytes leave out have their defaults. Lets the
// FormatError of Decode through.
template <class T> T Decoded(std::string_view bytes) {
    T message;
    MessageCodec::Decode(message, bytes);
    return message;
}

}  // namespace

TEST(Packet, LooksLikeThisToTheServers) {
    using namespace Packet;
    // A key byte is the field number times 8 plus the wire type, and numbers come in groups of 7
    // bits, the lowest first: 300 is 2 * 128 + 44, so field 1 becomes 08, then AC (44 with the
    // continuation bit), then 02. Fields with default values leave no bytes, except buff, which
    // tells empty from absent.
    const struct {
        std::string Encoded, Expected;
    } cases[] = {
        {MessageCodec::Encode(ClientPing()), ""},
        {MessageCodec::Encode(With<QueueInfoSync>([](auto& m) { m.set_waitnum(300); })), "\x08\xAC\x02"},
        {MessageCodec::Encode(With<LogoutNtf>([](auto& m) { m.set_reason(LogoutNtf::LOGOUT_KICKOUT); })), "\x08\x01"},
        {MessageCodec::Encode(With<LogoutNtf>([](auto& m) { m.set_reason(LogoutNtf::LOGOUT_ACTIVE); })), ""},
        {MessageCodec::Encode(With<CreateRoleReq>([](auto& m) { m.set_nickname("abc"), m.set_role(2); })), "\x0A\x03\x61\x62\x63\x10\x02"},
        {MessageCodec::Encode(With<LoginReq>([](auto& m) {
             // The empty account and the SDK id 0 are left out. The zone -1 is extended to 64 bits
             // and takes ten bytes after its key; the mode follows as field 6, with the key 6 * 8
             // = 0x30.
             m.set_account(""), m.set_zone(-1), m.set_sdk_id(0), m.set_mode(LoginReq::MODE_LOGIN_REGISTER);
         })),
         "\x08\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01\x30\x01"},
        {MessageCodec::Encode(With<ScriptCallNtf>([](auto& m) { m.set_buff(""); })), "\x0A\0"s},
        {MessageCodec::Encode(With<EnterRoleReq>([](auto& m) { m.set_roleid(~0ull); })), "\x08\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01"},
    };
    for (const auto& [encoded, expected] : cases)
        EXPECT_EQ(encoded, expected);

    EXPECT_EQ(Decoded<LoginRep>("").errcode(), LoginRep::SUCCESS);
    EXPECT_FALSE(Decoded<LoginRep>("").has_token());
    EXPECT_FALSE(Decoded<ScriptCallNtf>("").has_buff());
    EXPECT_TRUE(Decoded<ScriptCallNtf>("\x0A\0"s).has_buff());
    EXPECT_THROW(Decoded<LoginActivateRep>("\x08\x07"), FormatError);  // a refusal that we don't know is no success
}

// The client gets a token from the login server, and has to pass it on to the game server with all its fields, also those that the client
// doesn't know.
TEST(Packet, TokenGoesBackAsItCame) {
    const std::string token = "\x0A\x01s\x10\x05\x32\x01n\x3A\x02xy\x40\x07";  // the client knows no fields 7 and 8
    // 0x12 is field 2 with a length. The token's 14 bytes fit a length of one byte, which holds up
    // to 127.
    const auto reply = Decoded<Packet::LoginRep>("\x12" + std::string(1, static_cast<char>(token.size())) + token);
    Packet::TokenLoginReq request;
    *request.mutable_token() = reply.token();
    // False is the default and adds no bytes, so the request consists of the token alone, as field
    // 1.
    request.set_isfirst(false);
    EXPECT_EQ(MessageCodec::Encode(request), "\x0A" + std::string(1, static_cast<char>(token.size())) + token);
}

namespace {

// Says whether bytes are a valid body of a message, independently of MessageCodec, which has to agree.
class Reader {
public:
    static bool IsValid(const pb::Descriptor& type, std::string_view bytes) { return Reader{bytes}.Fields(&type, 0); }

private:
    explicit Reader(std::string_view bytes) : m_Rest(bytes) {}

    // Reads a number of at most mostBytes groups of 7 bits: AC 02 gives 0x2C + (2 << 7) = 300. If
    // the bytes or the groups run out before a byte without the top bit, the result is empty and
    // nothing is consumed.
    std::optional<std::uint64_t> Number(std::size_t mostBytes = 10) {
        std::uint64_t number = 0;
        for (std::size_t i = 0; i < mostBytes && i < m_Rest.size(); ++i) {
            number |= static_cast<std::uint64_t>(m_Rest[i] & 0x7F) << (7 * i);
            if (!(m_Rest[i] & 0x80)) {
                m_Rest.remove_prefix(i + 1);
                return number;
            }
        }
        return {};
    }
    // Takes an optional count so that a length that couldn't be read fails here as well.
    std::optional<std::string_view> Bytes(std::optional<std::uint64_t> count) {
        if (!count || *count > m_Rest.size())
            return {};
        const std::string_view bytes = m_Rest.substr(0, *count);
        m_Rest.remove_prefix(*count);
        return bytes;
    }

    // Reads fields to the end of the message, or of the group with this number.
    bool Fields(const pb::Descriptor* type, std::uint32_t group) {
        while (!m_Rest.empty()) {
            // A key has at most five bytes. An unreadable one becomes number 0, which no field may
            // have, so one check refuses both.
            const auto key = Number(5);
            const std::uint32_t number = static_cast<std::uint32_t>(key.value_or(0)) >> 3;
            if (!number)
                return false;
            // The end of a group must bear the number of the group that is open. Outside of groups
            // that is 0, so a stray end is refused.
            if ((*key & 7) == 4)
                return number == group;
            if (!Value(type ? type->FindFieldByNumber(static_cast<int>(number)) : nullptr, *key & 7, number))
                return false;
        }
        return !group;
    }
    bool Value(const pb::FieldDescriptor* field, std::uint64_t kind, std::uint32_t number) {
        // Strings and messages must come with a length (2), other known fields as plain numbers
        // (0). Unknown fields may have any kind that can be skipped.
        const bool isLong = field && (field->message_type() || field->cpp_type() == pb::FieldDescriptor::CPPTYPE_STRING);
        if (field && kind != (isLong ? 2 : 0))
            return false;
        switch (kind) {
        case 0: {
            const auto value = Number();
            // A known enum has to have a listed value, judged by the low 32 bits of the number.
            return value && (!field || !field->enum_type() || field->enum_type()->FindValueByNumber(static_cast<int>(*value)));
        }
        case 1: return Bytes(8).has_value();
        case 2: {
            const auto bytes = Bytes(Number());
            return bytes && (!field || !field->message_type() || IsValid(*field->message_type(), *bytes));
        }
        case 3: return Fields(nullptr, number);
        case 5: return Bytes(4).has_value();
        default: return false;
        }
    }

    std::string_view m_Rest;
};

class Scribbler {
public:
    explicit Scribbler(unsigned seed) : m_Random(seed) {}

    int Below(int count) { return static_cast<int>(m_Random() % count); }

    std::string Text() {
        std::string text(Below(6), '\0');
        for (char& letter : text)
            letter = static_cast<char>(Below(256));
        return text;
    }

    void Fill(pb::Message& message) {
        const pb::Reflection& access = *message.GetReflection();
        for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
            const pb::FieldDescriptor* const field = message.GetDescriptor()->field(i);
            if (Below(3) == 0)
                continue;
            // One number in four is 0, to meet the defaults; the shift gives the others very
            // different lengths.
            const std::uint64_t number = Below(4) ? m_Random() >> Below(64) : 0;
            switch (field->cpp_type()) {
            case pb::FieldDescriptor::CPPTYPE_INT32: access.SetInt32(&message, field, static_cast<int>(number)); break;
            case pb::FieldDescriptor::CPPTYPE_UINT32: access.SetUInt32(&message, field, static_cast<unsigned>(number)); break;
            case pb::FieldDescriptor::CPPTYPE_INT64: access.SetInt64(&message, field, static_cast<long>(number)); break;
            case pb::FieldDescriptor::CPPTYPE_UINT64: access.SetUInt64(&message, field, number); break;
            case pb::FieldDescriptor::CPPTYPE_BOOL: access.SetBool(&message, field, number % 2); break;
            case pb::FieldDescriptor::CPPTYPE_STRING: access.SetString(&message, field, Text()); break;
            case pb::FieldDescriptor::CPPTYPE_ENUM:
                access.SetEnum(&message, field, field->enum_type()->value(Below(field->enum_type()->value_count())));
                break;
            default:
                if (!field->is_repeated())
                    Fill(*access.MutableMessage(&message, field));
                // Adds up to three entries. Repeated fields are handled just here, so the loop
                // relies on them being messages: the setters above are for single fields.
                for (int more = Below(4); field->is_repeated() && more > 0; --more)
                    Fill(*access.AddMessage(&message, field));
            }
        }
    }

    void Damage(std::string& bytes) {
        const int at = Below(static_cast<int>(bytes.size()) + 1);
        switch (Below(4)) {
        case 0: bytes.resize(at); break;
        case 1: bytes.insert(at, 1, static_cast<char>(Below(64))); break;
        case 2: bytes.insert(at, Text()); break;
        default:
            // The position may be one past the end, which suits an insertion but not a flipped
            // bit, hence the remainder.
            if (!bytes.empty())
                bytes[at % bytes.size()] ^= static_cast<char>(1 << Below(8));
        }
    }

private:
    std::mt19937_64 m_Random;
};

}  // namespace

TEST(Packet, DamagedOnesAreRefusedOrReadAsTheyAre) {
    const pb::FileDescriptor& all = *Packet::Token::descriptor()->file();
    Scribbler scribbler(FuzzSetting("OMNI_FUZZ_SEED", 1));
    int valid = 0;
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 20'000);
    for (int round = 0; round < rounds; ++round) {
        const pb::Descriptor& type = *all.message_type(scribbler.Below(all.message_type_count()));
        const pb::Message& empty = *pb::MessageFactory::generated_factory()->GetPrototype(&type);
        const std::unique_ptr<pb::Message> message(empty.New()), again(empty.New());
        scribbler.Fill(*message);
        std::string bytes = MessageCodec::Encode(*message);
        MessageCodec::Decode(*again, bytes);
        ASSERT_EQ(MessageCodec::Encode(*again), bytes) << message->DebugString();

        for (int damages = 1 + scribbler.Below(3); damages > 0; --damages)
            scribbler.Damage(bytes);
        bool isRead = true;
        try {
            MessageCodec::Decode(*message, bytes);
        } catch (const FormatError&) {
            isRead = false;
        }
        ASSERT_EQ(isRead, Reader::IsValid(type, bytes)) << type.name() << " in round " << round << ": " << testing::PrintToString(bytes);
        if (!isRead)
            continue;
        ++valid;
        // The damaged bytes can be valid without being what Encode would write, so two encodings
        // are compared. The second message still holds the undamaged content, which Decode has to
        // replace.
        MessageCodec::Decode(*again, MessageCodec::Encode(*message));
        ASSERT_EQ(MessageCodec::Encode(*again), MessageCodec::Encode(*message)) << message->DebugString();
    }
    // With 20,000 rounds, between 2,000 and 18,000 must be valid, or one of the two outcomes would
    // hardly be tested.
    EXPECT_GT(valid, rounds / 10);
    EXPECT_LT(valid, rounds * 9 / 10);
}
