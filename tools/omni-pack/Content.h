#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class Classes;

// A line of a content file. If calls have led there, such as that of a function in another file, also the outermost calling line.
struct ContentPlace {
    std::string File;  // below the content folder
    int Line = 0;
    std::string From;  // "scenes/Town.lua:12", or only the file if a tail call hides the line; empty: no call is known

    std::string Text() const;  // "parts/Lantern.lua:3 (for scenes/Town.lua:12)"
};

// Something in the content can't be right. The text begins with the file, and with the line if it is known.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
    ContentError(const ContentPlace& place, const std::string& text) : std::runtime_error(place.Text() + ": " + text) {}
};

struct ContentMember;
struct ContentThing;

// A value in a content file, before it is compared with the type of its field.
struct ContentValue {
    enum class Kind : std::uint8_t { None, Bool, Number, Text, Table, Thing };

    Kind What = Kind::None;
    bool Bool = false;
    double Number = 0;
    std::string Text;
    std::vector<ContentValue> Items;    // of a table: numbered entries, in order
    std::vector<ContentMember> Fields;  // of a table: named entries, by name
    ContentThing* Thing = nullptr;
};
struct ContentMember {
    std::string Name;
    ContentValue Value;
};

// An object, a component, an asset or a record.
struct ContentThing {
    bool IsObject = false;
    std::string Class;  // none for an object
    std::string Name;   // an object's, or an asset's own
    ContentPlace Place;
    ContentValue Body;  // a table; nothing for a class without braces
};

// What one content file returned, and which files had a part in it.
struct ContentFile {
    ContentValue Result;
    std::deque<ContentThing> Things;
    std::set<std::string> Read;  // paths below the content folder
};

// Runs content files in a sandbox: they can use the words in Words.h and each other, but no other files, no clock and no programs. A
// file that takes too long or too much memory is stopped. If it hangs in a search for a text pattern, the whole program ends.
class ContentRunner {
public:
    ContentRunner(std::string root, const Classes& classes) : m_Root(std::move(root)), m_Classes(classes) {}

    // Runs the file with this path below the content folder. Throws ContentError. Usable from several threads at once.
    ContentFile Run(const std::string& path) const;

    // Returns why a script of the game can't be compiled, with its file and line; an empty text when it can.
    static std::string FaultIn(const std::string& path, std::string_view script);

private:
    std::string m_Root;
    const Classes& m_Classes;
};
