#include "client/anim/TimerMgr.h"
#include "engine/object/Class.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

namespace {

// A component that is called back by its own TimerMgr, as panels are by their timers and gestures.
class Blinker : public Behaviour {
public:
    void OnCreated() override { m_Timers.Wait(0, -1, 0.1f, {this, &Blinker::Blink}); }
    void OnFrame() override { m_Timers.OnUpdate(Clock::DeltaTime()); }
    void Blink() { See("blinks"); }
    int Count() { return 7; }

private:
    static const Class<Blinker> s_Class;
    TimerMgr m_Timers;
};
const Class<Blinker> Blinker::s_Class("Test.Blinker", [](Builder<Blinker>& c) { c.Base<Behaviour>(); });

struct Reply : std::enable_shared_from_this<Reply> {
    int Code() { return 200; }
};

}  // namespace

TEST(Callback, DoesNothingOnceItsOwnerIsGoneAndKeepsNothingInMemory) {
    FrameLoop loop(0.1);
    auto* const blinker = SceneObject::Create("Lamp")->AddComponent<Blinker>();
    auto reply = std::make_shared<Reply>();
    const Callback<int()> method = {blinker, &Blinker::Count}, function = {blinker, [blinker] { return blinker->Count(); }},
                          ofRecord = {reply.get(), &Reply::Code};
    Event<> event;  // outlives its listeners
    event.Add(blinker, &Blinker::Blink);
    EXPECT_EQ(method() + function() + ofRecord(), 214);
    EXPECT_EQ(method, (Callback<int()>(blinker, &Blinker::Count)));
    loop.Run();
    event();
    EXPECT_THAT(Happened(), testing::ElementsAre("blinks", "blinks"));

    reply = nullptr;
    Destroy(&blinker->GetSceneObject());
    loop.Run();
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
    event();
    EXPECT_EQ(method() + function() + ofRecord(), 0);
    EXPECT_THAT(Happened(), testing::IsEmpty());

    // An event whose listeners are destroyed again and again doesn't grow.
    for (int i = 0; i < 1000; ++i) {
        SceneObject* const object = SceneObject::Create("Lamp");
        event.Add(object->AddComponent<Blinker>(), &Blinker::Blink);
        DestroyNow(object);
    }
    EXPECT_LT(event.Count(), 10);
}

// A component that stays in memory once it is destroyed is usually part of a reference cycle.
TEST(Lifetimes, NoComponentStaysInMemoryOnceItIsDestroyed) {
    FrameLoop loop;
    for (const ClassInfo* type : ClassInfo::All()) {
        if (!type->ConstructObject || !type->IsA(Class<Component>::Info()) || type->OnlyOne)
            continue;
        SceneObject* const object = SceneObject::Create("Object");
        object->AddComponent(*type);
        loop.Run(2);
        Destroy(object);
        loop.Run();
        EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty()) << type->Name;
    }
}
