#pragma once

#include "engine/object/Asset.h"

#include <vector>

template <class T> class Class;

// The names of a game's sorting layers, lowest first. The engine takes them from the asset "SortingLayers" in the content folder
// resources/, before it loads the first scene.
class SortingLayerOrder final : public Asset {
public:
    const std::vector<std::string>& Names() const { return m_Names; }

private:
    static const Class<SortingLayerOrder> s_Class;

    std::vector<std::string> m_Names;
};
