#pragma once

#include <string>

// The system's while there is a window, else one of our own.
namespace Clipboard {

std::string Text();
void SetText(const std::string& text);

}  // namespace Clipboard
