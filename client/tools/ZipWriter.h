#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

// Writes a zip archive, entry by entry. Without End, for example after an exception, the entries so far still become a valid archive.
class ZipWriter {
public:
    static constexpr int UsualLevel = -1;

    // Creates the file, or empties it. All functions throw FileError when the archive can't be written.
    explicit ZipWriter(const std::string& path);
    void End();

    const std::string& Path() const { return m_Path; }

    void SetLevel(int level);  // of compression, for the entries that follow: 0 to 9, or UsualLevel. Throws RangeError for others
    // Begins an entry, and ends the one before. The size only decides whether the entry gets 64-bit sizes.
    void Begin(std::string_view name, std::int64_t size);
    void Write(std::string_view bytes);

private:
    void Check(int result) const;

    const std::string m_Path;
    int m_Level = UsualLevel;
    std::unique_ptr<void, int (*)(void*)> m_Zip;
};
