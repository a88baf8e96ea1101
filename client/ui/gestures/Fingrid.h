#pragma once

#include "client/ui/gestures/FGTouch.h"
#include "engine/object/Behaviour.h"

#include <memory>
#include <vector>

class Camera;
class FGAbstractGestureRecognizer;
template <class T> class Class;

// Passes the screen's touches to the gesture recognizers in each frame. Scripts use FingridForLua. To react to a gesture, native code
// makes a recognizer of that kind, listens to its events and adds it here. The recognizer works until it is removed, or until nobody else
// refers to it.
//
// Content needs no Fingrid: the game creates one when it starts, and uses it in all scenes, even if a scene has its own.
class Fingrid final : public Behaviour {
public:
    static Fingrid& instance();  // the first call finds the scene's own, or else makes one that is kept in all scenes

    // Recognizers with a higher zIndex get the touches first, and may keep new ones from the others. Those with the same zIndex get
    // them in the order in which they were added. One that is added with 0 comes last, so set zIndex before this call.
    static void addGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer);
    // A gesture that is under way ends without an event. Logs an error if the recognizer wasn't added.
    static void removeGestureRecognizer(const std::shared_ptr<FGAbstractGestureRecognizer>& recognizer);
    static void removeAllGestureRecognizers();
    static int RecognizerCount();  // those that were added and still exist

    // Passes on the touches of this frame. This happens by itself in each frame, unless shouldAutoUpdateTouches is false.
    static void updateTouches();

    // All distances in centimetres are pixels divided by this.
    static float ScreenPixelsPerCm();

    // The size of the screen for which native code gives the places of gestures; neither side may be 0. When it is set, the scale to
    // the present size of the real screen is computed.
    Vector2 designTimeResolution() const { return m_DesignTimeResolution; }
    void SetDesignTimeResolution(Vector2 resolution);
    Vector2 runtimeScaleModifier() const { return m_RuntimeScaleModifier; }
    float runtimeDistanceModifier() const { return m_RuntimeDistanceModifier; }

    // The size of a screen pixel in world units, for an orthographic camera. Computed when Fingrid is first used, for the main camera
    // or else another one: (1, 1) if that camera has a perspective, (0, 0) without any camera. Later, only
    // setupPixelsToVantorUnitsMultiplierWithCamera changes it.
    Vector2 pixelsToVantorUnitsMultiplier() const { return m_PixelsToVantorUnitsMultiplier; }
    void setupPixelsToVantorUnitsMultiplierWithCamera(const Camera& camera);

    // If false, the places that native code gives for gestures aren't scaled from designTimeResolution to the real screen. Takes
    // effect when Fingrid is first used, and when designTimeResolution is set.
    bool autoScaleRectsAndDistances = true;
    bool shouldAutoUpdateTouches = true;  // false: gestures get no touches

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
    int maxTouchesToProcess = 2;  // fingers have numbers from 0; those with this number or a higher one are ignored

    Vector2 m_RuntimeScaleModifier;
    float m_RuntimeDistanceModifier = 0;
    Vector2 m_PixelsToVantorUnitsMultiplier;

    Recognizers gestureRecognizers;
    Recognizers m_Showing;  // the recognizers that get the touches of this frame
    bool m_IsShowing = false;
    FGTouches touchCache;   // by finger number
    FGTouches liveTouches;  // of this frame
    bool touchesWereActive = false;
};
