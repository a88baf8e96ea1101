#pragma once

#include <string>

class ClassInfo;
class Json;

// Describes all registered classes for tools that link no client code:
//
//     {"classes": [
//         {"name": "TextureWrap", "values": [["Repeat", 0], ["Clamp", 1]]},
//         {"name": "Font", "base": "Asset", "isMade": true, "files": ".ttf .otf .ttc", "fileField": "File", "fields": [
//             {"name": "File", "type": "text"}]},
//         {"name": "DisableGo", "base": "Behaviour", "isMade": true, "fields": [
//             {"name": "Enabled", "type": "bool"},
//             {"name": "ObjectList", "type": "list reference", "class": "SceneObject"}]}]}
//
// Bases come before the classes below them; a class's fields include those of its bases, which come first. "isMade" is
// missing for classes that can't be constructed from data. A field that content has to give is marked "isNeeded", and a
// text that can only be one of some names has them as "choices". A type is one of the words below; a list has "list "
// in front of the type of its elements:
//
//     bool int int64 float double text enum vector2 vector3 vector4 quaternion color rect curve reference record
namespace ClassList {

std::string Write();
Json Describe(const ClassInfo& info);

// Writes the file only when its content has changed, so that build steps that depend on it don't run again.
void WriteFile(const std::string& path);

}  // namespace ClassList
