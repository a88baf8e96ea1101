#pragma once

#include "engine/pack/Format.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// One asset of the content, wherever it stands.
struct ContentAsset {
    std::string Pack;      // its full name; empty for built-in resources
    std::string Path;      // in that pack
    std::string Class;
    std::string Name;      // the asset's own
    std::string File;      // the content file that it is made of
    std::size_t Item = 0;  // which of the things that the file describes
};

// A pack in the making: tables that its data refers to, and the data itself. The assets and their order are known from
// the start, so that they can refer to each other.
class PackData {
public:
    PackData(std::string name, std::vector<const ContentAsset*> assets);

    struct Field {
        std::string Name, Letters;
        auto operator<=>(const Field&) const = default;
    };
    std::uint32_t ShapeOf(std::string_view className, std::vector<Field> fields);
    // The number that stands for an asset in data, of this pack or another.
    std::uint32_t ReferenceTo(const ContentAsset& asset);

    // To be called for each asset, in their order, then for each scene.
    void AddAsset(std::string data) { m_Data.push_back(std::move(data)); }
    void AddScene(std::string name, std::string data);

    // The whole file.
    std::string Build() const;
    // Names of the packs that it refers to.
    std::set<std::string> Needs() const;

private:
    struct Shape {
        std::uint32_t Class;
        std::vector<std::pair<std::uint32_t, std::string>> Fields;
    };
    // Where data stands: in which block, and where in it.
    struct Place {
        std::size_t Block, From, Size;
    };
    std::uint32_t NameOf(std::string_view name);
    void WriteTables(PackWriter& contents) const;
    void WriteList(const std::vector<Place>& places, PackWriter& contents) const;

    std::string m_Name;
    std::vector<const ContentAsset*> m_Assets;
    std::map<const ContentAsset*, std::uint32_t> m_Places;
    std::vector<const ContentAsset*> m_Links;

    std::vector<std::string> m_Names;
    std::map<std::string, std::uint32_t, std::less<>> m_NamePlaces;
    std::vector<Shape> m_Shapes;
    std::map<std::pair<std::string, std::vector<Field>>, std::uint32_t> m_ShapePlaces;

    std::vector<std::string> m_Data;        // of assets, then of scenes
    std::vector<std::string> m_SceneNames;
};
