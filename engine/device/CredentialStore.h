#pragma once

#include <string>
#include <string_view>

// Texts that must not be read by others: passwords, tokens. Kept encrypted, in a file that only its owner can read.
namespace CredentialStore {

std::string Get(std::string_view key);  // empty when there is none
void Set(std::string_view key, std::string_view text);
void Delete(std::string_view key);

}  // namespace CredentialStore
