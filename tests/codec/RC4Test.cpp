#include "engine/codec/RC4.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <string>

TEST(RC4, EnciphersAsPublishedInWhateverPiecesItGetsIt) {
    const struct {
        std::string Key, Plain, Enciphered;
    } cases[] = {
        {"Key", "Plaintext", "\xBB\xF3\x16\xE8\xD9\x40\xAF\x0A\xD3"},
        {"Wiki", "pedia", "\x10\x21\xBF\x04\x20"},
        {"Secret", "Attack at dawn", "\x45\xA0\x1F\x64\x5F\xC3\x5B\x38\x35\x52\x54\x4B\x9B\xF5"},
    };
    RC4 cipher;
    for (const auto& one : cases)
        for (std::size_t cut = 0; cut <= one.Plain.size(); ++cut) {
            cipher.SetKey(one.Key);
            std::string bytes = one.Plain;
            cipher.Crypt({bytes.data(), cut});
            cipher.Crypt({bytes.data() + cut, bytes.size() - cut});
            EXPECT_EQ(bytes, one.Enciphered) << cut;
        }
    EXPECT_THROW(cipher.SetKey(""), RangeError);
}
