#include "engine/base/Errors.h"
#include "engine/codec/Base64.h"
#include "engine/codec/Des.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(Base64, StandsForAnyBytes) {
    const std::pair<std::string, const char*> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFB\xEF\xBE\xFF\0"s, "++++/wA="}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(Base64::Encode(bytes), text);
        EXPECT_EQ(Base64::Decode(text), bytes) << text;
    }
    const std::string large(2'500'001, 'x');
    EXPECT_EQ(Base64::Decode(Base64::Encode(large)), large);
    for (const char* wrong : {"Zg", "Zg=", "Z===", "=Zg=", "Zg==Zg==", "Zm 9v", "Zm9v\n", "Zm-_", "Zm9\0"})
        EXPECT_THROW(Base64::Decode(wrong), FormatError) << wrong;
}

// A published test vector of one block. Encrypt adds a block of padding, which isn't compared.
TEST(Des, GivesWhatOthersGive) {
    const std::string key = "\x13\x34\x57\x79\x9B\xBC\xDF\xF1", plain = "\x01\x23\x45\x67\x89\xAB\xCD\xEF";
    EXPECT_EQ(Des::Encrypt(plain, key, std::string(8, '\0')).substr(0, 8), "\x85\xE8\x13\x54\x0F\x0A\xB4\x05");
}

TEST(Des, BringsEveryLengthBack) {
    const std::string key = "omni-key", start = "01234567 and what nobody reads";
    for (const std::size_t length : {0, 1, 7, 8, 9, 3'000'000}) {
        const std::string plain(length, 'a'), secret = Des::Encrypt(plain, key, start);
        EXPECT_EQ(secret.size(), length / 8 * 8 + 8);
        EXPECT_EQ(Des::Decrypt(secret, key, start.substr(0, 8)), plain);
    }
}

TEST(Des, RefusesWhatIsWrong) {
    const std::string key = "omni-key", secret = Des::Encrypt("monster", key, key);
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {secret, "short", key},
        {secret, "much too long", key},
        {secret, key, "short"},
        {secret.substr(1), key, key},
        {"", key, key},
        {secret, "omni-kEy", key},                                     // another key
        {secret, "\x01\x01\x01\x01\x01\x01\x01\x01", key},             // a weak key
        {secret, "\x1E\x1F\x1F\x1E\x0F\x0E\x0E\x0F", key},             // a weak key with other parity bits
        {secret, "\x01\xFE\x01\xFE\x01\xFE\x01\xFE", key},             // semi-weak
        {secret, "\xE0\x1F\xE0\x1F\xF1\x0E\xF1\x0E", key},
    };
    for (const auto& [bytes, usedKey, start] : cases)
        EXPECT_THROW(Des::Decrypt(bytes, usedKey, start), FormatError) << usedKey;
    EXPECT_NO_THROW(Des::Encrypt("", "\x01\xFE\x01\xFE\x01\xFE\x01\x02", key));
}
