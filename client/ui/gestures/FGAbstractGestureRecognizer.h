#pragma once

#include "client/ui/gestures/FGRect.h"
#include "client/ui/gestures/FGTouch.h"
#include "engine/object/Ref.h"
#include "engine/script/Event.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class SceneObject;
template <class T> class Class;

enum class FGGestureRecognizerState : int {
    Possible = 0,                       // waits for touches
    Began = 1,                          // follows touches that may become the gesture
    FailedOrEnded = 2,                  // becomes Possible at once
    RecognizedAndStillRecognizing = 3,  // raises the event each time it is set
    Recognized = 4,                     // raises the event, and becomes Possible at once
};

// Recognizes one kind of gesture in the touches that Fingrid passes to it in each frame, and calls its listeners.
class FGAbstractGestureRecognizer : public std::enable_shared_from_this<FGAbstractGestureRecognizer> {
public:
    virtual ~FGAbstractGestureRecognizer() = default;

    bool enabled = true;                  // false: ignores all touches, so a gesture that is under way doesn't end
    std::optional<FGRect> boundaryFrame;  // only touches that land in here begin a gesture (FGAnyTouchRecognizer: or slide in)
    std::uint32_t zIndex = 0;             // higher numbers get touches first; from 1 on, a recognizer may keep new ones from the others
    bool MoveIsCheckStationary = false;   // fingers that are held still count as moving

    // Whether the gesture's finger landed on the user interface, and the control that it selected there. If it landed there without
    // selecting a control, isOnVGUI_Obj is an object of the module in front (a part of the interface with its own ray caster). That
    // module is taken to reach into the lower left corner of the screen, so the foremost object there is used, wherever the finger
    // landed. Null if nothing is there, or if the module is excluded: then a scene may use the touch. While the user interface is
    // visible but can't be touched, isOnVGUI and isOnVGUI_Obj keep their last values.
    bool isOnVGUI = false;
    Ref<SceneObject> isOnVGUI_Obj;
    // Excludes a module of the user interface, for all recognizers: the name is that of the object with the module's ray caster.
    void AddExcludeUIModuleList(const std::string& name);

    FGGestureRecognizerState state() const { return m_State; }
    void SetState(FGGestureRecognizerState state);

    // The middle of the fingers that make the gesture, now and when they landed; (0, 0) without any.
    Vector2 touchLocation() const;
    Vector2 startTouchLocation() const;
    float farthestMove() const;  // the farthest that any of these fingers has been from where it landed, in pixels

    int CompareTo(const FGAbstractGestureRecognizer& other) const;  // by zIndex: -1, 0 or 1
    virtual std::string ToString() const;

    // For Fingrid. Removes new touches from the list when this recognizer keeps them for itself.
    void processFrameTouches(FGTouches& touches);
    void resetToPossible();

protected:
    // onTouchesStarted gets all touches of the frame, and returns whether it keeps the new ones for itself. onTouchesMoved and
    // onTouchesFinished get the touches that this recognizer follows, or all with receivesAllTouches, when one of these has moved or
    // lifted. Each of the three functions is called at most once by processFrameTouches.
    virtual bool onTouchesStarted(const FGTouches& touches) { return false; }
    virtual void onTouchesMoved(const FGTouches& touches) {}
    virtual void onTouchesFinished(const FGTouches& touches) {}
    virtual void raiseRecognizedEvent() = 0;

    // Calls a function at the end of the scope, also when an exception ends it: a listener that fails mustn't leave a gesture that
    // never ends.
    template <class F> struct Finally {
        F Do;
        ~Finally() { Do(); }
    };

    bool isTrackingTouch(const std::shared_ptr<FGTouch>& touch) const;
    bool touchInBoundary(const FGTouch& touch) const { return !boundaryFrame || boundaryFrame->contains(touch.position); }
    bool IsNew(const FGTouch& touch) const { return touch.phase == TouchPhase::Began && touchInBoundary(touch); }
    const std::shared_ptr<FGTouch>& FirstNew(const FGTouches& touches) const;  // only call when there is a new touch
    // Follows a touch, unless it does already. If one of several touches is on the user interface, isOnVGUI is true.
    void Track(const std::shared_ptr<FGTouch>& touch);
    // Follows new touches until it has `count` in all. Returns whether it has that many.
    bool TrackNew(const FGTouches& touches, int count = std::numeric_limits<int>::max());
    void ForgetLifted();
    void NoteWhereItLanded(const FGTouch& touch);  // sets isOnVGUI and isOnVGUI_Obj
    std::string ClassName() const;

    bool receivesAllTouches = false;  // also those that it doesn't follow
    FGTouches trackedTouches;

private:
    static const Class<FGAbstractGestureRecognizer> s_Class;

    bool IsMatching(const std::shared_ptr<FGTouch>& touch) const { return receivesAllTouches || isTrackingTouch(touch); }
    void collectMatchingTouches(const FGTouches& touches);

    FGGestureRecognizerState m_State = FGGestureRecognizerState::Possible;
    FGTouches matchedTouches;
};
