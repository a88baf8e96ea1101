#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct ListedClass;

// The type of a stored field, as the class list gives it.
struct ListedType {
    std::string Letters;                // as packs write it, see engine/pack/Format.h
    const ListedClass* Class = nullptr; // of an enumeration, record or reference, or of a list's items
};

struct ListedField {
    std::string Name;
    ListedType Type;
    bool IsNeeded = false;             // content has to give it
    std::vector<std::string> Choices;  // the texts that the field can hold; empty: any text
};

struct ListedClass {
    std::string Name;
    const ListedClass* Base = nullptr;
    std::vector<ListedField> Fields;                           // those of the bases first
    std::vector<std::pair<std::string, std::int32_t>> Values;  // of an enumeration
    std::vector<std::string> FileEndings;
    std::string FileField;
    bool CanBeMade = true;

    bool IsA(std::string_view name) const {
        for (const ListedClass* one = this; one; one = one->Base)
            if (one->Name == name)
                return true;
        return false;
    }
    const ListedField* Find(std::string_view field) const;
};

// All classes of the client, as `omni --classes FILE` writes them.
class Classes {
public:
    // Throws when the file is missing or is no class list.
    explicit Classes(const std::string& file);

    const ListedClass* Find(std::string_view name) const;
    // Whether a class has that name, or one that begins with it and a dot.
    bool IsWord(std::string_view name) const;
    const std::map<std::string, ListedClass, std::less<>>& All() const { return m_Classes; }
    const std::string& Digest() const { return m_Digest; }

private:
    std::map<std::string, ListedClass, std::less<>> m_Classes;
    std::string m_Digest;
};
