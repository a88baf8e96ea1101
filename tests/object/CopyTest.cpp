/*
 * Builds trees with SceneBuilder and checks what SceneObject::Copy makes of them: the fields and
 * references in the copy, its place, its hooks, and what remains when reading fails or copies copy
 * themselves. Most tests start from BuildTemplate and change the result before copying it. The
 * texts of HookRecorder then show which hooks ran and in which order, and an empty text shows that
 * none did.
 */
#include "engine/object/Class.h"
#include "engine/object/SceneBuilder.h"
#include "tests/object/HookRecorder.h"

#include <stdexcept>

namespace {

using CopyTest = ObjectTest;

// A record in a list of Linked, not a component. Filled is not described below, so it isn't copied
// and counts only the calls of AfterRead on this one value.
struct Slot {
    Ref<SceneObject> Target;
    int Filled = 0;
    void AfterRead() { ++Filled; }

private:
    static const Class<Slot> s_Class;
};

// Holds references in each place where a copy has to redirect them: a plain field, a list with a
// gap, and a record in a list. Outside is for an object that is not in the template.
class Linked : public HookRecorder {
public:
    Ref<Linked> Other;
    std::vector<Ref<Transform>> Places;
    std::vector<Slot> Slots;
    Ref<SceneObject> Outside;
    std::string Text = "default";
    // Left out of the description, so a copy must show the 7 from here, whatever the template
    // holds.
    int NotStored = 7;
    // Runs once the fields are read. The text "bad" lets a test make a copy fail at that point.
    void CheckText() {
        if (Text == "bad")
            throw std::runtime_error("bad text");
    }

private:
    static const Class<Linked> s_Class;
};

const Class<Slot> Slot::s_Class("Slot", [](Builder<Slot>& c) {
    c.Saved("Target", &Slot::Target);
    c.AfterRead<&Slot::AfterRead>();
});
const Class<Linked> Linked::s_Class("Linked", [](Builder<Linked>& c) {
    c.Base<HookRecorder>();
    c.Saved("Other", &Linked::Other);
    c.Saved("Places", &Linked::Places);
    c.Saved("Slots", &Linked::Slots);
    c.Saved("Outside", &Linked::Outside);
    c.Saved("Text", &Linked::Text);
    c.AfterRead<&Linked::CheckText>();
});

// Each copy makes two more copies of its own object in its first hook, so without a limit in Copy
// this would never end. Made is not reset and counts over all calls.
class Copier final : public Component {
public:
    static inline int Made = 0;
    void OnCreated() override {
        ++Made;
        for (int i = 0; i < 2; ++i)
            SceneObject::Copy(&GetSceneObject());
    }

private:
    static const Class<Copier> s_Class;
};
const Class<Copier> Copier::s_Class("Copier", [](Builder<Copier>& c) { c.Base<Component>(); });

// Makes a template "door" with a child "lock" and an inactive child "hidden". The door and the lock have a component each, which refer to
// each other.
SceneObject* BuildTemplate() {
    SceneBuilder builder;
    SceneObject* door = builder.AddObject("door");
    SceneObject* lock = builder.AddObject("lock", door);
    auto* outer = static_cast<Linked*>(builder.AddComponent(*door, Class<Linked>::Info()));
    auto* inner = static_cast<Linked*>(builder.AddComponent(*lock, Class<Linked>::Info()));
    // Both components must exist before either can refer to the other, so the references are set
    // last.
    outer->Other = inner;
    inner->Other = outer;
    // The null in the middle shows whether an empty reference keeps its place in the list.
    outer->Places = {&lock->GetTransform(), nullptr, &door->GetTransform()};
    outer->Slots.resize(1);
    outer->Slots[0].Target = lock;
    // Differs from the default 7, so a copy that took this value over would be noticed.
    outer->NotStored = 8;
    door->GetTransform().SetLocalPosition({1, 2, 3});
    door->GetTransform().SetLocalScale({2, 2, 2});
    door->SetTag("Door");
    door->SetLayer(5);
    builder.AddObject("hidden", door)->SetActive(false);
    return builder.Finish();
}

}  // namespace

TEST_F(CopyTest, ATemplateIsCopiedWithEverythingInIt) {
    SceneObject* door = BuildTemplate();
    EXPECT_EQ(HookRecorder::Take(), "") << "a template gets no hooks";
    EXPECT_EQ(SceneObject::Find("door"), nullptr);
    SceneObject* world = Make("world");
    // This object is in the scene and not below the door, so the copy must refer to this very
    // object.
    door->GetComponent<Linked>()->Outside = world;
    door->GetComponent<Linked>()->Text = "stored";
    // Only the top of the copy gets "(Clone)" after its name. The lock below keeps its own, as the
    // expected hooks show.
    HookRecorder::Actions["door(Clone) created"] = [](HookRecorder& self) {
        EXPECT_EQ(static_cast<Linked&>(self).Text, "stored") << "fields come before hooks";
    };

    SceneObject* copy = SceneObject::Copy(door);
    EXPECT_EQ(HookRecorder::Take(), "door(Clone) created, lock created, door(Clone) enabled, lock enabled");
    EXPECT_EQ(copy->GetScene(), Scenes::Active());
    EXPECT_EQ(Scenes::Active()->Roots().back(), copy);
    EXPECT_EQ(copy->Tag(), "Door");
    EXPECT_EQ(copy->Layer(), 5);
    EXPECT_TRUE(Exactly(copy->GetTransform().Position(), {1, 2, 3}));
    EXPECT_FALSE(copy->FindChild("hidden")->IsActive());

    Linked& outer = *copy->GetComponent<Linked>();
    Linked& inner = *copy->Child(0)->GetComponent<Linked>();
    EXPECT_EQ(outer.Other.Get(), &inner);
    EXPECT_EQ(inner.Other.Get(), &outer);
    // References to parts of the template lead to the matching parts of the copy, in the same
    // order.
    EXPECT_THAT(outer.Places, testing::ElementsAre(&inner.GetTransform(), nullptr, &copy->GetTransform()));
    EXPECT_EQ(outer.Slots[0].Target.Get(), copy->Child(0));
    EXPECT_EQ(outer.Slots[0].Filled, 1) << "hooks of records run";
    EXPECT_EQ(outer.Outside.Get(), world) << "what lies outside is not copied";
    EXPECT_EQ(outer.NotStored, 7);
}

TEST_F(CopyTest, ACopyStandsWhereItIsAskedFor) {
    SceneObject* door = BuildTemplate();
    // An inactive template gives inactive copies, so their hooks wait and the noted text stays
    // empty.
    door->SetActive(false);
    SceneObject* parent = Make("parent");
    parent->GetTransform().SetPosition({10, 0, 0});
    Make("child", parent);

    // With only a parent given, the template's local position (1, 2, 3) is kept. Below a parent at
    // (10, 0, 0) that is (11, 2, 3) in the world.
    SceneObject* below = SceneObject::Copy(door, &parent->GetTransform());
    EXPECT_EQ(parent->Child(1), below);
    EXPECT_FALSE(below->IsActive()) << "the template's own flag";
    EXPECT_EQ(HookRecorder::Take(), "");
    EXPECT_EQ(below->GetTransform().Position(), Vector3(11, 2, 3)) << "placed in its parent as the template is";

    const Quaternion turned = Quaternion::Euler(0, 90, 0);
    // A given position and rotation hold in the world, with or without a parent: below the parent
    // at x = 10 the copy still stands at x = 5. The local scale remains the template's.
    for (Transform* at : {static_cast<Transform*>(nullptr), &parent->GetTransform()}) {
        SceneObject* placed = SceneObject::Copy(door, {5, 6, 7}, turned, at);
        EXPECT_EQ(placed->GetTransform().Parent(), at);
        EXPECT_EQ(placed->GetTransform().Position(), Vector3(5, 6, 7));
        EXPECT_EQ(placed->GetTransform().Rotation(), turned);
        EXPECT_EQ(placed->GetTransform().LocalScale(), Vector3(2, 2, 2));
    }
    EXPECT_EQ(SceneObject::Copy(nullptr), nullptr);
}

TEST_F(CopyTest, WhatCanNotBeReadLeavesNothingBehind) {
    SceneObject* door = BuildTemplate();
    door->GetComponent<Linked>()->Text = "bad";
    // Compared after the failure, so a half-made copy left among the roots would show. The hooks
    // must not have begun either.
    const auto roots = Scenes::Active()->Roots();
    EXPECT_THROW(SceneObject::Copy(door), std::runtime_error);
    EXPECT_EQ(Scenes::Active()->Roots(), roots);
    EXPECT_EQ(HookRecorder::Take(), "");
}

TEST_F(CopyTest, CopiesThatCopyThemselvesComeToAnEnd) {
    SceneBuilder builder;
    builder.AddComponent(*builder.AddObject("cell"), Class<Copier>::Info());
    const SceneObject* const cell = builder.Finish();
    // One call from outside leads to 100 first hooks, nested copies included. The second round
    // reaches 200, so the limit starts afresh with each outer call and isn't used up for good.
    for (int made = 100; made <= 200; made += 100) {
        EXPECT_TRUE(SceneObject::Copy(cell));
        EXPECT_EQ(Copier::Made, made);
    }
}

TEST_F(CopyTest, DestroyingATemplateRunsNoHooks) {
    SceneObject* door = BuildTemplate();
    Ref<Linked> inner = door->Child(0)->GetComponent<Linked>();
    // This only marks the door. The pass below removes it, and the reference to the lock's
    // component then reads as empty.
    Destroy(door);
    Passes::RemoveDestroyed();
    EXPECT_FALSE(inner);
    EXPECT_EQ(HookRecorder::Take(), "");
}
