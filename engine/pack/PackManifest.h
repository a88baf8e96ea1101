#pragma once

#include "engine/object/Asset.h"

#include <string>
#include <string_view>
#include <vector>

template <class T> class Class;

// The asset "AssetBundleManifest": which packs there are, and to which others they refer. All lists of packs are sorted by name.
class PackManifest final : public Asset {
public:
    const std::vector<std::string>& AllPacks() const { return m_Packs; }
    std::vector<std::string> PacksWithVariant() const;
    // DirectDependencies returns the packs to which the given one refers, AllDependencies also those to which these
    // refer in turn. Both are empty for unknown packs.
    std::vector<std::string> DirectDependencies(std::string_view pack) const;
    std::vector<std::string> AllDependencies(std::string_view pack) const;

private:
    static const Class<PackManifest> s_Class;

    void Mend();
    std::vector<std::string> NamesOf(const std::vector<bool>& chosen) const;
    int Find(std::string_view pack) const;  // -1 when there is no such pack

    std::vector<std::string> m_Packs;
    std::vector<std::vector<int>> m_Needs;  // for each pack in m_Packs: the indexes there of the packs to which it refers
};
