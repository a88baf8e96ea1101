#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Whether this is the address of a web page, by http or https.
bool IsWebAddress(std::string_view address);

// Opens a web page in the system's browser. False, with a warning, for anything but http and https.
bool OpenAddress(std::string_view address);

// Every address that was opened in this run, in order.
const std::vector<std::string>& OpenedAddresses();

// A program with a window switches this on; for all others, addresses are only recorded.
void SetBrowserAvailable(bool available);
// Replaces "HOST:PORT" in opened addresses, to test a server at another address than the one that they name.
void SetBrowserDetours(std::map<std::string, std::string> detours);
