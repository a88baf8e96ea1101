#include "client/scripting/timers/DelayLuaFun.h"
#include "client/ui/panels/EventForward.h"
#include "client/ui/panels/EventPass.h"
#include "engine/controls/Button.h"
#include "engine/ui/BlockingGraphic.h"
#include "engine/ui/Image.h"
#include "tests/ui/panels/ScriptPanel.h"

namespace {

class ClickForwardingTest : public ScriptPanel {
protected:
    ClickForwardingTest() {
        for (const char* name : {"cover", "low", "high"})
            AddControl<Button>(name);
        Run(R"(
            for _, control in ipairs {low, high} do
                control:GetComponent(RectTransform).AnchoredPosition = cover:GetComponent(RectTransform).AnchoredPosition
            end
            bound = panel:GetComponent(VantorFramework.LuaBehaviour)
            bound:AddClick(low, function() hear('low', UITools.IsPassedEvent) end)
            bound:AddClick(high, function() hear('high', UITools.IsPassedEvent) end)
        )");
    }

    // Puts the control `cover` on top of the others, with this component in place of its button.
    template <class T> T* Cover() {
        SceneObject* const cover = SceneObject::Find("cover");
        DestroyNow(cover->GetComponent<Button>());
        cover->SetAsLastSibling();
        return cover->AddComponent<T>();
    }
};

TEST_F(ClickForwardingTest, AForwarderClicksItsTargetOnceAPause) {
    EventForward* const forward = Cover<EventForward>();
    int successes = 0;
    forward->SuccessAction = {forward, [&] {
                                  ++successes;
                                  forward->SuccessAction = {};
                              }};
    Tap("cover");
    EXPECT_EQ(Heard(), "");
    forward->Target = SceneObject::Find("low");
    Tap("cover");
    EXPECT_EQ(Heard(), "sound, low false");
    Tap("cover");  // too early
    EXPECT_EQ(Heard(), "");
    Wait(0.3);
    Tap("cover");
    EXPECT_EQ(Heard(), "sound, low false");
    EXPECT_EQ(successes, 1);
    // Two forwarders that lead to each other.
    EventForward* const back = SceneObject::Find("high")->AddComponent<EventForward>();
    forward->Target = &back->GetSceneObject();
    back->Target = SceneObject::Find("cover");
    Wait(0.3);
    Run("high:GetComponent(Button).Enabled = false");
    Tap("cover");
    EXPECT_EQ(Heard(), "");
    forward->Target = Panel;  // takes no clicks
    Wait(0.3);
    Tap("cover");
    DestroyNow(SceneObject::Find("low"));
    EXPECT_EQ(Heard(), "");
}

TEST_F(ClickForwardingTest, AClickPassesDownToTheFirstElementThatTakesSome) {
    Cover<EventPass>();
    DelayLuaFun::SetNow();
    Tap("cover");
    EXPECT_EQ(Heard(), "sound, high true");
    EXPECT_EQ(Run("return tostring(UITools.IsPassedEvent)"), "false");

    // A click passes through any number of elements with an EventPass.
    for (const char* const name : {"second", "third"}) {
        SceneObject* const other = AddControl(name);
        other->SetParent(SceneObject::Find("cover")->Parent(), false);
        RectTransform::OfOrMake(*other).SetAnchoredPosition(RectTransform::OfOrMake(*SceneObject::Find("cover")).AnchoredPosition());
        other->AddComponent<EventPass>();
    }
    Tap("cover");
    EXPECT_EQ(Heard(), "sound, high true");
    DestroyNow(SceneObject::Find("second"));
    DestroyNow(SceneObject::Find("third"));

    // A click also passes through an element with an EventPass if its image takes no touches, but another graphic on it does.
    for (int i = 0; i < 20; ++i) {
        SceneObject* const other = AddControl("stacked");
        other->SetParent(SceneObject::Find("cover")->Parent(), false);
        RectTransform::OfOrMake(*other).SetAnchoredPosition(RectTransform::OfOrMake(*SceneObject::Find("cover")).AnchoredPosition());
        other->Need<Image>().SetRaycastTarget(false);
        other->AddComponent<BlockingGraphic>();
        other->AddComponent<EventPass>();
    }
    Tap("cover");
    EXPECT_EQ(Heard(), "sound, high true");
    while (SceneObject* const other = SceneObject::Find("stacked"))
        DestroyNow(other);

    // Elements that take no touches let a click through. A child that takes touches, but has no click handler, hands the click back to
    // its parent, where it ends.
    Run("high:GetComponent(Image).RaycastTarget = false");
    SceneObject* const child = AddControl("child");
    child->SetParent(SceneObject::Find("cover"), false);
    RectTransform::OfOrMake(*child).SetAnchoredPosition({0, 0});
    Tap("cover");
    EXPECT_EQ(Heard(), "");
    Run("child:GetComponent(Image).RaycastTarget = false");
    Tap("cover");
    EXPECT_EQ(Heard(), "sound, low true");
}

}  // namespace
