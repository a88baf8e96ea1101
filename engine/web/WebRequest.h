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

// One transfer into memory: by http or https; of a local file, in the packaged folder or the downloads, by its path or
// as "file://"; or of a file from an FTP server, or to one. It begins when it is made, and runs on another thread: a
// caller may wait for it in a routine, ask every frame, or spin on IsDone. A failed one isn't tried again, and only FTP
// has a time-out. It goes on when nobody holds it any more; Abort stops it.
class WebRequest : public Operation {
public:
    using Form = std::vector<std::pair<std::string, std::string>>;

    // By "HOST:PORT" of an address: the "HOST:PORT" to connect to in its place, to try out a server somewhere else.
    static inline std::map<std::string, std::string> Detours;

    static std::shared_ptr<WebRequest> Get(std::string_view address);
    // One of many. At most ten of them are under way at once, and the next one begins as soon as one has ended.
    static std::shared_ptr<WebRequest> GetInTurn(std::string_view address);
    static std::shared_ptr<WebRequest> Head(std::string_view address);
    static std::shared_ptr<WebRequest> Post(std::string_view address, const Form& fields);  // URL-encoded, in this order

    // With an account, if the server wants one. For http, https, ftp and ftps, but not for local files. Any other
    // address, and an account that can't be sent, is a FormatError, as for the functions below.
    static std::shared_ptr<WebRequest> Get(std::string_view address, const WebLogin& login);
    // Stores the bytes under an ftp address, with TLS or in the clear. What the server says to it in the end is the body.
    static std::shared_ptr<WebRequest> Store(std::string_view address, std::shared_ptr<const std::string> bytes, const WebLogin& login);
    static std::shared_ptr<WebRequest> StoreInTheClear(std::string_view address, std::shared_ptr<const std::string> bytes,
                                                       const WebLogin& login);

    bool IsDone() const override;
    bool HasBegun() const;  // false while it waits for its turn
    float Progress() const override;  // of the reply, 0..1; never falls. Grows while bytes arrive, but not those of an error page

    // Empty or 0 until the request is done.
    int Status() const;                                // 0 when no reply came. FTP has its own numbers
    const std::string& Error() const;                  // "404 Not Found", or why no reply came; empty: it went well
    std::shared_ptr<const std::string> Bytes() const;  // the body, shared and not copied; never null
    std::string Text() const;                          // the body in the reply's own charset, else UTF-8

    // For a caller that can't go on without the answer, while no frames pass. False when so many seconds weren't enough.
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
