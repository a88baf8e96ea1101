#include "engine/codec/Zlib.h"

#include "engine/base/Errors.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

TEST(Zlib, GivesBackWhatItPackedAndRefusesAllElse) {
    std::mt19937 random(1);
    for (const std::size_t size : {0, 1, 63, 64, 65, 5000, 300'000}) {
        std::string same(size, 'a'), mixed = same;
        for (char& byte : mixed)
            byte = static_cast<char>(random());
        for (const std::string& bytes : {same, mixed}) {
            const std::string packed = Zlib::Compress(bytes);
            EXPECT_EQ(Zlib::Decompress(packed), bytes);
            EXPECT_THROW(Zlib::Decompress(packed.substr(0, packed.size() - 1)), FormatError);
            EXPECT_THROW(Zlib::Decompress(packed.substr(1)), FormatError);
        }
    }
    EXPECT_THROW(Zlib::Decompress(""), FormatError);
}
