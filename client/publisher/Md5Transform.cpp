#include "client/publisher/Md5Transform.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/codec/Hex.h"

#include <stdexcept>

namespace {

constexpr std::size_t BlockSize = Digest::Md5BlockSize, LengthSize = 8;

void AppendNumber(std::string& bytes, std::uint64_t number, int size) {
    for (int i = 0; i < size; ++i)
        bytes += static_cast<char>(number >> (8 * i));
}

void RequireInput(const std::optional<std::string_view>& input) {
    if (!input)
        throw std::invalid_argument("input: Unable to calculate hash over null input data");
}

std::string Encode(const std::optional<std::string_view>& input, Md5Transform::Encoding encoding, const std::string& function) {
    RequireInput(input);
    if (!encoding)
        throw std::invalid_argument(
            "encoding: Unable to calculate hash over a string without a default encoding. Consider "
            "using the " +
            function + "(string) overload to use UTF8 Encoding");
    return encoding(*input);
}

}  // namespace

std::string Md5Transform::GetHash(std::optional<std::string_view> input) {
    RequireInput(input);
    Md5State state;
    std::size_t position = 0;
    for (; input->size() - position >= BlockSize; position += BlockSize)
        ProcessBlock(*input, state, position);
    return FinishDigest(input->substr(position), state, static_cast<std::int64_t>(input->size()) * 8);
}

std::string Md5Transform::GetHash(std::optional<std::string_view> input, Encoding encoding) {
    return GetHash(Encode(input, encoding, "GetHash"));
}

std::string Md5Transform::GetHashString(std::optional<std::string_view> input) { return ToUpper(Hex::Encode(GetHash(input))); }

std::string Md5Transform::GetHashString(std::optional<std::string_view> input, Encoding encoding) {
    return GetHashString(Encode(input, encoding, "GetHashString"));
}

void Md5Transform::ProcessBlock(std::string_view input, Md5State& state, std::size_t offset) {
    if (offset > input.size() || input.size() - offset < BlockSize)
        throw RangeError("There are no 64 bytes left");
    Digest::AddMd5Block(state, input.data() + offset);
}

std::string Md5Transform::FinishDigest(std::string_view rest, Md5State state, std::int64_t bits) {
    if (rest.size() >= BlockSize)
        throw RangeError("More is left than the last bytes of a message");
    std::string end(rest);
    end += '\x80';
    end.append((2 * BlockSize - LengthSize - end.size()) % BlockSize, '\0');
    AppendNumber(end, static_cast<std::uint64_t>(bits), LengthSize);
    for (std::size_t position = 0; position < end.size(); position += BlockSize)
        ProcessBlock(end, state, position);

    std::string digest;
    for (const std::uint32_t number : {state.A, state.B, state.C, state.D})
        AppendNumber(digest, number, sizeof number);
    return digest;
}
