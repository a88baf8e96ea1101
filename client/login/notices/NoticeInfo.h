#pragma once

#include "client/config/json/JsonMembers.h"

#include <string>
#include <utility>

enum class NoticeInfoType : int {
    None = 0,
    CloseServerNotice = 1,  // the servers are closed
    UpdateNotice = 2,       // something has to be downloaded
    LoginNotice = 3,
    ForceUpdateNotice = 4,  // this client is too old
    Num = 5,
};

// The members of a notice, named as in its file.
enum class NoticeInfoValueEnum : int {
    type,
    show,
    skip,
    title,
    content,
    btntext,
    multilingual,
    url,
    onceoneday,
    messagebox,
    noticeversion,
    stringconst,
};

// One notice of the servers: an object of "notice.json". Whatever it leaves out, or what can't be read, is 0 or an empty text.
//
//     {"type": 1, "show": 1, "title": "Closed", "content": "Back at noon.", "btntext": "Try again",
//      "multilingual": {"German": {"title": "Geschlossen"}}}
class NoticeInfo {
public:
    explicit NoticeInfo(JsonMembers values) : m_Values(std::move(values)) {}

    int GetInt(NoticeInfoValueEnum key) const;
    // Returns a text of the notice. The title, the content and the button's caption are in the current language if the
    // notice has them in it.
    std::string GetString(NoticeInfoValueEnum key) const;
    // Whether the notice has a text, and its "stringconst" says to show that instead of the client's own text.
    bool HasOwnWords() const;

private:
    JsonMembers m_Values;
};
