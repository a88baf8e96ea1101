#pragma once

#include "engine/platform/RecordingService.h"

#include <memory>
#include <string>
#include <vector>

class WebRequest;

// Answers in the place of a phone's platform: passes calls on to a server, and the server's notices to the game.
//
// A call is posted to ADDRESS/Method, its arguments in the field "arguments" as a JSON array. The reply is a JSON object: what
// methods return from now on, {"returns": {"GetChannel": "7"}}, and notices in their order,
// {"notices": [{"object": "receiver", "method": "NotifyLogin", "text": "..."}]}. Once the server has said what a method returns,
// `Call` returns that, and no longer asks the server.
class AccountService final : public PlatformService {
public:
    // `record` knows which methods there are, and notes the calls.
    AccountService(RecordingService& record, std::string address);

    std::optional<std::string> Call(std::string_view method, const std::vector<Json>& arguments = {}) override;
    void CallOnce(std::string_view method, const std::vector<Json>& arguments, Outcome outcome) override;

private:
    struct Question {
        std::string Method, Arguments;
        double LongestAnswer;                 // seconds
        Outcome Heard;                        // of CallOnce. If set, a call that has failed isn't tried again
        std::shared_ptr<WebRequest> Request;  // null while it waits for another try
        double NextTry = 0;                   // when to try again; while there is a request, when it times out
    };

    bool IsAsked(std::string_view method) const;  // whether a call of the method still waits for its answer
    void Begin(Question question);
    void Ask(Question& question) const;
    void Look();
    static void Tell(const Question& question, bool isAnswered);
    bool IsAnswered(Question& question);
    void Hear(const Json& reply);

    RecordingService& m_Record;
    const std::string m_Address;
    std::vector<Question> m_Questions;  // oldest first
};
