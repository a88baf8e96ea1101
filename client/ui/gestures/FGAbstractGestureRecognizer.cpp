/*
 * Sorts the touches of a frame by phase and passes them to the handlers for started, moved and
 * finished touches, which derived recognizers override. SetState raises the event and, once a
 * gesture is over, returns to Possible and forgets the followed touches. The list of touches is
 * shared: a recognizer that keeps new touches for itself removes them from it in
 * processFrameTouches. Exceptions from handlers are logged there and don't stop the remaining
 * touches.
 */
#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

#include "engine/base/Format.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <iterator>
#include <typeinfo>
#include <utility>

namespace {

using enum FGGestureRecognizerState;

// Without touches the sum is (0, 0), and is returned before it could be divided by 0.
Vector2 MiddleOf(const FGTouches& touches, Vector2 FGTouch::* place) {
    Vector2 sum;
    for (const auto& touch : touches)
        sum += (*touch).*place;
    return touches.empty() ? sum : sum / static_cast<float>(touches.size());
}

bool IsLifted(const std::shared_ptr<FGTouch>& touch) { return touch->phase == TouchPhase::Ended; }

// Logs exceptions of listeners, which may be scripts, and goes on: else the recognizer could miss fingers that lift in the same frame.
void Call(const FGAbstractGestureRecognizer& recognizer, const auto& handler) {
    try {
        handler();
    } catch (const std::exception& error) {
        LogException(error, "in " + recognizer.ToString());
    }
}

}  // namespace

// --- The gesture ---

void FGAbstractGestureRecognizer::SetState(FGGestureRecognizerState state) {
    // Set before the event, so that listeners see the new state. The reset comes after the event,
    // so they can still read the gesture's touches. If a listener ends the gesture itself, the
    // inner call has already reset the state to Possible, and the outer one finds nothing left to
    // do.
    m_State = state;
    // Checks m_State and not the parameter: a listener may have set another state.
    const Finally end{[this] {
        if (m_State == Recognized || m_State == FailedOrEnded)
            resetToPossible();
    }};
    if (state == RecognizedAndStillRecognizing || state == Recognized)
        raiseRecognizedEvent();
}

// Sets the state directly and not with SetState, so no event is raised.
void FGAbstractGestureRecognizer::resetToPossible() {
    m_State = Possible;
    trackedTouches.clear();
}

Vector2 FGAbstractGestureRecognizer::touchLocation() const { return MiddleOf(trackedTouches, &FGTouch::position); }
Vector2 FGAbstractGestureRecognizer::startTouchLocation() const { return MiddleOf(trackedTouches, &FGTouch::startPosition); }

float FGAbstractGestureRecognizer::farthestMove() const {
    float farthest = 0;
    for (const auto& touch : trackedTouches)
        farthest = std::max(farthest, touch->farthestMove);
    return farthest;
}

// zIndex is unsigned, so a difference could wrap around; hence the comparisons. The second one
// yields 0 or 1.
int FGAbstractGestureRecognizer::CompareTo(const FGAbstractGestureRecognizer& other) const {
    return zIndex < other.zIndex ? -1 : zIndex > other.zIndex;
}

std::string FGAbstractGestureRecognizer::ToString() const {
    return Format("[{0}] state: {1}, location: {2}, zIndex: {3}", ClassName(), m_State, touchLocation(), zIndex);
}

// Looks up the class of the actual object, so a derived recognizer gets its own name; the name is
// empty if no class is found.
std::string FGAbstractGestureRecognizer::ClassName() const {
    const ClassInfo* const info = ClassInfo::Find(typeid(*this));
    return info ? info->Name : "";
}

// --- Touches ---

void FGAbstractGestureRecognizer::processFrameTouches(FGTouches& touches) {
    // A disabled recognizer keeps its state and its followed touches. The other two states are
    // only met here while SetState is still at work, since it resets them at its end.
    if (!enabled || m_State == Recognized || m_State == FailedOrEnded)
        return;
    bool beganSentThisFrame = false, movedSentThisFrame = false, endedSentThisFrame = false;
    // The flag is set before the handler runs, so a handler that throws isn't called again in this
    // frame. The touches are collected just before the call, because an earlier handler may have
    // changed which ones are followed.
    const auto send = [&](bool& isSent, void (FGAbstractGestureRecognizer::*handler)(const FGTouches&)) {
        if (std::exchange(isSent, true))
            return;
        collectMatchingTouches(touches);
        Call(*this, [&] { (this->*handler)(matchedTouches); });
    };
    // A finger may land in the frame in which the last followed one lifts: then the old gesture ends before a new one begins.
    if (std::ranges::any_of(touches, [this](const auto& touch) { return isTrackingTouch(touch); }) &&
        std::ranges::all_of(trackedTouches, IsLifted))
        send(endedSentThisFrame, &FGAbstractGestureRecognizer::onTouchesFinished);
    // Goes backwards, and the index is lowered below when touches are removed, so no remaining
    // touch is skipped or visited twice.
    for (std::size_t i = touches.size(); i-- > 0;) {
        const std::shared_ptr<FGTouch> touch = touches[i];
        switch (touch->phase) {
        case TouchPhase::Stationary:
            if (!MoveIsCheckStationary)
                break;
            [[fallthrough]];
        case TouchPhase::Moved:
            if (IsMatching(touch))
                send(movedSentThisFrame, &FGAbstractGestureRecognizer::onTouchesMoved);
            break;
        case TouchPhase::Ended:
        case TouchPhase::Canceled:
            if (IsMatching(touch))
                send(endedSentThisFrame, &FGAbstractGestureRecognizer::onTouchesFinished);
            break;
        case TouchPhase::Began:
            // One call covers all new touches, as the handler gets the whole list. A touch outside
            // the boundary doesn't use up that call.
            if (beganSentThisFrame || !touchInBoundary(*touch))
                break;
            beganSentThisFrame = true;
            bool isTaken = false;
            Call(*this, [&] { isTaken = onTouchesStarted(touches); });
            // With a zIndex of 0, the new touches stay in the list for others even if the handler
            // took them.
            if (isTaken && zIndex != 0) {
                const auto isNew = [](const auto& each) { return each->phase == TouchPhase::Began; };
                const auto place = touches.begin() + static_cast<std::ptrdiff_t>(i);
                // Has to be counted before the removal. With new, moved, new and i = 2, one new
                // touch lies before i, so i becomes 1; the list shrinks to the moved touch, which
                // the loop visits next at 0. All new touches are removed, including those outside
                // the boundary.
                i -= static_cast<std::size_t>(std::count_if(touches.begin(), place, isNew));
                std::erase_if(touches, isNew);
            }
            break;
        }
    }
}

// Fills a list of its own, so a handler can change trackedTouches while it goes through the
// touches it was given.
void FGAbstractGestureRecognizer::collectMatchingTouches(const FGTouches& touches) {
    matchedTouches.clear();
    std::ranges::copy_if(touches, std::back_inserter(matchedTouches), [this](const auto& touch) { return IsMatching(touch); });
}

// Compares pointers, so a finger is only recognized again if it keeps the same FGTouch object from
// frame to frame.
bool FGAbstractGestureRecognizer::isTrackingTouch(const std::shared_ptr<FGTouch>& touch) const {
    return std::ranges::find(trackedTouches, touch) != trackedTouches.end();
}

const std::shared_ptr<FGTouch>& FGAbstractGestureRecognizer::FirstNew(const FGTouches& touches) const {
    return *std::ranges::find_if(touches, [this](const auto& touch) { return IsNew(*touch); });
}

void FGAbstractGestureRecognizer::Track(const std::shared_ptr<FGTouch>& touch) {
    if (isTrackingTouch(touch))
        return;
    // The first touch sets the values in either case, later ones only if they are on the user
    // interface, so they can't turn true back into false. This has to come before the touch is
    // added, since an empty list marks the first one.
    if (trackedTouches.empty() || touch->isOnVGUI.value_or(false))
        NoteWhereItLanded(*touch);
    trackedTouches.push_back(touch);
}

// With one finger followed, a count of 2 and two new touches, only the first of these is added,
// and the result is true.
bool FGAbstractGestureRecognizer::TrackNew(const FGTouches& touches, int count) {
    for (const auto& touch : touches)
        if (IsNew(*touch) && std::ssize(trackedTouches) < count)
            Track(touch);
    return std::ssize(trackedTouches) == count;
}

void FGAbstractGestureRecognizer::ForgetLifted() { std::erase_if(trackedTouches, IsLifted); }

// --- The user interface ---

void FGAbstractGestureRecognizer::AddExcludeUIModuleList(const std::string& name) {
    // The search keeps each name in the shared list only once, however often it is added.
    if (std::ranges::find(FGTouch::excludedUIModuleNames, name) == FGTouch::excludedUIModuleNames.end())
        FGTouch::excludedUIModuleNames.push_back(name);
}

void FGAbstractGestureRecognizer::NoteWhereItLanded(const FGTouch& touch) {
    if (!touch.isOnVGUI)
        return;
    isOnVGUI = *touch.isOnVGUI;
    isOnVGUI_Obj = touch.isOnVGUI_Obj;
}

static const Class<FGGestureRecognizerState> s_State("FGGestureRecognizerState");

const Class<FGAbstractGestureRecognizer> FGAbstractGestureRecognizer::s_Class("FGAbstractGestureRecognizer",
                                                                              [](Builder<FGAbstractGestureRecognizer>&) {});
