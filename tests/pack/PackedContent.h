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
    bool Pack();  // false when omni-pack reported an error, and not only warnings

    std::string Options;   // more command-line options for omni-pack
    std::string Messages;  // of omni-pack's last run, without the content folder's path
    std::string Folder;    // with "content" and "out" in it
    std::string Out() const { return Folder + "/out"; }
    std::string PackFile(const std::string& name) const { return Out() + "/Android/" + name; }
};

// Files of the sample game, by path below the content folder.
std::map<std::string, std::string> FilesOfTheGame(const std::vector<std::string>& paths);

// Copies the packed sample game into this folder. False when omni-pack or the copying fails.
bool PackSampleGame(const std::string& folder);
