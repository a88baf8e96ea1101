/*
 * Tests the pools of reusable objects and the component through which scripts give such objects
 * back. Pools are reached by name through the one PoolModule, which makes them on the first
 * request and can remove those that nobody has asked for in a while. The tests follow the objects
 * between use and availability by counts, by their active state and over frames of a quarter
 * second.
 */
#include "client/assets/pools/PoolModule.h"

#include "client/assets/pools/PoolCtrl.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Pools : public ScriptFixture {
protected:
    Pools() { Loop.Run(2); }  // the first frame takes no time

    // Made counts the objects that a pool newly makes. Handing out one that was made earlier
    // doesn't raise it.
    std::shared_ptr<GameObjectPool> Create(const std::string& name, int count) {
        return Module.CreatePool(name, Bullet, count, false, Root, [this](SceneObject*) { ++Made; });
    }
    SceneObject* Spawn(const std::string& name) { return Module.CreateObject(name, Bullet, false, {1, 2, 3}, Quaternion::Identity, Root); }
    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (const auto& [name, pool] : Module.GetPools())
            names.push_back(name);
        return names;
    }

    FrameLoop Loop{0.25};
    PoolModule& Module = PoolModule::Instance();
    SceneObject* const Bullet = SceneObject::Create("Bullet");
    SceneObject* const Root = SceneObject::Create("Root");
    int Made = 0;
};

}  // namespace

TEST_F(Pools, UseTheirObjectsAgainOldestFirst) {
    const auto pool = Create("Bullets", 2);
    // The pool exists already, so this returns it and ignores the 9. Made ends at 3: two from the
    // start and one for the third Spawn.
    EXPECT_EQ(Create("Bullets", 9), pool);
    SceneObject* const first = pool->Spawn({}, Quaternion::Identity);
    SceneObject* const second = pool->Spawn({}, Quaternion::Identity);
    SceneObject* const third = pool->Spawn({4, 5, 6}, Quaternion::Identity);
    EXPECT_EQ(Made, 3);
    EXPECT_EQ(third->Parent(), Root);
    EXPECT_TRUE(pool->UnSpawn(second));
    EXPECT_FALSE(pool->UnSpawn(second));
    EXPECT_FALSE(pool->UnSpawn(nullptr));
    EXPECT_TRUE(pool->UnSpawn(first));
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(pool->GetActiveCount(), 1);

    DestroyNow(second);  // although it belongs to the pool
    // second was given back before first, so it is next in line. Its place yields null once, and
    // the following Spawn gets first; a caller has to expect such a null.
    EXPECT_EQ(pool->Spawn({}, Quaternion::Identity), nullptr);
    EXPECT_EQ(pool->Spawn({}, Quaternion::Identity), first);
    pool->UnSpawnAll();
    EXPECT_EQ(pool->GetAvailableCount(), 2);
    // 3 is the number to reach, not to add: with first and third available, one more is made.
    pool->PrePopulate(3);
    EXPECT_EQ(pool->GetAvailableCount(), 3);
    pool->ClearAll(false);
    EXPECT_EQ(pool->GetAllCount(), 0);
    Loop.Run();
    EXPECT_EQ(Root->ChildCount(), 0);
}

TEST_F(Pools, GoWhenNobodyHasAskedForThemInAWhile) {
    for (const char* name : {"A", "B", "C", "D", "E", "F", "G", "H"})
        Create(name, 1);
    SceneObject* const used = Spawn("B");
    Module.GCNow();
    EXPECT_EQ(Names().size(), 8u) << "all were asked for in this frame";
    Loop.Run(200);
    Module.OnUpdate();
    EXPECT_EQ(Names().size(), 8u) << "it is switched off";
    Module.GCPoolActive = true;
    Module.OnUpdate();
    // A, C and D, which were asked for longest ago, are gone. B was made second, but Spawn asked
    // for it again. Five pools stay, even when GCNow is called once more.
    EXPECT_THAT(Names(), ElementsAre("B", "E", "F", "G", "H"));
    Module.GCNow();
    EXPECT_EQ(Names().size(), 5u);
    const Ref<SceneObject> gone = used;
    // Clear also destroys objects in use, which the Ref shows by becoming false.
    Module.Clear(true);
    EXPECT_FALSE(gone);
    EXPECT_THAT(Names(), IsEmpty());
}

TEST_F(Pools, LeaveShortEffectsThereForAPictureOnSlowPhones) {
    Witness* const script = Witness::Create("Script");
    SceneObject* const object = Spawn("Bullets");
    Loop.Run();
    // 0.2 s are less than one frame of 0.25 s. Still, the object stays for the frame in which it
    // is released and goes in the next one.
    script->Do("updates", [&] { object->GetComponent<PoolCtrl>()->Release(0.2f); });
    Loop.Run();
    EXPECT_TRUE(object->IsActive());
    script->Do("updates", [] {});
    Loop.Run();
    EXPECT_FALSE(object->IsActive());
}

TEST_F(Pools, GetTheirObjectsBackWhenScriptsSaySo) {
    // With frames of 0.25 s, Release(0.5) takes two frames. A paused battle holds this up only
    // after Initialize(true). With a negative time the object stays, and another Initialize
    // cancels a release that is under way.
    const struct {
        const char* Begin;     // begins the object's use
        const char* Release;
        bool IsBattlePaused;
        int ActiveFrames;      // after how many frames the object is inactive; 10: it is still active then
    } cases[] = {
        {"Initialize()", "Release()", true, 0},
        {"Initialize()", "Release(0)", false, 0},
        {"Initialize()", "Release(0.5)", false, 2},
        {"Initialize(false)", "Release(0.5)", true, 2},
        {"Initialize(true)", "Release(0.5)", true, 10},
        {"Initialize()", "Release(-1)", false, 10},
        {"Initialize()", "Release(0.5) Object:Initialize()", false, 10},
    };
    for (const auto& [begin, release, isBattlePaused, activeFrames] : cases) {
        SceneObject* const object = Spawn("Bullets");
        State->Globals().Set("Object", object->GetComponent<PoolCtrl>());
        PoolCtrl::IsBattlePaused = isBattlePaused;
        EXPECT_EQ(Run(std::string("Object:") + begin + " Object:" + release), "");
        int frames = 0;
        for (; object->IsActive() && frames < 10; ++frames)
            Loop.Run();
        EXPECT_EQ(frames, activeFrames) << begin << " " << release;
        Module.Clear(true);
    }
    PoolCtrl::IsBattlePaused = false;
    Logged.clear();
    State->Globals().Set("Object", Spawn("Bullets")->GetComponent<PoolCtrl>());
    // The first Release goes to the function, so taken holds one object. The second finds the
    // object already released and logs the error. After the function is removed, the last Release
    // logs that it is null, and the object still ends up not initialized.
    EXPECT_EQ(Run(R"(
        local taken = {}
        Object:SetReleaseFunc(ZozoRodo.PoolCtrl.ReleaseFunc(function(object) taken[#taken + 1] = object.Name return true end))
        Object:Release()
        Object:Release()
        Object:SetReleaseFunc(nil)
        Object:Initialize()
        Object:Release()
        return #taken .. tostring(Object:IsInitialized()))"),
              "1false");
    ASSERT_EQ(Logged.size(), 2u);
    EXPECT_THAT(Logged[0].Text, HasSubstr("Release error!Bullet"));
    EXPECT_EQ(Logged[1].Text, "m_kReleaseFunc == null");
    EXPECT_THAT(Run("Object:Release(1, 2)"), HasSubstr("invalid arguments to method: ZozoRodo.PoolCtrl.Release"));
}
