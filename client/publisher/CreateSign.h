#pragma once

#include <optional>
#include <string>

// Signs requests to the publisher's web service.
class CreateSign {
public:
    // Returns the text's HMAC-SHA1 in Base64, or "_" when there is no text or no key.
    static std::string Sign(const std::optional<std::string>& text, const std::optional<std::string>& key);
};
