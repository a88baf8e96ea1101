/*
 * Checks the two ways to get a key: the one number that a build packs with its content, and keys
 * by id from a JSON file in the data folder. Both go through one shared instance that remembers
 * what it has read, so the cases of the first test each need a process of their own.
 */
#include "client/assets/EncryptKeyConfig.h"

#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/pack/Resources.h"
#include "tests/FreshProcess.h"
#include "tests/Logged.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

using testing::AllOf;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

TEST(EncryptKeyConfig, TheKeyComesFromTheBuildWithItsDigitsSpread) {
    PackedContent content({{"resources/Hint.txt", ""}});
    const std::string keyFile = content.Folder + "/encrypt_key.txt";
    const std::string made = Files::ReadText(keyFile);
    EXPECT_TRUE(content.Pack());
    EXPECT_EQ(Files::ReadText(keyFile), made) << "it stays the same from build to build";

    // A 0 goes in before the last three digits: 12345 / 1000 * 10000 + 345 = 120345. The largest
    // int gives 21474830647, which wraps round 32 bits to -5833. Text that is no int gives 0.
    const std::pair<const char*, int> cases[] = {
        {" 12345\r\n", 120345}, {"999", 999}, {"-12345", -120345}, {"2147483647", -5833}, {"2147483648", 0}, {"secret", 0}};
    for (const auto& [text, key] : cases)
        InFreshProcess([&] {
            Files::Write(keyFile, text);
            EXPECT_TRUE(content.Pack());
            Resources::Open(content.Out());
            Logged logged;
            EXPECT_EQ(EncryptKeyConfig::Instance().GetKey(), key);
            EXPECT_EQ(EncryptKeyConfig::Instance().GetKey(), key);
            // The comparison gives 1 or 0, the number of lines expected from both calls together.
            EXPECT_EQ(logged.Lines.size(), key == 0) << "once, and only when it is no number";
            EXPECT_THAT(logged.Lines, Each(Not(HasSubstr(text))));
        });
}

TEST(EncryptKeyConfig, ABuildWithoutAKeyFailsEachTime) {
    Logged logged;
    EXPECT_THROW(EncryptKeyConfig::Instance().GetKey(), std::runtime_error);
    // A failure isn't remembered: the second call looks again, logs again and throws again.
    EXPECT_THROW(EncryptKeyConfig::Instance().GetKey(), std::runtime_error);
    EXPECT_THAT(logged.Take(), AllOf(testing::SizeIs(2), Each("info: Can't find encrypt_key.txt, pleasse check it!")));
}

TEST(EncryptKeyConfig, KeysByIdMayLieBesideTheProgram) {
    const std::string folder = Folders::Data() + "/VantorFramework", path = folder + "/diff_Config/client/encrypt_key.json";
    Files::DeleteFolder(folder);
    EncryptKeyConfig& keys = EncryptKeyConfig::Instance();
    Logged logged;
    // Without a file, the id itself serves as the key.
    EXPECT_EQ(keys.RecordEncyptKey(7), 7);
    EXPECT_THAT(logged.Take(), ElementsAre("error: " + path, StartsWith("exception: "),
                                           "error: Encypt key parse error:base node is not dictionary!", HasSubstr("7")));

    Files::MakeFolder(Files::FolderOf(path));
    // The first entry for id 7 wins over the second. The entry for 8 has no key, and reading stops
    // there, so 9 isn't found and comes back as itself.
    Files::Write(path, R"([{"id": 7, "key": 4711}, {"id": 7, "key": 2}, {"id": 8}, {"id": 9, "key": 3}])");
    EXPECT_EQ(keys.RecordEncyptKey(7), 4711);
    // The key that was found must not appear in the last line.
    EXPECT_THAT(logged.Take(), ElementsAre("error: Repeating id in Encypt_key.json, which is 7,please chech it.", StartsWith("exception: "),
                                           Not(HasSubstr("4711"))));
    EXPECT_EQ(keys.RecordEncyptKey(9), 9) << "nothing behind a damaged entry is read";
    Files::DeleteFolder(folder);
}
