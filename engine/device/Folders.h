#pragma once

#include <string>
#include <vector>

// Where the program finds and leaves its files. Absolute paths without a slash at the end.
namespace Folders {

// Writable: downloads, preferences. Until it is set, a new folder that is deleted at the end of the program.
const std::string& Persistent();
void SetPersistent(const std::string& folder);  // made if it is missing

// The folder below Persistent for what the game downloads. Nothing secret may lie there: scripts can read its files by
// web requests, like those that were shipped.
std::string Downloads();
void SetDownloadsName(const std::string& name);  // of the folder; may be called before main

// The folder below Persistent for compiled shader programs. The graphics device runs these, as the client runs
// its downloads. So scripts must not write to either folder, nor replace the program's own files beside them:
// IsOfProgram says whether a path below Persistent lies in such a place.
std::string Programs();
bool IsOfProgram(const std::string& path);

// Read-only: what was shipped with the program.
const std::string& Packaged();
void SetPackaged(const std::string& folder);

// Check paths from outside, such as a script's, and return them: Downloaded if the file lies among the downloads,
// Readable also if it was shipped. For all others they throw FileAccessDenied.
std::string Downloaded(const std::string& path);
std::string Readable(const std::string& path);

// Where the program itself lies.
const std::string& Data();
void SetData(const std::string& folder);

// As it was at start.
const std::string& WorkingDirectory();
void SetWorkingDirectory(const std::string& folder);

// The folder for the data of this user of the machine.
std::string OfUser();

// The process's arguments, the program's path first.
const std::vector<std::string>& Arguments();
void SetArguments(std::vector<std::string> arguments);

}  // namespace Folders
