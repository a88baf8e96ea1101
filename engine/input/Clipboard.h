#pragma once

#include <string>

// The system's clipboard while there is a window, else one within the program.
namespace Clipboard {

std::string Text();
void SetText(const std::string& text);

}  // namespace Clipboard
