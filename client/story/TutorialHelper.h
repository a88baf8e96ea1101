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

// The side of an element on which the arrow of a TutorialHelper stands.
enum class ElementSide : int { Top = 0, RightTop = 1, Right = 2, RightBottom = 3, Bottom = 4, LeftBottom = 5, Left = 6, LeftTop = 7 };

// Shows a lesson of the tutorial: finds an element of a screen, darkens all but the element, points at it, and passes the player's clicks
// on to it. Scripts decide which element, and what comes next. Belongs on a screen that covers the others and is as large as they are:
//
//     local Controls = require "parts/Controls"  -- Controls.Whole makes an element that is as large as its parent
//
//     return Controls.Whole "UI_Lesson_Panel" {
//         TutorialHelper {
//             m_hollowMask = "Mask", m_transProxy = "Proxy", m_transBlock = "Block", m_forward = "Proxy", m_arrowParent = "Arrow",
//         },
//         Controls.Whole "Mask" {VantorEngine.UI.HollowOutMask {Color = "#000000a0"}},
//         Object "Block" {RectTransform},
//         Object "Proxy" {RectTransform, BlockingGraphic, EventForward},
//         Object "Arrow" {RectTransform},
//     }
class TutorialHelper final : public Behaviour {
public:
    ScriptFunction FindAction;  // gets the object that FindGameObject has found; nothing after the timeout
    ScriptFunction AnyClickAction;  // called after each touch, wherever it was
    ScriptFunction EventAction;  // called after the first click that was passed on to the target of ForwardEvent

    // Looks for an object by name or path until it is active, or with ignoreActive until it exists, and calls FindAction waitTime
    // seconds later. After at least timeout seconds, calls FindAction without an object; a timeout of 0 never ends. Earlier calls
    // that have found nothing yet look for the latest path, too. Set FindAction first: without it, this call is ignored.
    void FindGameObject(const std::string& path, float waitTime, float timeout, bool ignoreActive);

    // Lays the hole over this element, and moves it along with the element: once a second, or after ArrowFollow in each frame. With
    // isHollowEvent, touches reach through the hole, unless m_transProxy has a graphic that catches them. If isHollowEvent is false,
    // the element only gets the clicks that ForwardEvent passes on.
    void SetTarget(RectTransform* target, bool isHollowEvent);
    void ArrowFollow(ElementSide side);  // puts the arrow on this side of the target, and keeps it there
    void ReleaseFollow();  // puts the arrow back and lets go of the target; the hole stays where it is
    // From now on, this object gets the clicks on the EventForward. It has to take clicks itself: a button, not the label on it.
    void ForwardEvent(SceneObject* target);

    // Copies the objects with these names into the parent, at the same places.
    void CoypBatch(const std::optional<std::vector<std::string>>& names, Transform* parent) const;
    void Wait(float seconds, const ScriptFunction& fun);  // calls the function later, unless this object becomes inactive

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
    Ref<RectTransform> m_transProxy;  // lies over the target; the mask has its hole there
    Ref<RectTransform> m_transBlock;  // lies over the target if that is part of a screen
    Ref<HollowOutMask> m_hollowMask;  // darkens all but the target
    Ref<EventForward> m_forward;      // passes clicks on to the target
    Ref<Transform> m_arrowParent;     // the arrow, which may be missing
    Vector2 m_arrowOffset{35, 25};    // the arrow's distance from the target's edges

    Ref<RectTransform> m_target;
    bool m_sameRoot = false;  // the target is part of a screen, not of the scene
    ElementSide m_arrowSide = ElementSide::Top;
    bool m_following = false;
    bool m_clickPressed = false;
};
