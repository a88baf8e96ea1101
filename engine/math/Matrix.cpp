/*
 * Builds placement and projection matrices, and inverts matrices of either kind. The brace lists
 * run column by column, so each group of four numbers is a column and the last group holds the
 * translation. ProjectPoint divides by w, which Perspective makes -z and Orthographic leaves at 1.
 */
#include "engine/math/Matrix.h"

#include "engine/math/Math.h"

#include <cmath>

Matrix Matrix::Placement(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    // The turned and scaled axes become the first three columns, so the scale applies along the
    // object's own axes, before the turn.
    const Vector3 x = rotation * Vector3(scale.x, 0, 0);
    const Vector3 y = rotation * Vector3(0, scale.y, 0);
    const Vector3 z = rotation * Vector3(0, 0, scale.z);
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix Matrix::Perspective(float fieldOfView, float aspect, float near, float far) {
    // At 90 degrees f is 1: a point as high above the view axis as it is far away lands on the
    // upper edge, y = 1.
    const float f = 1 / std::tan(fieldOfView * (Math::DegreesToRadians / 2));
    // The -1 puts -z into w. With near 1 and far 3 the depth entries are -2 and -3: z = -1 gives
    // (2 - 3) / 1 = -1, and z = -3 gives (6 - 3) / 3 = 1.
    return {{f / aspect, 0, 0, 0, 0, f, 0, 0, 0, 0, (far + near) / (near - far), -1, 0, 0, 2 * far * near / (near - far), 0}};
}

Matrix Matrix::Orthographic(float left, float right, float bottom, float top, float near, float far) {
    // All three are divisors, so opposite sides must differ. With left 0 and right 800, x = 0 goes
    // to -1 and x = 800 to 1.
    const float width = right - left, height = top - bottom, depth = far - near;
    return {{2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, -2 / depth, 0, -(right + left) / width, -(top + bottom) / height,
             -(far + near) / depth, 1}};
}

Vector3 Matrix::ProjectPoint(const Vector3& point) const {
    const Vector4 v = *this * Vector4{point.x, point.y, point.z, 1};
    return Vector3(v.x, v.y, v.z) / v.w;
}

Matrix Matrix::Inverse() const {
    // By the determinants of the 2 x 2 blocks in the upper and the lower two rows.
    const auto at = [this](int row, int column) { return double((*this)(row, column)); };
    // The determinant of columns a and b in this row and the next. The s values come from the
    // upper two rows, the c values from the lower two, and both the determinant and the elements
    // below reuse them.
    const auto minor = [&](int row, int a, int b) { return at(row, a) * at(row + 1, b) - at(row, b) * at(row + 1, a); };
    const double s0 = minor(0, 0, 1), s1 = minor(0, 0, 2), s2 = minor(0, 0, 3);
    const double s3 = minor(0, 1, 2), s4 = minor(0, 1, 3), s5 = minor(0, 2, 3);
    const double c0 = minor(2, 0, 1), c1 = minor(2, 0, 2), c2 = minor(2, 0, 3);
    const double c3 = minor(2, 1, 2), c4 = minor(2, 1, 3), c5 = minor(2, 2, 3);

    const double determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
    const double f = 1 / determinant;
    Matrix r;
    // A determinant of 0, as from a placement with a scale of 0 on one axis, makes f infinite. A
    // new Matrix is the identity, so it has to be cleared here.
    if (!std::isfinite(f)) {
        for (float& element : r.m)
            element = 0;
        return r;
    }
    // Each element is a signed 3 x 3 determinant times f, with row and column swapped: (0, 1)
    // leaves out row 1 and column 0, and is negated because 0 + 1 is odd.
    r(0, 0) = float((at(1, 1) * c5 - at(1, 2) * c4 + at(1, 3) * c3) * f);
    r(0, 1) = float((-at(0, 1) * c5 + at(0, 2) * c4 - at(0, 3) * c3) * f);
    r(0, 2) = float((at(3, 1) * s5 - at(3, 2) * s4 + at(3, 3) * s3) * f);
    r(0, 3) = float((-at(2, 1) * s5 + at(2, 2) * s4 - at(2, 3) * s3) * f);
    r(1, 0) = float((-at(1, 0) * c5 + at(1, 2) * c2 - at(1, 3) * c1) * f);
    r(1, 1) = float((at(0, 0) * c5 - at(0, 2) * c2 + at(0, 3) * c1) * f);
    r(1, 2) = float((-at(3, 0) * s5 + at(3, 2) * s2 - at(3, 3) * s1) * f);
    r(1, 3) = float((at(2, 0) * s5 - at(2, 2) * s2 + at(2, 3) * s1) * f);
    r(2, 0) = float((at(1, 0) * c4 - at(1, 1) * c2 + at(1, 3) * c0) * f);
    r(2, 1) = float((-at(0, 0) * c4 + at(0, 1) * c2 - at(0, 3) * c0) * f);
    r(2, 2) = float((at(3, 0) * s4 - at(3, 1) * s2 + at(3, 3) * s0) * f);
    r(2, 3) = float((-at(2, 0) * s4 + at(2, 1) * s2 - at(2, 3) * s0) * f);
    r(3, 0) = float((-at(1, 0) * c3 + at(1, 1) * c1 - at(1, 2) * c0) * f);
    r(3, 1) = float((at(0, 0) * c3 - at(0, 1) * c1 + at(0, 2) * c0) * f);
    r(3, 2) = float((-at(3, 0) * s3 + at(3, 1) * s1 - at(3, 2) * s0) * f);
    r(3, 3) = float((at(2, 0) * s3 - at(2, 1) * s1 + at(2, 2) * s0) * f);
    return r;
}
