/*
 * Makes the attempts one after another, each with a pause, a wait for the address and a wait for
 * the connection. With all limits used up, that takes about 50 seconds: 15 of pauses and 7 for
 * each of five attempts. Only a weak pointer is kept across the waits, so the client can be
 * destroyed during any of them.
 */
#include "client/net/TcpClientConnector.h"

#include "client/net/NetUtil.h"
#include "client/net/TcpClient.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/web/HostSearch.h"

Routine TcpClientConnector::Connect() {
    std::shared_ptr<HostSearch> server;  // one search for the address serves all attempts, unless it fails
    int attempt = 0;
    for (const std::uint64_t delay : _retryDelays) {
        const std::uint64_t begin = NetUtil::GetTickCount() + delay * 1000;
        co_await Until([begin] { return NetUtil::GetTickCount() >= begin; });
        // Has to follow each wait: the calls on _client.lock() below don't check for null.
        if (_client.expired())
            co_return;
        Log::Info(Format("第{0}次尝试连接...", ++attempt));

        // Replaces only a search that has failed. One that is still running is kept, so a slow
        // search can serve a later attempt.
        if (!server || (server->IsDone() && !server->Failure().empty()))
            server = _client.lock()->FindServer();
        if (!server->IsDone()) {
            const std::uint64_t end = NetUtil::GetTickCount() + SEARCH_TIMEOUT;
            co_await Until([server, end] { return server->IsDone() || NetUtil::GetTickCount() >= end; });
            if (_client.expired())
                co_return;
        }
        if (!server->IsDone()) {
            Log::Info(Format("The address of {0} is still looked for.", server->Host()));
            // This uses up the attempt, and the next pause gives the search more time.
            continue;
        }

        if (const std::shared_ptr<Operation> result = _client.lock()->ConnectAsync(server)) {
            const std::uint64_t end = NetUtil::GetTickCount() + CONNECT_TIMEOUT;
            co_await Until([result, end] { return result->IsDone() || NetUtil::GetTickCount() >= end; });
            const std::shared_ptr<TcpClient> client = _client.lock();
            m_Connected = client && client->Connected();
            if (m_Connected || !client)
                co_return;
            // Ends the attempt that failed or ran out of time, so that it can't connect during the
            // next pause or after the last attempt.
            client->Close();
        }
    }
}
