#pragma once

#include "engine/object/Asset.h"
#include "engine/object/Class.h"

#include <string>
#include <string_view>
#include <vector>

// The asset "AssetBundleManifest": which packs there are and which of them others need. Stays usable when the pack that
// it came from is closed. All lists are in the same order every time: by name.
class PackManifest final : public Asset {
public:
    const std::vector<std::string>& AllPacks() const { return m_Packs; }
    std::vector<std::string> PacksWithVariant() const;
    // What a pack refers to itself; and with all that those refer to. Unknown packs need nothing.
    std::vector<std::string> DirectDependencies(std::string_view pack) const;
    std::vector<std::string> AllDependencies(std::string_view pack) const;

private:
    static const Class<PackManifest> s_Class;

    // The pack at place i needs those at places m_Needs[m_FirstNeed[i]] up to m_Needs[m_FirstNeed[i + 1]].
    int IndexOf(std::string_view pack) const;

    std::vector<std::string> m_Packs;
    std::vector<int> m_FirstNeed;
    std::vector<int> m_Needs;
    std::vector<int> m_WithVariant;
};
