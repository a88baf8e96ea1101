/*
 * Downloads a file from the first of several servers that delivers it, with repeated tries and
 * growing pauses on each. Download is a routine that waits on IsAttemptOver, which tracks progress
 * and detects stalls. The outcome is left in members: m_IsDone marks the end, and an empty m_Error
 * tells success from failure. The order of the servers outlasts a call, so one that worked is
 * asked first next time.
 */
#include "client/net/HttpDownloader.h"

#include "client/net/NetUtil.h"
#include "engine/base/Errors.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/web/WebRequest.h"

namespace {

constexpr std::uint64_t RetryDelays[] = {0, 1, 2, 4, 8};  // seconds before each try on one server
constexpr int TriesOnEach = static_cast<int>(std::size(RetryDelays));
constexpr float StallSeconds = 10;

}  // namespace

HttpDownloader::HttpDownloader(const std::vector<std::string>& baseUrls) : urlQueue(baseUrls.begin(), baseUrls.end()) {
    if (urlQueue.empty())
        throw RangeError("A downloader needs a server.");
}

HttpDownloader::~HttpDownloader() { EndRequest(); }

void HttpDownloader::EndRequest() {
    if (const auto request = std::exchange(m_Request, nullptr))
        request->Abort();
}

Routine HttpDownloader::Download(std::string file, Acceptance accept) {
    for (std::size_t mirrorsTried = 0; mirrorsTried < urlQueue.size(); ++mirrorsTried) {
        // The two parts are joined as they are, so one of them has to bring the slash between
        // them.
        const std::string requestUrl = urlQueue.front() + file;
        bool isRefused = false;
        // A refused file ends the tries on this server at once, since asking again would likely
        // bring the same file. The next server follows without a pause.
        for (retryCount = 0; retryCount < TriesOnEach && !isRefused;) {
            // The first delay is 0 and skips the wait. Five failed tries thus include 1 + 2 + 4 +
            // 8 = 15 seconds of pauses.
            if (const std::uint64_t pause = RetryDelays[retryCount++] * 1000) {
                const std::uint64_t end = NetUtil::GetTickCount() + pause;
                co_await Until([end] { return NetUtil::GetTickCount() >= end; });
            }

            EndRequest();  // a download whose routine was stopped may have left a request
            m_Error.clear();
            m_IsDone = isTimeout = false;
            m_Progress = stallTime = 0;
            m_Request = m_TakesTurns ? WebRequest::GetInTurn(requestUrl) : WebRequest::Get(requestUrl);
            co_await Until([this] { return IsAttemptOver(); });
            m_Error = isTimeout ? "HttpDownloader timeout" : m_Request->Error();
            isRefused = m_Error.empty() && accept && !accept(*m_Request->Bytes());
            if (isRefused)
                m_Error = "This isn't the file that was asked for.";
            if (m_Error.empty()) {
                m_Bytes = m_Request->Bytes();
                m_Request = nullptr;
                m_IsDone = true;
                co_return;
            }
            Log::Warning("[HttpDownloader]" + requestUrl + ",error:" + m_Error + ",retry:" + std::to_string(retryCount));
            EndRequest();
        }
        // From now on, this server is asked last.
        urlQueue.push_back(std::move(urlQueue.front()));
        urlQueue.pop_front();
    }
    // Reached only when no server delivered the file; m_Error still holds the last failure.
    m_IsDone = true;
}

// Measures the time without progress, not the whole duration: 9 seconds of standstill are
// forgotten as soon as the progress grows. Time before the request has begun doesn't count, so
// waiting for a turn is no stall.
bool HttpDownloader::IsAttemptOver() {
    if (const float progress = m_Request->Progress(); progress > m_Progress) {
        m_Progress = progress;
        stallTime = 0;
    } else if (m_Request->HasBegun()) {
        stallTime += Clock::DeltaTime();
    }
    isTimeout = stallTime > StallSeconds;
    return isTimeout || m_Request->IsDone();
}
