#pragma once

#include <string>
#include <string_view>
#include <vector>

// Which copy of the client's resources is the newest: the one that came with the application (SPathNew), the downloaded one (DPathNew),
// or the server's. ServerNew_SPath and ServerNew_DPath also say which of the client's two copies was the newest before. In both cases,
// changed packs are downloaded, into the folder of the downloaded copy.
enum class ClientVersionNewType : int { None = 0, SPathNew = 1, DPathNew = 2, ServerNew_SPath = 3, ServerNew_DPath = 4 };

// Knows from which of two folders each pack is read. A hot update decides that, and its decisions stay until the next hot update, even if
// ResourceUpdateModule is destroyed. In both folders, packs are in a subfolder that is named after the platform.
class PackPlaces {
public:
    // Ends the file names of the new manifest's pack and of the new client.json until the update that has fetched them is complete.
    static inline const std::string TheNewString = "New";

    static std::string SPath_Url();        // what came with the application; ends with "/"
    static inline std::string DPath_Url;   // downloads; ends with "/"
    // The folder, without the platform's, from which this pack is read. Before the manifest is loaded, only its own pack can be found:
    // for others, the result is empty, and an error is logged.
    static std::string GetDataReadPath(std::string_view packName);

    static inline ClientVersionNewType ClientVersionType = ClientVersionNewType::None;
    static inline std::vector<std::string> LoadFromSPathABFileList, LoadFromDPathABFileList;
};
