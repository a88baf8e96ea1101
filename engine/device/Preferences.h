#pragma once

#include <string>
#include <string_view>

// Small values that outlive a run, held in memory. Nobody has to save: a change reaches the disk a moment later, and
// at the latest at a pause or at the end. Changes by another client on the same folder stay, and show in the next run.
namespace Preferences {

bool Has(std::string_view key);
int GetInt(std::string_view key, int fallback = 0);  // also the fallback when the key holds a text
std::string GetText(std::string_view key, std::string_view fallback = {});  // also the fallback when the key holds an integer
void SetInt(std::string_view key, int value);
void SetText(std::string_view key, std::string_view value);
void Delete(std::string_view key);

// The main loop's part: SaveIfDue every frame, Save at pause and at the end.
void SaveIfDue();
void Save();

}  // namespace Preferences
