#pragma once

#include <map>
#include <string>

// Content with three screens that the game may need before any pack is loaded: the update screen, the servers' notice and the message
// box. Each has only the parts that its class uses. Tests find these parts by their names.
std::map<std::string, std::string> StartScreens();
