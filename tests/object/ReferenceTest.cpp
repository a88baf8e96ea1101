/*
 * Tests what the kinds of references to engine objects report when their target is destroyed. A
 * Ref turns into a missing reference but keeps its identity, a Keep holds on to the memory, and a
 * Use is counted as a user of an asset. Destruction and release of memory are separate steps here:
 * Counted keeps s_Living up to date from its constructor and destructor, so a test can see that
 * memory goes in Passes::RemoveDestroyed and not before.
 */
#include "engine/base/Format.h"
#include "engine/object/Asset.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "engine/script/Event.h"
#include "tests/Logged.h"
#include "tests/object/HookRecorder.h"

#include <unordered_map>

namespace {

using ReferenceTest = ObjectTest;

// Counts Owners too, as they derive from Counted. Nothing resets it between tests, so the exact
// numbers they expect rely on earlier tests having released theirs.
int s_Living = 0;

class Counted : public Asset {
public:
    Counted() { ++s_Living; }
    ~Counted() override { --s_Living; }

private:
    static const Class<Counted> s_Class;
};
const Class<Counted> Counted::s_Class("Counted", [](Builder<Counted>& c) { c.Base<Asset>(); });

class Owner : public Counted {
public:
    // The body runs before the members are destroyed, so m_Picture still holds the picture here
    // and lets go of it only afterwards.
    ~Owner() override { Destroy(m_Picture.Get()); }

private:
    static const Class<Owner> s_Class;
    Keep<Counted> m_Picture = new Counted;
};
const Class<Owner> Owner::s_Class("Owner", [](Builder<Owner>& c) { c.Base<Counted>(); });

// Registers the asset with the ObjectTable, so it lives until it is destroyed explicitly, while a
// bare new Counted goes with its last Keep.
Counted* MakeOwned() {
    auto* asset = new Counted;
    ObjectTable::Own(*asset);
    return asset;
}

struct Cupboard : Component {
    Ref<SceneObject> Door, Lamp;
    // Three empty references. The error names the list once, like a single unset field.
    std::vector<Ref<SceneObject>> Drawers{3};

    void OnCreated() override { Door->SetActive(false); }
    void LightUp() { Lamp->SetActive(true); }

private:
    static const Class<Cupboard> s_Class;
};
const Class<Cupboard> Cupboard::s_Class("Cupboard", [](Builder<Cupboard>& c) {
    c.Base<Component>();
    c.Saved("Door", &Cupboard::Door);
    c.Saved("Lamp", &Cupboard::Lamp);
    c.Saved("Drawers", &Cupboard::Drawers);
    // Registered by name, since the stored call of an Event refers to the method as text.
    c.Function("LightUp", &Cupboard::LightUp);
});

}  // namespace

TEST_F(ReferenceTest, ReadsAsMissingFromTheMomentOfDestruction) {
    Ref<SceneObject> never, a = Make("a"), b = Make("b");
    EXPECT_NE(a, b);
    EXPECT_NE(a, never);
    // A reference that was never set is formatted as empty text, hence nothing after the last bar.
    EXPECT_EQ(Format("{0}|{1}|{2}", a, b.Get(), never), "a (SceneObject)|b (SceneObject)|");
    const int id = a.Id();
    EXPECT_EQ(id % 8, 0);
    EXPECT_EQ(ObjectTable::FindById(id), a.Get());

    // Hash and equality both go by identity. Once both objects are destroyed, a == b holds, so
    // plain equality could no longer tell the two keys apart.
    std::unordered_map<Ref<SceneObject>, int, RefBase::ByIdentity, RefBase::ByIdentity> map{{a, 1}, {b, 2}};
    DestroyNow(a.Get());
    DestroyNow(b.Get());
    EXPECT_FALSE(a);
    EXPECT_THROW(a->Name(), MissingReference);
    EXPECT_EQ(a, b) << "all missing ones are equal";
    EXPECT_EQ(a, nullptr);
    EXPECT_FALSE(a.IsSame(b)) << "but keep their identity";
    EXPECT_EQ(map.at(a), 1);
    EXPECT_EQ(map.at(b), 2);

    Ref<SceneObject> successor = Make("successor");  // takes the place of a destroyed one in the ObjectTable
    EXPECT_FALSE(a);
    EXPECT_NE(successor.Id(), id);
    EXPECT_EQ(ObjectTable::FindById(id), nullptr);
}

TEST_F(ReferenceTest, DestroyedThingsNeverBecomeOthersWhenIdentitiesAreGivenAgain) {
    const Ref<SceneObject> living = Make("living");
    const Ref<SceneObject> gone = Make("gone");
    const int id = gone.Id();
    DestroyNow(gone.Get());
    ObjectTable::LastId = -8;  // as after 2^29 objects, when ids begin again
    Ref<SceneObject> next;
    // Goes on until the new ids have passed that of gone. On the way no object may receive the id
    // of living, and gone must stay missing.
    do {
        next = Make("next");
        EXPECT_NE(next.Id(), living.Id());
        EXPECT_FALSE(gone);
    } while (next.Id() <= id);
    EXPECT_EQ(living->Name(), "living");
}

TEST_F(ReferenceTest, AnErrorTellsWhatContentHasNotSet) {
    SceneObject* const kitchen = Make("Kitchen");
    // OnCreated waits while the object is inactive, which leaves time to set Lamp before the hook
    // uses Door.
    kitchen->SetActive(false);
    auto* const cupboard = kitchen->AddComponent<Cupboard>();
    cupboard->Lamp = kitchen;
    const Logged logged;
    kitchen->SetActive(true);
    ASSERT_EQ(logged.Lines.size(), 1u);
    EXPECT_THAT(logged.Lines[0], testing::HasSubstr("The Cupboard of \"Kitchen\" has no Door, Drawers."));

    // The error also names unset fields when something other than a hook, such as a button, calls a method of the component.
    cupboard->Door = std::exchange(cupboard->Lamp, nullptr);
    Event<> onClick;
    onClick.SetStored({{.Target = cupboard, .Method = "LightUp"}});
    // The event passes the exception on to its caller, while that of the hook was logged. Door now
    // holds the kitchen, so Lamp is missing instead.
    EXPECT_THAT([&] { onClick(); }, testing::ThrowsMessage<MissingReference>(testing::HasSubstr("has no Lamp, Drawers.")));
}

TEST_F(ReferenceTest, KeepHoldsMemoryNotLife) {
    Ref<Counted> reference = MakeOwned();
    Keep<Counted> kept = reference.Get();
    DestroyNow(reference.Get());
    EXPECT_FALSE(reference);
    // Leaves the memory alone while kept holds it, so s_Living stays 1.
    Passes::RemoveDestroyed();
    EXPECT_EQ(s_Living, 1);
    kept = nullptr;
    EXPECT_EQ(s_Living, 1) << "memory goes between hooks only";
    Passes::RemoveDestroyed();
    EXPECT_EQ(s_Living, 0);
}

TEST_F(ReferenceTest, WhatNobodyOwnsGoesWithItsLastKeep) {
    Keep<Counted> first = new Counted;
    const Ref<Counted> reference = first.Get();
    {
        const Keep<Counted> second = first;
        first = nullptr;
        EXPECT_TRUE(reference);
    }
    // The end of the block dropped the last Keep: the reference is missing at once, the memory
    // goes with the next pass.
    EXPECT_FALSE(reference);
    Passes::RemoveDestroyed();
    EXPECT_EQ(s_Living, 0);

    // A component without an object holds values, and can be enabled and disabled.
    Keep<HookRecorder> loose = new HookRecorder;
    loose->SetEnabled(false);
    loose->SetEnabled(true);
    EXPECT_THROW(loose->GetTransform(), MissingReference);
    loose = nullptr;
    Passes::RemoveDestroyed();
    EXPECT_EQ(HookRecorder::Take(), "");
}

// The owner's destructor asks for the removal of its picture, and then drops the last reference to it.
TEST_F(ReferenceTest, DestructorsMayDestroy) {
    DestroyNow(new Owner);
    // A destructor that runs in one round can ask for another removal, so a single round need not
    // be enough.
    for (int i = 0; i < 3; ++i)
        Passes::RemoveDestroyed();
    EXPECT_EQ(s_Living, 0);
}

TEST_F(ReferenceTest, UsesOfAnAssetAreCounted) {
    Counted* asset = MakeOwned();
    {
        Use<Counted> a = asset, b = a, c;
        EXPECT_EQ(ObjectTable::UsesOf(*asset), 2);
        // Moving hands the use of b over to c without counting again. With a cleared, only c is
        // left.
        c = std::move(b);
        a = nullptr;
        EXPECT_EQ(ObjectTable::UsesOf(*asset), 1);
        // Three copies and c make 4 uses, and erasing one leaves 3.
        std::vector<Use<Counted>> list(3, c);
        list.erase(list.begin());
        EXPECT_EQ(ObjectTable::UsesOf(*asset), 3);
    }
    EXPECT_EQ(ObjectTable::UsesOf(*asset), 0);

    // A Use that outlives its asset must not count for the next asset in the same place of the ObjectTable.
    Use<Counted> stale = asset;
    DestroyNow(asset);
    Counted* next = MakeOwned();
    stale = nullptr;
    EXPECT_EQ(ObjectTable::UsesOf(*next), 0);
    DestroyNow(next);
}
