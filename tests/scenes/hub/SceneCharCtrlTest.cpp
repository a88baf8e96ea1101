/*
 * Tests the speech bubbles of SceneCharCtrl through the interface that Lua scripts use. The
 * fixture puts an Isle into the scripts' globals; they add characters with it and give them words
 * for a number of seconds. The tests then count both the BubbleInfo components and the children of
 * the canvas, since a bubble could leave either behind.
 */
#include "client/scenes/hub/SceneCharCtrl.h"

#include "client/actors/BubbleInfo.h"
#include "engine/object/Class.h"
#include "tests/scenes/hub/HubTest.h"

namespace {

// Gives scripts Add and Remove that need just an id and fix the other arguments. s_Class registers
// them on top of SceneCharCtrl's own functions.
class Isle final : public SceneCharCtrl {
public:
    void Add(const std::string& id) { AddDoll("Hero", 100, id, &GetTransform(), DollTypeEnum::Player, true, false, false, {}, nullptr); }
    void Remove(const std::string& id) { RemoveDoll(id, true, true); }

private:
    static const Class<Isle> s_Class;
};
const Class<Isle> Isle::s_Class("Isle", [](Builder<Isle>& c) {
    c.Base<SceneCharCtrl>();
    c.Function("Add", &Isle::Add);
    c.Function("Remove", &Isle::Remove);
});

}  // namespace

class SceneCharCtrlTest : public HubTest {
protected:
    SceneCharCtrlTest() : HubTest(FilesOfBubbles()) { State->Globals().Set("isle", SceneObject::Create("Isle")->AddComponent<Isle>()); }
    static int Bubbles() { return static_cast<int>(SceneObject::FindComponents(Class<BubbleInfo>::Info()).size()); }
};

TEST_F(SceneCharCtrlTest, WhatSomebodySaysGoesAfterItsTime) {
    EXPECT_EQ(Run("return tostring(isle:GetBubbleInfo('7'))"), "nil");
    // pcall returns false and the message, of which select(2, ...) keeps the message.
    EXPECT_THAT(Run("return select(2, pcall(isle.ShowPlayerQuickChat, isle, '7', 'Hello', 1))"), HasSubstr("no character 7"));
    Run("isle:Add('7') isle:ShowPlayerQuickChat('7', 'Hello', 5) bubble = isle:GetBubbleInfo('7')");
    // The offset has to reach a bubble that already exists, whose own y comes out one lower, 2 for
    // 3.
    EXPECT_EQ(Run("isle.BubbleUIOffset = Vector3(0, 3, 0) return isle:GetBubbleInfo('7').UIOffset.y"), "2");
    Loop.Run(40);
    // A time of 0 changes the words but not the time that is running: "you" is still there after
    // 55 frames, 2.75 seconds, and gone 10 frames later.
    Run("isle:ShowPlayerQuickChat('7', 'there', 3) isle:ShowPlayerQuickChat('7', 'you', 0)");
    Loop.Run(55);
    EXPECT_EQ(Run("return isle:GetBubbleInfo('7').TextTitle.Text"), "you");
    EXPECT_EQ(Bubbles(), 1);
    Loop.Run(10);
    EXPECT_EQ(Bubbles(), 0) << "3 seconds after the second call";
    EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().GetTransform().ChildCount(), 0);
    // Without a running time, 0 means that the bubble stays until it is removed.
    Run("isle:RemoveBubbleInfo('7') isle:ShowPlayerQuickChat('7', 'Well', 0)");
    Loop.Run(100);
    EXPECT_EQ(Bubbles(), 1);
    Run("isle:RemoveBubbleInfo('7')");
    EXPECT_EQ(Bubbles(), 0);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SceneCharCtrlTest, WhoComesAgainCanSpeakAgain) {
    for (const char* const end : {"Clear", "ReleaseAll"}) {
        Run("isle:Add('7') isle:ShowPlayerQuickChat('7', 'Hello', 1)");
        FinishLoads();
        Loop.Run(5);
        Run(std::string("isle:") + end + "()");
        Loop.Run(2);
        EXPECT_EQ(Bubbles(), 0);
        EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().GetTransform().ChildCount(), 0);
        Run("isle:Add('7') isle:ShowPlayerQuickChat('7', 'Again', 2)");
        // If the first bubble's timer of one second had survived, it would run out within these
        // 1.5 seconds and take the new bubble away.
        Loop.Run(30);
        EXPECT_EQ(Bubbles(), 1) << "the timer of the first one is gone";
        Loop.Run(20);
        EXPECT_EQ(Bubbles(), 0);
        Run("isle:Clear()");
        Loop.Run(2);
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SceneCharCtrlTest, WhoTakesSomebodysPlaceCanSpeakAtOnce) {
    // Replaces the character once while its model is still loading and once when it is there.
    for (const bool isLoaded : {false, true}) {
        Run("isle:Add('7') isle:ShowPlayerQuickChat('7', 'Hello', 0)");
        if (isLoaded)
            FinishLoads();
        // One script does it all, so no frame runs in which the old bubble could be cleared away
        // first.
        Run("isle:Remove('7') isle:Add('7') isle:ShowPlayerQuickChat('7', 'Again', 0)");
        FinishLoads();
        Loop.Run(5);
        EXPECT_EQ(Run("return isle:GetBubbleInfo('7').TextTitle.Text"), "Again");
        EXPECT_EQ(BubbleInfo::UICanvas_3D_Obj().GetTransform().ChildCount(), 1);
        Run("isle:Clear()");
        Loop.Run(2);
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
