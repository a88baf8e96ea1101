#pragma once

#include <string>
#include <string_view>

// Texts that must not be read by others: passwords, tokens. Kept encrypted, in a file that only its owner can read. A change
// reaches the disk in the background, from the next frame on.
namespace CredentialStore {

std::string Get(std::string_view key);  // empty when there is none
void Set(std::string_view key, std::string_view text);
void Delete(std::string_view key);

// The main loop's part: SaveIfDue every frame, Save at pause and at the end. Save waits for the disk, and others may
// call it when a text has to be safe before they go on.
void SaveIfDue();
void Save();

}  // namespace CredentialStore
