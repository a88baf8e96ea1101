#pragma once

#include "engine/codec/TlsStream.h"
#include "tools/omni-server/Manner.h"
#include "tools/omni-server/Server.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// What the FTP server keeps, and for whom.
struct FileStore {
    std::string Folder;
    std::string Login;             // "name:password"; none: everybody may come
    std::optional<TlsStream> Tls;  // with the server's certificate; each connection gets one like it
    Rules& Orders;                 // by "ftp/" and a command, or HELLO, TLS, DATA or END for the steps that have none
};

// A client who may change to TLS.
class SafeConnection : public Connection {
protected:
    void BeginTls(const TlsStream& kind);
    bool IsSafe() const { return m_Tls && m_Tls->IsReady(); }
    void Say(std::string_view text);
    void SayGoodbye();
    // What has come in since the last call.
    std::string Hear();

private:
    std::optional<TlsStream> m_Tls;
};

class FtpFileConnection;

// A client of the FTP server. He stores and fetches files, each over a connection of its own that he makes.
class FtpConnection final : public SafeConnection {
public:
    explicit FtpConnection(FileStore& store) : m_Store(store) {}
    ~FtpConnection() override;

    // Called when the connection for a file is open; when an upload has ended, with the file, or null if the rules have cut it off; and
    // when the connection is destroyed.
    void OnFileConnected(FtpFileConnection& connection);
    void OnFileEnded(const std::string* file);
    void OnFileLost() { m_File = nullptr; }

private:
    void OnOpened() override;
    void OnInput() override;
    void Obey(const std::string& command, const std::string& value);
    void ObeyMember(const std::string& command, const std::string& value);
    void Answer(const std::string& step, const std::string& answer, std::function<void()> then = {});
    void BeginFile();
    void Store();
    void Give();

    FileStore& m_Store;
    std::string m_Heard;
    std::string m_Name;
    bool m_IsMember = false;                    // logged in
    bool m_IsDeaf = false;
    bool m_WantsSafeFiles = false;
    std::string m_Order, m_Wanted;              // STOR or RETR and the path, until the transfer begins
    std::string m_Path;                         // of the file that is being transferred
    FtpFileConnection* m_File = nullptr;
};

class FtpFileConnection final : public SafeConnection {
public:
    explicit FtpFileConnection(FtpConnection& talk) : m_Talk(&talk) {}
    ~FtpFileConnection() override;

    // Begin the transfer. Without `tls`, it isn't encrypted.
    void Receive(const TlsStream* tls, const Manner& manner);
    void Give(const TlsStream* tls, std::string_view file);
    void Forget() { m_Talk = nullptr; }

private:
    enum class Job { None, Receive, Give };

    void OnInput() override;
    void OnEnded() override;
    void End(const std::string* file);

    FtpConnection* m_Talk;
    Job m_Job = Job::None;
    bool m_HasEnded = false;
    Manner m_Manner;
    std::string m_Received;
};
