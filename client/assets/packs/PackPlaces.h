#pragma once

#include <string>
#include <string_view>
#include <vector>

// Which copy of the client's resources is the newest: the one that came with the application (SPath), the downloaded one
// (DPath), or the server's, which then replaces one of them.
enum class ClientVersionNewType : int { None = 0, SPathNew = 1, DPathNew = 2, ServerNew_SPath = 3, ServerNew_DPath = 4 };

// The folders from which packs are read. The hot update decides this, and it stays so until the next hot update, even if
// ResourceUpdateModule is destroyed. Packs are in a subfolder that is named after the platform.
class PackPlaces {
public:
    static inline const std::string TheNewString = "New";  // ends the names of files that an unfinished update has fetched

    static std::string SPath_Url();        // what came with the application; ends with "/"
    static inline std::string DPath_Url;   // downloads; ends with "/"
    // The folder, without the platform's, from which this pack is read. Before the manifest is loaded, only its own pack can be found:
    // for others, the result is empty, and an error is logged.
    static std::string GetDataReadPath(std::string_view packName);

    static inline ClientVersionNewType ClientVersionType = ClientVersionNewType::None;
    static inline std::vector<std::string> LoadFromSPathABFileList, LoadFromDPathABFileList;
};
