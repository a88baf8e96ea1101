/*
 * Reads the members of one notice by enum key, with a default for whatever is missing, and prefers
 * texts in the current language.
 */
#include "client/login/notices/NoticeInfo.h"

#include "client/config/LanguageMgr.h"
#include "engine/object/Class.h"

#include <optional>

namespace {

// Indexed by NoticeInfoValueEnum, so both need the same order: type is 0, stringconst is 11.
constexpr std::string_view KeyNames[] = {"type",         "show", "skip",       "title",      "content",       "btntext",
                                         "multilingual", "url",  "onceoneday", "messagebox", "noticeversion", "stringconst"};

std::string_view NameOf(NoticeInfoValueEnum key) { return KeyNames[static_cast<std::size_t>(key)]; }

// Gives nothing if the notice has no translations, none for this language, or none of this member.
std::optional<std::string> FindInLanguage(const JsonMembers& notice, std::string_view name) {
    const auto languages = notice.FindObject(NameOf(NoticeInfoValueEnum::multilingual));
    const auto texts = languages ? languages->FindObject(LanguageMgr::Instance().LanguageName()) : std::nullopt;
    return texts ? texts->FindText(name) : std::nullopt;
}

const Class<NoticeInfoType> s_Types("NoticeInfoType");

}  // namespace

int NoticeInfo::GetInt(NoticeInfoValueEnum key) const {
    const std::string_view name = NameOf(key);
    return m_Values.Has(name) ? m_Values.FindInteger(name).value_or(0) : 0;
}

std::string NoticeInfo::GetString(NoticeInfoValueEnum key) const {
    using enum NoticeInfoValueEnum;
    const std::string_view name = NameOf(key);
    // With the header's example in German, the title is "Geschlossen", but the content stays "Back
    // at noon.", as it has no translation.
    if (key == title || key == content || key == btntext)
        if (auto text = FindInLanguage(m_Values, name))
            return *std::move(text);
    return (key == url ? m_Values.FindAddress(name) : m_Values.FindText(name)).value_or("");
}

bool NoticeInfo::HasOwnWords() const {
    return GetInt(NoticeInfoValueEnum::stringconst) != 0 && !GetString(NoticeInfoValueEnum::content).empty();
}
