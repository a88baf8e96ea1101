/*
 * Finds the one command line argument that carries the game's own values and takes it apart into
 * names and values. The lookup of a single value builds on the whole map, which is read anew at
 * each call. A missing or doubled argument is reported inside by a KeyError that becomes a log
 * entry and an empty map; a doubled name is passed on to the caller.
 */
#include "client/config/CommandLineReader.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"

namespace {

constexpr std::string_view Mark = "-CustomArgs:";

// Arguments that contain blanks get no quotes, so the text is for reading and can't be split up
// again reliably. The loop must use references: the first argument is recognized by its address.
std::string Joined(const std::vector<std::string>& arguments) {
    std::string line;
    for (const std::string& argument : arguments)
        line += (&argument == arguments.data() ? "" : " ") + argument;
    return line;
}

// The one argument that has the mark.
const std::string& FindMarked(const std::vector<std::string>& arguments) {
    // Null means that none has been found yet, which lets the loop notice a second one. The result
    // refers into the caller's list.
    const std::string* marked = nullptr;
    for (const std::string& argument : arguments) {
        if (argument.find(Mark) == argument.npos)
            continue;
        if (marked)
            throw KeyError("More than one argument has " + std::string(Mark));
        marked = &argument;
    }
    if (!marked)
        throw KeyError("No argument has " + std::string(Mark));
    return *marked;
}

// Returns the marked argument without the mark, and without quotes at its ends.
std::string ReadMarked(const std::vector<std::string>& arguments) {
    const std::string& marked = FindMarked(arguments);
    // There is always such a character, because the marked argument contains the mark, which has
    // no quotes. "-CustomArgs:a=1+b=2" in quotes becomes a=1+b=2.
    const std::size_t first = marked.find_first_not_of('"');
    return Replace(marked.substr(first, marked.find_last_not_of('"') + 1 - first), Mark, "");
}

}  // namespace

const std::vector<std::string>& CommandLineReader::GetCommandLineArgs() { return Folders::Arguments(); }

std::string CommandLineReader::GetCommandLine() {
    const std::vector<std::string>& arguments = GetCommandLineArgs();
    // This only logs; the result is then an empty text.
    if (arguments.empty())
        Log::Error("CommandLineReader - GetCommandLine() - Can't find any command line arguments!");
    return Joined(arguments);
}

std::map<std::string, std::string> CommandLineReader::GetCustomArguments() {
    std::string marked;
    // Only the search for the argument is covered. The KeyError for a doubled name is thrown
    // further down, outside this block, and so leaves the method.
    try {
        marked = ReadMarked(GetCommandLineArgs());
    } catch (const KeyError& error) {
        Log::Error("CommandLineReader - GetCustomArguments() - Can't retrieve any custom arguments in the command line [" +
                   Joined(GetCommandLineArgs()) + "]. Exception: " + error.what());
        return {};
    }
    std::map<std::string, std::string> values;
    // Values can't contain the separators: "a=1+2" falls into "a=1" and "2", and the second piece
    // is only warned about. "a=b=c" has three parts and is left out as well.
    for (const std::string& piece : Split(marked, '+')) {
        const std::vector<std::string> parts = Split(piece, '=');
        if (parts.size() != 2)
            Log::Warning("CommandLineReader - GetCustomArguments() - The custom argument [" + piece + "] seem to be malformed.");
        else if (!values.try_emplace(parts[0], parts[1]).second)
            throw KeyError("The custom argument " + parts[0] + " is there twice.");
    }
    return values;
}

std::string CommandLineReader::GetCustomArgument(const std::string& name, const std::string& defaultValue) {
    // A doubled name throws here even if another name is asked for.
    const std::map<std::string, std::string> values = GetCustomArguments();
    if (const auto value = values.find(name); value != values.end())
        return value->second;
    const std::string line = GetCommandLine();
    Log::Warning("CommandLineReader - GetCustomArgument() - Can't retrieve any custom argument named [" + name +
                 (line.empty() ? "] , use" : "] in the command line [" + line + "], use") + " defaultVal:[" + defaultValue + "]");
    return defaultValue;
}
