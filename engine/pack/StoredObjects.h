#pragma once

#include "engine/pack/PackFile.h"

#include <cstdint>
#include <memory>
#include <vector>

class ClassInfo;
class Object;
class Scene;
class SceneBuilder;
struct FieldType;

// Makes the objects of one pack from its data. Classes and fields are matched by name once, when they are first met. The log lists
// those that this program doesn't have, and fields that have another type here. Unknown components, records and fields are skipped, and
// fields of another type keep their default. For an asset of an unknown class, MakeAsset throws.
class StoredObjects {
public:
    // Finds the pack's assets by place. Behind the pack's own assets are the targets of its links.
    class AssetSource {
    public:
        virtual Object* GetAsset(std::uint32_t place) = 0;
        // Called before the asset's fields are read, since assets may refer to each other in a circle.
        virtual void SetAsset(std::uint32_t place, Object* asset) = 0;

    protected:
        ~AssetSource() = default;
    };

    StoredObjects(PackFile& file, AssetSource& assets);
    ~StoredObjects();

    // Throw when the data is bad. Nothing half made is left then.
    void MakeAsset(std::uint32_t place, std::string_view data);
    void MakeScene(std::string_view data, Scene& into);

private:
    class Values;
    struct Field;
    struct Shape;

    const Shape& ShapeAt(std::uint32_t index);
    Object* MakeTree(SceneBuilder& builder, std::string_view data, std::int64_t assetPlace);

    PackFile& m_File;
    AssetSource& m_Assets;
    std::vector<std::unique_ptr<Shape>> m_Shapes;  // by index in PackFile::Shapes(); null until first needed
};
