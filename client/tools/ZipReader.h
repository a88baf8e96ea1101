#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// The entries of a zip archive, one after the other. Whatever is wrong with it is a FormatError.
class ZipReader {
public:
    // Outlived by the stream.
    explicit ZipReader(std::istream& archive);

    // The next one, the first at first. False when there is none left.
    bool Next();
    // Never begins at a root, and has a "/" between folders, whatever system it comes from.
    const std::string& Name() const { return m_Name; }

    void Open();
    std::size_t Read(std::span<char> buffer);  // 0 at the end, once everything is known to be right

    // What an entry of this name is called in an archive.
    static std::string CleanName(std::string_view name);

private:
    void Check(int result) const;

    std::unique_ptr<void, int (*)(void*)> m_Zip;
    std::string m_Name;
    bool m_HasBegun = false;
    bool m_IsSecret = false;
    std::uint64_t m_Left = 0;  // entries
    std::uint64_t m_Rest = 0;  // bytes of this one
};
