#pragma once

#include "engine/base/Files.h"
#include "engine/device/Folders.h"

template <class T> class Class;

// Tells scripts which files there are, where the game has its own.
class VantorBattleVersion {
public:
    // As the given path, "/" and the name, in no order; not what the folders there hold. Throws a FileError when it can't be read.
    static std::vector<std::string> GetPathFileList(const std::string& path) {
        Folders::Readable(path);
        return Files::List(path);
    }

private:
    static const Class<VantorBattleVersion> s_Class;
};
