#pragma once

#include "engine/frame/Routine.h"
#include "engine/script/Event.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class LoginManager;

// A step of the login that asks a server something and waits until the server agrees or refuses, the link is lost or the time is up.
// Run the routine of Start to its end, then read errorcode. Each attempt needs a new step.
class ServerStep : public std::enable_shared_from_this<ServerStep> {
public:
    enum class ErrorCode : int {
        ERROR_NONE = 0,
        ERROR_NETWORK = 1,  // not reached, no answer, or the link into the game was lost
        ERROR_VERIFY = 2,   // refused: LoginManager knows why
        ERROR_ACTIVATE = 2,
    };
    ErrorCode errorcode = ErrorCode::ERROR_NONE;

protected:
    // `question` begins the log lines about the answer.
    ServerStep(std::string_view question, std::uint64_t timeoutMilliseconds) : m_Question(question), m_Timeout(timeoutMilliseconds) {}
    ~ServerStep() { StopListening(); }  // a login may be stopped at any moment

    // Connects to one of the chosen server's login servers, calls `ask` to send the request, and waits for the answer, which calls
    // `answers`.
    Routine AskLoginServer(Callbacks<bool> LoginManager::* answers, void (LoginManager::*ask)());

    void Listen(Callbacks<bool> LoginManager::* answers);
    void StopListening();
    Routine WaitForAnswer();
    void ResetResult();  // for the next server

    // Returns the addresses, or an empty list for null: see Client::Urls.
    static std::vector<std::string> ListOf(const std::shared_ptr<std::vector<std::string>>& urls) {
        return urls ? *urls : std::vector<std::string>();
    }

private:
    enum class VerifyState { NONE, VERIFIED_SUCCESS, VERIFIED_FAILED };

    void Finish(ErrorCode result, std::string_view outcome);
    void OnDisconnect() { m_Disconnected = true; }
    void OnAnswer(bool agreed) { m_State = agreed ? VerifyState::VERIFIED_SUCCESS : VerifyState::VERIFIED_FAILED; }

    std::string_view m_Question;
    std::uint64_t m_Timeout;
    Callbacks<bool> LoginManager::* m_Answers = nullptr;  // set while the step listens
    bool m_Disconnected = false;
    VerifyState m_State = VerifyState::NONE;
};
