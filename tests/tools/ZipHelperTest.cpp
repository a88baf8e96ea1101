#include "client/tools/ZipHelper.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "engine/base/Errors.h"
#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"

#include <gtest/gtest.h>

#include <openssl/evp.h>

namespace {

// A build whose ClientConfig has a key for encrypted texts.
class ZipHelperTexts : public testing::Test {
protected:
    ZipHelperTexts() { Resources::Open(m_Content.Out()); }

private:
    // Both values are in Base64: the key "dewdrops", and the initialization vector "0123456789abcdefgh".
    PackedContent m_Content{{{"resources/ClientConfig.lua", R"(return ClientConfig {
        TextKey = "ZGV3ZHJvcHM=", TextKeyStart = "MDEyMzQ1Njc4OWFiY2RlZmdo"})"}}};
};

}  // namespace

TEST_F(ZipHelperTexts, ComeBack) {
    const std::pair<std::string, std::size_t> cases[] = {{"", 12}, {"monster", 12}, {"monsters", 24}, {"怪物 😀", 24}};
    for (const auto& [text, length] : cases) {
        EXPECT_EQ(ZipHelper::EncryptString(text).size(), length) << text;
        EXPECT_EQ(ZipHelper::DecryptString(ZipHelper::EncryptString(text)), text);
    }
    // Another program has encrypted "monster" to this: data from elsewhere has to be readable, too.
    const std::string secret = "LO4T7X4xqIY=";
    EXPECT_EQ(ZipHelper::EncryptString("monster"), secret);
    for (const char* const wrong : {"monster", "AAAAAAAAAA==", "", "AAAAAAAAAAA="})
        EXPECT_THROW(ZipHelper::DecryptString(wrong), FormatError) << wrong;

    // Only the first 8 bytes of the initialization vector count.
    ClientConfig& build = Client::Client_Config();
    build.TextKeyStart = "MDEyMzQ1Njc=";
    EXPECT_EQ(ZipHelper::EncryptString("monster"), secret);
    build.TextKeyStart = "MDEyMzQ1Njg=";
    EXPECT_NE(ZipHelper::EncryptString("monster"), secret);
}

TEST_F(ZipHelperTexts, NeedAKey) {
    ClientConfig& build = Client::Client_Config();
    const std::pair<const char*, const char*> cases[] = {
        {"", "MDEyMzQ1Njc="},
        {"ZGV3ZHJvcHM=", ""},
        {"dewdrops", "MDEyMzQ1Njc="},
        {"AQEBAQEBAQE=", "MDEyMzQ1Njc="},
        {"ZGV3ZHJvcHM=", "MDEy"}};
    for (const auto& [key, start] : cases) {
        build.TextKey = key;
        build.TextKeyStart = start;
        EXPECT_THROW(ZipHelper::EncryptString("monster"), FormatError) << key << " " << start;
        EXPECT_THROW(ZipHelper::DecryptString("AAAAAAAAAAA="), FormatError) << key << " " << start;
    }
}

TEST(ZipHelper, GivesTheDigestOfData) {
    EXPECT_EQ(ZipHelper::GetMD5HashFromFile(""), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ZipHelper::GetMD5HashFromFile({"a\0b", 3}), "70350f6027bce3713f6b76473084309b");

    EVP_default_properties_enable_fips(nullptr, 1);  // as on machines that allow no MD5
    try {
        ZipHelper::GetMD5HashFromFile("");
        FAIL() << "there can't be a digest";
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "GetMD5HashFromFile() fail,error:MD5 can't be used here.");
    }
}
