#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Where the scripts' state gets its files: what DoFile and require ask for, and the bridge's own base scripts. One
// object serves the process and can be replaced.
class ScriptLoader {
public:
    virtual ~ScriptLoader();

    // Returns the bytes of a script, or nothing when there is none of this name. This class reads the first file that the
    // search paths lead to. An exception becomes an error in the script that asked for the file.
    virtual std::optional<std::string> ReadFile(const std::string& name);

    // A folder, or a pattern in which "?" stands for the file's name with ".lua": "lua/?", not "lua/?.lua".
    void AddSearchPath(std::string path, bool inFront = false);

    // Called when the state that used it is closed.
    virtual void Dispose();

    static ScriptLoader& Current();  // a plain one if nobody set another
    static void SetCurrent(ScriptLoader* loader);

protected:
    std::vector<std::string> m_SearchPaths;
};
