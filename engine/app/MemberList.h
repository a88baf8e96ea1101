#pragma once

#include <string>

// Lists the classes and shaders that content and scripts can use, for the tool that makes the reference: each on a line. Classes are
// described as in ClassList, but with these members in addition:
//
//     "defaults": {"Volume": 1, ...}      what the fields hold in a new object
//     "members": [
//         {"name": "Volume", "type": "float", "isWritten": true},
//         {"name": "Play", "takes": "void (float, int)", "optional": 1, "isOfClass": true}]
//
// Types are written as in C++. "isWritten" marks variables that scripts can set; "optional" counts the last arguments that
// may be left out; "isOfClass" marks static members, which need no object.
namespace MemberList {

void WriteFile(const std::string& path);

}  // namespace MemberList
