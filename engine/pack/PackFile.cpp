/*
 * Reads the pack format from a stream, which is a file on disk, bytes in memory or one that the
 * caller supplies. Open checks the header and the checksum of the whole pack, unpacks the table of
 * contents, and builds from it the lists of blocks, assets, scenes and links and an index of
 * names. Blocks stay packed until Unpack is asked for one. The names in these lists are views into
 * m_Contents, so they last only as long as the PackFile. Whatever doesn't fit is answered with an
 * exception.
 */
#include "engine/pack/PackFile.h"

#include "engine/base/Text.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <libdeflate.h>
#include <new>
#include <sys/stat.h>
#include <unistd.h>

namespace {

// Opens the file anew for each read: a game has more packs open than a process may have files.
class FileOnDisk final : public ReadStream {
public:
    // Throws when the file is missing, and remembers which file it was, for Read to compare.
    explicit FileOnDisk(std::string path) : m_Path(std::move(path)) { m_About = About(Opened(m_Path)); }

    std::int64_t Length() override { return m_About.st_size; }
    void Seek(std::int64_t position) override { m_At = position; }
    std::size_t Read(void* buffer, std::size_t count) override {
        const Opened file(m_Path);
        const struct stat now = About(file);
        // The path may lead to another file by now, and the positions from the old table of
        // contents would then point at wrong bytes. Device, inode, size and time of change must
        // all be the same.
        if (now.st_dev != m_About.st_dev || now.st_ino != m_About.st_ino || now.st_size != m_About.st_size ||
            now.st_mtim.tv_sec != m_About.st_mtim.tv_sec || now.st_mtim.tv_nsec != m_About.st_mtim.tv_nsec)
            throw PackError("the file was replaced while its pack was open");
        // May read less than `count`, and gives 0 at the end of the file. ReadAll copes with both.
        const ssize_t got = pread(file.Number, buffer, count, m_At);
        if (got < 0)
            throw PackError(strerror(errno));
        m_At += got;
        return static_cast<std::size_t>(got);
    }

private:
    // Can't be copied, since two copies would close the same number twice. When the constructor
    // throws, the destructor doesn't run, so -1 is never closed.
    struct Opened {
        explicit Opened(const std::string& path) : Number(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
            if (Number < 0)
                throw PackError(strerror(errno));
        }
        ~Opened() { close(Number); }
        Opened(const Opened&) = delete;
        const int Number;
    };

    static struct stat About(const Opened& file) {
        struct stat about{};
        // A folder can be opened for reading without an error, so the kind of file is checked
        // here.
        if (fstat(file.Number, &about) != 0 || !S_ISREG(about.st_mode))
            throw PackError(strerror(EISDIR));
        return about;
    }

    std::string m_Path;
    struct stat m_About;
    std::int64_t m_At = 0;
};

class OpenBytes final : public ReadStream {
public:
    explicit OpenBytes(std::string bytes) : m_Bytes(std::move(bytes)) {}
    std::int64_t Length() override { return static_cast<std::int64_t>(m_Bytes.size()); }
    void Seek(std::int64_t position) override { m_At = static_cast<std::size_t>(position); }
    std::size_t Read(void* buffer, std::size_t count) override {
        // With 10 bytes and the position at 8, a request for 5 gives 2. At position 12 the inner
        // minimum makes the rest 0, where 10 - 12 would wrap to a huge number.
        count = std::min(count, m_Bytes.size() - std::min(m_At, m_Bytes.size()));
        std::memcpy(buffer, m_Bytes.data() + m_At, count);
        m_At += count;
        return count;
    }

private:
    std::string m_Bytes;
    std::size_t m_At = 0;
};

void ReadAll(ReadStream& stream, void* buffer, std::size_t count) {
    for (auto* to = static_cast<char*>(buffer); count;) {
        const std::size_t got = stream.Read(to, count);
        // 0 means the end, and going on would loop forever. More than `count` can come only from a
        // faulty stream, and the subtraction below would wrap.
        if (got == 0 || got > count)
            throw PackError("it ends too early");
        to += got;
        count -= got;
    }
}

// No zlib data grows by more than 1032 times. So a damaged or hostile pack can't make a large block out of a few bytes.
bool CanUnpackTo(std::uint32_t stored, std::uint32_t size) { return size <= PackFormat::MaxBlockSize && size / 1032 <= stored; }

PackFile::Block Unpacked(const char* stored, std::uint32_t storedSize, std::uint32_t size) {
    // One decompressor for each thread, since two threads can't use the same one at once.
    thread_local const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> decompressor(
        libdeflate_alloc_decompressor(), &libdeflate_free_decompressor);
    if (!decompressor)
        throw std::bad_alloc();
    // The memory isn't cleared, so the result counts only if exactly `size` bytes were made. Data
    // that is left over is refused as well.
    PackFile::Block block{std::make_unique_for_overwrite<char[]>(size), size};
    std::size_t taken = 0, made = 0;
    if (libdeflate_zlib_decompress_ex(decompressor.get(), stored, storedSize, block.Bytes.get(), size, &taken, &made) !=
            LIBDEFLATE_SUCCESS ||
        taken != storedSize || made != size)
        PackReader::Damaged();
    return block;
}

// Passing an earlier result as `hash` continues it: HashOf("b", HashOf("a")) equals HashOf("ab").
// Letters A to Z count as small ones, because names that differ only in case must get the same
// hash for Find to meet them.
std::uint32_t HashOf(std::string_view name, std::uint32_t hash = 2166136261u) {
    for (const char c : name)
        hash = (hash ^ static_cast<std::uint8_t>(c >= 'A' && c <= 'Z' ? c + 32 : c)) * 16777619u;
    return hash;
}

// Without a slash, rfind gives npos, and npos + 1 is 0: the whole path is returned.
std::string_view FileOf(std::string_view path) { return path.substr(path.rfind('/') + 1); }
// "A/Icon.png" becomes "A/Icon", but "A.b/Icon" stays as it is, since its last dot belongs to a
// folder.
std::string_view WithoutEnding(std::string_view path) {
    const std::size_t dot = path.rfind('.');
    return dot == std::string_view::npos || path.find('/', dot) != std::string_view::npos ? path : path.substr(0, dot);
}

}  // namespace

std::shared_ptr<ReadStream> PackFile::FileStream(const std::string& file) { return std::make_shared<FileOnDisk>(file); }
std::shared_ptr<ReadStream> PackFile::BytesStream(std::string bytes) { return std::make_shared<OpenBytes>(std::move(bytes)); }

std::string_view PackFile::Block::At(const Place& place) const {
    // Written as a subtraction because From + Size could wrap. In a block of 100 bytes, a place
    // from 90 may have at most 10.
    if (place.From > Size || place.Size > Size - place.From)
        PackReader::Damaged();
    return {Bytes.get() + place.From, place.Size};
}

std::shared_ptr<PackFile> PackFile::Open(std::shared_ptr<ReadStream> stream, std::atomic<float>* progress) {
    std::shared_ptr<PackFile> file(new PackFile);
    const std::int64_t length = stream->Length();
    PackFormat::Header header;
    if (length < static_cast<std::int64_t>(sizeof header))
        throw PackError("it is no pack");
    stream->Seek(0);
    ReadAll(*stream, &header, sizeof header);
    if (std::memcmp(header.Mark, PackFormat::Mark, sizeof header.Mark) != 0)
        throw PackError("it is no pack");
    if (header.Version != PackFormat::Version)
        throw PackError("it was packed for another version of the program");
    // Checked before memory is reserved for these sizes, as the checksum can't be compared until
    // everything was read.
    if (header.ContentsStored > length - static_cast<std::int64_t>(sizeof header) || header.ContentsSize > PackFormat::MaxContentsSize ||
        !CanUnpackTo(header.ContentsStored, header.ContentsSize))
        throw PackError("it is damaged");

    // The checksum starts within the header and goes on through the contents and all blocks up to
    // the end of the stream: each call continues from the last result.
    std::uint32_t check =
        libdeflate_crc32(0, reinterpret_cast<const char*>(&header) + PackFormat::CheckedFrom, sizeof header - PackFormat::CheckedFrom);
    const auto contents = std::make_unique_for_overwrite<char[]>(header.ContentsStored);
    ReadAll(*stream, contents.get(), header.ContentsStored);
    check = libdeflate_crc32(check, contents.get(), header.ContentsStored);

    const std::int64_t blocksAt = static_cast<std::int64_t>(sizeof header) + header.ContentsStored;
    // The blocks are only checked here, not kept, so a part of at most 256 KiB is enough for a
    // pack of any length.
    std::vector<char> part(static_cast<std::size_t>(std::min<std::int64_t>(length - blocksAt, 256 << 10)));
    for (std::int64_t left = length - blocksAt; left > 0;) {
        const auto count = static_cast<std::size_t>(std::min<std::int64_t>(left, static_cast<std::int64_t>(part.size())));
        ReadAll(*stream, part.data(), count);
        check = libdeflate_crc32(check, part.data(), count);
        left -= static_cast<std::int64_t>(count);
        // For 1024 KiB with blocks from 256 KiB on, the three parts give 0.5, 0.75 and 1.
        if (progress)
            *progress = 1 - static_cast<float>(left) / static_cast<float>(length);
    }
    if (check != header.Check)
        throw PackError("it is damaged");

    // Unpacked only after the checksum has matched. ReadContents then needs m_Contents, and
    // IndexNames needs the assets that ReadContents fills in.
    file->m_Contents = Unpacked(contents.get(), header.ContentsStored, header.ContentsSize);
    file->m_Stream = std::move(stream);
    file->ReadContents(blocksAt, length);
    file->IndexNames();
    return file;
}

// The order of reading is the order in the pack. Names and blocks come before the entries that
// refer to them by index, so each index can be checked against a finished list.
void PackFile::ReadContents(std::int64_t blocksAt, std::int64_t blocksEnd) {
    PackReader in({m_Contents.Bytes.get(), m_Contents.Size});
    m_Name = in.Text();

    std::vector<std::string_view> names(in.CountOf(1));
    for (std::string_view& name : names)
        name = in.Text();

    m_Shapes.resize(in.CountOf(2));
    for (Shape& shape : m_Shapes) {
        shape.Class = names[in.Index(names.size())];
        shape.Fields.resize(in.CountOf(2));
        for (Field& field : shape.Fields) {
            field.Name = names[in.Index(names.size())];
            field.Type = in.Text();
            if (field.Type.size() > PackFormat::MaxTypeLetters)
                PackReader::Damaged();
        }
    }

    m_Blocks.resize(in.CountOf(2));
    for (StoredBlock& block : m_Blocks) {
        // Positions aren't stored, as blocks lie one behind the other: from 500, with stored sizes
        // 100 and 40, they start at 500 and 600. Braces make the two counts be read from left to
        // right; arguments of a function call wouldn't promise that.
        block = {blocksAt, in.Count(), in.Count()};
        if (block.Stored > blocksEnd - blocksAt || !CanUnpackTo(block.Stored, block.Size))
            PackReader::Damaged();
        blocksAt += block.Stored;
    }

    // Checks places while the pack is being opened, so a wrong one refuses the whole pack instead
    // of failing at a later load.
    const auto place = [&] {
        Place where{in.Index(m_Blocks.size()), in.Count(), in.Count()};
        const std::uint32_t size = m_Blocks[where.Block].Size;
        if (where.From > size || where.Size > size - where.From)
            PackReader::Damaged();
        return where;
    };
    // The 6 matches the values of one entry: class, name, path and three for its place. The other
    // lists follow the same pattern.
    m_Assets.resize(in.CountOf(6));
    for (Asset& asset : m_Assets) {
        asset.Class = names[in.Index(names.size())];
        asset.Name = in.Text();
        asset.Path = in.Text();
        asset.Where = place();
    }
    m_Scenes.resize(in.CountOf(4));
    for (Scene& scene : m_Scenes) {
        scene.Name = in.Text();
        scene.Where = place();
    }
    m_Links.resize(in.CountOf(3));
    for (Link& link : m_Links)
        link = {in.Text(), in.Text(), names[in.Index(names.size())]};
}

// Gives each asset five keys. For "Icon" in A/Set.lua these are "Icon", "Set.lua", "A/Set.lua",
// "A/Set" and "A/Set/Icon", the last one hashed in pieces without building the string. Find must
// accept the same forms: one that is added only there would never be met.
void PackFile::IndexNames() {
    m_ByHash.reserve(m_Assets.size() * 5);
    for (std::uint32_t i = 0; i < m_Assets.size(); ++i) {
        const Asset& asset = m_Assets[i];
        const std::string_view file = WithoutEnding(asset.Path);
        for (const std::string_view name : {asset.Name, FileOf(asset.Path), asset.Path, file})
            m_ByHash.emplace_back(HashOf(name), i);
        m_ByHash.emplace_back(HashOf(asset.Name, HashOf("/", HashOf(file))), i);
    }
    std::sort(m_ByHash.begin(), m_ByHash.end());
    // Keys of one asset can coincide, for instance when its name is also its file's name. Find
    // would then return its place twice.
    m_ByHash.erase(std::unique(m_ByHash.begin(), m_ByHash.end()), m_ByHash.end());
}

bool PackFile::IsPath(const Asset& asset, std::string_view path) {
    const std::string_view file = WithoutEnding(asset.Path);
    if (EqualsIgnoringCase(path, asset.Path) || EqualsIgnoringCase(path, file))
        return true;
    // When A/Set.lua describes several assets, each has a path of its own, such as "A/Set/Icon". Other assets are found by
    // such a path, too.
    return path.size() == file.size() + 1 + asset.Name.size() && path[file.size()] == '/' &&
           EqualsIgnoringCase(path.substr(0, file.size()), file) && EqualsIgnoringCase(path.substr(file.size() + 1), asset.Name);
}

std::vector<std::uint32_t> PackFile::Find(std::string_view name) const {
    std::vector<std::uint32_t> found;
    const std::uint32_t hash = HashOf(name);
    // Starts at the first entry with this hash. Entries with equal hashes are sorted by place, so
    // the result is in the order of the pack. Different names can share a hash, hence the
    // comparison of the names themselves.
    for (auto at = std::lower_bound(m_ByHash.begin(), m_ByHash.end(), std::pair(hash, 0u)); at != m_ByHash.end() && at->first == hash;
         ++at) {
        const Asset& asset = m_Assets[at->second];
        if (EqualsIgnoringCase(name, asset.Name) || EqualsIgnoringCase(name, FileOf(asset.Path)) || IsPath(asset, name))
            found.push_back(at->second);
    }
    return found;
}

std::shared_ptr<const PackFile::Block> PackFile::Unpack(std::uint32_t index) {
    const StoredBlock& block = m_Blocks[index];
    const auto stored = std::make_unique_for_overwrite<char[]>(block.Stored);
    {
        // Seek and the reads after it share the stream's position, so another thread must not come
        // between them. Unpacking happens after the lock is released, so several threads can do it
        // at once.
        const std::scoped_lock lock(m_Reading);
        m_Stream->Seek(block.At);
        ReadAll(*m_Stream, stored.get(), block.Stored);
    }
    return std::make_shared<const Block>(Unpacked(stored.get(), block.Stored, block.Size));
}
