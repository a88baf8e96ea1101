/*
 * GoogleTest finds these overloads by argument-dependent lookup on the value's type. A Rect at 1,
 * 2 sized 3 by 4 prints as (1 2, 3 x 4).
 */
#pragma once

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"

#include <ostream>

// How failed checks show values.
inline void PrintTo(Vector2 v, std::ostream* out) { *out << '(' << v.x << ' ' << v.y << ')'; }
inline void PrintTo(const Vector3& v, std::ostream* out) { *out << '(' << v.x << ' ' << v.y << ' ' << v.z << ')'; }
inline void PrintTo(const Rect& r, std::ostream* out) { *out << '(' << r.x << ' ' << r.y << ", " << r.width << " x " << r.height << ')'; }
