#pragma once

#include "engine/platform/RecordingService.h"

#include <memory>
#include <string>
#include <vector>

class WebRequest;

// Answers in the place of a phone's platform: passes each call on to a server, and the server's notices to the game.
//
// A call is posted to ADDRESS/Method, its arguments in the field "arguments" as a JSON array. The reply is a JSON object: what
// methods return from now on, {"returns": {"GetChannel": "7"}}, and notices in their order,
// {"notices": [{"object": "receiver", "method": "NotifyLogin", "text": "..."}]}.
class AccountService final : public PlatformService {
public:
    // The record knows the methods, and notes the calls.
    AccountService(RecordingService& record, std::string address);

    std::optional<std::string> Call(std::string_view method, const std::vector<Json>& arguments = {}) override;
    void CallOnce(std::string_view method, const std::vector<Json>& arguments, Outcome outcome) override;

private:
    struct Question {
        std::string Method, Arguments;
        double LongestAnswer;                 // seconds
        Outcome Heard;                        // of CallOnce: then there is no second try
        std::shared_ptr<WebRequest> Request;  // null while it waits for another try
        double NextTry = 0;                   // while there is a request: until when it may be answered
    };

    bool IsAsked(std::string_view method) const;  // and not answered yet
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
