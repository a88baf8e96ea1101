/*
 * Takes texts through encryption and back, and checks that wrong keys and damaged data throw a
 * FormatError. The encrypted form has three layers: DES, then Base64, then lower-case hex digits.
 */
#include "client/assets/AssetbundleDES.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/codec/Base64.h"
#include "engine/codec/Des.h"
#include "engine/codec/Hex.h"

#include <gtest/gtest.h>

TEST(AssetbundleDES, BringsTextsBack) {
    for (const std::string text : {"", "monster", "monsters", "怪物 😀", "\uFEFFmarked"}) {
        const std::string secret = AssetbundleDES::EncryptDES(text, "dewdrops");
        // Padding adds 1 to 8 bytes, Base64 makes 4 characters of 3 bytes, and hex doubles them.
        // "monster" goes from 7 bytes to 8, 12 and 24.
        EXPECT_EQ(secret.size(), (text.size() / 8 * 8 + 8 + 2) / 3 * 8) << text;
        EXPECT_EQ(secret.find_first_not_of("0123456789abcdef"), secret.npos) << secret;
        EXPECT_EQ(AssetbundleDES::DecryptDES(secret, "dewdrops"), text);
        // Upper-case digits are read too, and a single digit left over at the end is ignored.
        EXPECT_EQ(AssetbundleDES::DecryptDES(ToUpper(secret) + "0", "dewdrops"), text);
    }
    // This expected text was made with another program: data that was encrypted elsewhere has to be readable.
    EXPECT_EQ(AssetbundleDES::EncryptDES("monster", "dewdrops"), "2b364f7564584c686c486f3d");
    // Each character of the key outside ASCII counts as one "?", which keeps the key at eight
    // bytes.
    EXPECT_EQ(AssetbundleDES::EncryptDES("monster", "déwdröps"), AssetbundleDES::EncryptDES("monster", "d?wdr?ps"));
    const std::string broken = Hex::Encode(Base64::Encode(Des::Encrypt("a\xFFz", "dewdrops", "dewdrops")));
    EXPECT_EQ(AssetbundleDES::DecryptDES(broken, "dewdrops"), "a\uFFFDz");
}

TEST(AssetbundleDES, RefusesWhatIsWrong) {
    const std::string secret = AssetbundleDES::EncryptDES("monster", "dewdrops");
    const std::pair<std::string, const char*> cases[] = {
        {secret, "dewdrop"},
        {secret, "dewdrops!"},
        {secret, ""},
        {secret, "DEWDROPS"},
        {"", "dewdrops"},
        {"xy" + secret.substr(2), "dewdrops"},
        {"-1" + secret.substr(2), "dewdrops"},
        {secret.substr(2), "dewdrops"},
        {Hex::Encode("AAAA"), "dewdrops"},
    };
    for (const auto& [text, key] : cases)
        EXPECT_THROW(AssetbundleDES::DecryptDES(text, key), FormatError) << text << " with " << key;
    // With this key all rounds of DES use the same subkey, so encrypting twice would give the text
    // back. It is refused.
    EXPECT_THROW(AssetbundleDES::EncryptDES("monster", "\1\1\1\1\1\1\1\1"), FormatError);
}
