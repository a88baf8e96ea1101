#pragma once

#include <string>
#include <vector>

// Where the program finds and leaves its files. Absolute paths without a slash at the end.
namespace Folders {

const std::string& Persistent();        // writable: downloads, preferences
const std::string& Packaged();          // read-only: what was shipped with the program
const std::string& Data();              // the installed program's own data
const std::string& WorkingDirectory();

void SetPersistent(const std::string& folder);  // made if it is missing
void SetPackaged(const std::string& folder);
void SetData(const std::string& folder);
void SetWorkingDirectory(const std::string& folder);

// The process's arguments, the program's path first.
const std::vector<std::string>& Arguments();

}  // namespace Folders
