#include "tests/pack/PackedContent.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/object/ClassList.h"
#include "tests/Folders.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

PackedContent::PackedContent(const std::map<std::string, std::string>& files) {
    std::string folder = "/tmp/omni-content-XXXXXX";
    if (!mkdtemp(folder.data()))
        throw std::runtime_error("no folder for the test");
    Folder = folder;
    ClassInfo::DescribeAll();
    ClassList::WriteFile(Folder + "/classes");
    for (const auto& [path, text] : files)
        Write(path, text);
    Pack();
}

// Not with Files::DeleteFolder: if the game has run in this process, Files only allows changes in the game's own folder.
PackedContent::~PackedContent() { std::filesystem::remove_all(Folder); }

void PackedContent::Write(const std::string& path, const std::string& text) {
    const std::string file = Folder + "/content/" + path;
    Files::MakeFolder(file.substr(0, file.rfind('/')));
    Files::Write(file, text);
}

void PackedContent::Remove(const std::string& path) { Files::Delete(Folder + "/content/" + path); }

bool PackedContent::Pack() {
    const std::string command = Quoted(BuildFolder + "/omni-pack") + " " + Folder + "/content " + Out() + " --classes " + Folder +
                                "/classes --encrypt-key " + Folder + "/encrypt_key.txt " + Options + " 2> " + Folder + "/messages";
    const int status = std::system(command.c_str());
    Messages = Replace(Files::ReadText(Folder + "/messages"), Folder + "/content/", "");
    return status == 0;
}

std::map<std::string, std::string> FilesOfTheGame(const std::vector<std::string>& paths) {
    std::map<std::string, std::string> files;
    for (const std::string& path : paths)
        files[path] = Files::ReadBytes(SourceFolder + "/content/" + path);
    return files;
}

bool PackSampleGame(const std::string& folder) {
    // All tests copy the same packs. omni-pack only packs what has changed since its last run, and the lock makes tests that run at
    // the same time wait for one another.
    const std::string packs = Quoted(BuildFolder + "/tests/content");
    const std::string pack = Quoted(BuildFolder + "/omni-pack") + " " + Quoted(SourceFolder + "/content") + " " + packs;
    const std::string command = "mkdir -p " + packs + " && (flock 9 && " + pack + " && cp -r " + packs + "/. " + Quoted(folder) + ") 9> " +
                                packs + ".lock 2> /dev/null";
    return std::system(command.c_str()) == 0;
}
