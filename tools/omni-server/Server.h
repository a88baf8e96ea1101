#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class Server;

// A time on the server's clock, or a delay. Whole nanoseconds, so that sums of delays come out the same in every run.
using Time = std::chrono::nanoseconds;
Time Seconds(double seconds);

// An open file or socket, which the destructor closes.
class Descriptor {
public:
    explicit Descriptor(int number) : m_Number(number) {}
    ~Descriptor();
    Descriptor(const Descriptor&) = delete;
    Descriptor& operator=(const Descriptor&) = delete;
    int Number() const { return m_Number; }

private:
    int m_Number;
};

// Bytes to send, in memory or still in a file.
struct Bytes {
    std::shared_ptr<const std::string> Text;
    std::shared_ptr<const Descriptor> File;
    uint64_t Offset = 0;
    uint64_t Size = 0;

    static Bytes Of(std::string text);
    static Bytes Of(std::shared_ptr<const Descriptor> file, uint64_t size);
    // Splits off the first bytes, at most `size`.
    Bytes Take(uint64_t size);
};

// The connection to one client. Each protocol is a class derived from this one.
class Connection {
public:
    virtual ~Connection() = default;

protected:
    virtual void OnOpened() {}
    // More has come in: `Input` holds all that was received and not yet taken out.
    virtual void OnInput() = 0;
    virtual void OnEnded() {}        // the client sends nothing more

    void Send(Bytes bytes);
    // Ends the connection once everything sent so far is through.
    void Close() { m_Closing = true; }
    // Runs an action later on the server's clock, unless the connection breaks before that.
    void After(Time delay, std::function<void()> action);
    Time Now() const;
    // Writes a line about a request to standard error.
    void Log(const std::string& method, const std::string& path, int status, uint64_t size) const;
    // Opens a free port for one more connection of this client, and returns its number. Closes the port of an earlier call.
    int OpenPort(std::function<std::unique_ptr<Connection>()> protocol);

    std::string Input;

private:
    friend class Server;
    void Learn();
    void Receive();
    void Flush();
    bool IsDelivered() const;
    bool IsOver() const;

    Server* m_Server = nullptr;
    std::unique_ptr<Descriptor> m_Socket;
    std::deque<Bytes> m_Output;
    int m_Pending = 0;          // actions that wait for their time
    bool m_IsNew = true;        // OnOpened has not run
    bool m_HasNews = false;     // received something that OnInput has not seen
    bool m_PeerEnded = false;   // the client sends nothing more
    bool m_HasNewEnd = false;   // m_PeerEnded is new: OnEnded has not run
    bool m_Closing = false;
    bool m_ShutDown = false;
    bool m_Broken = false;
};

// One thread, one clock and any number of ports on loopback.
//
// The clock runs in real time until a client takes control of it, over a second connection: that client is a "keeper" of the clock.
// Then the clock moves only when a keeper says so, and the keeper is answered once everything due by then has reached the other side: a
// client that counts frames instead of seconds sees the same bytes in the same frame of every run.
class Server {
public:
    using Protocol = std::function<std::unique_ptr<Connection>()>;

    // Opens a port, a free one for 0, and returns its number.
    int Listen(int port, Protocol protocol);
    [[noreturn]] void Run();
    Time Now() const { return m_Now; }

private:
    friend class Connection;
    struct Port {
        std::unique_ptr<Descriptor> Clients;
        std::unique_ptr<Descriptor> Keepers;   // null at a port that Connection::OpenPort has opened
        Protocol Speak;
        const Connection* Owner = nullptr;     // the connection whose OpenPort has opened this port, or null
    };
    struct Keeper {
        std::unique_ptr<Descriptor> Socket;
        std::string Input;
    };
    struct Action {
        Connection* Owner;
        std::function<void()> Run;
    };

    void Sleep();
    void Collect();
    void AcceptKeepers();
    void HearKeepers();
    void Obey(Time time);
    void Advance(Time time);
    void Deliver();
    void RemoveFinished();

    std::vector<Port> m_Ports;
    std::vector<std::unique_ptr<Connection>> m_Connections;   // in the order in which they were accepted
    std::vector<std::unique_ptr<Keeper>> m_Keepers;
    bool m_IsSet = false;                                     // a keeper has set the clock; reset when no keeper is left
    std::multimap<Time, Action> m_Actions;
    Time m_Now{0};
    Time m_RealStart{0};                                      // real time at which the clock would have read 0
};
