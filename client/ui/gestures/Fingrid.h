#pragma once

#include "client/ui/gestures/FGTouch.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <vector>

class Camera;
class FGAbstractGestureRecognizer;
template <class T> class Class;

// Shows the screen's touches to the gesture recognizers, once a frame. Who wants to hear of a gesture makes a recognizer of
// that kind with std::make_shared, listens to its events and adds it here. It works until it is removed, or until its maker
// lets go of it.
class Fingrid final : public Behaviour {
public:
    static Fingrid& instance();  // made by the first call; stays in all scenes

    // Those with a higher zIndex see the touches first and may keep new ones from the others; equal ones in the order in which
    // they were added. One that is added with 0 comes last.
    static void addGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer);
    // In the middle of a gesture it ends without an event. One that isn't there leaves an error line.
    static void removeGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer);
    static void removeAllGestureRecognizers();
    static int RecognizerCount();  // at work

    // What happens in each frame anyway, unless shouldAutoUpdateTouches is off.
    static void updateTouches();

    // All distances in centimetres are pixels divided by this.
    static float ScreenPixelsPerCm();

    // The screen for which designers give rectangles; neither side may be 0. The real one counts as it is at this moment.
    Vector2 designTimeResolution() const { return m_DesignTimeResolution; }
    void SetDesignTimeResolution(Vector2 resolution);
    Vector2 runtimeScaleModifier() const { return m_RuntimeScaleModifier; }
    float runtimeDistanceModifier() const { return m_RuntimeDistanceModifier; }

    // How much of the world a pixel of an orthographic camera shows; (1, 1) when the main one has a perspective.
    Vector2 pixelsToVantorUnitsMultiplier() const { return m_PixelsToVantorUnitsMultiplier; }
    void setupPixelsToVantorUnitsMultiplierWithCamera(const Camera& camera);

    bool autoScaleRectsAndDistances = true;  // counts with the next designTimeResolution
    bool shouldAutoUpdateTouches = true;

    void OnCreated() override;
    void OnFrame() override;
    void OnAppQuit() override;

private:
    using Recognizers = std::vector<std::weak_ptr<FGAbstractGestureRecognizer>>;

    static const Class<Fingrid> s_Class;
    static inline Ref<Fingrid> s_Instance;

    void Prepare();
    void ComputeRuntimeScale();
    void CollectTouches();
    void EndForgottenTouches();
    void ShowLastMoves();
    void ShowTouches();
    void ShowTouchesTo(const Recognizers& recognizers);

    Vector2 m_DesignTimeResolution{320, 180};
    int maxTouchesToProcess = 2;  // fingers with higher numbers are ignored

    Vector2 m_RuntimeScaleModifier;
    float m_RuntimeDistanceModifier = 0;
    Vector2 m_PixelsToVantorUnitsMultiplier;

    Recognizers gestureRecognizers;
    Recognizers m_Showing;  // those that see the touches of this frame
    bool m_IsShowing = false;
    FGTouches touchCache;   // by finger number
    FGTouches liveTouches;  // of this frame
    bool touchesWereActive = false;
};
