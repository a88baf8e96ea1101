#pragma once

#include "engine/math/Vector.h"

#include <cstdint>
#include <string>
#include <vector>

template <class T> class Class;

// What a view is for: the player, something that the player has tapped, or the area in which the player stands.
enum class HeadLookCameraType : int { None = 0, Player = 1, Point = 2, Area = 3 };

// How a HeadLookCamera looks at what it follows. If a view changes while a camera uses it, the camera glides to the new values.
struct HeadLookCameraConfig {
    std::string m_Name;  // the name of the object with this view
    HeadLookCameraType m_HeadLookCameraType = HeadLookCameraType::None;
    std::int32_t m_Level = 0;      // where areas overlap, the one with the highest level counts
    float m_CameraFOV = 45;        // vertical field of view, in degrees
    float m_Distance = 20;         // from the object that was tapped
    float m_YawAngle = -15;        // degrees about the vertical axis
    float m_PitchAngle = 30;       // degrees; above 0, the camera looks down
    float m_CameraSpeed = 10;      // how soon the camera follows: the part of the remaining way per second
    float m_ChangeSpeed = 1;       // how fast this view replaces another one: the part of the remaining change per second
    float m_DistancePectMin = 20;  // how near the player can zoom, in percent of the path
    Vector3 m_CameraLookOffset;    // from the followed object to the point that the camera looks at
    float m_ActionTimeDelay = -1;  // seconds from a tap on the object until GameTownSceneControl calls delayClick; below 0: never
    std::int32_t m_AudioID = -1;   // what is heard at this place of a town, by its number in the sound table; below 0 nothing
    float m_MaxDis = -1;           // how far the sound is heard; 0 or less: everywhere
    // The shape of the camera's path while this view lasts: each point's offset from what the camera looks at, then its first handle.
    // {0, 0, -5} is 5 units back along m_YawAngle and m_PitchAngle. Ignored unless the path has as many points: by default, three.
    std::vector<Vector3> CurvePoints;
    float m_DistancePect = 100;    // percent of m_Distance; on a path, the player's zoom counts instead
    bool m_HasCurve = false;       // the object has a path for a camera: HeadLookCamera sets this itself

    HeadLookCameraConfig() = default;
    // Copies a view, except for its name, level, path, zoom and m_ChangeSpeed, which get their defaults.
    explicit HeadLookCameraConfig(const HeadLookCameraConfig& other);
    HeadLookCameraConfig& operator=(const HeadLookCameraConfig& other) = default;  // takes over everything

private:
    static const Class<HeadLookCameraConfig> s_Class;
};
