#include "client/ui/gestures/FGAbstractGestureRecognizer.h"

#include "client/ui/UITools.h"
#include "engine/base/Format.h"
#include "engine/events/EventSystem.h"
#include "engine/events/RayCaster.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <typeinfo>

namespace {

using enum FGGestureRecognizerState;

Vector2 MiddleOf(const FGTouches& touches, Vector2 FGTouch::* place) {
    Vector2 sum;
    for (const auto& touch : touches)
        sum += (*touch).*place;
    return touches.empty() ? sum : sum / static_cast<float>(touches.size());
}

// What goes wrong in a listener, a script's perhaps, ends no more than that call: or the gesture might miss that its fingers
// lift in the same frame.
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
    m_State = state;
    // A listener may have set another one.
    const Finally end{[this] {
        if (m_State == Recognized || m_State == FailedOrEnded)
            resetToPossible();
    }};
    if (state == RecognizedAndStillRecognizing || state == Recognized)
        raiseRecognizedEvent();
}

void FGAbstractGestureRecognizer::resetToPossible() {
    m_State = Possible;
    trackedTouches.clear();
}

Vector2 FGAbstractGestureRecognizer::touchLocation() const { return MiddleOf(trackedTouches, &FGTouch::position); }
Vector2 FGAbstractGestureRecognizer::startTouchLocation() const { return MiddleOf(trackedTouches, &FGTouch::startPosition); }

int FGAbstractGestureRecognizer::CompareTo(const FGAbstractGestureRecognizer& other) const {
    return zIndex < other.zIndex ? -1 : zIndex > other.zIndex;
}

std::string FGAbstractGestureRecognizer::ToString() const {
    return Format("[{0}] state: {1}, location: {2}, zIndex: {3}", ClassName(), m_State, touchLocation(), zIndex);
}

std::string FGAbstractGestureRecognizer::ClassName() const {
    const ClassInfo* const info = ClassInfo::Find(typeid(*this));
    return info ? info->Name : "";
}

// --- Touches ---

void FGAbstractGestureRecognizer::processFrameTouches(FGTouches& touches) {
    if (!enabled || m_State == Recognized || m_State == FailedOrEnded)
        return;
    bool beganSentThisFrame = false, movedSentThisFrame = false, endedSentThisFrame = false;
    for (std::size_t i = touches.size(); i-- > 0;) {
        const std::shared_ptr<FGTouch> touch = touches[i];
        switch (touch->phase) {
        case TouchPhase::Stationary:
            if (!MoveIsCheckStationary)
                break;
            [[fallthrough]];
        case TouchPhase::Moved:
            if (!movedSentThisFrame && collectMatchingTouches(touches)) {
                movedSentThisFrame = true;
                Call(*this, [this] { onTouchesMoved(matchedTouches); });
            }
            break;
        case TouchPhase::Ended:
        case TouchPhase::Canceled:
            if (!endedSentThisFrame && collectMatchingTouches(touches)) {
                endedSentThisFrame = true;
                Call(*this, [this] { onTouchesFinished(matchedTouches); });
            }
            break;
        case TouchPhase::Began:
            if (beganSentThisFrame || !touchInBoundary(*touch))
                break;
            beganSentThisFrame = true;
            checkTouchOverUI();
            bool isTaken = false;
            Call(*this, [&] { isTaken = onTouchesStarted(touches); });
            if (isTaken && zIndex != 0) {
                const auto isNew = [](const auto& each) { return each->phase == TouchPhase::Began; };
                const auto place = touches.begin() + static_cast<std::ptrdiff_t>(i);
                i -= static_cast<std::size_t>(std::count_if(touches.begin(), place, isNew));
                std::erase_if(touches, isNew);
            }
            break;
        }
    }
}

bool FGAbstractGestureRecognizer::collectMatchingTouches(const FGTouches& touches) {
    matchedTouches.clear();
    std::ranges::copy_if(
        touches, std::back_inserter(matchedTouches), [this](const auto& touch) { return receivesAllTouches || isTrackingTouch(touch); });
    return !matchedTouches.empty();
}

bool FGAbstractGestureRecognizer::isTrackingTouch(const std::shared_ptr<FGTouch>& touch) const {
    return std::ranges::find(trackedTouches, touch) != trackedTouches.end();
}

void FGAbstractGestureRecognizer::Track(const std::shared_ptr<FGTouch>& touch) {
    if (!isTrackingTouch(touch))
        trackedTouches.push_back(touch);
}

bool FGAbstractGestureRecognizer::TrackNew(const FGTouches& touches, int count) {
    for (const auto& touch : touches)
        if (touch->phase == TouchPhase::Began && touchInBoundary(*touch) && std::ssize(trackedTouches) < count)
            Track(touch);
    return std::ssize(trackedTouches) == count;
}

void FGAbstractGestureRecognizer::ForgetLifted() {
    std::erase_if(trackedTouches, [](const auto& touch) { return touch->phase == TouchPhase::Ended; });
}

// --- The user interface ---

void FGAbstractGestureRecognizer::AddExcludeUIModuleList(const std::string& name) {
    if (std::ranges::find(excludedUIModuleNames, name) == excludedUIModuleNames.end())
        excludedUIModuleNames.push_back(name);
}

void FGAbstractGestureRecognizer::checkTouchOverUI() {
    const EventSystem* const events = EventSystem::Current();
    // Screens that are seen and hear nothing: what holds since the last touch keeps the scene behind them from being tapped, too.
    if (!events && !UITools::IsAllUIHidden())
        return;
    const auto isOverElement = [this, events](const Touch& touch) {
        return (!boundaryFrame || boundaryFrame->contains(touch.Position)) && events->IsPointerOverElement(touch.FingerId);
    };
    isOnVGUI = events && std::ranges::any_of(Input::Touches(), isOverElement);
    isOnVGUI_Obj = isOnVGUI ? events->Selected() : nullptr;
    if (!isOnVGUI || isOnVGUI_Obj)
        return;
    // A touch that selected nothing belongs to the module in front, wherever it landed: the one that reaches into the lower
    // left corner of the screen.
    const PointerHit front = RayCaster::CastFirst({0, 0});
    if (front.Object && std::ranges::find(excludedUIModuleNames, front.Caster->Name()) == excludedUIModuleNames.end())
        isOnVGUI_Obj = front.Object;
}

static const Class<FGGestureRecognizerState> s_State("FGGestureRecognizerState");

const Class<FGAbstractGestureRecognizer> FGAbstractGestureRecognizer::s_Class("FGAbstractGestureRecognizer",
                                                                              [](Builder<FGAbstractGestureRecognizer>&) {});
