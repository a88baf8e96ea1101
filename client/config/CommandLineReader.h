#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

// The game's command line. One of its arguments can hold values for the game: -CustomArgs:name=value+other=value
class CommandLineReader {
public:
    static const std::vector<std::string>& GetCommandLineArgs();  // the program's path first
    static std::string GetCommandLine();                          // the arguments, with blanks between them

    // Returns the values of -CustomArgs by name. What can't be read is logged and left out, but a name that stands there twice throws
    // KeyError. Without such an argument, or with two of them, the map is empty and an error is logged.
    static std::map<std::string, std::string> GetCustomArguments();
    static std::string GetCustomArgument(const std::string& name, const std::string& defaultValue);
};
