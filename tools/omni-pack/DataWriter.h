#pragma once

#include "engine/pack/Format.h"
#include "tools/omni-pack/Classes.h"
#include "tools/omni-pack/Content.h"
#include "tools/omni-pack/NavMeshBaker.h"
#include "tools/omni-pack/PackData.h"

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

// Finds assets by what content calls them: a path as seen from a file's folder or from one above it, with or without ending.
// Find returns null when there is no such asset of that class.
class AssetFinder {
public:
    virtual const ContentAsset* Find(std::string_view path, const ListedClass& type, std::string_view fromFile) const = 0;
    // Returns a variant of the asset's pack that lacks the asset, though the game may open this variant instead; an
    // empty text when there is none.
    virtual std::string VariantWithout(const ContentAsset& asset, std::string_view fromFile) const = 0;
    // Runs the content file that describes an asset. Returns the description, which `run` owns, or null when no such file does.
    virtual const ContentThing* Describe(const ContentAsset& asset, ContentFile& run) const = 0;

protected:
    ~AssetFinder() = default;
};

// Turns what a content file returned into a pack's data, and checks every class, field, value and reference on the way.
// All that is wrong is gathered, each with its file and line.
class DataWriter {
public:
    DataWriter(const Classes& classes, const AssetFinder& assets, PackData& pack, std::string root, std::string file)
        : m_Classes(classes), m_Assets(assets), m_Pack(pack), m_Root(std::move(root)), m_File(std::move(file)) {}

    std::string Asset(const ContentThing& asset);
    // A template has one object at the top, a scene any number.
    std::string Objects(const std::vector<const ContentThing*>& top);

    std::vector<std::string> Problems;
    std::vector<std::string> Warnings;  // what can be packed all the same
    std::set<std::string> Baked;  // content files of meshes that navigation meshes were baked from: the data depends on these, too
    // A text that a label shows, by its number in the tables of its kind.
    struct ShownText {
        std::string Place, Kind;
        std::int64_t Id;
    };
    std::vector<ShownText> Texts;

private:
    // A field as content gives it, and the thing in whose braces it stands.
    struct Given {
        const ContentMember* Field;
        const ContentThing* From;
    };
    struct Component {
        const ListedClass* Class;
        std::vector<Given> Fields;
        const ContentThing* Thing = nullptr;  // null for the transform of an object without a transform component in the content
    };
    struct Node {
        const ContentThing* Thing;
        std::size_t Parent;        // index of the parent + 1; 0 at the top
        std::size_t End = 0;       // index behind its last descendant
        std::uint32_t Number = 0;  // its number in references; its components have the next ones
        std::vector<Component> Components;  // the transform first
        bool HasTransform = false;          // content gives the object a transform component, such as a RectTransform
    };

    // DataWriter.cpp: objects and components.
    void AddNode(const ContentThing& object, std::size_t parent, int level);
    void AddParts(std::size_t node, const std::vector<ContentValue>& parts, int level);
    void AddComponent(Node& node, const ContentThing& thing);
    void CheckControls(const Node& node);
    void WriteNode(const Node& node, PackWriter& tree, PackWriter& values);

    // DataWriter_NavMesh.cpp: ground to walk on.
    void BakeNavMeshes();
    void BakeNavMesh(std::size_t surface, std::size_t place);
    void AddSolid(const Component& collider, const Matrix& placement, NavMeshBaker& baker);
    struct SolidMesh {
        std::vector<Vector3> Corners;
        std::vector<std::vector<int>> Triangles;  // for each part of the mesh: three indices into Corners per triangle
    };
    // Returns nullopt when no content file describes the mesh.
    std::optional<SolidMesh> ReadMesh(const ContentAsset& asset, const ListedClass& type);
    Matrix PlacementOf(std::size_t node);
    const ContentThing& ThingOf(std::size_t node, std::size_t place) const;
    template <class T> T Read(const ListedClass& type, const std::vector<Given>& fields, std::string_view name, T otherwise);

    // DataWriter_Values.cpp: fields. The Write functions append values to `to`. WriteFields returns the number of the fields' shape.
    std::uint32_t WriteFields(const ListedClass& type, std::vector<Given> fields, PackWriter& to);
    void CheckMotion(const std::vector<Given>& fields);
    void WriteValue(const ContentValue& value, std::string_view letters, const ListedClass* type, PackWriter& to);
    void WriteWhole(const ContentValue& value, bool is64, PackWriter& to);
    void WriteNumbers(const ContentValue& value, std::string_view letters, PackWriter& to);
    void WriteColor(const ContentValue& value, PackWriter& to);
    void WriteCurve(const ContentValue& value, PackWriter& to);
    void WriteRecord(const ContentValue& value, const ListedClass& type, PackWriter& to);
    std::uint32_t ReferenceTo(const ContentValue& value, const ListedClass& type);
    std::uint32_t ReferenceTo(const Node& node, const ListedClass& type) const;  // 0: it has no such component
    const Node* FindObject(std::string_view path);

    // DataWriter_Advice.cpp
    static bool Has(const Node& node, std::string_view type);  // whether it has such a component
    void Warn(const std::string& text);
    void Advise(const Node& node, const Component& component);
    void AdviseOnPlaces();
    void AdviseOnTimeline(const Node& timeline, const ContentValue& fields);
    void AdviseOnClip(const Node& model, const ContentValue& clip);
    bool HasBelow(const Node& model, std::string_view path) const;

    // Adds a problem, with the place of the field that is being written, or else of the current thing.
    void Report(const std::string& text);
    std::string PlaceOfWhatIsWrong() const;
    ContentPlace PlaceOfField(std::string_view name) const;

    const Classes& m_Classes;
    const AssetFinder& m_Assets;
    PackData& m_Pack;
    std::string m_Root, m_File;

    std::vector<Node> m_Nodes;
    std::deque<ContentMember> m_Made;                                // fields that content leaves to this program
    std::map<const ContentThing*, std::size_t> m_NodeOf;             // of objects
    std::map<const ContentThing*, std::pair<std::size_t, std::size_t>> m_ComponentOf;  // node and place in it
    std::map<const ContentAsset*, std::optional<SolidMesh>> m_Meshes;  // read for baking; many colliders share one

    const ContentThing* m_Thing = nullptr;
    std::string_view m_Field;
    std::size_t m_Node = 0;  // the object that is being written
};
