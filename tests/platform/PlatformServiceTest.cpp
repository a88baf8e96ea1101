/*
 * Checks both directions of the traffic with the platform: calls of the game go to a recorder,
 * which notes them as text and gives back results set beforehand, and answers reach a method of a
 * scene object by its name. Answers wait until MainThread::RunPosted delivers them, so a test has
 * to run that before it looks at what arrived.
 */
#include "engine/platform/RecordingService.h"

#include "engine/device/MainThread.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <thread>

using testing::ElementsAre;

namespace {

class AnswerReceiver : public Behaviour {
public:
    std::vector<std::string> Got;
    void NotifyLogin(const std::string& text) { Got.push_back(text); }

private:
    static const Class<AnswerReceiver> s_Class;
};
// An answer names its method as text, so NotifyLogin needs an entry under that name.
const Class<AnswerReceiver> AnswerReceiver::s_Class("AnswerReceiver", [](Builder<AnswerReceiver>& c) {
    c.Base<Behaviour>();
    c.Function("NotifyLogin", &AnswerReceiver::NotifyLogin);
});

}  // namespace

TEST(PlatformService, NotesCallsAndReturnsWhatItWasTold) {
    PlatformService& activity = PlatformService::Activity();
    RecordingService& record = RecordingService::Of(activity);
    EXPECT_EQ(activity.Call("GetChannel"), std::nullopt);
    record.SetResult("GetChannel", "7");
    EXPECT_EQ(activity.Call("GetChannel"), "7");
    activity.Call("ShowToolBar", {false});
    activity.Call("CallAnyFunction", {"GetVipInfo", "x"});
    // None of these three shows up in the record below: a call that throws isn't noted.
    EXPECT_THROW(activity.Call("LogIn"), std::runtime_error);
    EXPECT_THROW(activity.Call("PayItem"), std::runtime_error);
    EXPECT_THROW(activity.Call("ShowToolBar", {"false"}), std::runtime_error);
    EXPECT_THAT(record.Calls(), ElementsAre("GetChannel[]", "GetChannel[]", "ShowToolBar[false]", R"(CallAnyFunction["GetVipInfo","x"])"));

    // Each service has a record of its own, so Push's holds none of the calls above.
    PlatformService::Push().Call("ShowNotifyDelay", {1, 60, 0, 24, "title", "text"});
    EXPECT_THAT(RecordingService::Of(PlatformService::Push()).Calls(), ElementsAre(R"(ShowNotifyDelay[1,60,0,24,"title","text"])"));
    EXPECT_TRUE(RecordingService::Of(PlatformService::Analytics()).Calls().empty());
}

TEST(PlatformService, AnswersArriveBeforeTheNextFrameInTheirOrder) {
    ClassInfo::DescribeAll();
    AnswerReceiver* receiver = SceneObject::Create("receiver")->AddComponent<AnswerReceiver>();
    PlatformService::Answer("nobody", "NotifyLogin", "lost");
    PlatformService::Answer("receiver", "NotifyLogin", "1");
    // Joined at once, so "2" is surely posted after "1", though from another thread.
    std::thread([] { PlatformService::Answer("receiver", "NotifyLogin", "2"); }).join();
    EXPECT_TRUE(receiver->Got.empty()) << "never inside the call";
    MainThread::RunPosted();
    EXPECT_THAT(receiver->Got, ElementsAre("1", "2"));
}
