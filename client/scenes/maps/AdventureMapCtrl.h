#pragma once

#include "engine/math/Quaternion.h"
#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

#include <memory>

class BezierCurve;
class FGPanRecognizer;
class FGTapRecognizer;

// The world map. Its camera goes along a curve as fingers drag it to the side, by way of the CameraModule, and looks as the curve's points
// say. Scripts hear what is tapped.
//
//     Object "Ombrevale" {AdventureMapCtrl {IsCanMoveCamera = true, m_Curve = "Way"}},
//     Object "Way" {BezierCurve {points = {"West", "East"}}, ...},
class AdventureMapCtrl final : public Behaviour {
public:
    AdventureMapCtrl();

    bool IsCanMoveCamera = false;  // drags count without it, too, and the camera follows them later
    // Where the camera is going: 0 is the beginning of the curve and 1 its end.
    float CurvePect = 0;

    // The callback is called for each object that is tapped, with the table and the object's name.
    void InitCallback(ScriptFunction callback, ScriptTable self);
    // Where the camera would be in this frame. Each call brings it further.
    void GetCurrentCamPosAndRot(Vector3& position, Quaternion& rotation);
    void EnableTap(bool on);  // for as long as this is enabled

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    static const Class<AdventureMapCtrl> s_Class;
    static constexpr float m_fPanPixelsPerCurve = 1000;
    static constexpr float m_fFollowSpeed = 5;  // the part of the way in a second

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
