#include "tools/omni-pack/Content.h"

#include "engine/base/Files.h"
#include "engine/base/Nearest.h"
#include "tools/omni-pack/Classes.h"
#include "tools/omni-pack/SearchWatch.h"
#include "tools/omni-pack/Words.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <memory>

#include <luajit-2.1/lua.hpp>

namespace {

// Lua calls Run::Look after every StepsBetweenLooks instructions of a content file. After MostLooks calls, which is about a second of
// simple code, Look stops the file: it may have an endless loop.
constexpr int StepsBetweenLooks = 100'000;
constexpr int MostLooks = 3'000;
constexpr std::size_t MostBytes = 256 << 20;
constexpr int MostValues = 5'000'000;
constexpr int MostLevels = 100;
constexpr std::size_t MostRepeatedBytes = 16 << 20;

// Runs one content file, and the files that it requires or copies, in a Lua state of its own: so nothing is left over for the runs
// of other files.
class Run {
public:
    Run(const std::string& root, const Classes& classes, const std::string& path, ContentFile& file)
        : m_Root(root), m_Classes(classes), m_Path(path), m_File(file), m_Lua(luaL_newstate()) {
        if (!m_Lua)
            throw std::bad_alloc();
        // LuaJIT's own allocator still does the work: on ARM, malloc returns higher addresses than LuaJIT can use.
        m_Allocate = lua_getallocf(m_Lua, &m_Heap);
        lua_setallocf(m_Lua, &Allocate, this);
    }
    ~Run() {
        lua_setallocf(m_Lua, m_Allocate, m_Heap);  // else LuaJIT doesn't free the heap
        lua_close(m_Lua);
    }
    Run(const Run&) = delete;

    void Do() {
        // Everything happens inside one protected call, where running out of memory is an error like any other.
        if (lua_cpcall(m_Lua, &Call<&Run::Everything>, this) != 0) {
            const char* text = lua_tostring(m_Lua, -1);
            const std::string problem = text ? text : "it failed";
            // Some errors of the script library come without a line.
            throw ContentError(problem.find(".lua:") == problem.npos ? m_Path + ": " + problem : problem);
        }
    }

private:
    // Wraps a member function as a lua_CFunction. C++ exceptions become script errors.
    template <int (Run::*Function)()> static int Call(lua_State* lua) {
        lua_getfield(lua, LUA_REGISTRYINDEX, "run");
        Run* run = static_cast<Run*>(lua_touserdata(lua, -1));
        lua_pop(lua, 1);
        if (!run)
            run = static_cast<Run*>(lua_touserdata(lua, 1));
        try {
            return (run->*Function)();
        } catch (const std::exception& error) {
            lua_pushstring(lua, error.what());
        }
        return lua_error(lua);
    }

    int Everything() {
        lua_pushlightuserdata(m_Lua, this);
        lua_setfield(m_Lua, LUA_REGISTRYINDEX, "run");
        luaJIT_setmode(m_Lua, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);  // compiled loops would never look at the limits
        lua_sethook(m_Lua, &Look, LUA_MASKCOUNT, StepsBetweenLooks);
        MakeWords();
        m_Running.push_back(m_Path);
        lua_pushcfunction(m_Lua, &Call<&Run::NameCaller>);
        LoadFile(m_Path);
        if (lua_pcall(m_Lua, 0, 1, -2) != 0)
            lua_error(m_Lua);
        m_Watch.End();
        TakeResult();
        return 0;
    }

    static void* Allocate(void* self, void* memory, std::size_t oldSize, std::size_t size) {
        const Run& run = *static_cast<Run*>(self);
        if (size > oldSize && run.Bytes() + (size - oldSize) > 2 * MostBytes)  // one large allocation, before Look can stop the script
            return nullptr;
        return run.m_Allocate(run.m_Heap, memory, oldSize, size);
    }

    // The memory that the Lua state uses.
    std::size_t Bytes() const { return static_cast<std::size_t>(lua_gc(m_Lua, LUA_GCCOUNT, 0)) << 10; }

    static void Look(lua_State* lua, lua_Debug*) {
        lua_getfield(lua, LUA_REGISTRYINDEX, "run");
        Run* run = static_cast<Run*>(lua_touserdata(lua, -1));
        lua_pop(lua, 1);
        run->m_Watch.End();
        const char* problem = ++run->m_Looks > MostLooks ? "this takes too long: is there a loop without an end?"
                              : run->Bytes() > MostBytes ? "this takes too much memory"
                                                         : nullptr;
        if (!problem)
            return;
        luaL_where(lua, 0);
        lua_pushstring(lua, problem);
        lua_concat(lua, 2);
        lua_error(lua);
    }

    // Makes the table of words that content may use, and puts it into the registry as "words". Nothing else exists for content.
    void MakeWords() {
        for (const lua_CFunction open : {luaopen_base, luaopen_string, luaopen_table, luaopen_math}) {
            lua_pushcfunction(m_Lua, open);
            lua_call(m_Lua, 0, 0);
        }
        lua_newtable(m_Lua);
        for (const char* word :
             {"assert", "error", "ipairs", "math", "select", "string", "table", "tonumber", "tostring", "type", "unpack"}) {
            lua_getglobal(m_Lua, word);
            lua_setfield(m_Lua, -2, word);
        }
        lua_getfield(m_Lua, -1, "string");
        lua_pushnil(m_Lua);
        lua_setfield(m_Lua, -2, "dump");
        lua_getfield(m_Lua, -1, "rep");
        lua_pushcclosure(m_Lua, &RepeatText, 1);
        lua_setfield(m_Lua, -2, "rep");
        lua_pop(m_Lua, 1);
        lua_pushvalue(m_Lua, -1);
        lua_setfield(m_Lua, LUA_REGISTRYINDEX, "words");

        if (luaL_loadbuffer(m_Lua, ContentWords, sizeof ContentWords - 1, "=words") != 0)
            lua_error(m_Lua);
        lua_insert(m_Lua, -2);
        lua_pushcfunction(m_Lua, &Call<&Run::IsClass>);
        lua_pushcfunction(m_Lua, &Call<&Run::Here>);
        lua_pushcfunction(m_Lua, &Call<&Run::RunOther>);
        lua_pushcfunction(m_Lua, &Call<&Run::BeginSearch>);
        lua_call(m_Lua, 5, 1);
        lua_setfield(m_Lua, LUA_REGISTRYINDEX, "made");
    }

    static int RepeatText(lua_State* lua) {
        std::size_t length = 0;
        luaL_checklstring(lua, 1, &length);
        if (static_cast<double>(length) * luaL_checknumber(lua, 2) > static_cast<double>(MostRepeatedBytes))
            return luaL_error(lua, "this text would be too long");
        lua_settop(lua, 2);
        lua_pushvalue(lua, lua_upvalueindex(1));
        lua_insert(lua, 1);
        lua_call(lua, 2, 1);
        return 1;
    }

    // Returns whether a word is a class's name, or its beginning up to a dot, and if not, a hint which class was probably meant.
    int IsClass() {
        std::size_t length = 0;
        const char* const text = lua_tolstring(m_Lua, 1, &length);
        const std::string_view name(text ? text : "", length);
        lua_pushboolean(m_Lua, m_Classes.IsWord(name));
        if (lua_toboolean(m_Lua, -1))
            return 1;
        std::vector<std::string_view> names;
        for (const auto& [known, type] : m_Classes.All())
            names.push_back(known);
        const std::string hint = DidYouMean(name, names);
        lua_pushlstring(m_Lua, hint.data(), hint.size());
        return 2;
    }

    // Called before string.find, gmatch, gsub and match. Look ends the watch, as Lua can't call Look while it is stuck in a search.
    int BeginSearch() {
        lua_Debug about;
        m_SearchPlace = {m_Path.c_str(), 0};
        for (int level = 1; m_SearchPlace.second == 0 && lua_getstack(m_Lua, level, &about); ++level) {
            lua_getinfo(m_Lua, "Sl", &about);
            if (about.source[0] == '@')
                m_SearchPlace = {about.source + 1, about.currentline};
        }
        m_Watch.Begin();
        return 0;
    }

    // Called on another thread. Only the end of the program can end a search.
    void GiveUp() const {
        std::fprintf(stderr, "%s/%s:%d: this takes too long: a text pattern with fewer repeats in it is faster\n", m_Root.c_str(),
                     m_SearchPlace.first, m_SearchPlace.second);
        std::_Exit(1);
    }

    // Adds the calling line to an error in another file's function: "parts/Lamp.lua:3 (for scenes/Town.lua:12): there is no such bulb".
    int NameCaller() {
        std::size_t length = 0;
        const char* const text = lua_tolstring(m_Lua, 1, &length);
        const std::string problem(text ? text : "", length);
        const std::size_t file = problem.find(".lua:");
        const std::size_t end = file == problem.npos ? file : problem.find(':', file + 5);
        // An error that occurs while the other file itself runs has nothing to do with the caller.
        if (end == problem.npos || problem.starts_with(m_Path + ":") || m_Running.size() > 1)
            return 1;
        std::string caller = m_Path;  // tail calls such as `return Lamp {}` leave no line
        lua_Debug about;
        for (int level = 1; lua_getstack(m_Lua, level, &about); ++level) {
            lua_getinfo(m_Lua, "Sl", &about);
            if (about.source == "@" + m_Path)
                caller = m_Path + ":" + std::to_string(about.currentline);
        }
        const std::string told = problem.substr(0, end) + " (for " + caller + ")" + problem.substr(end);
        lua_pushlstring(m_Lua, told.data(), told.size());
        return 1;
    }

    // Returns a table with the line of content that is being run (File, Line) and, if calls have led there, the outermost calling
    // line (From).
    int Here() {
        lua_newtable(m_Lua);
        lua_Debug about;
        bool isInner = true, isOwnLine = false;
        std::string outer;
        for (int level = 1; lua_getstack(m_Lua, level, &about); ++level) {
            lua_getinfo(m_Lua, "Sl", &about);
            if (about.source[0] != '@')
                continue;
            isOwnLine = about.source + 1 == m_Path;
            if (std::exchange(isInner, false)) {
                lua_pushstring(m_Lua, about.source + 1);
                lua_setfield(m_Lua, -2, "File");
                lua_pushinteger(m_Lua, about.currentline);
                lua_setfield(m_Lua, -2, "Line");
            } else {
                outer = about.source + 1 + (":" + std::to_string(about.currentline));
            }
        }
        if (!isOwnLine)
            outer = m_Path;  // tail calls such as `return Lamp {}` leave no line
        if (!outer.empty()) {
            lua_pushstring(m_Lua, outer.c_str());
            lua_setfield(m_Lua, -2, "From");
        }
        return 1;
    }

    // Compiles a file, and leaves its function on the stack. Each file has its own global variables, besides the words.
    void LoadFile(const std::string& path) {
        const std::string text = Files::ReadText(Files::Below(m_Root, path));
        m_File.Read.insert(path);
        if (luaL_loadbufferx(m_Lua, text.data(), text.size(), ("@" + path).c_str(), "t") != 0)
            lua_error(m_Lua);
        lua_newtable(m_Lua);
        lua_newtable(m_Lua);
        lua_getfield(m_Lua, LUA_REGISTRYINDEX, "words");
        lua_setfield(m_Lua, -2, "__index");
        lua_setmetatable(m_Lua, -2);
        lua_setfenv(m_Lua, -2);
    }

    // Returns to Lua what another file returns, or nil and the reason. Runs the file each time for `Copy`, only once for `require`.
    int RunOther() {
        const char* name = lua_tostring(m_Lua, 1);
        std::string path = name ? name : "";
        if (!path.ends_with(".lua"))
            path += ".lua";
        std::string problem;
        try {
            if (!Files::Exists(Files::Below(m_Root, path)))
                problem = "there is no file " + path;
        } catch (const FileError& error) {
            problem = error.what();
        }
        if (auto file = std::find(m_Running.begin(), m_Running.end(), path); file != m_Running.end()) {
            problem = path + " asks for itself";
            for (const char* joint = " through "; ++file != m_Running.end(); joint = ", ")
                problem += joint + *file;
        }
        if (problem.empty())
            problem = PushResult(path, lua_toboolean(m_Lua, 2));
        if (problem.empty())
            return 1;
        lua_pushnil(m_Lua);
        lua_pushlstring(m_Lua, problem.data(), problem.size());
        return 2;
    }

    std::string PushResult(const std::string& path, bool isAfresh) {
        luaL_findtable(m_Lua, LUA_REGISTRYINDEX, "results", 1);
        lua_getfield(m_Lua, -1, path.c_str());
        if (!isAfresh && !lua_isnil(m_Lua, -1))
            return {};
        lua_pop(m_Lua, 1);
        m_Running.push_back(path);
        LoadFile(path);
        lua_call(m_Lua, 0, 1);
        m_Running.pop_back();
        if (!lua_toboolean(m_Lua, -1))
            return path + " returns nothing";
        lua_pushvalue(m_Lua, -1);
        if (isAfresh)
            lua_pop(m_Lua, 1);
        else
            lua_setfield(m_Lua, -3, path.c_str());
        return {};
    }

    // Converts what the file returns. Things can refer to each other: where one occurs, it is only noted, and it is converted later, once.
    void TakeResult() {
        lua_getfield(m_Lua, LUA_REGISTRYINDEX, "made");
        m_Made = lua_gettop(m_Lua);
        lua_newtable(m_Lua);
        m_Found = m_Made + 1;
        lua_pushvalue(m_Lua, m_Made - 1);
        Take(m_File.Result, 0);
        for (std::size_t i = 0; i < m_File.Things.size(); ++i) {
            lua_rawgeti(m_Lua, m_Found, static_cast<int>(i + 1));
            m_Taken = &m_File.Things[i];
            if (!lua_isnil(m_Lua, -1))
                TakeTable(m_File.Things[i].Body, 0);
            lua_pop(m_Lua, 1);
        }
    }

    // Converts the value on top of the stack, and pops it.
    void Take(ContentValue& value, int level) {
        if (++m_Values > MostValues || level > MostLevels)
            throw ContentError(m_Path + ": what it returns is too large, or holds itself");
        luaL_checkstack(m_Lua, 8, "");
        switch (lua_type(m_Lua, -1)) {
        case LUA_TNIL: break;
        case LUA_TBOOLEAN:
            value.What = ContentValue::Kind::Bool;
            value.Bool = lua_toboolean(m_Lua, -1);
            break;
        case LUA_TNUMBER:
            value.What = ContentValue::Kind::Number;
            value.Number = lua_tonumber(m_Lua, -1);
            break;
        case LUA_TSTRING: {
            std::size_t length = 0;
            const char* text = lua_tolstring(m_Lua, -1, &length);
            value.What = ContentValue::Kind::Text;
            value.Text.assign(text, length);
            break;
        }
        case LUA_TTABLE:
            lua_pushvalue(m_Lua, -1);
            lua_rawget(m_Lua, m_Made);
            if (lua_isnil(m_Lua, -1)) {
                lua_pop(m_Lua, 1);
                TakeTable(value, level);
            } else {
                value.What = ContentValue::Kind::Thing;
                value.Thing = &TakeThing();
            }
            break;
        default: {
            const std::string field = lua_type(m_Lua, -2) == LUA_TSTRING ? std::string(lua_tostring(m_Lua, -2)) + ": " : "";
            throw ContentError((m_Taken ? m_Taken->Place.Text() : m_Path) + ": " + field + "a " + luaL_typename(m_Lua, -1) +
                               " stands where a value is expected; was it meant to be called, or to be set by a script?");
        }
        }
        lua_pop(m_Lua, 1);
    }

    void TakeTable(ContentValue& value, int level) {
        value.What = ContentValue::Kind::Table;
        std::map<double, ContentValue> items;
        lua_pushnil(m_Lua);
        while (lua_next(m_Lua, -2)) {
            if (lua_type(m_Lua, -2) == LUA_TNUMBER) {
                Take(items[lua_tonumber(m_Lua, -2)], level + 1);
            } else if (lua_type(m_Lua, -2) == LUA_TSTRING) {
                Take(value.Fields.emplace_back(lua_tostring(m_Lua, -2)).Value, level + 1);
            } else {
                throw ContentError(m_Path + ": keys of tables have to be numbers or texts");
            }
        }
        for (auto& [key, item] : items)
            value.Items.push_back(std::move(item));
        std::sort(value.Fields.begin(), value.Fields.end(), [](const ContentMember& a, const ContentMember& b) { return a.Name < b.Name; });
    }

    // On the stack is a thing, and on top of it the table that describes it, which is popped.
    ContentThing& TakeThing() {
        const auto text = [this](const char* name) {
            lua_getfield(m_Lua, -1, name);
            const std::string value = lua_isnil(m_Lua, -1) ? "" : lua_tostring(m_Lua, -1);
            lua_pop(m_Lua, 1);
            return value;
        };
        const std::string kind = text("Kind");
        const void* identity = lua_topointer(m_Lua, -2);
        // A class without braces stands for a new instance each time.
        ContentThing*& known = kind == "class" ? m_Unnamed : m_Things[identity];
        if (known && kind != "class") {
            lua_pop(m_Lua, 1);
            return *known;
        }
        ContentThing& thing = m_File.Things.emplace_back();
        known = &thing;
        thing.IsObject = kind == "object";
        thing.Class = text("Class");
        thing.Name = text("Name");
        lua_getfield(m_Lua, -1, "Place");
        thing.Place = {text("File"), 0, text("From")};
        lua_getfield(m_Lua, -1, "Line");
        thing.Place.Line = static_cast<int>(lua_tointeger(m_Lua, -1));
        lua_pop(m_Lua, 3);
        if (kind != "class") {
            lua_pushvalue(m_Lua, -1);
            lua_rawseti(m_Lua, m_Found, static_cast<int>(m_File.Things.size()));
        }
        return thing;
    }

    const std::string& m_Root;
    const Classes& m_Classes;
    const std::string& m_Path;
    ContentFile& m_File;
    lua_State* m_Lua;
    lua_Alloc m_Allocate = nullptr;
    void* m_Heap = nullptr;  // what m_Allocate takes
    std::vector<std::string> m_Running;
    int m_Looks = 0, m_Values = 0;
    std::pair<const char*, int> m_SearchPlace;  // file and line
    SearchWatch m_Watch{[this] { GiveUp(); }};

    int m_Made = 0, m_Found = 0;  // stack indices of the table with a description of each thing, and of the list of things
    const ContentThing* m_Taken = nullptr;
    std::map<const void*, ContentThing*> m_Things;
    ContentThing* m_Unnamed = nullptr;
};

}  // namespace

std::string ContentPlace::Text() const { return File + ":" + std::to_string(Line) + (From.empty() ? "" : " (for " + From + ")"); }

ContentFile ContentRunner::Run(const std::string& path) const {
    ContentFile file;
    ::Run(m_Root, m_Classes, path, file).Do();
    return file;
}

std::string ContentRunner::FaultIn(const std::string& path, std::string_view script) {
    const std::unique_ptr<lua_State, decltype(&lua_close)> lua(luaL_newstate(), &lua_close);
    if (!lua)
        throw std::bad_alloc();
    const bool isSound = luaL_loadbufferx(lua.get(), script.data(), script.size(), ("@" + path).c_str(), "t") == 0;
    return isSound ? "" : lua_tostring(lua.get(), -1);
}
