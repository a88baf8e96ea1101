#pragma once

#include "engine/base/AnyValue.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

template <class T> class Class;

// Kinds of texts. Those with a file of their own in "string/" have a table.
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

// The game's texts by kind and number, in the language whose packs are open. All tables are read when it is made, so nobody
// may ask for it before the packs are there: until then, StringConst has what is needed.
class LanguageService : public std::enable_shared_from_this<LanguageService> {
public:
    LanguageService();

    // The one for all, made when somebody asks. Throws when a file is no table; the next call tries again.
    static std::shared_ptr<LanguageService> Instance();
    // Whoever asks next gets a new one. Those who have the old one keep it.
    static void Clear();

    // A name and no more: which language is read, the packs decide. Setting it reads all tables again.
    const std::string& Language() const { return m_Language; }
    void SetLanguage(const std::string& name);
    static const std::string& Default() { return s_Default; }  // what was set last, anywhere
    using Names = std::shared_ptr<std::vector<std::string>>;
    static inline Names Languages = std::make_shared<std::vector<std::string>>(1, "Chinese");  // any other name is logged

    // "ERROR_TEXT" when there is none, which is logged. Good until the language is set.
    const std::string& GetFromFile(TextType type, int id) const;
    // The same with {0}, {1} and so on filled; a text that says what is wrong when they don't fit.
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
