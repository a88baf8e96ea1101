#pragma once

#include <string>
#include <string_view>

// Texts that must not be read by others: passwords, tokens. Kept encrypted, in a file that only its owner can read.
namespace CredentialStore {

std::string Get(std::string_view key);  // empty when there is none
void Set(std::string_view key, std::string_view text);
void Delete(std::string_view key);

// The main loop's part, for what could not be saved at once: SaveIfDue every frame, Save at pause and at the end.
void SaveIfDue();
void Save();

}  // namespace CredentialStore
