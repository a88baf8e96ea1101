/*
 * Keeps a fixed table of all languages that a game can have, the list that this game supports, and
 * the current language. The constructor builds the table first and then calls SetSupport, which
 * looks the names up in it and picks a current language. Later changes come through SetSupport or
 * SetSavedLanguage, and both end in ApplyLanguage. The rows are shared: the support list and the
 * current language point into the table.
 */
#include "client/config/LanguageMgr.h"

#include "client/config/ClientConfig.h"
#include "client/config/KnownLanguages.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

using Config = LanguageMgr::Config;
using ConfigPtr = LanguageMgr::ConfigPtr;

// Compares the names exactly, with case. The caller decides what an unknown name means; here both
// callers take Unknown.
std::optional<DeviceLanguage> FindLanguage(std::string_view name) {
    for (const auto& [member, value] : Class<DeviceLanguage>::Info().Values)
        if (member == name)
            return static_cast<DeviceLanguage>(value);
    return std::nullopt;
}

std::vector<ConfigPtr> AllConfigs() {
    std::vector<ConfigPtr> rows;
    for (const KnownLanguage& known : KnownLanguages)
        rows.push_back(std::make_shared<Config>(
            Config{FindLanguage(known.Name).value_or(DeviceLanguage::Unknown), std::string(known.Display), std::string(known.Variant)}));
    return rows;
}

// Simplified Chinese counts as Chinese, the name under which games list it.
DeviceLanguage LanguageOfDevice() {
    const DeviceLanguage language = FindLanguage(Device::Profile().Language).value_or(DeviceLanguage::Unknown);
    return language == DeviceLanguage::ChineseSimplified ? DeviceLanguage::Chinese : language;
}

// Skips empty rows, which SetSupport leaves for names it doesn't know.
int IndexOfLanguage(DeviceLanguage language, const std::vector<ConfigPtr>& rows) {
    const auto found = std::ranges::find_if(rows, [=](const ConfigPtr& row) { return row && row->Language == language; });
    return found == rows.end() ? -1 : static_cast<int>(found - rows.begin());
}

}  // namespace

std::string Config::LanguageName() const { return ToText(Language); }

LanguageMgr& LanguageMgr::Instance() {
    // Held by a shared_ptr because the class derives from enable_shared_from_this. The constructor
    // is private, so make_shared can't be used. The first call creates the object and reads the
    // client's settings.
    static const std::shared_ptr<LanguageMgr> instance(new LanguageMgr);
    return *instance;
}

LanguageMgr::LanguageMgr() : m_AllConfigs(AllConfigs()) {
    const std::vector<std::string>& names = Client::Client_Config().Languages;
    // SetSupport ignores an empty list, which would leave no current language, and Variant would
    // then read through a null pointer. A list with at least one name and the force flag make sure
    // that one is set.
    SetSupport(names.empty() ? std::vector<std::string>{"English"} : names, true);
}

void LanguageMgr::SetSupport(const std::vector<std::string>& names, bool force) {
    if (names.empty())
        return;
    m_SupportList.clear();
    for (const std::string& name : names) {
        // An unknown name leaves a null row, so that places in the list stay equal to places in
        // the names.
        m_SupportList.push_back(FindConfig(name));
        if (!m_SupportList.back())
            DebugLog::LogError("【Language】配置了不支持的语言：" + name);
    }
    const int ofDevice = IsSupport(LanguageOfDevice());
    if (ofDevice < 0 && !force)
        return;
    // Comes after the list has been replaced, so the current language is checked against the new
    // one. In the constructor there is no current language yet, and the choice below is made.
    if (m_Current && IsSupport(m_Current->Language) >= 0)
        return;
    // The device's place, or the first one when it is -1. For English and German, a German device
    // gives place 1, and a Thai one gives -1 and so English. Place 0 exists because the names
    // aren't empty.
    const ConfigPtr& chosen = m_SupportList[static_cast<std::size_t>(std::max(ofDevice, 0))];
    // If the chosen name was unknown, the first row of the table is taken, which is Chinese.
    ApplyLanguage(chosen ? chosen : m_AllConfigs.front());
}

// A missing name never equals the current one, so it is logged as an empty name and changes
// nothing.
void LanguageMgr::SetSavedLanguage(const std::optional<std::string>& name) {
    if (name == m_LanguageName)
        return;
    if (ConfigPtr config = name ? FindConfig(*name) : nullptr)
        ApplyLanguage(std::move(config));
    else
        DebugLog::LogError("找不到有效的语言配置：" + name.value_or(""));
}

// Needs a row that isn't null. It sets both members together, because LanguageName returns a
// reference to the stored text, while the row makes its name anew at each call.
void LanguageMgr::ApplyLanguage(ConfigPtr config) {
    m_Current = std::move(config);
    m_LanguageName = m_Current->LanguageName();
}

int LanguageMgr::IsSupport(DeviceLanguage language) const { return IndexOfLanguage(language, m_SupportList); }

// Searches the whole table rather than the support list, so it also finds languages that this game
// doesn't list.
ConfigPtr LanguageMgr::FindConfig(std::string_view name) const {
    const auto found = std::ranges::find(m_AllConfigs, name, &Config::LanguageName);
    return found == m_AllConfigs.end() ? nullptr : *found;
}

std::optional<std::string> LanguageMgr::FindVariant(std::string_view name, bool) const {
    const ConfigPtr config = FindConfig(name);
    return config ? std::optional(config->Variant) : std::nullopt;
}

// Compares variants, not names: for "Chinese" the result is tw, en, de, kr, th, without cn,
// although ChineseSimplified is another language with that variant.
std::vector<std::string> LanguageMgr::GetUnusedVariant(std::string_view name) const {
    const ConfigPtr used = FindConfig(name);
    if (!used)
        throw RangeError("The game does not speak \"" + std::string(name) + "\".");
    std::vector<std::string> others;
    for (const ConfigPtr& config : m_AllConfigs)
        if (config->Variant != used->Variant && std::ranges::find(others, config->Variant) == others.end())
            others.push_back(config->Variant);
    return others;
}

const Class<LanguageMgr> LanguageMgr::s_Class("LanguageMgr", [](Builder<LanguageMgr>& c) {
    c.Property("Instance", [] { return &Instance(); });
    c.Property("SupportList", &LanguageMgr::SupportList);
    c.Property("LanguageName", &LanguageMgr::LanguageName);  // of the current language, such as "English"
    c.Property("Variant", &LanguageMgr::Variant);
    // Scripts may pass no list; then nothing changes.
    c.Function("SetSupport", [](LanguageMgr& self, const std::shared_ptr<std::vector<std::string>>& names, bool force) {
        if (names)
            self.SetSupport(*names, force);
    });
    c.Function("SetSavedLanguage", &LanguageMgr::SetSavedLanguage);
    c.Function("IsSupport", &LanguageMgr::IsSupport);
    c.Function("FindVariant", &LanguageMgr::FindVariant);
    c.Function("GetUnusedVariant", &LanguageMgr::GetUnusedVariant);
});
const Class<LanguageMgr::Config> LanguageMgr::Config::s_Class("LanguageMgr.Config", [](Builder<Config>& c) {
    c.New<>();
    c.Variable("Display", &Config::Display);
    c.Variable("Variant", &Config::Variant);
    c.Property("VariantName", &Config::VariantName);    // the value of Variant
    c.Property("LanguageName", &Config::LanguageName);  // such as "English"
});
const Class<DeviceLanguage> s_LanguageClass("DeviceLanguage");
