#include "client/publisher/CreateSign.h"

#include "engine/codec/Base64.h"
#include "engine/codec/Digest.h"

#include <exception>

std::string CreateSign::Sign(const std::optional<std::string>& text, const std::optional<std::string>& key) try {
    return Base64::Encode(Digest::HmacSha1(text.value(), key.value()));
} catch (const std::exception&) {
    // The service refuses it, and says so to the player.
    return "_";
}
