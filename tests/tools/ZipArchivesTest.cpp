#include "client/tools/ZipHelper.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/frame/WallClock.h"
#include "tests/Folders.h"
#include "tests/Fuzz.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <random>
#include <sstream>

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::ThrowsMessage;
using testing::UnorderedElementsAre;

namespace {

using Contents = std::map<std::string, std::string>;

class ZipArchives : public testing::Test {
protected:
    void Write(const std::string& path, const std::string& text) const {
        Files::MakeFolder(Files::FolderOf(Root + path));
        Files::WriteInPlace(Root + path, text);
    }
    // All files below a folder.
    Contents Under(const std::string& folder) const {
        Contents files;
        if (Files::FolderExists(Root + folder))
            for (const auto& entry : fs::recursive_directory_iterator(Root + folder))
                if (!entry.is_directory())
                    files[entry.path().lexically_relative(Root + folder)] = Files::ReadBytes(entry.path());
        return files;
    }
    // Checks an archive with another program, unzip, which has to find no errors. Returns the end of its output: a line that says so, and
    // the sorted names in the archive.
    std::string Listed(const std::string& archive) const {
        const std::string command = "export LC_ALL=C.UTF-8; (unzip -t " + Quoted(Root + archive) + " && unzip -Z1 " +
                                    Quoted(Root + archive) + " | sort) > " + Root + "list";
        EXPECT_EQ(std::system(command.c_str()), 0) << Files::ReadBytes(Root + "list");
        const std::string list = Files::ReadBytes(Root + "list");
        return list.substr(list.find("No errors detected"));
    }

    // In memory: thousands of small files take forty times as long on a disk.
    const std::string Root = (setenv("TMPDIR", "/dev/shm", 1), Folders::Persistent() + "/");
};

// Returns an archive as other programs may make it: with names exactly as given, also hostile ones, and nothing compressed.
std::string Foreign(const std::vector<std::pair<std::string, std::string>>& entries, int flags = 0) {
    std::string archive, list;
    const auto put = [](std::string& to, std::uint64_t number, int bytes) {
        for (int i = 0; i < bytes; ++i)
            to += i < 8 ? static_cast<char>(number >> 8 * i) : '\0';
    };
    for (const auto& [name, text] : entries) {
        std::uint32_t sum = ~0u;
        for (const unsigned char c : text) {
            sum ^= c;
            for (int bit = 0; bit < 8; ++bit)
                sum = sum >> 1 ^ (sum & 1 ? 0xEDB88320 : 0);
        }
        std::string facts;
        put(facts, flags, 2), put(facts, 0, 6), put(facts, ~sum, 4), put(facts, text.size(), 4), put(facts, text.size(), 4);
        put(facts, name.size(), 2), put(facts, 0, 2);
        put(list, 0x02014B50, 4), put(list, 20, 2), put(list, 20, 2);
        list += facts;
        put(list, 0, 10), put(list, archive.size(), 4);
        list += name;
        put(archive, 0x04034B50, 4), put(archive, 20, 2);
        archive += facts + name + text;
    }
    const std::size_t start = archive.size();
    archive += list;
    put(archive, 0x06054B50, 4), put(archive, 0, 4), put(archive, entries.size(), 2), put(archive, entries.size(), 2);
    put(archive, list.size(), 4), put(archive, start, 4), put(archive, 0, 2);
    return archive;
}

}  // namespace

TEST_F(ZipArchives, HoldAFolder) {
    WallClock::StartAt("2024-03-09T15:07:42");
    const Contents files = {{"x.txt", "dew"}, {"empty", ""}, {"sub/deep/怪物.txt", std::string(300'000, 'x')}};
    for (const auto& [path, text] : files)
        Write("folder/" + path, text);
    Files::MakeFolder(Root + "folder/nothing");
    fs::create_directory_symlink(Root + "folder", Root + "folder/sub/back");
    for (const int level : {-1, 0, 9}) {
        // From the second time on, the folder contains the old archive itself.
        ZipHelper::ZipFileDirectory(Root + "folder/", Root + "folder/all.zip", level);
        EXPECT_THAT(Listed("folder/all.zip"), HasSubstr("\nempty\nsub/deep/怪物.txt\nx.txt\n"));
        EXPECT_EQ(Files::Size(Root + "folder/all.zip") > 300'000, level == 0);
        Files::DeleteFolder(Root + "out");
        ZipHelper::UnZip(Root + "folder/all.zip", Root + "out", false);
        EXPECT_EQ(Under("out"), files);
    }
    EXPECT_EQ(std::system(("unzip -Z -T " + Root + "folder/all.zip x.txt | grep -q 20240309.150742").c_str()), 0);

    // Links lead from each of two folders to the other.
    Write("links/a/x", "1");
    Write("links/b/y", "2");
    fs::create_directory_symlink("../b", Root + "links/a/b");
    fs::create_directory_symlink("../a", Root + "links/b/a");
    ZipHelper::ZipFileDirectory(Root + "links", Root + "links.zip", 6);
    EXPECT_THAT(Listed("links.zip"), HasSubstr("\na/b/y\na/x\nb/a/x\nb/y\n"));

    Files::MakeFolder(Root + "bare");
    ZipHelper::ZipFileDirectory(Root + "bare", Root + "bare.zip", 6);
    ZipHelper::UnZip(Root + "bare.zip", Root + "bare", true);
    EXPECT_THAT(Under("bare"), IsEmpty());
}

TEST_F(ZipArchives, HoldSomeFiles) {
    Write("a/x.txt", "dew");
    Write("b/y.txt", "rain");
    const struct {
        int Key;
        std::string X;
    } cases[] = {{0, "dew"}, {0x101, "edv"}, {0x100, "dew"}};
    for (const auto& one : cases) {
        std::vector<int> steps;
        ZipHelper::ZipFiles(
            {Root + "a/x.txt", Root + "b/y.txt"}, Root + "some.zip", [&](int count) { steps.push_back(count); }, one.Key, 9);
        EXPECT_THAT(steps, ElementsAre(1, 2));
        ZipHelper::UnZip(Root + "some.zip", Root + "out", true);
        EXPECT_EQ(Under("out")["x.txt"], one.X) << one.Key;
        EXPECT_THAT(Listed("some.zip"), HasSubstr("\nx.txt\ny.txt\n"));
    }
    // When a file is missing, the ones before it are in a complete archive.
    EXPECT_THROW(ZipHelper::ZipFiles({Root + "a/x.txt", Root + "none"}, Root + "some.zip", nullptr, 0, 9), FileNotFound);
    EXPECT_THAT(Listed("some.zip"), HasSubstr("\nx.txt\n"));
    EXPECT_THROW(ZipHelper::ZipFiles({}, Root + "some.zip", nullptr, 0, 10), RangeError);
    EXPECT_THROW(ZipHelper::ZipFiles({Root + "some.zip"}, Root + "some.zip", nullptr, 0, 9), FileError);
    EXPECT_GT(Files::Size(Root + "some.zip"), 0);
    EXPECT_THROW(ZipHelper::ZipFileDirectory(Root + "none", Root + "empty.zip", 9), std::exception);
    EXPECT_THROW(ZipHelper::ZipFileDirectory("", Root + "empty.zip", 9), std::exception);
    ZipHelper::UnZip(Root + "empty.zip", Root + "bare", false);
    EXPECT_THAT(Under("bare"), IsEmpty());
}

TEST_F(ZipArchives, HoldOneFileUnderItsWholePath) {
    const std::string text(100'000, 'x');
    Write("a/c.txt", text);
    const std::string name = Root.substr(1) + "a/c.txt";
    ZipHelper::ZipFile(Root + "a/c.txt", Root + "one.zip");
    ZipHelper::UnZip(Root + "one.zip", Root + "out", false);
    EXPECT_THAT(Under("out"), UnorderedElementsAre(Pair(name, text)));
    for (const int blockSize : {1, 1000, 200'000, 0}) {
        ZipHelper::ZipFile(Root + "a/c.txt", Root + "one.zip", 9, blockSize);
        ZipHelper::UnZip(Root + "one.zip", Root + "out", true);
        EXPECT_THAT(Under("out"), UnorderedElementsAre(Pair(name, blockSize ? text : "")));
    }
    Write("a\\b.txt", "b");
    ZipHelper::ZipFile(Root + "a\\b.txt", Root + "one.zip");
    EXPECT_THAT(Listed("one.zip"), HasSubstr("\nb.txt\n"));

    const auto missing = ThrowsMessage<FileNotFound>("指定要压缩的文件: " + Root + "none 不存在!");
    EXPECT_THAT([&] { ZipHelper::ZipFile(Root + "none", Root + "no.zip"); }, missing);
    EXPECT_THAT([&] { ZipHelper::ZipFile(Root + "none", Root + "no.zip", 9, 100); }, missing);
    EXPECT_THROW(ZipHelper::ZipFile(Root + "a/c.txt", Root + "no.zip", 9, -1), RangeError);
    EXPECT_FALSE(Files::Exists(Root + "no.zip"));
    EXPECT_THROW(ZipHelper::ZipFile(Root + "a/c.txt", Root + "a/c.txt", 9, 100), FileError);
    EXPECT_EQ(Under("a")["c.txt"], text);
}

TEST_F(ZipArchives, OfOthersLandInTheirFolderOnly) {
    const std::string archive = Foreign(
        {{"../x.txt", "x"},
         {"a/../../x.txt", "x"},
         {"..\\x.txt", "x"},
         {"/etc/x.txt", "1"},
         {"C:\\win\\x.txt", "2"},
         {"\\\\server\\share\\net\\x.txt", "3"},
         {"", ""},
         {"folder/", ""},
         {"sub\\deep\\x.txt", "4"},
         {"x..txt", "5"}});
    Files::MakeFolder(Root + "in");
    Folders::SetWorkingDirectory(Root + "in/here");
    for (const std::string folder : {"", "in/there", "in/there/"}) {
        ZipHelper::UnZip(std::make_unique<std::istringstream>(archive), folder.empty() ? "" : Root + folder, true);
        EXPECT_EQ(Under(folder.empty() ? "in/here" : folder),
                  (Contents{{"etc/x.txt", "1"}, {"win/x.txt", "2"}, {"net/x.txt", "3"}, {"sub/deep/x.txt", "4"}, {"x..txt", "5"}}));
    }
    EXPECT_TRUE(Files::FolderExists(Root + "in/here/folder"));
    EXPECT_EQ(Under("").size(), 10u);

    // Nothing is extracted through a symbolic link that leads out of the folder.
    fs::create_directory_symlink(Root, Root + "in/here/link");
    EXPECT_THROW(
        ZipHelper::UnZip(std::make_unique<std::istringstream>(Foreign({{"link/x.txt", "x"}})), Root + "in/here", true), FileAccessDenied);
    EXPECT_FALSE(Files::Exists(Root + "x.txt"));

    // Existing files stay, unless they are to be overwritten.
    const std::string other = Foreign({{"x..txt", "new"}, {"y.txt", "new"}});
    for (const bool overwrites : {false, true}) {
        ZipHelper::UnZip(std::make_unique<std::istringstream>(other), Root + "in/there", overwrites);
        EXPECT_EQ(Under("in/there")["x..txt"], overwrites ? "new" : "5");
        EXPECT_EQ(Under("in/there")["y.txt"], "new");
    }
    EXPECT_THROW(ZipHelper::UnZip(std::make_unique<std::istringstream>(Foreign({{"x.txt", "x"}}, 1)), Root + "in", true), FormatError)
        << "needs a password";
    EXPECT_THROW(ZipHelper::UnZip(Root + "none.zip", Root + "in", true), FileError);
}

// A damaged archive gives files with the right contents or an error, and never writes outside of the folder.
TEST_F(ZipArchives, SurviveAnyDamage) {
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const std::string texts[] = {"", "dew", "rain", std::string(3000, 'y') + "rain"};
    Write("folder/x.txt", texts[1]);
    Write("folder/sub/y.txt", texts[3]);
    ZipHelper::ZipFileDirectory(Root + "folder", Root + "all.zip", 9);
    const std::string archives[] = {
        Files::ReadBytes(Root + "all.zip"), Foreign({{"a/x.txt", texts[1]}, {"b/", ""}, {"../y.txt", texts[2]}})};
    const Contents before = Under("");
    int good = 0, bad = 0;
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 10'000); round > 0; --round) {
        std::string archive = archives[random() % 2];
        for (int changes = 1 + random() % 4; changes > 0; --changes) {
            const std::size_t at = random() % archive.size();
            switch (random() % 8) {
            case 0: archive.resize(at + 1); break;
            case 1:
                archive.erase(at, random() % 20 + 1);
                archive += '\0';
                break;
            case 2: archive.insert(at, archive.substr(random() % archive.size(), random() % 100)); break;
            case 3: archive[at] = static_cast<char>(0xFF); break;
            default: archive[at] = static_cast<char>(random()); break;
            }
        }
        try {
            ZipHelper::UnZip(std::make_unique<std::istringstream>(archive), Root + "out/here", random() % 2);
            for (const auto& [path, text] : Under("out/here"))
                EXPECT_THAT(texts, testing::Contains(text)) << path << " in round " << round;
            ++good;
        } catch (const std::exception&) {
            ++bad;
        }
        Files::DeleteFolder(Root + "out/here");
        if (round % 100 == 1)
            ASSERT_EQ(Under(""), before) << round;
    }
    EXPECT_GT(good, 0);
    EXPECT_GT(bad, 0);
}
