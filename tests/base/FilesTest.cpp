/*
 * Checks the file operations of Files on real files in a temporary folder, which the fixture makes
 * before each test and deletes after it. The first tests cover whole replacement, writing in place
 * and moving obstacles aside, then come the errors. The last two cover the limits: Files::Below
 * refuses names that lead out of a root, and Files::AllowChanges restricts which paths may be
 * changed at all. That restriction outlasts the call, so the fixture's own clean-up depends on it
 * too.
 */
#include "engine/base/Files.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include <sys/stat.h>
#include <unistd.h>

using testing::UnorderedElementsAre;

namespace {

class FilesTest : public testing::Test {
protected:
    FilesTest() { Files::MakeFolder(m_Root); }
    ~FilesTest() override { Files::DeleteFolder(m_Root); }

    // The process number keeps test runs at the same time apart. Tests within one process share
    // this path, so each has to leave it deleted.
    const std::string m_Root = testing::TempDir() + "omni-files-" + std::to_string(getpid());
};

}  // namespace

TEST_F(FilesTest, AFileIsReplacedWholeAndLeavesNothingBeside) {
    const std::string path = m_Root + "/a.txt";
    Files::Write(path, std::string(100'000, 'x'));
    // The mark at the start and the character take 3 bytes each. ReadText drops the mark, while
    // Size counts all 6 bytes.
    Files::Write(path, "\xEF\xBB\xBF风");
    EXPECT_EQ(Files::ReadText(path), "风");
    EXPECT_EQ(Files::Size(path), 6);
    Files::Append(path, "!");
    Files::Copy(path, m_Root + "/b.txt");
    Files::Move(path, m_Root + "/c.txt");
    EXPECT_EQ(Files::ReadText(m_Root + "/b.txt"), "风!");
    Files::MakeFolder(m_Root + "/x/y");
    // Only direct children are listed, files and folders apart, so "x/y" appears in neither list.
    // A leftover of the writes would show up here.
    EXPECT_THAT(Files::List(m_Root), UnorderedElementsAre(m_Root + "/b.txt", m_Root + "/c.txt"));
    EXPECT_THAT(Files::ListFolders(m_Root), UnorderedElementsAre(m_Root + "/x"));

    Files::WritePrivate(path, "secret");
    struct stat info;
    ASSERT_EQ(stat(path.c_str(), &info), 0);
    EXPECT_EQ(info.st_mode & 0777, 0600u);
}

// A process that is killed while it writes a file leaves a half-written one beside, whose name ends in ".new". The next write overwrites
// that. Several threads that write the same file take turns.
TEST_F(FilesTest, AHalfWrittenFileIsNoObstacle) {
    const std::string path = m_Root + "/a.txt";
    // These 1000 bytes are longer than what is written next, so a leftover that was overwritten
    // but not cut off would show as a tail of x.
    Files::Append(path + ".new", std::string(1000, 'x'));
    Files::Write(path, "whole");
    EXPECT_EQ(Files::ReadText(path), "whole");
    Files::Append(path + ".new", std::string(1000, 'x'));
    Files::WritePrivate(path, "private");
    EXPECT_EQ(Files::ReadText(path), "private");
    {
        // A jthread joins when it is destroyed, so the end of this block waits for all writers
        // before the file is read.
        std::vector<std::jthread> writers;
        for (char letter = 'a'; letter < 'e'; ++letter)
            writers.emplace_back([&, letter] {
                for (int i = 0; i < 100; ++i)
                    Files::Write(path, std::string(10'000, letter));
            });
    }
    const std::string text = Files::ReadText(path);
    // Which letter wins is open, but mixed letters or another length would mean that two writes
    // got into each other.
    EXPECT_EQ(text, std::string(10'000, text[0]));
    EXPECT_THAT(Files::List(m_Root), UnorderedElementsAre(path));
}

TEST_F(FilesTest, ManyFilesAreWrittenInPlace) {
    const std::string path = m_Root + "/packs/one";
    // "first" and "other" are equally long, so comparing sizes wouldn't be enough to notice the
    // change. "short" after the longer text shows that the file is cut off. Nobody has made the
    // folder "packs" before.
    for (const char* const text : {"first", "other", "", "a longer one", "short"}) {
        Files::WriteInPlace(path, text);
        EXPECT_EQ(Files::ReadText(path), text);
    }
    // Sets the time to the clock's epoch as a marker, which a real write would replace with the
    // present.
    std::filesystem::last_write_time(path, {});
    Files::WriteInPlace(path, "short");
    EXPECT_EQ(std::filesystem::last_write_time(path), std::filesystem::file_time_type()) << "nothing has changed";
}

TEST_F(FilesTest, WhatIsInAStoredFilesWayIsSetAside) {
    const std::string path = m_Root + "/game/lists/list.json";
    // A file takes the place of each parent folder of the list in turn, first "game", then
    // "game/lists". MakePlace renames it with ".damaged" and makes the folders, so that the write
    // succeeds.
    for (const std::string& place : {m_Root + "/game", m_Root + "/game/lists"}) {
        Files::DeleteFolder(m_Root + "/game");
        Files::MakeFolder(Files::FolderOf(place));
        Files::Write(place, "a file");
        Files::Delete(path);
        Files::MakePlace(path);
        Files::Write(path, "[]");
        EXPECT_EQ(Files::ReadText(place + ".damaged"), "a file");
    }
    Files::Delete(path);
    // Now a folder is where the file itself belongs. It is set aside together with its contents.
    Files::MakeFolder(path + "/folder");
    Files::MakePlace(path);
    EXPECT_TRUE(Files::FolderExists(path + ".damaged/folder"));
    EXPECT_FALSE(Files::FolderExists(path));
}

TEST_F(FilesTest, FailuresSayWhatAndWhy) {
    const std::string missing = m_Root + "/missing/file";
    EXPECT_THROW(Files::ReadText(missing), FileNotFound);
    // Write doesn't make missing folders, unlike WriteInPlace.
    EXPECT_THROW(Files::Write(missing, ""), FileNotFound);
    EXPECT_THROW(Files::Copy(missing, m_Root + "/copy"), FileNotFound);
    EXPECT_THROW(Files::List(missing), FileNotFound);
    EXPECT_THROW(Files::Size(missing), FileNotFound);
    EXPECT_THROW(Files::ReadText(m_Root), FileError);
    EXPECT_THROW(Files::Write(m_Root, ""), FileError);
    EXPECT_THROW(Files::Delete(m_Root), FileError);
    // Deleting what doesn't exist is no error.
    Files::Delete(missing);
    Files::DeleteFolder(missing);
    // A system call would end the path at the zero and delete m_Root itself.
    EXPECT_THROW(Files::DeleteFolder(m_Root + std::string("\0x", 2)), FileError) << "not the folder before the zero";
    EXPECT_THAT(Files::List(m_Root), testing::IsEmpty());
    try {
        Files::Write(missing, "");
    } catch (const FileError& error) {
        EXPECT_EQ(error.what(), "Can't write \"" + missing + "\": No such file or directory");
        EXPECT_EQ(error.Path, missing);
    }
}

TEST_F(FilesTest, NamesFromOutsideStayBelowTheirRoot) {
    Files::MakeFolder(m_Root + "/root/real");
    std::filesystem::create_symlink("real", m_Root + "/root/inner");
    std::filesystem::create_symlink(m_Root, m_Root + "/root/outer");
    std::filesystem::create_symlink("/nowhere/at/all", m_Root + "/root/dangling");
    const std::string root = m_Root + "/root";

    // "..a" only begins with dots, and "inner" links to a folder within the root. The result is
    // the joined path as written, with links and "./" left in.
    for (const char* name : {"a", "a/b.txt", "..a/b..", "real/new", "inner/new", "./a", "风 1%"})
        EXPECT_EQ(Files::Below(root, name), root + "/" + name);
    // A backslash separates folders like a slash, and "a/.." is refused because it is the root
    // itself. "inner/../../a" climbs one level too far, and "dangling" points outside although its
    // target doesn't exist.
    for (const std::string name : {"", " ", "..", "../a", "a/../../b", "a/..", "a\\..\\..\\b", "/etc/passwd", "\\a", "outer", "outer/a",
                                   "inner/../../a", "dangling", "dangling/a"})
        EXPECT_THROW(Files::Below(root, name), FileAccessDenied) << name;
    EXPECT_THROW(Files::Below(root, std::string("a\0b", 3)), FileAccessDenied);

    // The root itself may be reached through a link.
    EXPECT_EQ(Files::Below(root + "/outer/root", "inner/a"), root + "/outer/root/inner/a");
}

TEST_F(FilesTest, OnlyAllowedPlacesAreChanged) {
    const std::string own = m_Root + "/own", other = m_Root + "/other", file = other + "/a", single = other + "/single";
    for (const std::string& folder : {own, other, m_Root + "/owner"})
        Files::MakeFolder(folder);
    Files::Write(file, "mine");
    Files::AllowChanges(own);
    Files::AllowChanges(single);

    // Each path is near an allowed one but not in it: ".." leaves "own", "owner" and "single.txt"
    // merely begin with an allowed name, and "a" is relative.
    for (const std::string& path : {file, own + "/../other/a", m_Root + "/owner/a", single + ".txt", std::string("a")}) {
        EXPECT_THROW(Files::Write(path, ""), FileAccessDenied) << path;
        EXPECT_THROW(Files::WriteSynced(path, ""), FileAccessDenied) << path;
        EXPECT_THROW(Files::WriteInPlace(path, ""), FileAccessDenied) << path;
        EXPECT_THROW(Files::Append(path, "x"), FileAccessDenied) << path;
        EXPECT_THROW(Files::Delete(path), FileAccessDenied) << path;
        // A move also changes the place it takes the file from, so an allowed target isn't enough.
        // A copy only needs its target allowed, as the one from "other" into "own" shows below.
        EXPECT_THROW(Files::Move(path, own + "/a"), FileAccessDenied) << path;
        EXPECT_THROW(Files::Copy(file, path), FileAccessDenied) << path;
        EXPECT_THROW(Files::MakeFolder(path + "/new"), FileAccessDenied) << path;
        EXPECT_THROW(Files::DeleteFolder(Files::FolderOf(path)), FileAccessDenied) << path;
    }
    EXPECT_EQ(Files::ReadBytes(file), "mine");
    EXPECT_THAT(Files::List(other), UnorderedElementsAre(file));

    Files::MakePlace(own + "/new/b");
    Files::Copy(file, own + "/new/b");
    Files::Move(own + "/new/b", own + "/c");
    // "single" was allowed by itself, so it can be written although its folder stays closed.
    Files::Write(single, "mine");
    EXPECT_THAT(Files::List(own), UnorderedElementsAre(own + "/c"));
    Files::AllowChanges(m_Root);  // so that the test can delete it
}
