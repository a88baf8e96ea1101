#pragma once

#include "engine/frame/Operation.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct Transfer;
struct WebLogin;
struct WebReply;
template <class T> class Class;

// Reads into memory what an address names: http or https, a file on an FTP server, or a local file in the packaged folder or the
// downloads (its path, or "file://"). Can also store a file on an FTP server. A request begins when it is made, and runs on
// another thread: a caller may wait for it in a routine, ask every frame, or spin on IsDone. A failed request isn't tried again.
// Once connected, only FTP has a time-out. A request goes on when nobody holds it any more; Abort stops it. Only native code makes
// requests: scripts download texts with HttpDownload of the DownloadManager.
class WebRequest : public Operation {
public:
    using Form = std::vector<std::pair<std::string, std::string>>;

    // By "HOST:PORT" of an address: the "HOST:PORT" to connect to in its place, to try out a server somewhere else. Not for FTP.
    static inline std::map<std::string, std::string> Detours;

    static std::shared_ptr<WebRequest> Get(std::string_view address);
    // For one of many requests: of those made by this function, at most ten are under way at once, and the others wait.
    static std::shared_ptr<WebRequest> GetInTurn(std::string_view address);
    static std::shared_ptr<WebRequest> Head(std::string_view address);
    static std::shared_ptr<WebRequest> Post(std::string_view address, const Form& fields);  // URL-encoded, in this order

    // Logs in if the server wants that. For http and https and, unlike the functions above, also for ftp and ftps, but not for local
    // files. Throws a FormatError for any other address, for an FTP address that names no file, and for an FTP account or file name
    // with control characters.
    static std::shared_ptr<WebRequest> Get(std::string_view address, const WebLogin& login);
    // Stores the bytes under an ftp address, with TLS or in the clear. Throws a FormatError for any other address, for one that names
    // no file, and for an account or file name with control characters. The server's last answer becomes the body.
    static std::shared_ptr<WebRequest> Store(std::string_view address, std::shared_ptr<const std::string> bytes, const WebLogin& login);
    static std::shared_ptr<WebRequest> StoreInTheClear(std::string_view address, std::shared_ptr<const std::string> bytes,
                                                       const WebLogin& login);

    bool IsDone() const override;
    bool HasBegun() const;  // false while it waits for its turn
    float Progress() const override;  // 0..1, of the reply or of what is stored; never falls. An error page is no progress

    // Empty or 0 until the request is done.
    int Status() const;                                // 0 if no whole reply came. FTP has its own numbers
    const std::string& Error() const;                  // "404 Not Found", or what else went wrong; empty: it went well
    std::shared_ptr<const std::string> Bytes() const;  // the body, shared and not copied; never null
    std::string Text() const;                          // the body in UTF-8, converted from the reply's charset

    // Waits without letting frames pass, for a caller that can't go on without the reply. False when the reply takes longer.
    bool Wait(double seconds);

    // Ends a request that is still under way: it is done at once, with an error.
    void Abort();

private:
    static const Class<WebRequest> s_Class;

    explicit WebRequest(std::shared_ptr<Transfer> transfer);
    bool IsEndKnown() const;
    const WebReply& Reply() const;

    std::shared_ptr<Transfer> m_Transfer;
};
