/*
 * Turns the command line into an Options object, or an OptionError. Parse looks each argument up
 * in OptionsWithValue and hands the one behind it, wrapped in a Value, to the function of that
 * row, which checks and stores it. Settings are only stored here; applying them is left to the
 * caller. ParseOrExit looks for --help and --seed in a pass of its own before it parses. A new
 * option with a value needs a row in the table and a line in UsageText.
 */
#include "engine/app/Options.h"

#include "engine/base/Text.h"
#include "engine/script/TableOrder.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <limits>

namespace {

constexpr std::string_view UsageText =
    "omni [OPTION]...\n"
    "\n"
    "  --content DIR      packed content to run (default: the sample game)\n"
    "  --data DIR         writable folder: downloads, preferences, logs (default: the user's data folder)\n"
    "  --install DIR      folder that the game takes for the program's own\n"
    "  --directory DIR    folder that the game takes for its working directory\n"
    "  --headless         no window; pictures are still drawn when something asks for them\n"
    "  --frame-time S     every frame lasts exactly S seconds on every clock, and none waits\n"
    "  --date T           the calendar starts at this local time, 2024-03-09T15:07:42, and follows the game's clock\n"
    "  --seed N           seed of the random source\n"
    "  --frames N         end after N frames\n"
    "  --input FILE       touches, keys, axes and acceleration: a JSON object a line, each with its frame number\n"
    "  --device FILE      device profile in JSON (default: an Android phone, 1334 x 750, in the system's language)\n"
    "  --script FILE      Lua file to run in the first frame after the game's start scripts\n"
    "  --accounts ADDRESS server that stands in for the platform's accounts, such as omni-server's; without one,\n"
    "                     players log in with name and password\n"
    "  --reach FROM=TO    web addresses at the first HOST:PORT lead to the second one; may be repeated\n"
    "  --picture N=FILE   write frame N as PNG; may be repeated\n"
    "  --classes FILE     write the descriptions of all classes there, and end\n"
    "  --members FILE     the same with all that scripts see of them\n"
    "  --help             show this text\n"
    "\n"
    "The game reads -NAME:VALUE, and everything behind --, by itself.\n";

// The text that follows an option, with the option's name for error texts.
struct Value {
    std::string_view Option;
    // A reference: the text has to outlive the Value, which is why Values are only made for the
    // length of a call.
    const std::string& Text;

    // Never returns, so the methods below can use their results after a failed check has called
    // it, without an else.
    [[noreturn]] void Refuse(std::string_view why) const { throw OptionError(std::string(Option) + " " + Text + ": " + std::string(why)); }

    // Both bounds are allowed values.
    std::int64_t Integer(std::int64_t lowest, std::int64_t highest) const {
        const auto number = ParseInteger(Text);
        if (!number)
            Refuse("not a whole number");
        if (*number < lowest || *number > highest)
            Refuse("must lie between " + std::to_string(lowest) + " and " + std::to_string(highest));
        return *number;
    }

    double Seconds() const {
        const auto number = ParseNumber(Text);
        // Written as !(x > 0) rather than x <= 0 because every comparison with NaN is false: this
        // way NaN is refused too. Infinity passes that test and is stopped by isfinite.
        if (!number || !(*number > 0) || !std::isfinite(*number))
            Refuse("not a number of seconds above 0");
        return *number;
    }

    std::string File() const {
        if (!std::filesystem::exists(Text))
            Refuse("no such file");
        if (std::filesystem::is_directory(Text))
            Refuse("a folder, not a file");
        return Text;
    }

    // Reads the file with this function, and puts the option's name before its errors.
    template <class T> T ReadBy(T (*read)(const std::string&)) const {
        try {
            return read(File());
        } catch (const OptionError&) {
            // An error from File names the option already. OptionError is itself a runtime_error,
            // so this handler has to come first, or the name would be put in front twice.
            throw;
        } catch (const std::runtime_error& error) {
            throw OptionError(std::string(Option) + ": " + error.what());
        }
    }

    std::string Folder() const {
        if (!std::filesystem::is_directory(Text))
            Refuse("no such folder");
        return Text;
    }

    // A folder that doesn't exist yet is accepted, but not made here.
    std::string NewFolder() const {
        if (std::filesystem::exists(Text) && !std::filesystem::is_directory(Text))
            Refuse("a file, not a folder");
        return Text;
    }

    std::string WebAddress() const {
        if (!Text.starts_with("http://") && !Text.starts_with("https://"))
            Refuse("no address that begins with http:// or https://");
        return Text.substr(0, Text.find_last_not_of('/') + 1);
    }

    std::string Date() const {
        std::tm given{};
        const char* end = ::strptime(Text.c_str(), "%Y-%m-%dT%H:%M:%S", &given);
        std::tm real = given;
        // The order counts: end is null if the text doesn't fit, and must be tested before it is
        // read; then it has to point at the end of the text. The length refuses short forms like
        // "2024-3-9T15:07:42", which strptime accepts. timegm turns impossible days into real
        // ones, 2024-02-30 into March 1, so a changed day shows that the date doesn't exist; the
        // comparison must therefore follow the call.
        if (!end || *end || Text.size() != 19 || ::timegm(&real) == -1 || real.tm_mday != given.tm_mday)
            Refuse("not a date and time like 2024-03-09T15:07:42");
        return Text;
    }
};

// Frame numbers are kept as int, so this bound keeps the conversion from 64 bits from losing
// anything.
constexpr int LastFrame = std::numeric_limits<int>::max();

// Splits a text like "one=other" at the first "=". expected: the error text when there is none, or nothing on one side of it.
std::pair<std::string, std::string> Both(const Value& value, const char* expected) {
    // Only the first "=" splits, and the second part may contain more: "5=a=b.png" gives "5" and
    // "a=b.png".
    const auto equals = value.Text.find('=');
    if (equals == std::string::npos || equals == 0 || equals + 1 == value.Text.size())
        value.Refuse(expected);
    return {value.Text.substr(0, equals), value.Text.substr(equals + 1)};
}

void AddPicture(Options& options, const Value& value) {
    const auto [frame, file] = Both(value, "not a frame number, \"=\" and a file");
    // A new Value with the same option name lets Integer check the number alone, and its error
    // still names --picture. If a frame is given twice, the last file replaces the first.
    options.Pictures[Value{value.Option, frame}.Integer(0, LastFrame)] = file;
}

void AddDetour(Options& options, const Value& value) {
    // Unlike the assignment in AddPicture, insert keeps what is there: of two detours from the
    // same address, the first counts.
    options.Detours.insert(Both(value, "not two addresses like 127.0.0.1:8010 with \"=\" between them"));
}

struct OptionWithValue {
    std::string_view Name;
    void (*Take)(Options&, const Value&);
};

// The lambdas capture nothing, so they convert to plain function pointers and the table can be
// constexpr. --classes and --members take their text unchecked.
constexpr OptionWithValue OptionsWithValue[] = {
    {"--content", [](Options& o, const Value& v) { o.Content = v.Folder(); }},
    {"--data", [](Options& o, const Value& v) { o.Data = v.NewFolder(); }},
    {"--install", [](Options& o, const Value& v) { o.Install = v.Folder(); }},
    {"--directory", [](Options& o, const Value& v) { o.Directory = v.Folder(); }},
    {"--frame-time", [](Options& o, const Value& v) { o.FrameTime = v.Seconds(); }},
    {"--date", [](Options& o, const Value& v) { o.Date = v.Date(); }},
    {"--seed", [](Options& o, const Value& v) { o.Seed = v.Integer(0, std::numeric_limits<std::int64_t>::max()); }},
    {"--frames", [](Options& o, const Value& v) { o.Frames = v.Integer(1, LastFrame); }},
    {"--input", [](Options& o, const Value& v) { o.Input = v.ReadBy(InputTrace::Read); }},
    {"--device", [](Options& o, const Value& v) { o.Device = v.ReadBy(Device::ReadProfile); }},
    {"--script", [](Options& o, const Value& v) { o.Script = v.File(); }},
    {"--accounts", [](Options& o, const Value& v) { o.Accounts = v.WebAddress(); }},
    {"--reach", AddDetour},
    {"--picture", AddPicture},
    {"--classes", [](Options& o, const Value& v) { o.Classes = v.Text; }},
    {"--members", [](Options& o, const Value& v) { o.Members = v.Text; }},
};

const OptionWithValue* Find(std::string_view name) {
    for (const OptionWithValue& option : OptionsWithValue) {
        if (option.Name == name)
            return &option;
    }
    return nullptr;
}

// "-level:3" is the game's, while "-level" and "--level:3" aren't, and end in an error if they are
// no options.
bool IsForTheGame(std::string_view argument) {
    return argument.starts_with("-") && !argument.starts_with("--") && argument.find(':') != argument.npos;
}

}  // namespace

std::string_view Options::Usage() { return UsageText; }

Options Options::Parse(const std::vector<std::string>& arguments) {
    Options options;
    // Starts at 1 to skip the program's path, and stops at "--", behind which everything is the
    // game's.
    for (std::size_t i = 1; i < arguments.size() && arguments[i] != "--"; ++i) {
        const std::string& name = arguments[i];
        if (name == "--headless") {
            options.Headless = true;
        } else if (const OptionWithValue* option = Find(name)) {
            // Moves on to the value, so that the loop doesn't take it for an option. The size is
            // compared first, because i may now be one past the last argument.
            if (++i == arguments.size() || arguments[i].empty())
                throw OptionError(name + " needs a value");
            option->Take(options, {name, arguments[i]});
        } else if (!IsForTheGame(name)) {
            throw OptionError("Unknown argument " + name);
        }
    }
    return options;
}

Options Options::ParseOrExit(const std::vector<std::string>& arguments) {
    // Done before parsing, so that --help works even beside arguments that Parse would refuse.
    for (const std::string& argument : arguments) {
        if (argument == "--")
            break;
        if (argument == "--help") {
            std::fwrite(UsageText.data(), 1, UsageText.size(), stdout);
            std::exit(0);
        }
        // May restart the program, so it comes before Parse reads any files.
        if (argument == "--seed")
            TableOrder::KeepAddresses();
    }
    try {
        return Parse(arguments);
    } catch (const OptionError& error) {
        std::fprintf(stderr, "omni: %s (see --help)\n", error.what());
        std::exit(2);
    }
}
