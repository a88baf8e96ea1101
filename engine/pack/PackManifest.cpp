/*
 * Answers which packs exist and which refer to which, from two lists that come from a manifest
 * asset. The queries mark packs in a vector of flags, one for each pack, and NamesOf turns the
 * flags into names, so results keep the order of m_Packs and name no place twice. Mend runs after
 * the fields are read; the queries index without checks and rely on it.
 */
#include "engine/pack/PackManifest.h"

#include "engine/base/Files.h"
#include "engine/object/Class.h"
#include "engine/pack/Format.h"

#include <algorithm>

int PackManifest::Find(std::string_view pack) const {
    // A binary search: m_Packs must be sorted by plain string comparison, or packs that are in it
    // may not be found.
    const auto found = std::lower_bound(m_Packs.begin(), m_Packs.end(), pack);
    return found != m_Packs.end() && *found == pack ? static_cast<int>(found - m_Packs.begin()) : -1;
}

std::vector<std::string> PackManifest::NamesOf(const std::vector<bool>& chosen) const {
    std::vector<std::string> names;
    for (std::size_t i = 0; i < m_Packs.size(); ++i)
        if (chosen[i])
            names.push_back(m_Packs[i]);
    return names;
}

std::vector<std::string> PackManifest::PacksWithVariant() const {
    std::vector<bool> chosen(m_Packs.size());
    for (std::size_t i = 0; i < m_Packs.size(); ++i)
        chosen[i] = PackFormat::WithoutVariant(m_Packs[i]) != m_Packs[i];
    return NamesOf(chosen);
}

std::vector<std::string> PackManifest::DirectDependencies(std::string_view pack) const {
    std::vector<bool> chosen(m_Packs.size());
    if (const int place = Find(pack); place >= 0)
        for (const int needed : m_Needs[place])
            chosen[needed] = true;
    return NamesOf(chosen);
}

std::vector<std::string> PackManifest::AllDependencies(std::string_view pack) const {
    std::vector<bool> chosen(m_Packs.size());
    const int own = Find(pack);
    std::vector<int> open;
    if (own >= 0)
        open.push_back(own);
    // A pack is flagged before it is pushed, so each is visited once and circles end. With A
    // needing B and B needing A, asking for A gives only B, as the pack itself is left out.
    while (!open.empty()) {
        const int place = open.back();
        open.pop_back();
        for (const int needed : m_Needs[place])
            if (!chosen[needed] && needed != own) {
                chosen[needed] = true;
                open.push_back(needed);
            }
    }
    return NamesOf(chosen);
}

// Manifests are downloaded. A hostile one could have names that lead out of the folder of packs, and places beyond the
// end of the list.
void PackManifest::Mend() {
    for (const std::string& pack : m_Packs)
        if (Files::LeadsOut(pack))
            throw PackError("the pack name \"" + pack + "\" leads out of its folder");
    // Gives both lists the same length, since m_Needs is indexed by places in m_Packs.
    m_Needs.resize(m_Packs.size());
    for (std::vector<int>& needs : m_Needs)
        std::erase_if(needs, [&](int place) { return place < 0 || place >= static_cast<int>(m_Packs.size()); });
}

const Class<PackManifest> PackManifest::s_Class("PackManifest", [](Builder<PackManifest>& c) {
    c.Base<Asset>();
    c.Saved("m_Packs", &PackManifest::m_Packs);
    c.Saved("m_Needs", &PackManifest::m_Needs);
    c.AfterRead<&PackManifest::Mend>();
});
