#pragma once

#include <string>
#include <vector>

// Where the program finds and leaves its files. Absolute paths without a slash at the end.
namespace Folders {

// Writable: downloads, preferences. Until it is set, a new folder that goes away with the program.
const std::string& Persistent();
void SetPersistent(const std::string& folder);  // made if it is missing

// The part of it for what the game downloads. Nothing secret lies there: web requests read it, as they do what was shipped.
std::string Downloads();
void SetDownloadsName(const std::string& name);  // what the game calls it; may be said before main

// Another one for what the graphics device has made of shaders. It runs that unseen, and the client its downloads: scripts write to
// neither, nor take the place of the program's own files, which lie beside the folders.
std::string Programs();
bool IsOfProgram(const std::string& path);

// Read-only: what was shipped with the program.
const std::string& Packaged();
void SetPackaged(const std::string& folder);

// For paths from outside, such as a script's: the path, once it is sure that it lies among the downloads, or there or in what
// was shipped. They throw FileAccessDenied.
std::string Downloaded(const std::string& path);
std::string Readable(const std::string& path);

// Where the program itself lies.
const std::string& Data();
void SetData(const std::string& folder);

// As it was at start.
const std::string& WorkingDirectory();
void SetWorkingDirectory(const std::string& folder);

// Where a program leaves what belongs to this user of the machine.
std::string OfUser();

// The process's arguments, the program's path first.
const std::vector<std::string>& Arguments();
void SetArguments(std::vector<std::string> arguments);

}  // namespace Folders
