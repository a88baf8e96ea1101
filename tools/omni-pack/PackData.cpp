/*
 * Collects the assets and scenes of one pack and builds its file from them. Names, shapes and
 * references become numbers, which the caller puts into the data that it adds; the tables behind
 * those numbers grow with each call. Build groups the data into blocks, compresses them, and
 * writes the tables and the places of the data in front. It writes what has been collected so far,
 * so the calls that add data or ask for numbers come before it.
 */
#include "tools/omni-pack/PackData.h"

#include <stdexcept>

#include <zlib.h>

namespace {

// compressBound gives the largest size that the result can have; compress2 then sets `size` to the
// real one, and the string is cut to it.
std::string Compressed(std::string_view bytes) {
    uLongf size = compressBound(bytes.size());
    std::string result(size, '\0');
    if (compress2(reinterpret_cast<Bytef*>(result.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size(),
                  Z_DEFAULT_COMPRESSION) != Z_OK)
        throw std::bad_alloc();
    result.resize(size);
    return result;
}

// Returns the bytes of a pack file: the header, the compressed contents, and the blocks, which are compressed already.
std::string FileOf(const std::string& contents, const std::string& blocks) {
    const std::string compressed = Compressed(contents);
    PackFormat::Header header{};
    std::memcpy(header.Mark, PackFormat::Mark, sizeof header.Mark);
    header.Version = PackFormat::Version;
    header.ContentsStored = static_cast<std::uint32_t>(compressed.size());
    header.ContentsSize = static_cast<std::uint32_t>(contents.size());
    // The header goes in first with a Check of 0, since the checksum runs from CheckedFrom to the
    // end of the file. Then the finished header is copied over it.
    std::string file(reinterpret_cast<const char*>(&header), sizeof header);
    file += compressed;
    file += blocks;
    header.Check = static_cast<std::uint32_t>(
        crc32_z(0, reinterpret_cast<const Bytef*>(file.data()) + PackFormat::CheckedFrom, file.size() - PackFormat::CheckedFrom));
    std::memcpy(file.data(), &header, sizeof header);
    return file;
}

}  // namespace

PackData::PackData(std::string name, std::vector<const ContentAsset*> assets) : m_Name(std::move(name)), m_Assets(std::move(assets)) {
    for (std::uint32_t place = 0; place < m_Assets.size(); ++place) {
        m_Places[m_Assets[place]] = place;
        // WriteList looks up each class with at(), which throws for an unknown name, so classes
        // are registered here and in ReferenceTo.
        NameOf(m_Assets[place]->Class);
    }
}

// Numbers names in the order of their first use; a repeated name gets its earlier number.
std::uint32_t PackData::NameOf(std::string_view name) {
    if (const auto found = m_NamePlaces.find(name); found != m_NamePlaces.end())
        return found->second;
    m_Names.emplace_back(name);
    return m_NamePlaces[m_Names.back()] = static_cast<std::uint32_t>(m_Names.size() - 1);
}

// Equal class names with equal fields share one shape. The order of the fields counts: the same
// fields in another order make a new shape.
std::uint32_t PackData::ShapeOf(std::string_view className, std::vector<Field> fields) {
    const auto [found, isNew] =
        m_ShapePlaces.try_emplace({std::string(className), std::move(fields)}, static_cast<std::uint32_t>(m_Shapes.size()));
    if (isNew) {
        Shape& shape = m_Shapes.emplace_back(NameOf(className));
        // Reads the fields from the map's key, since `fields` has been moved from.
        for (const Field& field : found->first.second)
            shape.Fields.emplace_back(NameOf(field.Name), field.Letters);
    }
    return found->second;
}

std::uint32_t PackData::ReferenceTo(const ContentAsset& asset) {
    // Links are numbered on from the pack's own assets, by address: the same asset has to come as
    // the same object, which must live until Build is done.
    const auto [found, isNew] = m_Places.try_emplace(&asset, static_cast<std::uint32_t>(m_Assets.size() + m_Links.size()));
    if (isNew) {
        m_Links.push_back(&asset);
        NameOf(asset.Class);
    }
    // The result is even and at least 2. In a pack with 3 assets, asset 1 gives 4, and the first
    // link, at place 3, gives 8.
    return found->second * 2 + 2;
}

void PackData::AddScene(std::string name, std::string data) {
    m_SceneNames.push_back(std::move(name));
    m_Data.push_back(std::move(data));
}

std::set<std::string> PackData::Needs() const {
    std::set<std::string> packs;
    for (const ContentAsset* link : m_Links)
        if (!link->Pack.empty())
            packs.insert(link->Pack);
    return packs;
}

std::string PackData::Build() const {
    // Small assets and scenes share a block with their neighbours.
    std::vector<Place> places;
    std::vector<std::string> blocks;
    for (const std::string& data : m_Data) {
        if (data.size() > PackFormat::MaxBlockSize)
            throw std::runtime_error("one of its files is larger than " + std::to_string(PackFormat::MaxBlockSize >> 20) + " MiB");
        // Data larger than BlockSize gets a block to itself. If BlockSize were 100, sizes 60, 30
        // and 20 would give one block of 90 and one of 20.
        if (blocks.empty() || blocks.back().size() + data.size() > PackFormat::BlockSize)
            blocks.emplace_back();
        // Taken before the data is appended, while the block's size is still the offset where the
        // data will start.
        places.push_back({blocks.size() - 1, blocks.back().size(), data.size()});
        blocks.back() += data;
    }

    PackWriter contents;
    std::string stored;
    WriteTables(contents);
    contents.Count(blocks.size());
    for (const std::string& block : blocks) {
        const std::string compressed = Compressed(block);
        // Both sizes are stored, in the order of the blocks, so adding up the compressed ones
        // gives where each block starts.
        contents.Count(compressed.size());
        contents.Count(block.size());
        stored += compressed;
    }
    WriteList(places, contents);
    return FileOf(contents.Data, stored);
}

// Writes the pack's name, and its tables of names and shapes.
void PackData::WriteTables(PackWriter& contents) const {
    contents.Text(m_Name);
    contents.Count(m_Names.size());
    for (const std::string& name : m_Names)
        contents.Text(name);
    contents.Count(m_Shapes.size());
    for (const Shape& shape : m_Shapes) {
        contents.Count(shape.Class);
        contents.Count(shape.Fields.size());
        for (const auto& [name, letters] : shape.Fields) {
            contents.Count(name);
            contents.Text(letters);
        }
    }
}

// Writes the lists of assets and scenes, with their places in the blocks, and of the assets in other packs that they refer to.
void PackData::WriteList(const std::vector<Place>& places, PackWriter& contents) const {
    // Assets and scenes share this counter, as m_Data holds assets first and then scenes. With too
    // little data added, at() throws.
    std::size_t next = 0;
    const auto writePlace = [&] {
        const Place& place = places.at(next++);
        contents.Count(place.Block);
        contents.Count(place.From);
        contents.Count(place.Size);
    };
    contents.Count(m_Assets.size());
    for (const ContentAsset* asset : m_Assets) {
        contents.Count(m_NamePlaces.at(asset->Class));
        contents.Text(asset->Name);
        contents.Text(asset->Path);
        writePlace();
    }
    contents.Count(m_SceneNames.size());
    for (const std::string& name : m_SceneNames) {
        contents.Text(name);
        writePlace();
    }
    // The order matches the numbers from ReferenceTo: link 0 has the place right after the last
    // asset.
    contents.Count(m_Links.size());
    for (const ContentAsset* link : m_Links) {
        contents.Text(link->Pack);
        contents.Text(link->Path);
        contents.Count(m_NamePlaces.at(link->Class));
    }
}
