#pragma once

#include "engine/pack/Format.h"
#include "engine/pack/ReadStream.h"

#include <atomic>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Reads one pack: knows what is in it and where, and unpacks its blocks. Makes no objects; usable from any thread.
class PackFile {
public:
    struct Field {
        std::string_view Name;
        std::string_view Type;  // letters, see Format.h
    };
    struct Shape {
        std::string_view Class;
        std::vector<Field> Fields;
    };
    struct Place {
        std::uint32_t Block, From, Size;
    };
    struct Asset {
        std::string_view Class, Name, Path;
        Place Where;
    };
    struct Scene {
        std::string_view Name;
        Place Where;
    };
    struct Link {
        std::string_view Pack, Path, Class;
    };
    // Unpacked bytes. What At returns is only valid while the block exists.
    struct Block {
        std::unique_ptr<char[]> Bytes;
        std::size_t Size = 0;
        std::string_view At(const Place& place) const;
    };

    // Reads and checks every byte once. Throws PackError when there is no valid pack in the stream, and lets the
    // stream's own errors through.
    static std::shared_ptr<PackFile> Open(std::shared_ptr<ReadStream> stream, std::atomic<float>* progress = nullptr);
    static std::shared_ptr<ReadStream> FileStream(const std::string& file);
    static std::shared_ptr<ReadStream> BytesStream(std::string bytes);

    const std::string& Name() const { return m_Name; }
    std::span<const Asset> Assets() const { return m_Assets; }
    std::span<const Scene> Scenes() const { return m_Scenes; }
    std::span<const Shape> Shapes() const { return m_Shapes; }
    std::span<const Link> Links() const { return m_Links; }

    static bool IsPath(const Asset& asset, std::string_view path);  // for Icon in A/Set.png: "A/Set.png", "A/Set", "A/Set/Icon"
    // Returns the indexes in Assets() of the assets that answer to a name: their own, their file's, or a path (see IsPath).
    std::vector<std::uint32_t> Find(std::string_view name) const;

    std::shared_ptr<const Block> Unpack(std::uint32_t block);

private:
    struct StoredBlock {
        std::int64_t At;
        std::uint32_t Stored, Size;
    };

    PackFile() = default;
    void ReadContents(std::int64_t blocksAt, std::int64_t blocksEnd);
    void IndexNames();

    std::string m_Name;
    Block m_Contents;  // the texts of the tables below point into it
    std::vector<Shape> m_Shapes;
    std::vector<StoredBlock> m_Blocks;
    std::vector<Asset> m_Assets;
    std::vector<Scene> m_Scenes;
    std::vector<Link> m_Links;
    std::vector<std::pair<std::uint32_t, std::uint32_t>> m_ByHash;

    std::mutex m_Reading;
    std::shared_ptr<ReadStream> m_Stream;
};
