#include "client/tools/FTPTool.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "engine/base/Utf16.h"
#include "engine/device/MainThread.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/web/WebLogin.h"
#include "engine/web/WebRequest.h"

#include <limits>
#include <utility>

namespace {

// Seconds between two checks of a download: before its first data, and after that. A check that finds no progress ends the download.
constexpr double PatienceBefore = 100, PatienceDuring = 300;

bool WaitWhileItGoesOn(WebRequest& request) {
    float progress = 0;
    while (!request.Wait(progress > 0 ? PatienceDuring : PatienceBefore))
        if (std::exchange(progress, request.Progress()) == request.Progress())
            return false;
    return true;
}

}  // namespace

std::shared_ptr<const WebLogin>& FTPTool::Credentials() {
    static auto login = std::make_shared<const WebLogin>(Client::Client_Config().FtpName, Client::Client_Config().FtpPassword);
    return login;
}

void FTPTool::SetUsrPwd(std::string_view name, std::string_view password) {
    const WebLogin& old = *Credentials();
    if (old.Name != name || old.Password != password)
        Credentials() = std::make_shared<const WebLogin>(std::string(name), std::string(password));
}

void FTPTool::UploadStr(std::string_view url, std::string_view content) { UploadAsync(url, std::make_shared<const std::string>(content)); }

void FTPTool::UploadAsync(std::string_view url, std::shared_ptr<const std::string> payload) {
    auto request = WebRequest::Store(url, payload, *Credentials());
    Watch(std::make_shared<const FtpState>(std::move(request), std::move(payload)));
}

// Checks once per frame whether the upload has ended.
void FTPTool::Watch(const std::shared_ptr<const FtpState>& state) {
    MainThread::Post([state] { state->Ftp->IsDone() ? OnUploadResponse(*state) : Watch(state); });
}

void FTPTool::OnUploadResponse(const FtpState& state) {
    if (const std::string& error = state.Ftp->Error(); !error.empty())
        Log::Exception(error);
}

void FTPTool::Upload(std::string_view url, std::shared_ptr<const std::string> payload) {
    const auto request = WebRequest::StoreInTheClear(url, std::move(payload), *Credentials());
    request->Wait(std::numeric_limits<double>::infinity());  // the request has a timeout of its own
    request->Error().empty() ? Log::Info(request->Text()) : Log::Exception(request->Error());
}

void FTPTool::Download(std::string_view url) {
    const auto request = WebRequest::Get(url, *Credentials());
    if (!WaitWhileItGoesOn(*request)) {
        request->Abort();
        Log::Exception("The server has not answered in time");
    } else if (!request->Error().empty()) {
        Log::Exception(request->Error());
    } else {
        Log::Info(Utf16::ToUtf8(Utf16::FromUtf8(*request->Bytes())));
    }
}

const Class<FTPTool> FTPTool::s_Class("FTPTool", [](Builder<FTPTool>& c) {
    c.New<>();
    c.Function("SetUsrPwd", &FTPTool::SetUsrPwd);
    c.Function("UploadStr", &FTPTool::UploadStr);
    c.Function("Download", &FTPTool::Download);
});
