/*
 * Reads the game's text tables into maps by kind and id and hands the texts to native code and
 * scripts. SetLanguage drives the loading: the constructor calls it with the name that was set
 * last, and it rereads the tables through LoadAllStringFiles. Lookups with parameters first get
 * their pattern from GetFromFile, which logs a miss and returns a fixed text instead of throwing.
 * A table that is missing or can't be parsed is logged and skipped, and the tables after it are
 * still read.
 */
#include "client/assets/texts/LanguageService.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/ConfigTable.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <optional>
#include <string_view>

LanguageService::LanguageService() { SetLanguage(s_Default); }

std::shared_ptr<LanguageService> LanguageService::Instance() {
    if (!s_Instance)
        s_Instance = std::make_shared<LanguageService>();
    return s_Instance;
}

void LanguageService::Clear() { s_Instance = nullptr; }

void LanguageService::SetLanguage(const std::string& name) {
    if (!Languages || std::ranges::find(*Languages, name) == Languages->end())
        Log::Error("Invalid Language " + name);
    // The name is also kept for later instances: after Clear, the next call of Instance starts
    // with it.
    s_Default = m_Language = name;
    LoadAllStringFiles();
}

void LanguageService::LoadAllStringFiles() {
    // Without this, a second load would find the old ids in the maps and report them as
    // duplicates.
    m_StringsByFile.clear();
    LoadStringFile(TextType::HINT, "StringConfig_Hint");
    LoadStringFile(TextType::INTERFACE, "StringConfig_Interface");
    LoadStringFile(TextType::DIALOGUE, "StringConfig_Dialogue");
    LoadStringFile(TextType::TASK, "StringConfig_Task");
    LoadStringFile(TextType::ITEM, "StringConfig_Item");
    LoadStringFile(TextType::UNIT, "StringConfig_Unit");
    LoadStringFile(TextType::SKILL, "StringConfig_Skill");
    LoadStringFile(TextType::ACTIVITY, "StringConfig_Activity");
    LoadStringFile(TextType::NAME, "StringConfig_Name");
    if (Client::IsIOSSPMode)
        LoadStringFile(TextType::REVIEW, "StringConfig_Review");
}

void LanguageService::LoadStringFile(TextType type, std::string_view fileName) {
    const std::string path = "string/" + std::string(fileName);
    const auto bytes = ResourceManager::LoadMultiLngConfigBytes(path);
    if (!bytes || bytes->empty())
        return Log::Error("Localization Files Not Found :" + path);
    // Made before parsing, so lookups in a damaged table warn about the id, while those in a
    // missing one warn about the kind.
    auto& texts = m_StringsByFile[type];
    Json columns;
    ConfigTable table;
    try {
        columns = Json::Parse(*bytes);
        table.ResetData(columns);
    } catch (const std::exception& error) {
        return Log::Error("[ReadTextAsset]" + path + " format error:" + error.what());
    }
    for (int i = 0; i < table.Count(); ++i) {
        try {
            const ConfigRow& row = table.UseRowByIndex(i);
            // The first text of an id wins. With the ids 1, 2, 2, 3 the third row throws, the
            // texts 1 and 2 stay, and 3 isn't read, because the handler below leaves the method.
            if (!texts.try_emplace(row.GetInt("id"), row.Get<std::string>("string").value_or("")).second)
                throw RangeError("There are two texts with this id.");
        } catch (const std::exception& error) {
            Log::Exception(error.what());
            return Log::Error("[ReadTextAsset]" + path + " format error,id:" + ToText(columns["id"][i]));
        }
    }
}

const std::string& LanguageService::GetFromFile(TextType type, int id) const {
    // Static, because the method returns a reference that must outlive the call.
    static const std::string missing = "ERROR_TEXT";
    const auto texts = m_StringsByFile.find(type);
    if (texts != m_StringsByFile.end())
        if (const auto text = texts->second.find(id); text != texts->second.end())
            return text->second;
    Log::Warning(texts == m_StringsByFile.end() ? Format("Localization Type Not Found : {0}", type)
                                                : Format("{0} Localization ID Not Found : {1}", type, id));
    DebugLog::LogScriptStack(Log::Level::Warning);
    return missing;
}

std::string LanguageService::GetFromFileWithParams(TextType type, int id, const AnyValue* parameters, std::size_t count) const {
    const std::string pattern = GetFromFile(type, id);  // a copy: scripts that convert parameters to text may set the language
    try {
        return FormatList(pattern, parameters, count);
    } catch (const FormatError& error) {
        Log::Error(Format("GetFromFileWithParam Error:{0},{1} [{2}]", type, id, error.what()));
        return Format("<color=red>GetFromFileWithParam Error:{0},{1}</color>", type, id);
    }
}

static const Class<TextType> s_TextTypes("TextType");

const Class<LanguageService> LanguageService::s_Class("LanguageService", [](Builder<LanguageService>& c) {
    using Self = LanguageService;
    c.New<>();
    c.Function("GetFromFile", &Self::GetFromFile);
    // Lets scripts pass a third argument, which is ignored.
    c.Function("GetFromFile",
               [](const Self& self, TextType type, int id, std::optional<std::string_view> unused) { return self.GetFromFile(type, id); });
    c.Function("GetFromFileWithParam", [](const Self& self, TextType type, int id, const OpenArguments& parameters) {
        // GetFromFileWithParams takes a pointer and a count, so the arguments are first copied
        // into one block.
        const std::vector<AnyValue> list(parameters.begin(), parameters.end());
        return self.GetFromFileWithParams(type, id, list.data(), list.size());
    });
    c.Function("Clear", [](Self&) { Clear(); });
    c.Variable("Languages", &Self::Languages);
    c.Property("Instance", &Self::Instance);
    c.Property("Default", &Self::Default);
    c.Property("Language", &Self::Language, &Self::SetLanguage);
});
