#pragma once

#include "engine/draw/DebugLines.h"

#include <vector>

// Marks for scene editors, to be shown over a scene: paths, borders, places. The game doesn't show them. Lines and Spheres
// return those of the present frame.
namespace EditorOverlay {

struct Sphere {
    Vector3 Center;
    float Radius;
    Color Look;
    bool IsSolid;
};

void DrawLine(const Vector3& from, const Vector3& to, const Color& color = Color::White);
void DrawSphere(const Vector3& center, float radius, const Color& color = Color::White);
void DrawWireSphere(const Vector3& center, float radius, const Color& color = Color::White);

const std::vector<DebugLines::Line>& Lines();
const std::vector<Sphere>& Spheres();

}  // namespace EditorOverlay
