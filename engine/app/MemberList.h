#pragma once

#include <string>

// Lists everything that content and scripts can use, for the tool that makes the reference: one class a line, as in
// ClassList but with these members in addition, and then the shaders.
//
//     "defaults": {"Volume": 1, ...}      what the fields hold in a new one
//     "members": [
//         {"name": "Volume", "type": "float", "isWritten": true},
//         {"name": "Play", "takes": "void (float, int)", "optional": 1, "isOfClass": true}]
//
// Types are written as in C++. "optional" counts the last arguments that may be left out; "isOfClass" is there for what
// needs no object.
namespace MemberList {

void WriteFile(const std::string& path);

}  // namespace MemberList
