#pragma once

#include <map>
#include <string>
#include <vector>

// A content folder of its own for one test, packed by the real omni-pack against the classes of the test program.
class PackedContent {
public:
    // Texts by path below the content folder.
    explicit PackedContent(const std::map<std::string, std::string>& files);
    ~PackedContent();

    void Write(const std::string& path, const std::string& text);
    void Remove(const std::string& path);
    bool Pack();  // false when omni-pack found something wrong

    std::string Options;   // more command-line options for omni-pack
    std::string Messages;  // what omni-pack wrote last, the content folder's path left out
    std::string Folder;    // with "content" and "out" in it
    std::string Out() const { return Folder + "/out"; }
    std::string PackFile(const std::string& name) const { return Out() + "/Android/" + name; }
};

// Files of the sample game, by path below the content folder.
std::map<std::string, std::string> FilesOfTheGame(const std::vector<std::string>& paths);

// A copy of the sample game, packed, in this folder.
bool PackSampleGame(const std::string& folder);
