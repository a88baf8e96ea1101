#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

template <class T> class Class;

// Languages that a device can be set to. Profiles, settings and stored data use these names.
enum class DeviceLanguage : int {
    Unknown,
    Arabic,
    Chinese,
    ChineseSimplified,
    ChineseTraditional,
    Dutch,
    English,
    French,
    German,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Polish,
    Portuguese,
    Russian,
    Spanish,
    Thai,
    Turkish,
    Vietnamese,
};

// The languages of the game, and the current one. A change of the current language reloads nothing: it takes effect
// where Variant or LanguageName is read next.
class LanguageMgr : public std::enable_shared_from_this<LanguageMgr> {
public:
    struct Config {
        DeviceLanguage Language = DeviceLanguage::Unknown;
        std::string Display;  // the language's name for players, in the language itself
        std::string Variant;  // the suffix of the language's packs

        std::string LanguageName() const;
        const std::string& VariantName() const { return Variant; }

    private:
        static const Class<Config> s_Class;
    };
    using ConfigPtr = std::shared_ptr<Config>;

    static LanguageMgr& Instance();

    // The languages of the game, as the build's settings or the server list them. For an unknown name, the list has
    // nothing in that place.
    const std::vector<ConfigPtr>& SupportList() const { return m_SupportList; }
    const std::string& LanguageName() const { return m_LanguageName; }
    const std::string& Variant() const { return m_Current->Variant; }

    // Sets the languages of the game; an empty list changes nothing. If the current language isn't among them, the device's language
    // becomes the current one. If that isn't among them, either, the first one does when `force` is set; else the current one stays.
    void SetSupport(const std::vector<std::string>& names, bool force);
    // Sets the current language, even if it isn't in SupportList, but doesn't store it for the next start. An unknown name is logged
    // and changes nothing.
    void SetSavedLanguage(const std::optional<std::string>& name);

    int IsSupport(DeviceLanguage language) const;  // the language's place in SupportList, or -1
    // Returns the suffix of the language's packs, or nothing when there is no such language.
    std::optional<std::string> FindVariant(std::string_view name, bool) const;
    // Returns the variants of all languages that a game can have, each once, except for that of the given language. Throws for an
    // unknown language.
    std::vector<std::string> GetUnusedVariant(std::string_view name) const;

private:
    static const Class<LanguageMgr> s_Class;

    LanguageMgr();
    ConfigPtr FindConfig(std::string_view name) const;
    void ApplyLanguage(ConfigPtr config);

    const std::vector<ConfigPtr> m_AllConfigs;
    std::vector<ConfigPtr> m_SupportList;
    ConfigPtr m_Current;
    std::string m_LanguageName;
};
