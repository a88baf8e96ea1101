#pragma once

#include "engine/frame/Routine.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class WebRequest;

// Fetches files into memory from the first of several equal servers that gives them: five tries with growing pauses on
// each. The server that worked last is asked first the next time.
//
//     co_await downloader->Download("package.json");
//     if (downloader->error().empty()) Use(*downloader->bytes());
class HttpDownloader : public std::enable_shared_from_this<HttpDownloader> {
public:
    explicit HttpDownloader(const std::vector<std::string>& baseUrls);  // at least one
    ~HttpDownloader();
    HttpDownloader(const HttpDownloader&) = delete;
    HttpDownloader& operator=(const HttpDownloader&) = delete;

    void TakeTurns() { m_TakesTurns = true; }  // limits the requests of all downloaders with this setting to ten at once

    // Adds `file` to the server's address without any change, and downloads that. Only one download at a time. A file that `accept`
    // refuses counts as failed: the next server is asked at once, since this one would send the same again.
    using Acceptance = std::function<bool(const std::string& bytes)>;
    Routine Download(std::string file, Acceptance accept = {});

    bool isDone() const { return m_IsDone; }                // from the end of a download to the first try of the next one
    const std::string& error() const { return m_Error; }    // of the last try; empty when it went well
    const std::shared_ptr<const std::string>& bytes() const { return m_Bytes; }  // of the last download that went well
    float progress() const { return m_Progress; }           // 0..1, of the present try

    // The server to ask first: the one that answered, after a download that went well.
    const std::string& BaseUrl() const { return urlQueue.front(); }

private:
    bool IsAttemptOver();
    void EndRequest();

    std::shared_ptr<WebRequest> m_Request;  // while it is under way
    std::shared_ptr<const std::string> m_Bytes;
    std::string m_Error;
    bool m_IsDone = false;
    float m_Progress = 0;
    std::deque<std::string> urlQueue;
    int retryCount = 0;
    float stallTime = 0;          // seconds without a new byte
    bool isTimeout = false;
    bool m_TakesTurns = false;
};
