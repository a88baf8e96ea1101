#pragma once

#include "engine/object/Asset.h"

#include <vector>

template <class T> class Class;

// The names of a game's sorting layers, lowest first. The asset "SortingLayers" among the built-in resources holds from
// before the first scene.
class SortingLayerOrder final : public Asset {
public:
    const std::vector<std::string>& Names() const { return m_Names; }

private:
    static const Class<SortingLayerOrder> s_Class;

    std::vector<std::string> m_Names;
};
