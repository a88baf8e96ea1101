#pragma once

#include <map>
#include <string>

// Content: the screens that are there before any pack is, with the least that each needs. Their parts have the names of what
// they show.
std::map<std::string, std::string> StartScreens();
