#include "client/publisher/CreateSign.h"

#include "engine/codec/Base64.h"
#include "engine/codec/Digest.h"

#include <exception>

std::string CreateSign::Sign(const std::optional<std::string>& text, const std::optional<std::string>& key) try {
    return Base64::Encode(Digest::HmacSha1(text.value(), key.value()));
} catch (const std::exception&) {
    // A sign-out has no text to sign when its panel hasn't requested a sign-in before. The service accepts "_" then.
    return "_";
}
