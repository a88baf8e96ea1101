#pragma once

#include "engine/codec/TlsStream.h"
#include "tools/omni-server/Manner.h"
#include "tools/omni-server/Server.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

// The folder of the FTP server, who may use it, and how the server answers.
struct FileStore {
    std::string Folder;
    std::string Login;             // "name:password"; empty: everybody may log in
    std::optional<TlsStream> Tls;  // has the server's certificate; each connection with TLS gets a TlsStream like this
    Rules& Orders;                 // by "ftp/" and a command, or HELLO, TLS, DATA or END for steps without a command
};

// A client who may change to TLS.
class SafeConnection : public Connection {
protected:
    void BeginTls(const TlsStream& kind);
    bool IsSafe() const { return m_Tls && m_Tls->IsReady(); }
    void Say(std::string_view text);
    void SayGoodbye();
    // Returns what the client has sent since the last call, decrypted if it uses TLS.
    std::string Hear();

private:
    std::optional<TlsStream> m_Tls;
};

class FtpFileConnection;

// A client of the FTP server. It stores and fetches files, and makes a connection for each of them.
class FtpConnection final : public SafeConnection {
public:
    explicit FtpConnection(FileStore& store) : m_Store(store) {}
    ~FtpConnection() override;

    // Called when the connection for a file is open; when an upload has ended, with the file's content, or null if the rules have cut
    // the upload off; and when the connection for the file is destroyed before its upload has ended or its download has begun.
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
