/*
 * Tests components that bring up the game or serve it from frame to frame: delayed activation, a
 * start without scripts, messages from other threads and timers. They choose frame lengths that
 * make the passing time easy to count in frames.
 */
#include "client/anim/TimerManager.h"
#include "client/boot/GameManager.h"
#include "client/framework/AppFacade.h"
#include "client/framework/ThreadManager.h"
#include "client/scripting/LuaManager.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <thread>

using testing::ElementsAre;

TEST(LazyMain, SwitchesBothObjectsOnAfterTwoSeconds) {
    FrameLoop loop(0.1);
    const PackedContent content({{"resources/First.lua", R"(return {
        Object "Skills" {Active = false}, Object "GameManager" {Active = false},
        Object "Lazy" {VantorFramework.LazyMain {gameManager = "GameManager", skillObj = "Skills"}},
        Object "Lost" {VantorFramework.LazyMain}})"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    Scenes::Replace("First");
    // 20 frames of 0.1 s make two seconds, and the objects are still off, so Find doesn't see
    // them. Two more frames leave room for rounding.
    loop.Run(20);
    EXPECT_FALSE(SceneObject::Find("Skills"));
    loop.Run(2);
    EXPECT_TRUE(SceneObject::Find("Skills"));
    EXPECT_TRUE(SceneObject::Find("GameManager"));
}

TEST(TestGame, HasTheGameManagerAlone) {
    FrameLoop loop;
    SceneObject::Create("GameManager");
    SceneObject::Create("Test")->AddComponent("TestGame");
    loop.Run(3);
    EXPECT_TRUE(GameManager::Instance());
    EXPECT_EQ(LuaManager::Instance(), nullptr);
}

TEST(ThreadManager, BringsMessagesToTheMainThread) {
    FrameLoop loop;
    SceneObject::Create("GameManager");
    AppFacade::Instance().StartUp();
    auto* const threads = AppFacade::Instance().GetManager<ThreadManager>("ThreadManager");
    threads->SyncEvent = [](const NotiData& event) { See(event.evName + " " + event.evParam.TextForm()); };
    // The join makes sure that the event is queued before the check below. It still isn't
    // delivered, since that happens in a frame of the main thread.
    std::thread([threads] { threads->AddEvent({"UpdateDownload", ScriptValue(7)}); }).join();
    EXPECT_THAT(Seen(), ElementsAre());
    loop.Run();
    EXPECT_THAT(Happened(), ElementsAre("UpdateDownload 7"));
}

TEST(TimerManager, MovesItsTimersOnceASecond) {
    FrameLoop loop(0.25);
    SceneObject::Create("GameManager");
    AppFacade::Instance().StartUp();
    AppFacade::Instance().GetManager<TimerManager>("TimeManager")->Timers.Wait(1, [] { See("rings"); });
    // 12 frames of 0.25 s make three seconds. The timer of one second rings once and doesn't
    // repeat.
    loop.Run(12);
    EXPECT_EQ(Happened().size(), 1u);
}
