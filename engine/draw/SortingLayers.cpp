/*
 * Keeps the drawing order in one list for the whole program, where a name's index is its place.
 * Place appends a name it doesn't find, so the next call gets the same number without a warning.
 */
#include "engine/draw/SortingLayers.h"

#include "engine/log/Log.h"

#include <algorithm>

namespace {

std::vector<std::string>& List() {
    static std::vector<std::string> names{"Default"};
    return names;
}

}  // namespace

void SortingLayers::SetNames(std::vector<std::string> lowestFirst) {
    if (std::ranges::find(lowestFirst, "Default") == lowestFirst.end())
        lowestFirst.insert(lowestFirst.begin(), "Default");
    // Names that Place had added are dropped, and places handed out earlier don't follow the new
    // order.
    List() = std::move(lowestFirst);
}

const std::vector<std::string>& SortingLayers::Names() { return List(); }

int SortingLayers::Place(std::string_view name) {
    std::vector<std::string>& names = List();
    const auto found = std::ranges::find(names, name);
    if (found == names.end()) {
        // Usually the name is misspelt. Without a warning, nobody would know why the object covers everything.
        Log::Warning("There is no sorting layer \"" + std::string(name) + "\" yet: it lies over all others.");
        names.emplace_back(name);
        return static_cast<int>(names.size()) - 1;
    }
    return static_cast<int>(found - names.begin());
}
