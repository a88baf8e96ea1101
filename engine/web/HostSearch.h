#pragma once

#include "engine/frame/Operation.h"

#include <memory>
#include <string>
#include <vector>

struct addrinfo;

// Finds the addresses of a server. Looking up a name can take long, and can't be ended early: so a detached thread does it.
class HostSearch final : public Operation {
public:
    HostSearch(std::string host, int port);

    const std::string& Host() const;
    int Port() const { return m_Port; }

    bool IsDone() const override;
    float Progress() const override { return IsDone() ? 1.0f : 0.0f; }
    void WaitForEnd() const;

    // Once it is done:
    std::string Failure() const;  // why no address was found; empty when there are some
    // Returns all addresses, each time with another one in front, as some may not answer. They are valid as long as this object.
    std::vector<const addrinfo*> NextAddresses();

private:
    struct Work;

    const std::shared_ptr<Work> m_Work;  // the thread has it, too
    const int m_Port;
    std::size_t m_First = 0;
};
