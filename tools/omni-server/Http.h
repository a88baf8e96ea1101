#pragma once

#include "tools/omni-server/Accounts.h"
#include "tools/omni-server/Manner.h"
#include "tools/omni-server/Publisher.h"
#include "tools/omni-server/Server.h"

#include <sys/stat.h>

#include <map>
#include <memory>
#include <string>
#include <vector>

// What the file server serves.
struct Site {
    struct Folder {
        std::string Below;              // the addresses that it serves: "/meadow/assets", or nothing for all
        std::string Path;
    };
    std::vector<Folder> Folders;        // the first that has a file gives it
    Rules Exceptions;
    PlatformAccounts Accounts;
    Publisher Store;
    std::string GameServer;             // host and port; what "{game}" means in a list of servers
};

// A client of the file server. GET returns files, whole or in part; POST returns what was sent. Requests to the platform's
// accounts and to the publisher are answered by Site::Accounts and Site::Store.
class HttpConnection : public Connection {
public:
    explicit HttpConnection(Site& site) : m_Site(site) {}

private:
    struct Request {
        std::string Method;
        std::string Address;                          // as it was sent, without the query
        std::string Path;                             // decoded
        std::string Query;
        std::map<std::string, std::string> Headers;   // names in small letters
        std::string Body;
        bool KeepAlive = true;

        std::string Header(const std::string& name) const;
    };
    struct Reply {
        int Status = 200;
        std::string Headers;
        std::string Type;
        Bytes Body;
    };

    struct FoundFile {
        std::string Path;
        std::shared_ptr<Descriptor> File;  // null when no folder has the file
        struct stat Facts{};
    };

    void OnInput() override;
    bool ReadRequest(Request& request);
    int ReadHead(const std::string& head, Request& request);
    Reply Answer(const Request& request, const Manner& manner) const;
    std::optional<Reply> AnswerAsPublisher(const Request& request, const Manner& manner) const;
    FoundFile Find(const std::string& path) const;
    Reply AnswerWithFile(const Request& request) const;
    Reply ServerList(const std::string& path, const std::string& file) const;
    static Reply Failure(int status, const std::string& reason = {});
    void Begin(const Request& request, const Manner& manner, Reply reply);
    void SendSlowly(Bytes body, uint64_t rate);
    void End();

    Site& m_Site;
    bool m_IsAnswering = false;
    bool m_IsLastReply = false;
    bool m_IsMute = false;
    bool m_HasSaidContinue = false;
};
