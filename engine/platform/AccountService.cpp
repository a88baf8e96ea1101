#include "engine/platform/AccountService.h"

#include "engine/device/MainThread.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/web/WebRequest.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

namespace {

constexpr double SecondsToNextTry = 1, UsualAnswer = 30;
constexpr std::string_view LoginMethod = "Login";  // a Login isn't sent while an earlier one still waits for its answer

std::string TextOf(const std::vector<Json>& arguments) {
    Json list = Json::Array();
    for (const Json& argument : arguments)
        list.Add(argument);
    return list.Write();
}

}  // namespace

AccountService::AccountService(RecordingService& record, std::string address) : m_Record(record), m_Address(std::move(address)) {}

std::optional<std::string> AccountService::Call(std::string_view method, const std::vector<Json>& arguments) {
    std::optional<std::string> result = m_Record.Call(method, arguments);
    if (!result && !(method == LoginMethod && IsAsked(method)))
        Begin({std::string(method), TextOf(arguments), UsualAnswer});
    return result;
}

void AccountService::CallOnce(std::string_view method, const std::vector<Json>& arguments, Outcome outcome) {
    m_Record.Call(method, arguments);
    Begin({std::string(method), TextOf(arguments), HUGE_VAL, std::move(outcome)});
}

void AccountService::Begin(Question question) {
    if (m_Questions.empty())
        MainThread::Post([this] { Look(); });
    Ask(m_Questions.emplace_back(std::move(question)));
}

bool AccountService::IsAsked(std::string_view method) const {
    return std::ranges::any_of(m_Questions, [&](const Question& question) { return question.Method == method; });
}

void AccountService::Ask(Question& question) const {
    question.NextTry = Clock::ExactRealTime() + question.LongestAnswer;
    question.Request = WebRequest::Post(m_Address + "/" + question.Method, {{"arguments", question.Arguments}});
}

void AccountService::Look() {
    std::erase_if(m_Questions, [this](Question& question) { return IsAnswered(question); });
    if (!m_Questions.empty())
        MainThread::Post([this] { Look(); });
}

// Posts the outcome to the main thread, as PlatformService::Answer does with the answers: so both come in order.
void AccountService::Tell(const Question& question, bool isAnswered) {
    if (question.Heard)
        MainThread::Post([heard = question.Heard, isAnswered] { heard(isAnswered); });
}

// Returns true when the call needs no more attention. The game relies on an answer to each call, as a phone's platform
// always gives one: so a `Call` that has failed is repeated until it succeeds.
bool AccountService::IsAnswered(Question& question) {
    const bool isTimeUp = Clock::ExactRealTime() >= question.NextTry;
    if (!question.Request) {
        if (isTimeUp)
            Ask(question);
        return false;
    }
    if (isTimeUp) {
        question.Request->Abort();
        question.LongestAnswer *= 2;  // so that a slow service can answer, too
    }
    if (!question.Request->IsDone())
        return false;
    std::string error = question.Request->Error();
    if (error.empty()) {
        try {
            const Json reply = Json::Parse(*question.Request->Bytes());
            Tell(question, true);
            Hear(reply);
            return true;
        } catch (const std::exception& fault) {
            error = fault.what();
        }
    }
    Log::Warning("The account service doesn't answer to " + question.Method + ": " + error);
    if (question.Heard) {
        Tell(question, false);
        return true;
    }
    question.Request.reset();
    question.NextTry = Clock::ExactRealTime() + SecondsToNextTry;
    return false;
}

void AccountService::Hear(const Json& reply) {
    for (const JsonMember& result : reply["returns"].Members())
        m_Record.SetResult(result.Name, ToText(result.Value));
    for (const Json& notice : reply["notices"].Elements())
        Answer(ToText(notice["object"]), ToText(notice["method"]), ToText(notice["text"]));
}
