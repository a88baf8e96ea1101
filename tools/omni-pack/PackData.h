#pragma once

#include "engine/pack/Format.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// An asset that goes into a pack, and the content file that it is made of.
struct ContentAsset {
    std::string Pack;      // the pack's full name, such as "ui_main.vantor3d.en"; empty for built-in resources
    std::string Path;      // in that pack
    std::string Class;
    std::string Name;      // the asset's own
    std::string File;      // the content file that it is made of
    std::size_t Item = 0;  // which of the things that the file describes
};

// Builds the file of one pack, in the format of engine/pack/Format.h. The constructor gets all of the pack's assets in their final order,
// so that the data of each can refer to any other.
class PackData {
public:
    PackData(std::string name, std::vector<const ContentAsset*> assets);

    struct Field {
        std::string Name, Letters;
        auto operator<=>(const Field&) const = default;
    };
    std::uint32_t ShapeOf(std::string_view className, std::vector<Field> fields);
    // Returns the number by which the pack's data refers to this asset, which may also be in another pack.
    std::uint32_t ReferenceTo(const ContentAsset& asset);

    // Add the data of an asset or a scene. Call AddAsset for each asset, in the constructor's order, and then AddScene for each scene.
    void AddAsset(std::string data) { m_Data.push_back(std::move(data)); }
    void AddScene(std::string name, std::string data);

    // Returns the whole file. Throws std::runtime_error when the data of an asset or a scene is too large.
    std::string Build() const;
    // Returns the names of the other packs that this one refers to, without the built-in resources.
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
