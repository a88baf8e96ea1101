#pragma once

#include "engine/base/Files.h"
#include "engine/device/Folders.h"

template <class T> class Class;

// Lists files for scripts, in the game's own folders.
class VantorBattleVersion {
public:
    // Returns the files directly in a folder, each as the given path, "/" and its name, in no order. The folder is
    // `VantorFramework.Util.DataPath`, or lies below that or in the installed game. Throws a FileError for any other.
    static std::vector<std::string> GetPathFileList(const std::string& path) {
        Folders::Readable(path);
        return Files::List(path);
    }

private:
    static const Class<VantorBattleVersion> s_Class;
};
