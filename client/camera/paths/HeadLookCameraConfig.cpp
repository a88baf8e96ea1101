/*
 * Gives HeadLookCameraConfig its two faces: a copy constructor that hands on only a part of a
 * view, and a class description that offers the view's fields by name. Whoever makes a copy
 * through the described constructors gets the partial copy, while an assignment takes over the
 * whole view.
 */
#include "client/camera/paths/HeadLookCameraConfig.h"

#include "engine/object/Class.h"

// Members that the list leaves out start from their initializers in the header: a view with
// m_ChangeSpeed 3 yields a copy with 1. A new field therefore stays at its default in copies until
// it is added here, although the defaulted operator= takes it along at once.
HeadLookCameraConfig::HeadLookCameraConfig(const HeadLookCameraConfig& other)
    : m_HeadLookCameraType(other.m_HeadLookCameraType),
      m_CameraFOV(other.m_CameraFOV),
      m_Distance(other.m_Distance),
      m_YawAngle(other.m_YawAngle),
      m_PitchAngle(other.m_PitchAngle),
      m_CameraSpeed(other.m_CameraSpeed),
      m_CameraLookOffset(other.m_CameraLookOffset),
      m_ActionTimeDelay(other.m_ActionTimeDelay),
      m_AudioID(other.m_AudioID),
      m_MaxDis(other.m_MaxDis),
      m_HasCurve(other.m_HasCurve) {}

// No other code can refer to this object by name, so its construction is all that matters.
static const Class<HeadLookCameraType> s_HeadLookCameraType("HeadLookCameraType");

const Class<HeadLookCameraConfig> HeadLookCameraConfig::s_Class("HeadLookCameraConfig", [](Builder<HeadLookCameraConfig>& c) {
    c.New<>();
    // A copy made through this entry is the partial one.
    c.New<const HeadLookCameraConfig&>();
    c.Field("m_Name", &HeadLookCameraConfig::m_Name);
    c.Field("m_HeadLookCameraType", &HeadLookCameraConfig::m_HeadLookCameraType);
    c.Field("m_Level", &HeadLookCameraConfig::m_Level);
    c.Field("m_CameraFOV", &HeadLookCameraConfig::m_CameraFOV);
    c.Field("m_Distance", &HeadLookCameraConfig::m_Distance);
    c.Field("m_YawAngle", &HeadLookCameraConfig::m_YawAngle);
    c.Field("m_PitchAngle", &HeadLookCameraConfig::m_PitchAngle);
    c.Field("m_CameraSpeed", &HeadLookCameraConfig::m_CameraSpeed);
    c.Field("m_ChangeSpeed", &HeadLookCameraConfig::m_ChangeSpeed);
    c.Field("m_DistancePectMin", &HeadLookCameraConfig::m_DistancePectMin);
    c.Field("m_CameraLookOffset", &HeadLookCameraConfig::m_CameraLookOffset);
    c.Field("m_ActionTimeDelay", &HeadLookCameraConfig::m_ActionTimeDelay);
    c.Field("m_AudioID", &HeadLookCameraConfig::m_AudioID);
    c.Field("m_MaxDis", &HeadLookCameraConfig::m_MaxDis);
    c.Field("CurvePoints", &HeadLookCameraConfig::CurvePoints);
    c.Field("m_DistancePect", &HeadLookCameraConfig::m_DistancePect);
    c.Field("m_HasCurve", &HeadLookCameraConfig::m_HasCurve);
    c.Variable("CameraSpeed", &HeadLookCameraConfig::m_CameraSpeed);            // the same as m_CameraSpeed
    c.Variable("CameraLookOffset", &HeadLookCameraConfig::m_CameraLookOffset);  // the same as m_CameraLookOffset
});
