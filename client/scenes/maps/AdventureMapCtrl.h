#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <memory>

class BezierCurve;
class FGPanRecognizer;
class FGTapRecognizer;

// The world map. Dragging to the side moves the camera along a curve, whose points also say how the camera is turned.
// Scripts are told what is tapped.
//
//     Object "Ombrevale" {AdventureMapCtrl {IsCanMoveCamera = true, m_Curve = "Way"}},
//     Object "Way" {BezierCurve {points = {"West", "East"}}, ...},
class AdventureMapCtrl final : public Behaviour {
public:
    AdventureMapCtrl();

    bool IsCanMoveCamera = false;  // whether the camera moves to CurvePect; drags change CurvePect in any case
    // Where the camera is going: 0 is the beginning of the curve and 1 its end.
    float CurvePect = 0;

    // Sets the function that is called when an object with a collider is tapped. It gets the table and the object's name.
    void InitCallback(ScriptFunction callback, ScriptTable self);
    // Returns where on the curve the camera belongs in this frame. Each call moves this place on towards CurvePect.
    void GetCurrentCamPosAndRot(Vector3& position, Quaternion& rotation);
    void EnableTap(bool on);  // whether taps count; true does nothing while this component is disabled

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    static const Class<AdventureMapCtrl> s_Class;
    static constexpr float m_fPanPixelsPerCurve = 1000;
    static constexpr float m_fFollowSpeed = 5;  // how much of the remaining way the camera goes, per second

    static float FollowPart();
    void OnMapPan(FGPanRecognizer* pan);
    void OnMapTap(FGTapRecognizer* tap);

    Ref<BezierCurve> m_Curve;
    float m_fCurrentPect = 0;
    const std::shared_ptr<FGPanRecognizer> m_kPanRecognizer;
    const std::shared_ptr<FGTapRecognizer> m_kTapRecognizer;
    ScriptFunction m_kTapCallback;
    ScriptTable m_kTapCallbackSelf;
    bool m_bTapEnabled = false;
};
