#pragma once

#include <string>
#include <string_view>
#include <vector>

// Which copy of the client's resources is the newest: the one that came with the application (SPath), the downloaded one
// (DPath), or the server's, which then replaces one of them.
enum class ClientVersionNewType : int { None = 0, SPathNew = 1, DPathNew = 2, ServerNew_SPath = 3, ServerNew_DPath = 4 };

// From where packs are read, as the hot update has decided it. Holds until the next one, also when that class has gone. Folders of
// packs are named after the platform.
class PackPlaces {
public:
    static inline const std::string TheNewString = "New";  // ends the names of files that an unfinished update has fetched

    static std::string SPath_Url();        // what came with the application; ends with "/"
    static inline std::string DPath_Url;   // downloads; ends with "/"
    // The folder, without the platform's, from which this pack is read.
    static std::string GetDataReadPath(std::string_view packName);

    static inline ClientVersionNewType ClientVersionType = ClientVersionNewType::None;
    static inline std::vector<std::string> LoadFromSPathABFileList, LoadFromDPathABFileList;
};
