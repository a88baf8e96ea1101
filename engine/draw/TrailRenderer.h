#pragma once

#include "engine/draw/Renderer.h"

#include <deque>
#include <vector>

// A ribbon along the way that its object has just come: behind blades, comets, flying things. It faces the camera, and its
// material's picture is stretched over all of it, from the object to the end.
class TrailRenderer : public Renderer {
public:
    // How many seconds each part of the ribbon stays. When Time changes, each part that is there keeps the fraction of its time
    // that is over: so nothing of the ribbon disappears while Time is very large, and the ribbon goes on from there when Time is
    // set back.
    float Time() const { return m_Time; }
    void SetTime(float seconds) { m_Time = seconds; }

    // Removes the ribbon. A new one begins where the object is at the end of the frame: for objects that jump.
    void Clear() { m_Way.clear(); }

    // What the ribbon leads through, the end of the trail first.
    std::vector<Vector3> Points() const;

    Bounds WorldBounds() const override;

    void OnDisabled() override;
    void OnLateFrame() override;

protected:
    void Draw(Brush& brush) override;

private:
    static const Class<TrailRenderer> s_Class;

    struct Point {
        Vector3 Position;
        float Spent;  // part of its time that is over
    };

    float m_Time = 1;
    float m_MinDistance = 0.1f;       // how far the object moves before the ribbon gets another point
    Vector2 m_Width{0.5f, 0};         // at the object and at the end
    std::vector<Color> m_Colors;      // from the object to the end

    std::deque<Point> m_Way;  // the oldest first
};
