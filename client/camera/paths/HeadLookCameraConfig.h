#pragma once

#include "engine/math/Vector.h"

#include <cstdint>
#include <string>
#include <vector>

template <class T> class Class;

// What a view is for: the player himself, something that he has tapped, or the area in which he stands.
enum class HeadLookCameraType : int { None = 0, Player = 1, Point = 2, Area = 3 };

// How a HeadLookCamera looks at what it follows. Changes count at once, whoever makes them.
struct HeadLookCameraConfig {
    std::string m_Name;  // of the object that it stands on
    HeadLookCameraType m_HeadLookCameraType = HeadLookCameraType::None;
    std::int32_t m_Level = 0;      // where areas overlap, the one with the highest level counts
    float m_CameraFOV = 45;        // vertical field of view, in degrees
    float m_Distance = 20;         // from what was tapped
    float m_YawAngle = -15;        // degrees about the vertical axis
    float m_PitchAngle = 30;       // degrees; above 0 it looks down
    float m_CameraSpeed = 10;      // how soon the camera follows: the part of the way in a second
    float m_ChangeSpeed = 1;       // how fast this view replaces another one: the part of the change in a second
    float m_DistancePectMin = 20;  // how near the player can zoom, in percent of the path
    Vector3 m_CameraLookOffset;    // from whom it follows to what it looks at
    float m_ActionTimeDelay = -1;  // seconds from a tap on the object to the scripts' answer; below 0 there is none
    std::int32_t m_AudioID = -1;   // what is heard here, by its number in the sound table; below 0 nothing
    float m_MaxDis = -1;           // how far the sound is heard; 0 or less: everywhere
    // The shape that the camera's path gets while this view lasts: position and first handle of each of its points. Ignored when the
    // path has another number of points.
    std::vector<Vector3> CurvePoints;
    float m_DistancePect = 100;    // percent of m_Distance, or of the path
    bool m_HasCurve = false;       // the object has a path for a camera

    HeadLookCameraConfig() = default;
    // A view that begins like another one, for a place of its own: without its name, level, path, zoom and m_ChangeSpeed.
    explicit HeadLookCameraConfig(const HeadLookCameraConfig& other);
    HeadLookCameraConfig& operator=(const HeadLookCameraConfig& other) = default;  // takes over everything

private:
    static const Class<HeadLookCameraConfig> s_Class;
};
