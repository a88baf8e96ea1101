#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

template <class T> class Class;

// What a device can be set to. Profiles, settings and stored data use these names.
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

// The language that the game speaks. A change shows wherever the variant or the name is read next; nothing is loaded again.
class LanguageMgr : public std::enable_shared_from_this<LanguageMgr> {
public:
    struct Config {
        DeviceLanguage Language = DeviceLanguage::Unknown;
        std::string Display;  // its name in itself, for players
        std::string Variant;  // its packs end in this

        std::string LanguageName() const;
        const std::string& VariantName() const { return Variant; }

    private:
        static const Class<Config> s_Class;
    };
    using ConfigPtr = std::shared_ptr<Config>;

    static LanguageMgr& Instance();

    // As the build's settings or the server named them. What it doesn't know is none.
    const std::vector<ConfigPtr>& SupportList() const { return m_SupportList; }
    const std::string& LanguageName() const { return m_LanguageName; }
    const std::string& Variant() const { return m_Current->Variant; }

    // The device's language becomes the current one if it is among them and the current one isn't; with force, another one
    // of them does when it is not.
    void SetSupport(const std::vector<std::string>& names, bool force);
    // What the player chose, supported or not.
    void SetSavedLanguage(const std::optional<std::string>& name);

    int IsSupport(DeviceLanguage language) const;  // its place in the list, or -1
    std::optional<std::string> FindVariant(std::string_view name, bool) const;
    // Of all other languages. Throws for a name that is no language of the game.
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
