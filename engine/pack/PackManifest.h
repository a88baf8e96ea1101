#pragma once

#include "engine/object/Asset.h"

#include <string>
#include <string_view>
#include <vector>

template <class T> class Class;

// The asset "AssetBundleManifest": which packs there are and which of them others need. Stays usable when the pack that
// it came from is closed. All lists are by name, in the same order every time.
class PackManifest final : public Asset {
public:
    const std::vector<std::string>& AllPacks() const { return m_Packs; }
    std::vector<std::string> PacksWithVariant() const;
    // The packs to which this one refers; and with those to which they refer in turn. None for unknown packs.
    std::vector<std::string> DirectDependencies(std::string_view pack) const;
    std::vector<std::string> AllDependencies(std::string_view pack) const;

private:
    static const Class<PackManifest> s_Class;

    void Mend();
    std::vector<std::string> NamesOf(const std::vector<bool>& chosen) const;
    int Find(std::string_view pack) const;  // -1 when there is no such pack

    std::vector<std::string> m_Packs;
    std::vector<std::vector<int>> m_Needs;  // for the pack at the same place: the places of those to which it refers
};
