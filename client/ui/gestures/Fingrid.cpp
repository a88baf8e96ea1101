/*
 * Collects the touches of each frame into lasting records, one per finger number, and shows them
 * to the gesture recognizers in order of their zIndex. OnFrame or updateTouches starts this;
 * movements of lifting fingers are shown first, then the frame's touches as they are. The
 * recognizers are held by weak pointers, so whoever adds one has to keep it alive. The rest
 * converts between pixels, centimetres, design sizes and world units.
 */
#include "client/ui/gestures/Fingrid.h"

#include "client/ui/gestures/FGAbstractGestureRecognizer.h"
#include "engine/base/Format.h"
#include "engine/base/Restore.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <utility>

// --- The one instance ---

Fingrid& Fingrid::instance() {
    if (s_Instance)
        return *s_Instance;
    Fingrid* found = SceneObject::FindComponent<Fingrid>();
    if (!found) {
        found = SceneObject::Create("Fingrid")->AddComponent<Fingrid>();
        found->GetSceneObject().KeepAcrossLoads();
    }
    s_Instance = found;
    found->Prepare();
    return *found;
}

void Fingrid::Prepare() {
    const Camera* camera = Camera::Main();
    if (const auto all = Camera::All(); !camera && !all.empty())
        camera = all.front();
    if (camera && camera->IsOrthographic())
        setupPixelsToVantorUnitsMultiplierWithCamera(*camera);
    else if (camera)
        m_PixelsToVantorUnitsMultiplier = {1, 1};
    ComputeRuntimeScale();
}

void Fingrid::OnCreated() {
    constexpr int MostFingers = 100;
    // The place in touchCache is the finger number, and the size fixed here is the limit against
    // which CollectTouches checks each number.
    for (int i = 0; i < std::min(maxTouchesToProcess, MostFingers); ++i)
        touchCache.push_back(std::make_shared<FGTouch>(i));
}

void Fingrid::OnAppQuit() {
    // Cleared first, so that a later removeGestureRecognizer or updateTouches returns quietly.
    // Calling instance() again would look for a Fingrid or make a new one.
    s_Instance = nullptr;
    Destroy(&GetSceneObject());
}

// --- Sizes ---

void Fingrid::SetDesignTimeResolution(Vector2 resolution) {
    m_DesignTimeResolution = resolution;
    ComputeRuntimeScale();
}

void Fingrid::ComputeRuntimeScale() {
    if (!autoScaleRectsAndDistances) {
        m_RuntimeScaleModifier = {1, 1};
        m_RuntimeDistanceModifier = 1;
        return;
    }
    // A design size of 320 x 180 on a screen of 1280 x 900 gives a scale of (4, 5). Distances have
    // no axis, so they use the mean, 4.5.
    m_RuntimeScaleModifier = {
        static_cast<float>(Screen::Width()) / m_DesignTimeResolution.x, static_cast<float>(Screen::Height()) / m_DesignTimeResolution.y};
    m_RuntimeDistanceModifier = (m_RuntimeScaleModifier.x + m_RuntimeScaleModifier.y) * 0.5f;
}

float Fingrid::ScreenPixelsPerCm() {
    constexpr float CmPerInch = 2.54f, UsualDpi = 160;
    const float dpi = Screen::Dpi();
    // A density of 0 counts as 160 dpi, which makes about 63 pixels per centimetre. Otherwise
    // every limit given in centimetres would shrink to 0 pixels.
    return (dpi == 0 ? UsualDpi : dpi) / CmPerInch;
}

void Fingrid::setupPixelsToVantorUnitsMultiplierWithCamera(const Camera& camera) {
    if (!camera.IsOrthographic()) {
        Log::Error("Attempting to setup vantor pixel-to-units modifier with a non-orthographic camera");
        return;
    }
    // The orthographic size is half the height of the view. With size 5 and a screen of 1920 x
    // 1080, 10 units are spread over 1080 pixels, about 0.0093 units each.
    const float height = camera.OrthographicSize() * 2;
    m_PixelsToVantorUnitsMultiplier = {
        height * camera.Aspect() / static_cast<float>(Screen::Width()), height / static_cast<float>(Screen::Height())};
}

// --- Recognizers ---

namespace {

constexpr auto Locked = [](const std::weak_ptr<FGAbstractGestureRecognizer>& each) { return each.lock(); };

}  // namespace

void Fingrid::addGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer) {
    Recognizers& all = instance().gestureRecognizers;
    all.push_back(recognizer);
    // The sort is stable, so equal zIndexes keep the order in which they were added: a 5 added to
    // 5 and 0 lands between them. A zIndex changed afterwards has no effect until another
    // recognizer with a zIndex other than 0 is added.
    if (recognizer->zIndex != 0)
        std::ranges::stable_sort(all, std::greater(), [](const auto& each) {
            const auto living = each.lock();
            return living ? living->zIndex : 0;
        });
}

void Fingrid::removeGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer) {
    if (!s_Instance)
        return;
    Recognizers& all = s_Instance->gestureRecognizers;
    // Null mustn't be searched for: the entry of a recognizer that no longer exists also locks to
    // null, so it would match, and the reset below would then go through a null pointer.
    const auto found = recognizer ? std::ranges::find(all, recognizer, Locked) : all.end();
    if (found == all.end()) {
        Log::Error("Trying to remove gesture recognizer that has not been added: " + (recognizer ? recognizer->ToString() : ""));
        return;
    }
    recognizer->resetToPossible();
    all.erase(found);
}

void Fingrid::removeAllGestureRecognizers() {
    if (s_Instance)
        s_Instance->gestureRecognizers.clear();
}

int Fingrid::RecognizerCount() {
    // Dead entries stay in the list until ShowTouches next clears them out, so they have to be
    // left out here.
    return static_cast<int>(std::ranges::count_if(instance().gestureRecognizers, [](const auto& each) { return !each.expired(); }));
}

// --- Frames ---

void Fingrid::OnFrame() {
    if (shouldAutoUpdateTouches)
        CollectTouches();
}

void Fingrid::updateTouches() {
    if (s_Instance)
        s_Instance->CollectTouches();
}

void Fingrid::CollectTouches() {
    // Going on would refill and clear liveTouches while recognizers are still working through it.
    if (m_IsShowing)  // a listener has called updateTouches
        return;
    const std::vector<Touch>& touches = Input::Touches();
    if (touches.empty()) {
        // The exchange makes this check run just once, in the first frame without touches after
        // some with touches.
        if (std::exchange(touchesWereActive, false))
            EndForgottenTouches();
    } else {
        touchesWereActive = true;
        for (std::size_t i = 0; i < std::min(touches.size(), touchCache.size()); ++i) {
            const auto finger = static_cast<std::size_t>(touches[i].FingerId);  // negative numbers become very high ones
            if (finger >= touchCache.size())
                continue;
            touchCache[finger]->populateWithTouch(touches[i]);
            liveTouches.push_back(touchCache[finger]);
        }
        ShowLastMoves();
    }
    if (!liveTouches.empty())
        ShowTouches();
    liveTouches.clear();
}

// If a finger moves and lifts within the same frame, reports the movement first: on a slow phone, it can be most of a drag.
void Fingrid::ShowLastMoves() {
    FGTouches lifted;
    std::ranges::copy_if(liveTouches, std::back_inserter(lifted), [](const auto& touch) {
        return touch->phase == TouchPhase::Ended && touch->deltaPosition != Vector2();
    });
    if (lifted.empty())
        return;
    // The records are shared with the recognizers, so the phase is changed in place for one extra
    // round with these fingers alone. Afterwards it becomes Ended again, and the movement is set
    // to zero so that the normal round doesn't report it twice.
    for (const auto& touch : lifted)
        touch->phase = TouchPhase::Moved;
    const FGTouches all = std::exchange(liveTouches, lifted);
    ShowTouches();
    liveTouches = all;
    for (const auto& touch : lifted) {
        touch->phase = TouchPhase::Ended;
        touch->deltaPosition = {};
    }
}

// A finger that vanished without an end would leave recognizers waiting for its lift. Its record
// is marked as ended and goes out once more through liveTouches, which is empty before this.
void Fingrid::EndForgottenTouches() {
    for (const auto& touch : touchCache)
        if (touch->phase != TouchPhase::Ended) {
            Log::Warning(Format("found touch Vantor forgot to end with phase: {0}", touch->phase));
            touch->phase = TouchPhase::Ended;
            liveTouches.push_back(touch);
        }
}

// Listeners may add and remove recognizers. Removed ones get no more touches. New ones get the touches in a second round, after all
// others. Recognizers that are only added during the second round don't get them.
void Fingrid::ShowTouches() {
    std::erase_if(gestureRecognizers, [](const auto& each) { return each.expired(); });
    const Restore showing(m_IsShowing, true);
    // A copy, since listeners may change gestureRecognizers during the loop. If the list is A and
    // B, and a listener of A removes B and adds C, B is skipped in this round and C is found by
    // the comparison below.
    m_Showing = gestureRecognizers;
    ShowTouchesTo(m_Showing);
    Recognizers added;
    std::ranges::copy_if(gestureRecognizers, std::back_inserter(added), [this](const auto& each) {
        return std::ranges::find(m_Showing, each.lock(), Locked) == m_Showing.end();
    });
    ShowTouchesTo(added);
}

void Fingrid::ShowTouchesTo(const Recognizers& recognizers) {
    for (const auto& each : recognizers) {
        // This pointer keeps the recognizer alive until its call returns, even if a listener drops
        // the last other reference to it.
        const auto recognizer = each.lock();
        if (recognizer && std::ranges::find(gestureRecognizers, recognizer, Locked) != gestureRecognizers.end())
            recognizer->processFrameTouches(liveTouches);
    }
}

const Class<Fingrid> Fingrid::s_Class("Fingrid", [](Builder<Fingrid>& c) {
    c.Base<Behaviour>();
    c.FrameOrder(-80);  // after the network, before scripts
    c.Saved("autoScaleRectsAndDistances", &Fingrid::autoScaleRectsAndDistances);
    c.Saved("shouldAutoUpdateTouches", &Fingrid::shouldAutoUpdateTouches);
    c.Saved("designTimeResolution", &Fingrid::m_DesignTimeResolution);
    c.Saved("maxTouchesToProcess", &Fingrid::maxTouchesToProcess);
});
