#pragma once

#include "client/ui/gestures/FGTouch.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <vector>

class Camera;
class FGAbstractGestureRecognizer;
template <class T> class Class;

// Passes the screen's touches to the gesture recognizers in each frame. To react to a gesture, make a recognizer of that kind, listen
// to its events and add it here. It works until it is removed, or until nobody else refers to it.
class Fingrid final : public Behaviour {
public:
    static Fingrid& instance();  // made by the first call; stays in all scenes

    // Recognizers with a higher zIndex get the touches first, and may keep new ones from the others. Those with the same zIndex get
    // them in the order in which they were added. One that is added with 0 comes last.
    static void addGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer);
    // A gesture that is under way ends without an event. Logs an error if the recognizer wasn't added.
    static void removeGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer);
    static void removeAllGestureRecognizers();
    static int RecognizerCount();  // those that were added and still exist

    // Passes on the touches of this frame. This happens by itself in each frame, unless shouldAutoUpdateTouches is false.
    static void updateTouches();

    // All distances in centimetres are pixels divided by this.
    static float ScreenPixelsPerCm();

    // The size of the screen for which designers give rectangles; neither side may be 0. When it is set, the scale to the present size
    // of the real screen is computed.
    Vector2 designTimeResolution() const { return m_DesignTimeResolution; }
    void SetDesignTimeResolution(Vector2 resolution);
    Vector2 runtimeScaleModifier() const { return m_RuntimeScaleModifier; }
    float runtimeDistanceModifier() const { return m_RuntimeDistanceModifier; }

    // How much of the world a pixel of an orthographic camera shows; (1, 1) when the main one has a perspective.
    Vector2 pixelsToVantorUnitsMultiplier() const { return m_PixelsToVantorUnitsMultiplier; }
    void setupPixelsToVantorUnitsMultiplierWithCamera(const Camera& camera);

    bool autoScaleRectsAndDistances = true;  // false: rectangles aren't scaled. Takes effect when designTimeResolution is set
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
