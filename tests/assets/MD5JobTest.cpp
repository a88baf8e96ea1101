/*
 * Checks the digests and streams that the loading of packs rests on. Known MD5 values stand as
 * anchors, and the digests of a whole list of files have to agree with those of the same bytes in
 * memory. Some streams give few bytes at a time or claim a wrong length, so that reading into the
 * one shared buffer is tried at its edges. The last test also covers a chain of callbacks that
 * changes while it is being called.
 */
#include "client/assets/MD5Job.h"

#include "client/assets/AssetBundleMD5.h"
#include "client/assets/CacheStream.h"
#include "client/assets/XORFileStream.h"
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "engine/pack/PackFile.h"
#include "tests/Logged.h"

#include <gmock/gmock.h>

#include <algorithm>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

constexpr const char* OfNothing = "d41d8cd98f00b204e9800998ecf8427e";
constexpr const char* OfAbc = "900150983cd24fb0d6963f7d28e17f72";

std::string FileWith(const std::string& name, std::string_view bytes) {
    const std::string path = Folders::Persistent() + "/" + name;
    Files::Write(path, bytes);
    return path;
}

// Reads at most three bytes at a time, as a slow disk may. Its Length is `says`, even if it has fewer bytes.
struct SlowStream : ReadStream {
    std::string Bytes;
    std::int64_t Says;
    std::size_t At = 0;

    SlowStream(std::string bytes, std::int64_t says) : Bytes(std::move(bytes)), Says(says) {}
    std::int64_t Length() override { return Says; }
    void Seek(std::int64_t position) override { At = static_cast<std::size_t>(position); }
    std::size_t Read(void* buffer, std::size_t count) override {
        // Asked for 8 or more, a stream of eight bytes gives 3, 3, 2 and then 0, so a reader has
        // to go on until it has them all.
        count = std::min({count, Bytes.size() - At, std::size_t(3)});
        std::copy_n(Bytes.data() + At, count, static_cast<char*>(buffer));
        At += count;
        return count;
    }
};

}  // namespace

TEST(MD5Job, AllWaysGiveTheSameDigests) {
    const std::string missing = Folders::Persistent() + "/missing", empty = FileWith("empty", ""), abc = FileWith("abc", "abc");
    for (const auto digestOf : {&MD5Job::GenerateFileMD5, &MD5Job::GenerateFileMD5Cached}) {
        EXPECT_EQ(digestOf(missing), "");
        EXPECT_EQ(digestOf(empty), OfNothing);
        EXPECT_EQ(digestOf(abc), OfAbc);
    }
    EXPECT_EQ(MD5Job::Md5Sum("abc"), OfAbc);

    std::vector<std::string> paths;
    std::vector<std::optional<std::string>> digests;
    // Sizes run from 0 to 49,000 bytes. The digests have to come back in the order of the paths,
    // whichever file is done first.
    for (int i = 0; i < 50; ++i) {
        const std::string text(static_cast<std::size_t>(i) * 1000, 'x');
        paths.push_back(FileWith("file" + ToText(i), text));
        digests.push_back(MD5Job::Md5Sum(text));
    }
    paths.push_back(missing);
    // A missing file fills its place with an empty string, not with an empty optional.
    digests.emplace_back("");
    EXPECT_EQ(MD5Job::RunMD5Job(paths), digests);
    EXPECT_THAT(MD5Job::RunMD5Job({}), IsEmpty());
}

TEST(CacheStream, KeepsOnePieceOfMemoryForAllFiles) {
    Logged logged;
    SlowStream slow("abcdefgh", 8);
    EXPECT_EQ(*CacheStream::Read(&slow), "abcdefgh");
    EXPECT_EQ(CacheStream::Read(&slow), nullptr) << "it is at its end";
    EXPECT_EQ(CacheStream::Read(nullptr), nullptr);
    EXPECT_FALSE(CacheStream::IsBusy());
    EXPECT_THAT(logged.Take(), IsEmpty());

    SlowStream torn("abcd", 10);
    // The buffer held eight bytes before. Were its size not set anew, efgh would still follow.
    EXPECT_EQ(*CacheStream::Read(&torn), "abcd") << "and nothing of the file before";
    EXPECT_THAT(logged.Take(), ElementsAre("error: 读取到的长度4,数据流总长度10,二者不一致!!"));

    EXPECT_GE(CacheStream::Stream().capacity(), CacheStream::BufferBytes);
    CacheStream::Read(PackFile::FileStream(FileWith("large", std::string(3 * CacheStream::BufferBytes, 'x'))).get());
    EXPECT_GE(CacheStream::Stream().capacity(), 3 * CacheStream::BufferBytes);
    CacheStream::Clear();
    EXPECT_LT(CacheStream::Stream().capacity(), 2 * CacheStream::BufferBytes);

    SlowStream endless("a", -1);
    // A length below zero ends in a logged exception. The busy mark has to be gone after that way
    // out too.
    EXPECT_EQ(CacheStream::Read(&endless), nullptr);
    EXPECT_THAT(logged.Take(), ElementsAre(StartsWith("exception: ")));
    EXPECT_FALSE(CacheStream::IsBusy());
}

TEST(XORFileStream, UnmasksWhereverItReads) {
    constexpr int Key = 0x1a5;  // only the low byte counts
    // The first byte equals the low byte of the key and so unmasks to zero; the loop leaves it
    // alone and masks the other five.
    std::string masked = "\xa5plain";
    for (std::size_t i = 1; i < masked.size(); ++i)
        masked[i] = static_cast<char>(masked[i] ^ 0xa5);
    XORFileStream stream(FileWith("masked", masked), Key);
    EXPECT_EQ(stream.Length(), 6);
    std::string buffer = "........";
    EXPECT_EQ(stream.Read(buffer.data() + 2, 6), 6u);
    EXPECT_EQ(buffer, std::string("..\0plain", 8));
    // From position 3 only ain is left, so 3 of the 8 bytes asked for arrive and the position ends
    // at 3 + 3 = 6.
    stream.Seek(3);
    EXPECT_EQ(stream.Read(buffer.data(), 8), 3u);
    EXPECT_EQ(buffer.substr(0, 3), "ain");
    EXPECT_EQ(stream.Position(), 6);
    EXPECT_THROW(XORFileStream(Folders::Persistent() + "/missing", Key), std::exception);
}

TEST(AssetBundleMD5, DigestsPartsAndCallsAllWhoAsked) {
    const std::vector<std::string> parts = {"x", "ab", "c"};
    // Skips one part and joins the next two, ab and c, to abc. A count of 0 is fine even from
    // place 9, but two parts from place 2 are one too many.
    EXPECT_EQ(AssetBundleMD5::GenerateSrcAssetsMD5(parts, 1, 2), OfAbc);
    EXPECT_EQ(AssetBundleMD5::GenerateSrcAssetsMD5(parts, 9, 0), OfNothing);
    EXPECT_THROW(AssetBundleMD5::GenerateSrcAssetsMD5(parts, 2, 2), RangeError);
    EXPECT_EQ(AssetBundleMD5::GetFileSize(Folders::Persistent()), 0);
    EXPECT_EQ(AssetBundleMD5::GetFileSize(FileWith("abc", "abc")), 3);

    std::string calls;
    CallbackChain<int> chain, other{nullptr, [&](int i) { calls += "b" + ToText(i); }};
    EXPECT_FALSE(chain);
    // Empties the chain and fails while the chain is being called. The callback after it still
    // gets its turn, and only then does the exception reach the caller.
    chain += {nullptr, [&](int i) {
                  calls += "a" + ToText(i);
                  chain = nullptr;
                  throw std::runtime_error("not I");
              }};
    chain += other;
    chain += nullptr;
    EXPECT_THROW(chain(1), std::runtime_error);
    EXPECT_EQ(calls, "a1b1") << "one that fails keeps it from nobody";
    EXPECT_FALSE(chain);
}
