/*
 * Serves a folder over FTP, with one connection for commands and another for each file.
 * FtpConnection cuts its input into lines and obeys them, and its replies go through Answer, where
 * rules can delay, replace or withhold them. A transfer begins once both the command and the
 * file's connection are there, in either order. The two connections point to each other without
 * owning, so each tells the other when it goes. Beneath both, SafeConnection hides whether TLS is
 * in use.
 */
#include "tools/omni-server/Ftp.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <exception>
#include <utility>

namespace {

constexpr size_t LongestCommand = 4096;

}  // namespace

// From here on, Say and Hear go through TLS, so whatever has to be sent plain must be sent before.
void SafeConnection::BeginTls(const TlsStream& kind) { m_Tls.emplace(kind.Beside()); }

void SafeConnection::Say(std::string_view text) {
    if (!m_Tls)
        return Send(Bytes::Of(std::string(text)));
    // The stream only produces bytes; nothing reaches the client until they are taken out and
    // sent.
    m_Tls->Say(text);
    Send(Bytes::Of(m_Tls->TakeOutput()));
}

void SafeConnection::SayGoodbye() {
    if (m_Tls) {
        // The end is announced within TLS before closing, so that the client can tell it from a
        // broken connection.
        m_Tls->SayGoodbye();
        Send(Bytes::Of(m_Tls->TakeOutput()));
    }
    Close();
}

std::string SafeConnection::Hear() {
    std::string bytes = std::exchange(Input, {});
    if (!m_Tls)
        return bytes;
    try {
        bytes = m_Tls->Hear(bytes);
        // Hearing can produce output of its own, such as the replies of the handshake, which would
        // stall without this.
        Send(Bytes::Of(m_Tls->TakeOutput()));
        return bytes;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "a client of the FTP server is cut off: %s\n", error.what());
        Close();
        return {};
    }
}

FtpConnection::~FtpConnection() {
    // The file's connection may live longer and must not call back into this object.
    if (m_File)
        m_File->Forget();
}

void FtpConnection::OnOpened() { Answer("HELLO", "220 omni-server"); }

void FtpConnection::OnInput() {
    // The client's handshake stays unanswered while the connection stays open, as with a server
    // that hangs.
    if (m_IsDeaf)
        return;
    m_Heard += Hear();
    // Several commands can come at once, and an unfinished line stays in m_Heard.
    for (size_t end; (end = m_Heard.find('\n')) != std::string::npos;) {
        const std::string line(Trim(m_Heard.substr(0, end)));
        m_Heard.erase(0, end + 1);
        // "USER anna" gives "USER" and "anna". Without a space, as in "QUIT", the command is the
        // whole line and the value is empty.
        const size_t space = std::min(line.find(' '), line.size());
        std::string command = line.substr(0, space);
        // Commands may come in any case. toupper is undefined for negative values, hence the
        // unsigned char.
        std::transform(command.begin(), command.end(), command.begin(), [](unsigned char c) { return std::toupper(c); });
        Obey(command, line.substr(std::min(space + 1, line.size())));
    }
    // Whole lines are gone by now, so this limits a single unfinished one.
    if (m_Heard.size() > LongestCommand)
        Close();
}

void FtpConnection::Obey(const std::string& command, const std::string& value) {
    if (command == "AUTH" && value == "TLS") {
        // TLS begins only after the reply has gone out, because the client expects that reply in
        // plain text.
        Answer(command, "234 Go on with TLS", [this] {
            const Manner manner = m_Store.Orders.Find("ftp/TLS");
            if (manner.Status)
                Close();
            else if (manner.Mute)
                m_IsDeaf = true;
            else
                BeginTls(*m_Store.Tls);
        });
    } else if (command == "USER") {
        m_Name = value;
        // A new name ends the earlier login until its password has come.
        m_IsMember = false;
        Answer(command, "331 And the password?");
    } else if (command == "PASS") {
        const bool isKnown = m_Store.Login.empty() || m_Store.Login == m_Name + ":" + value;
        // The login takes effect with the answer, so a rule that replaces the 230 also keeps the
        // client out.
        Answer(command, isKnown ? "230 Welcome" : "530 " + m_Name + " may not come in", [this, isKnown] { m_IsMember = isKnown; });
    } else if (command == "QUIT") {
        Say("221 Goodbye\r\n");
        SayGoodbye();
    } else if (!m_IsMember) {
        Answer(command, "530 Log in first");
    } else {
        ObeyMember(command, value);
    }
}

void FtpConnection::ObeyMember(const std::string& command, const std::string& value) {
    if (command == "PBSZ" || command == "TYPE") {
        Answer(command, "200 All right");
    } else if (command == "PROT") {
        m_WantsSafeFiles = value == "P";
        Answer(command, "200 All right");
    } else if (command == "PASV") {
        // The function runs when the client connects to the new port. The reply gives the port as
        // two bytes: 50000 becomes 195,80.
        const int port = OpenPort([this] {
            auto connection = std::make_unique<FtpFileConnection>(*this);
            OnFileConnected(*connection);
            return connection;
        });
        Answer(command, "227 Come to (127,0,0,1," + std::to_string(port / 256) + "," + std::to_string(port % 256) + ")");
    } else if (command == "STOR" || command == "RETR") {
        // Only noted here, since the client may connect for the file before or after this command.
        m_Order = command;
        m_Wanted = value;
        BeginFile();
    } else {
        Answer(command, "502 Not here");
    }
}

// Sends the answer, then calls `then`. If the rules want another answer or none, `then` isn't called.
void FtpConnection::Answer(const std::string& step, const std::string& answer, std::function<void()> then) {
    const Manner manner = m_Store.Orders.Find("ftp/" + step);
    // Everything is captured by value, as this may run after Answer has returned. A status of 0
    // closes without a word, 550 sends "550 So say the rules", and Mute sends nothing.
    const auto speak = [this, manner, answer, then = std::move(then)] {
        if (manner.Status == 0)
            return Close();
        if (manner.Mute)
            return;
        Say((manner.Status ? std::to_string(*manner.Status) + " So say the rules" : answer) + "\r\n");
        if (then && !manner.Status)
            then();
    };
    if (manner.Delay == Time(0))
        speak();
    else
        After(manner.Delay, speak);
}

void FtpConnection::OnFileConnected(FtpFileConnection& connection) {
    // Only the latest connection counts; an earlier one can no longer report to this object.
    if (m_File)
        m_File->Forget();
    m_File = &connection;
    // The new connection is still being handed to the server by the function given to OpenPort, so
    // the transfer waits until that has returned.
    After(Time(0), [this] { BeginFile(); });
}

// Begins the transfer once there are both the command and the connection for it.
void FtpConnection::BeginFile() {
    if (!m_File || m_Order.empty())
        return;
    // Taken out, so that another connection doesn't start the same transfer again.
    const std::string order = std::exchange(m_Order, {});
    try {
        // Leading slashes go, which makes the path relative to the store's folder: "/a/b.txt"
        // becomes "a/b.txt", and "/" becomes empty. The catch also serves a file that Give can't
        // read.
        m_Path = Files::Below(m_Store.Folder, m_Wanted.substr(std::min(m_Wanted.find_first_not_of('/'), m_Wanted.size())));
        order == "STOR" ? Store() : Give();
    } catch (const FileError&) {
        Answer(order, "550 There is no such file or folder");
    }
}

void FtpConnection::Store() {
    if (!Files::FolderExists(Files::FolderOf(m_Path)))
        return Answer("STOR", "550 There is no such folder");
    Answer("STOR", "150 Go on", [this] {
        // Checked only now, because the answer may have been delayed and the connection lost
        // meanwhile.
        if (m_File)
            m_File->Receive(m_WantsSafeFiles ? &*m_Store.Tls : nullptr, m_Store.Orders.Find("ftp/DATA"));
    });
}

void FtpConnection::Give() {
    // Read before the 150 is sent, so that a file that can't be read gets a plain 550 instead.
    const std::string file = Files::ReadBytes(m_Path);
    Answer("RETR", "150 Here it comes", [this, file] {
        if (!m_File)
            return;
        m_File->Give(m_WantsSafeFiles ? &*m_Store.Tls : nullptr, file);
        // The file's connection finishes on its own, and its end no longer concerns this object.
        // The 226 follows without waiting for it.
        std::exchange(m_File, nullptr)->Forget();
        Log("RETR", m_Path.substr(m_Store.Folder.size()), 226, file.size());
        Answer("END", "226 That was it");
    });
}

void FtpConnection::OnFileEnded(const std::string* file) {
    // The upload is over either way, and the next one needs a new connection.
    m_File = nullptr;
    if (!file)
        return Answer("END", "426 The connection is broken");
    try {
        Files::Write(m_Path, *file);
        Log("STOR", m_Path.substr(m_Store.Folder.size()), 226, file->size());
        Answer("END", "226 It is stored");
    } catch (const FileError& error) {
        std::fprintf(stderr, "%s\n", error.what());
        Answer("END", "451 It can't be stored");
    }
}

FtpFileConnection::~FtpFileConnection() {
    // m_Talk is null by now if the end was reported or the other side has let go.
    if (m_Talk)
        m_Talk->OnFileLost();
}

void FtpFileConnection::Receive(const TlsStream* tls, const Manner& manner) {
    m_Job = Job::Receive;
    m_Manner = manner;
    if (tls)
        BeginTls(*tls);
    // The client may have sent data, or even all of it and closed, before the 150 went out. Both
    // are caught up with here.
    OnInput();
    if (m_HasEnded)
        OnEnded();
}

void FtpFileConnection::Give(const TlsStream* tls, std::string_view file) {
    m_Job = Job::Give;
    if (tls)
        BeginTls(*tls);
    Say(file);
    // With TLS, the goodbye has to wait for the handshake, which OnInput checks each time
    // something arrives.
    if (tls)
        OnInput();
    else
        SayGoodbye();
}

void FtpFileConnection::OnInput() {
    // Bytes that come before the job is known stay in Input, where the call from Receive finds
    // them.
    if (m_Job == Job::None)
        return;
    m_Received += Hear();
    if (m_Job == Job::Give && IsSafe()) {
        SayGoodbye();
    } else if (m_Manner.Cut && m_Received.size() >= *m_Manner.Cut) {
        // The limit counts bytes after decryption. The null tells the other connection that the
        // upload was broken off.
        Close();
        End(nullptr);
    }
}

void FtpFileConnection::OnEnded() {
    // Noted even without a job, for Receive to look at. With Mute at 1000, an upload of 1000 bytes
    // or more is never reported, so the client waits in vain for its final answer.
    m_HasEnded = true;
    if (m_Job == Job::Receive && !(m_Manner.Mute && m_Received.size() >= *m_Manner.Mute))
        End(&m_Received);
}

void FtpFileConnection::End(const std::string* file) {
    // Clearing m_Talk makes this report once at most, and keeps the destructor from reporting a
    // loss afterwards.
    if (FtpConnection* const talk = std::exchange(m_Talk, nullptr))
        talk->OnFileEnded(file);
}
