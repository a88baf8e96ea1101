#pragma once

#include "engine/base/Files.h"
#include "engine/device/Folders.h"

template <class T> class Class;

// Tells scripts which files there are, where the game has its own.
class VantorBattleVersion {
public:
    // The files in a folder, but not the folders there: each as the given path, "/" and the file's name, in no order. The folder is
    // `VantorFramework.Util.DataPath`, or lies below that or in the installed game. Throws a FileError for any other.
    static std::vector<std::string> GetPathFileList(const std::string& path) {
        Folders::Readable(path);
        return Files::List(path);
    }

private:
    static const Class<VantorBattleVersion> s_Class;
};
