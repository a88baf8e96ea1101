#include "client/boot/DownloadManager.h"

#include "client/assets/texts/LanguageService.h"
#include "client/net/HttpDownloader.h"
#include "client/ui/boxes/UI_MessageBox_Manager.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/base/Utf16.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"

#include <utility>

namespace {

// The player's answer after a download has failed. The buttons of the message box share it, since they may outlive the download's routine.
struct DownloadRetryPrompt : std::enable_shared_from_this<DownloadRetryPrompt> {
    bool retry = false;    // the player has answered
    bool isBreak = false;  // the answer was Cancel

    void Ask(const std::string& question) {
        const auto answer = [self = shared_from_this()](bool isCancel) {
            if (std::exchange(self->retry, true))
                return;  // a second finger has pressed a button, too
            self->isBreak = isCancel;
        };
        UI_MessageBox_Manager::Ask(question, {nullptr, [answer] { answer(false); }}, {nullptr, [answer] { answer(true); }});
    }
};

}  // namespace

int DownloadManager::HttpDownload(std::string domain, std::string file, TextCallback callback, int hint) {
    // Read now: when the download fails, the game may be restarting, and has no texts then.
    std::string question = LanguageService::Instance()->GetFromFile(TextType::HINT, hint);
    const int id = AddCallBack(std::move(callback));
    StartRoutine(HttpDownloadRoutine(std::move(domain), std::move(file), id, std::move(question)));
    return id;
}

Routine DownloadManager::HttpDownloadRoutine(std::string domain, std::string file, int callBackID, std::string question) {
    const ScriptTable scripts = ScriptTable::Create();  // reads as null once the scripts that asked are closed
    const auto overlay = UI_Waiting_Panel_Manager::GetInstance();
    overlay->ShowUI(FloatType::NORMALWAITTING);
    for (bool goesOn = true; goesOn;) {
        const auto downloader = std::make_shared<HttpDownloader>(std::vector{domain});
        co_await downloader->Download(file);
        if (downloader->error().empty()) {
            InvokeCallBack(callBackID, Utf16::Decode(*downloader->bytes()));
            break;
        }
        Log::Error("[DownloadManager]" + downloader->error());
        const auto prompt = std::make_shared<DownloadRetryPrompt>();
        while (scripts && !prompt->retry) {
            // Another download may be asking the same: the player answers one after the other.
            if (!UI_MessageBox_Manager::GetInst()->IsKnown(question))
                prompt->Ask(question);
            co_await NextFrame();
        }
        goesOn = scripts && !prompt->isBreak;
    }
    CloseCallBack(callBackID);
    overlay->HideUI(FloatType::NORMALWAITTING);
}

int DownloadManager::AddCallBack(TextCallback callback) {
    callBackTable.emplace(++lastCallBackID, std::move(callback));
    return lastCallBackID;
}

void DownloadManager::InvokeCallBack(int callBackID, std::string text) {
    const auto entry = callBackTable.find(callBackID);
    if (entry == callBackTable.end())
        return;
    const TextCallback callback = entry->second;  // a copy: the callback may call CloseCallBack
    try {
        callback(std::move(text));
    } catch (const std::exception& error) {
        LogException(error);
    }
}

const Class<DownloadManager> DownloadManager::s_Class("VantorFramework.DownloadManager", [](Builder<DownloadManager>& c) {
    c.Base<Manager>();
    c.Function("HttpDownload", &DownloadManager::HttpDownload);
    c.Function("CloseCallBack", &DownloadManager::CloseCallBack);
});
