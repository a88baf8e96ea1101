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
    Began = 1,                          // has taken some and still decides
    FailedOrEnded = 2,                  // becomes Possible at once
    RecognizedAndStillRecognizing = 3,  // each entry is told
    Recognized = 4,                     // is told, and becomes Possible at once
};

// Finds one kind of gesture among the touches that Fingrid shows it, and tells its listeners while it does.
class FGAbstractGestureRecognizer : public std::enable_shared_from_this<FGAbstractGestureRecognizer> {
public:
    virtual ~FGAbstractGestureRecognizer() = default;

    bool enabled = true;                  // ignores all touches otherwise, and stays as it is
    std::optional<FGRect> boundaryFrame;  // only touches that land in here begin a gesture
    std::uint32_t zIndex = 0;             // from 1 on it may keep new touches from those below it
    bool MoveIsCheckStationary = false;   // fingers that are held still count as moving

    // Whether the gesture's finger landed on the user interface, and what it touched there: nothing, when that belongs to an
    // excluded module, so that the scene may have the touch. Screens that are seen and hear nothing leave what held before.
    bool isOnVGUI = false;
    Ref<SceneObject> isOnVGUI_Obj;
    // For all recognizers. A module is the object that carries the ray caster.
    void AddExcludeUIModuleList(const std::string& name);

    FGGestureRecognizerState state() const { return m_State; }
    void SetState(FGGestureRecognizerState state);

    // The middle of the fingers that make the gesture, now and when they landed; (0, 0) without any.
    Vector2 touchLocation() const;
    Vector2 startTouchLocation() const;
    float farthestMove() const;  // how many pixels any of them has been from where it landed

    int CompareTo(const FGAbstractGestureRecognizer& other) const;  // by zIndex: -1, 0 or 1
    virtual std::string ToString() const;

    // Fingrid's part. Takes new touches out of the list when it keeps them for itself.
    void processFrameTouches(FGTouches& touches);
    void resetToPossible();

protected:
    // The first gets all touches of the frame, and says whether it keeps new ones; the others get those that it follows, when one
    // of these has moved or lifted. Each is called at most once a frame.
    virtual bool onTouchesStarted(const FGTouches& touches) { return false; }
    virtual void onTouchesMoved(const FGTouches& touches) {}
    virtual void onTouchesFinished(const FGTouches& touches) {}
    virtual void raiseRecognizedEvent() = 0;

    // Does it when the scope ends, also with an error: one in a listener mustn't leave a gesture that never ends.
    template <class F> struct Finally {
        F Do;
        ~Finally() { Do(); }
    };

    bool isTrackingTouch(const std::shared_ptr<FGTouch>& touch) const;
    bool touchInBoundary(const FGTouch& touch) const { return !boundaryFrame || boundaryFrame->contains(touch.position); }
    bool IsNew(const FGTouch& touch) const { return touch.phase == TouchPhase::Began && touchInBoundary(touch); }
    const std::shared_ptr<FGTouch>& FirstNew(const FGTouches& touches) const;  // of a frame in which one begins
    void Track(const std::shared_ptr<FGTouch>& touch);  // once, however often. Of several, one on the interface counts for all
    bool TrackNew(const FGTouches& touches, int count = std::numeric_limits<int>::max());  // until it follows so many; true when it does
    void ForgetLifted();
    void NoteWhereItLanded(const FGTouch& touch);  // on the user interface or not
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
