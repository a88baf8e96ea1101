#include "engine/web/WebAddress.h"

#include "engine/base/Errors.h"
#include "engine/base/NativeLibrary.h"
#include "engine/web/HttpText.h"

#include <curl/curl.h>

#include <memory>

// libcurl is loaded with the first address: it needs thirty other libraries, for which the first picture shouldn't wait.
#define CURL_FUNCTION(name) NativeLibrary::Find<decltype(::name)>("libcurl.so.4", #name)

WebAddress::WebAddress(std::string_view text) : m_Text(text) {
    static const auto open = CURL_FUNCTION(curl_url);
    static const auto close = CURL_FUNCTION(curl_url_cleanup);
    static const auto set = CURL_FUNCTION(curl_url_set);
    static const auto get = CURL_FUNCTION(curl_url_get);
    static const auto letGo = CURL_FUNCTION(curl_free);

    const std::unique_ptr<CURLU, decltype(close)> address(open(), close);
    char* absolute = nullptr;
    if (set(address.get(), CURLUPART_URL, HttpText::EncodeAddress(text).c_str(), CURLU_NON_SUPPORT_SCHEME) != CURLUE_OK ||
        get(address.get(), CURLUPART_URL, &absolute, CURLU_NO_DEFAULT_PORT) != CURLUE_OK)
        throw FormatError("This is no absolute address");  // doesn't quote the text, which may have a password in it
    m_Absolute = std::unique_ptr<char, decltype(letGo)>(absolute, letGo).get();
}

std::string WebAddress::Query() const {
    const auto start = m_Text.find_first_of("?#");
    return start == m_Text.npos || m_Text[start] == '#' ? "" : m_Text.substr(start, m_Text.find('#', start) - start);
}
