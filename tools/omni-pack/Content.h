#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

class Classes;

// A line of a content file, and the line that asked for what stands there when a function made it.
struct ContentPlace {
    std::string File;  // below the content folder
    int Line = 0;
    std::string From;  // "scenes/Town.lua:12", or nothing

    std::string Text() const;  // "parts/Lantern.lua:3 (for scenes/Town.lua:12)"
};

// Something in the content can't be right. The text begins with file and line.
class ContentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
    ContentError(const ContentPlace& place, const std::string& text) : std::runtime_error(place.Text() + ": " + text) {}
};

struct ContentMember;
struct ContentThing;

// A value in a content file, before anybody asked what it is for.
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

// An object, a component or an asset.
struct ContentThing {
    bool IsObject = false;
    std::string Class;  // none for an object
    std::string Name;   // an object's, or an asset's own
    ContentPlace Place;
    ContentValue Body;  // a table
};

// What one content file returned, and which files had a part in it.
struct ContentFile {
    ContentValue Result;
    std::deque<ContentThing> Things;
    std::set<std::string> Read;  // paths below the content folder
};

// Runs content files. They reach nothing but their words and each other: no files, no clock, no programs. One that takes
// too long or too much memory is stopped.
class ContentRunner {
public:
    ContentRunner(std::string root, const Classes& classes) : m_Root(std::move(root)), m_Classes(classes) {}

    // Of a path below the content folder. Throws ContentError. Usable from several threads at once.
    ContentFile Run(const std::string& path) const;

    // Why a script of the game can't be run, with its file and line; nothing when it is sound.
    static std::string FaultIn(const std::string& path, std::string_view script);

private:
    std::string m_Root;
    const Classes& m_Classes;
};
