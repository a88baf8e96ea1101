#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <poll.h>
#include <set>
#include <string>
#include <string_view>
#include <sys/socket.h>
#include <vector>

struct Transfer;

// Sends one file to an FTP server, or receives one from it, without ever blocking: its owner calls GoOn when something has
// happened on one of its sockets, and now and then besides, so that a silent server runs into a time-out.
class FtpTransfer {
public:
    // Takes ownership of a socket that was just connected. `localSockets` has the sockets of transfers with this machine. If
    // this socket is among them, the transfer also adds the one through which the file goes. It removes both when it closes them.
    FtpTransfer(Transfer& transfer, int socket, std::set<int>& localSockets);
    ~FtpTransfer();
    FtpTransfer(const FtpTransfer&) = delete;

    // Continues the transfer, without waiting for the server. Returns false when it is over; its reply then says how it went.
    bool GoOn();
    void AddSockets(std::vector<pollfd>& sockets) const;

private:
    class Link;

    // The coroutine that talks with the server. GoOn resumes it whenever what it waits for has come.
    struct Talk {
        struct promise_type {
            Talk get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
            std::suspend_always initial_suspend() noexcept { return {}; }
            std::suspend_always final_suspend() noexcept { return {}; }
            void return_void() {}
            void unhandled_exception() { throw; }
        };
        std::coroutine_handle<promise_type> Handle;
    };
    struct Until {
        FtpTransfer& Owner;
        std::function<bool()> HasCome;

        bool await_ready() { return HasCome(); }
        void await_suspend(std::coroutine_handle<>) { Owner.m_HasCome = std::move(HasCome); }
        void await_resume() {}
    };
    struct Answer {
        int Code = 0;
        std::string Text;  // with the code
    };

    Talk Converse();
    Until Ask(const std::string& command, std::string_view goodKinds);
    Until Hear(std::string_view goodKinds);
    bool TakeAnswer(std::string_view goodKinds);
    void OpenData(sockaddr_storage server);
    bool SendSome();
    bool ReceiveSome();
    bool HasSentAll() const;
    bool IsBrokenOff() const;
    void GiveTime(double seconds);
    void End(std::string error);

    Transfer& m_What;
    std::set<int>& m_LocalSockets;
    std::unique_ptr<Link> m_Control;
    std::unique_ptr<Link> m_Data;
    Answer m_Answer;                  // the latest one
    std::size_t m_Sent = 0;
    std::string m_Received;
    double m_Deadline = 0;
    std::function<bool()> m_HasCome;  // what the talk waits for
    Talk m_Talk;                      // last: it uses all of the above
};
