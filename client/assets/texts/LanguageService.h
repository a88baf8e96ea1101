#pragma once

#include "engine/base/AnyValue.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

template <class T> class Class;

// Kinds of texts. Those of HINT are in the table string/StringConfig_Hint, and so on. There are no texts of the kinds DESC, BATTLE,
// ARENA, NPC and PELOEGG, and texts of the kind REVIEW only in the build for a store's reviewers.
enum class TextType : int {
    INTERFACE = 0,
    HINT = 1,
    DESC = 2,
    BATTLE = 3,
    DIALOGUE = 4,
    TASK = 5,
    ARENA = 6,
    NPC = 7,
    PELOEGG = 8,
    ITEM = 9,
    UNIT = 10,
    SKILL = 11,
    ACTIVITY = 12,
    NAME = 13,
    REVIEW = 14,
};

// The game's texts by kind and number, in the language of the open packs. All tables are read when the service is made, so it can only
// be used once the packs are loaded. The texts that native code needs before are built into the program (StringConst).
class LanguageService : public std::enable_shared_from_this<LanguageService> {
public:
    LanguageService();

    // The shared instance, made at the first use. Tables that are missing or damaged are logged.
    static std::shared_ptr<LanguageService> Instance();
    // Forgets the shared instance: the next use of Instance makes a new one. The old one stays usable for those who hold it.
    static void Clear();

    // Only a name: the open packs decide which language is read. Setting it reads all tables again.
    const std::string& Language() const { return m_Language; }
    void SetLanguage(const std::string& name);
    static const std::string& Default() { return s_Default; }  // the Language that was set last, for any instance
    using Names = std::shared_ptr<std::vector<std::string>>;
    // The names that Language may have. Others work as well, but an error is logged.
    static inline Names Languages = std::make_shared<std::vector<std::string>>(1, "Chinese");

    // Returns the text with this id, or "ERROR_TEXT" when there is none, which is logged.
    //
    // The reference is valid until the language is set or this service is destroyed.
    const std::string& GetFromFile(TextType type, int id) const;
    // Returns the text with the parameters in place of {0}, {1} and so on. If they don't fit, returns an error text with the kind and
    // the id, and logs what is wrong.
    template <class... A> std::string GetFromFileWithParam(TextType type, int id, const A&... parameters) const {
        const AnyValue list[] = {AnyValue(parameters)..., AnyValue()};
        return GetFromFileWithParams(type, id, list, sizeof...(A));
    }
    std::string GetFromFileWithParams(TextType type, int id, const AnyValue* parameters, std::size_t count) const;

private:
    static const Class<LanguageService> s_Class;

    void LoadAllStringFiles();
    void LoadStringFile(TextType type, std::string_view fileName);

    static inline std::shared_ptr<LanguageService> s_Instance;
    static inline std::string s_Default = "Chinese";

    std::map<TextType, std::unordered_map<int, std::string>> m_StringsByFile;
    std::string m_Language;
};
