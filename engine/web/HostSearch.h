#pragma once

#include "engine/frame/Operation.h"

#include <memory>
#include <string>
#include <vector>

struct addrinfo;

// Finds the addresses of a server. For a name that can take long, and nothing ends it early: it has a thread that nobody waits for.
class HostSearch final : public Operation {
public:
    HostSearch(std::string host, int port);

    const std::string& Host() const;
    int Port() const { return m_Port; }

    bool IsDone() const override;
    float Progress() const override { return IsDone() ? 1.0f : 0.0f; }
    void WaitForEnd() const;

    // Once it is done:
    std::string Failure() const;  // why there are none, or nothing
    // All of them, each time with another one in front: some may be dead. They last as long as the search.
    std::vector<const addrinfo*> NextAddresses();

private:
    struct Work;

    const std::shared_ptr<Work> m_Work;  // the thread has it, too
    const int m_Port;
    std::size_t m_First = 0;
};
