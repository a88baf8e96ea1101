#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// Reads the entries of a zip archive, one after the other. Throws FormatError when anything is wrong with the archive.
class ZipReader {
public:
    // The stream has to outlive this object.
    explicit ZipReader(std::istream& archive);

    // Goes to the next entry, at first to the first one. Returns false when there is none left.
    bool Next();
    // The path of the entry: relative, with "/" between folders, whatever system the archive comes from.
    const std::string& Name() const { return m_Name; }

    void Open();
    std::size_t Read(std::span<char> buffer);  // returns 0 at the end of the entry, after verifying its checksum

    // Makes a path relative, with "/" between folders, as archives need it.
    static std::string CleanName(std::string_view name);

private:
    void Check(int result) const;

    std::unique_ptr<void, int (*)(void*)> m_Zip;
    std::string m_Name;
    bool m_HasBegun = false;
    bool m_IsSecret = false;
    std::uint64_t m_Left = 0;  // the number of entries after the current one
    std::uint64_t m_Rest = 0;  // how many bytes of the current entry are still to be read
};
