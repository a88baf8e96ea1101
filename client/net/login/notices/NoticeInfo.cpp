#include "client/net/login/notices/NoticeInfo.h"

#include "client/config/json/JsonManager.h"
#include "client/ui/language/LanguageMgr.h"
#include "engine/object/Class.h"

#include <optional>

namespace {

constexpr std::string_view KeyNames[] = {"type", "show", "skip", "title", "content", "btntext",
                                         "multilingual", "url", "onceoneday", "messagebox", "noticeversion", "stringconst"};

std::string_view NameOf(NoticeInfoValueEnum key) { return KeyNames[static_cast<std::size_t>(key)]; }

// A member that is an object. It may also stand there as a text, in JSON.
std::optional<Json> FindObject(const Json& object, std::string_view name) {
    const Json* const value = object.Find(name);
    return value ? JsonManager::Deserialize<Json>(value->TextForm()) : std::nullopt;
}

std::optional<std::string> FindInLanguage(const Json& notice, std::string_view name) {
    const auto languages = FindObject(notice, NameOf(NoticeInfoValueEnum::multilingual));
    const auto texts = languages ? FindObject(*languages, LanguageMgr::Instance().LanguageName()) : std::nullopt;
    const Json* const text = texts ? texts->Find(name) : nullptr;
    return text ? std::optional(text->TextForm()) : std::nullopt;
}

const Class<NoticeInfoType> s_Types("NoticeInfoType", [](Builder<NoticeInfoType>& c) {
    c.Value("None", NoticeInfoType::None);
    c.Value("CloseServerNotice", NoticeInfoType::CloseServerNotice);
    c.Value("UpdateNotice", NoticeInfoType::UpdateNotice);
    c.Value("LoginNotice", NoticeInfoType::LoginNotice);
    c.Value("ForceUpdateNotice", NoticeInfoType::ForceUpdateNotice);
    c.Value("Num", NoticeInfoType::Num);
});

}  // namespace

int NoticeInfo::GetInt(NoticeInfoValueEnum key) const { return ToInt32(m_Values[NameOf(key)]); }

std::string NoticeInfo::GetString(NoticeInfoValueEnum key) const {
    using enum NoticeInfoValueEnum;
    const std::string_view name = NameOf(key);
    if (key == title || key == content || key == btntext)
        if (auto text = FindInLanguage(m_Values, name))
            return *std::move(text);
    return m_Values[name].TextForm();
}
