#pragma once

#include <string>
#include <vector>

// An omni-server of the test's own, on a free port. It ends with this object, and with the test in any case.
class ServerProcess {
public:
    explicit ServerProcess(const std::vector<std::string>& arguments);
    ~ServerProcess();
    ServerProcess(const ServerProcess&) = delete;
    ServerProcess& operator=(const ServerProcess&) = delete;

    // First port that serves files.
    int Port() const { return Ports.at(0); }
    // "http://127.0.0.1:PORT"
    std::string Address() const;

    // Returns what any process has asked for since the last call: the paths of HTTP requests, each as soon as its reply begins, and of
    // files transferred by FTP; and the names of messages to the game server, such as "TOKEN_LOGIN_REQ".
    std::vector<std::string> Asked();

    std::vector<int> Ports;
    int GamePort = 0;  // with --game
    int FtpPort = 0;   // with --ftp

private:
    std::string ReadNews();

    int m_Process = 0;
    int m_Log;  // a file with all that the server writes on standard error
    std::size_t m_Read = 0;
};
