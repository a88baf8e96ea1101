#include "client/publisher/URLEncoder.h"

#include "engine/base/Utf16.h"
#include "engine/web/HttpText.h"

// Bytes that are no UTF-8 are replaced by U+FFFD first.
std::string URLEncoder::Encode(std::string_view text) { return HttpText::Escape(Utf16::ToUtf8(Utf16::FromUtf8(text)), ""); }
