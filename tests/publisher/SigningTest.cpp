/*
 * Checks what signed requests are made of: MD5 over whole messages and pieces, HMAC with SHA-1,
 * and the encoding of text for URLs. Fixed results cover known inputs, and for random messages a
 * second implementation, Digest::Of, gives the expected value.
 */
#include "client/publisher/CreateSign.h"
#include "client/publisher/Md5Hash.h"
#include "client/publisher/URLEncoder.h"
#include "engine/base/Utf16.h"
#include "engine/codec/Hex.h"

#include <gtest/gtest.h>

#include <random>
#include <stdexcept>
#include <string>

TEST(Md5Hash, IsTheSameHoweverTheMessageComes) {
    // From RFC 1321.
    for (const auto& [text, digest] :
         {std::pair("", "D41D8CD98F00B204E9800998ECF8427E"),
          {"abc", "900150983CD24FB0D6963F7D28E17F72"},
          {"abcdefghijklmnopqrstuvwxyz", "C3FCD3D76192E4007DFB496CCA67E13B"},
          {"12345678901234567890123456789012345678901234567890123456789012345678901234567890", "57EDF4A22BE3C955AC49DA2E2107B67A"}})
        EXPECT_EQ(Md5Transform::GetHashString(text), digest) << text;

    // Lengths from 0 to 299 cross the 64-byte block of MD5 several times, and also the point at 56
    // bytes where the padding needs another block.
    std::mt19937 random(1);
    Md5Hash pieces, whole;
    for (int length = 0; length < 300; ++length) {
        std::string message(length, '\0');
        for (char& byte : message)
            byte = static_cast<char>(random());
        for (std::size_t at = 0, size; at < message.size(); at += size) {
            // One piece in three is exactly a block, the others have 0 to 69 bytes. A size of 0
            // only repeats the loop, and substr shortens the last piece.
            size = random() % 3 ? random() % 70 : 64;
            pieces.HashCore(std::string_view(message).substr(at, size));
        }
        const std::string digest = Digest::Of(message);
        EXPECT_EQ(Hex::Encode(pieces.HashFinal()), digest) << length;
        EXPECT_EQ(Hex::Encode(pieces.HashFinal()), digest) << "it may go on from here";
        // HashFinal leaves the state as it is, so without this the next message would be appended
        // to this one.
        pieces.Initialize();
        EXPECT_EQ(Hex::Encode(whole.ComputeHash(message)), digest) << length;
        EXPECT_EQ(Hex::Encode(Md5Transform::GetHash(message)), digest) << length;
    }
}

TEST(Md5Hash, TextsHaveAnEncoding) {
    // Gives the bytes of UTF-16 in the machine's order: "é" is U+00E9, so E9 00 on a little-endian
    // one.
    const auto wide = [](std::string_view text) {
        const std::u16string units = Utf16::FromUtf8(text);
        return std::string(reinterpret_cast<const char*>(units.data()), 2 * units.size());
    };
    EXPECT_EQ(Md5Transform::GetHashString("é", wide), Md5Transform::GetHashString(std::string_view("\xE9\0", 2)));
    // The plus turns each lambda into a plain function pointer, which gives all three the same
    // type for the list.
    for (const auto& ask :
         {+[] { return Md5Transform::GetHash(std::nullopt); }, +[] { return Md5Transform::GetHashString(std::nullopt, nullptr); },
          +[] { return Md5Transform::GetHash("", nullptr); }})
        EXPECT_THROW(ask(), std::invalid_argument);
}

TEST(CreateSign, IsHmacWithSha1) {
    // The first text and key are from RFC 2202. The second key is longer than a block of SHA-1.
    EXPECT_EQ(CreateSign::Sign("what do ya want for nothing?", "Jefe"), "7/zfauXrL6LSdBbV8YTfnCWafHk=");
    // The 20 bytes of a SHA-1 digest take 28 characters in Base64.
    EXPECT_EQ(CreateSign::Sign("Test Using Larger Than Block-Size Key - Hash Key First", std::string(80, '\x61')).size(), 28u);
    EXPECT_EQ(CreateSign::Sign("", ""), "+9sdGxiqbAgyS31ktx+3Y3BpDh0=");
    // A missing text or key gives "_", while empty ones are signed like others.
    EXPECT_EQ(CreateSign::Sign(std::nullopt, "key"), "_");
    EXPECT_EQ(CreateSign::Sign("text", std::nullopt), "_");
}

TEST(URLEncoder, KeepsOnlyLettersAndDigits) {
    EXPECT_EQ(URLEncoder::Encode("Az09"), "Az09");
    EXPECT_EQ(URLEncoder::Encode(" -._~*%+"), "%20%2D%2E%5F%7E%2A%25%2B");
    EXPECT_EQ(URLEncoder::Encode("é中😀"), "%C3%A9%E4%B8%AD%F0%9F%98%80");
    // A byte that isn't valid UTF-8 becomes U+FFFD, whose bytes are EF BF BD.
    EXPECT_EQ(URLEncoder::Encode("\xFF"), "%EF%BF%BD");
    EXPECT_EQ(URLEncoder::Encode(""), "");
}
