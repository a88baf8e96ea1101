#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

// Column vectors, column-major: element (row, column) is m[column * 4 + row]. The product a * b applies b first.
struct Matrix {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    // Scales, then turns, then moves.
    static Matrix Placement(const Vector3& position, const Quaternion& rotation, const Vector3& scale = Vector3::One);
    // Projections for an eye that looks along -z, with depth -1 (near) to 1 (far). The field of view is the vertical one,
    // in degrees.
    static Matrix Perspective(float fieldOfView, float aspect, float near, float far);
    static Matrix Orthographic(float left, float right, float bottom, float top, float near, float far);

    constexpr float& operator()(int row, int column) { return m[column * 4 + row]; }
    constexpr float operator()(int row, int column) const { return m[column * 4 + row]; }

    constexpr Matrix operator*(const Matrix& b) const {
        Matrix r;
        for (int i = 0; i < 16; i += 4)
            for (int row = 0; row < 4; ++row)
                r.m[i + row] = m[row] * b.m[i] + m[4 + row] * b.m[i + 1] + m[8 + row] * b.m[i + 2] + m[12 + row] * b.m[i + 3];
        return r;
    }
    constexpr Vector4 operator*(const Vector4& v) const {
        return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
                m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
    }

    // ProjectPoint divides by w. Point is for matrices whose last row is 0 0 0 1, and Vector for directions, which don't move.
    Vector3 ProjectPoint(const Vector3& point) const;
    constexpr Vector3 Point(const Vector3& p) const {
        return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    }
    constexpr Vector3 Vector(const Vector3& v) const {
        return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z, m[2] * v.x + m[6] * v.y + m[10] * v.z};
    }

    // All zero when there is none.
    Matrix Inverse() const;
};
