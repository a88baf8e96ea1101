#pragma once

#include "client/framework/messages/Manager.h"
#include "engine/frame/Routine.h"
#include "engine/script/Callback.h"

#include <map>
#include <string>

// Downloads texts for scripts. Players see the waiting overlay meanwhile, and are asked whether to try again when a download fails.
//
//     LuaHelper.GetDownloadManager():HttpDownload('https://example.com/', 'news.json', function(text) ... end, 101)
class DownloadManager final : public Manager {
public:
    using TextCallback = Callback<void(std::string)>;

    // Downloads the text at `domain` followed by `file`. `hint` is the id of a text of TextType.HINT that asks the player whether
    // to try again; if the player declines, the callback isn't called. Returns a number for CloseCallBack.
    int HttpDownload(std::string domain, std::string file, TextCallback callback, int hint);
    // Cancels the callback of the download with this number; the download itself goes on.
    void CloseCallBack(int callBackID) { callBackTable.erase(callBackID); }

private:
    static const Class<DownloadManager> s_Class;

    int AddCallBack(TextCallback callback);
    void InvokeCallBack(int callBackID, std::string text);
    Routine HttpDownloadRoutine(std::string domain, std::string file, int callBackID, std::string question);

    std::map<int, TextCallback> callBackTable;
    int lastCallBackID = 0;
};
