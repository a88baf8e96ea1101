#pragma once

#include "engine/frame/Routine.h"
#include "engine/math/Bounds.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <optional>
#include <string>
#include <vector>

class EventForward;
class HollowOutMask;
class RectTransform;
class SceneObject;

// The side of an element on which the arrow stands.
enum class ElementSide : int { Top = 0, RightTop = 1, Right = 2, RightBottom = 3, Bottom = 4, LeftBottom = 5, Left = 6, LeftTop = 7 };

// What a lesson does on the screen: it finds an element, darkens all but that, points at it, and takes the player's click for it. Which one,
// and what comes next, is up to scripts. It stands on a screen that covers the others, as large as they are:
//
//     Controls.Whole "UI_Lesson_Panel" {
//         TutorialHelper {m_hollowMask = "Mask", m_transProxy = "Proxy", m_transBlock = "Block", m_forward = "Proxy", m_arrowParent = "Arrow"},
//         Controls.Whole "Mask" {VantorEngine.UI.HollowOutMask {Color = "#000000a0"}},
//         Object "Block" {RectTransform},
//         Object "Proxy" {RectTransform, BlockingGraphic, EventForward},
//         Object "Arrow" {RectTransform},
//     }
class TutorialHelper final : public Behaviour {
public:
    ScriptFunction FindAction;  // gets what was found; nothing when the time is over
    ScriptFunction AnyClickAction;  // a finger has come and gone, wherever
    ScriptFunction EventAction;  // what ForwardEvent was told has taken a click

    // Looks for a name or path until it is there and active, or only there, and so many seconds longer. A timeout of 0 never ends. All that
    // are still looking look for the latest path.
    void FindGameObject(const std::string& path, float waitTime, float timeout, bool ignoreActive);

    // From now on, the hole is over this element. Fingers may reach through it, or only clicks, by ForwardEvent.
    void SetTarget(RectTransform* target, bool isHollowEvent);
    void ArrowFollow(ElementSide side);  // the arrow stands there, and goes with the target
    void ReleaseFollow();  // no more; the hole stays where it is
    void ForwardEvent(SceneObject* target);  // takes the clicks on the EventForward from now on

    // Copies of these objects where they are, below another one, which keeps them.
    void CoypBatch(const std::optional<std::vector<std::string>>& names, Transform* parent) const;
    void Wait(float seconds, const ScriptFunction& fun);  // nothing comes once this is switched off

    void OnFrame() override;

private:
    static const Class<TutorialHelper> s_Class;

    Routine FindTargetRoutine(float waitTime, float timeout, bool ignoreActive);
    Routine WaitRoutine(float seconds, ScriptFunction fun);

    void RefreshTarget(bool positionOnly);
    void FitToLocalTarget(bool positionOnly);
    void FitToProjectedTarget(bool positionOnly);
    Vector3 GetArrowPosition(ElementSide side) const;
    void OnForwardSuccess();

    std::string m_findPath;
    Ref<RectTransform> m_transProxy;  // over the target; takes clicks for it
    Ref<RectTransform> m_transBlock;  // likewise, for targets among the other screens
    Ref<HollowOutMask> m_hollowMask;
    Ref<EventForward> m_forward;
    Ref<Transform> m_arrowParent;  // a layout may do without an arrow
    Vector2 m_arrowOffset{35, 25};  // from the target's edges

    Ref<RectTransform> m_target;
    bool m_sameRoot = false;  // else the scene's camera sees the target
    ElementSide m_arrowSide = ElementSide::Top;
    bool m_following = false;
    bool m_clickPressed = false;
};
