#pragma once

#include <string>

// The list of all classes that content files can use; omni-pack checks them against it. Bases come before the classes
// below them. A line each, its parts separated by one space:
//
//     class NAME BASE          "-" without a base
//     abstract                 content can't make one
//     files FIELD .png .jpg    of an asset: content files with these endings become one, and fill this field
//     field NAME TYPE CLASS    own ones; the type in the letters of packs ("[@": a list of references), "-" without a class
//     value NAME NUMBER        of an enumeration
namespace ClassList {

std::string Text();
// Leaves a file that already says the same as it is: what depends on it is then not made anew.
void Write(const std::string& file);

}  // namespace ClassList
