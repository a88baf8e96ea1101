#pragma once

#include <map>
#include <string>

// Content with the screens that are needed before any pack is loaded, and only the parts that each of them requires. These are named
// after what they show.
std::map<std::string, std::string> StartScreens();
