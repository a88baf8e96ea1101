/*
 * Checks placements, inverses and projections by sending points through them and comparing with
 * values worked out by hand.
 */
#include "engine/math/Matrix.h"
#include "tests/math/Near.h"

#include <gtest/gtest.h>

TEST(Matrix, PlacementScalesThenTurnsThenMoves) {
    // The point 1, 1, 1 is scaled to -2, 1, 3, turned to 3, 1, 2 and then moved. A vector skips
    // the move.
    const Matrix placement = Matrix::Placement({10, 20, 30}, Quaternion::Euler(0, 90, 0), {-2, 1, 3});
    ExpectNear(placement.Point({1, 1, 1}), {13, 21, 32});
    ExpectNear(placement.Vector({1, 1, 1}), {3, 1, 2});
    ExpectNear(placement.Inverse().Point({13, 21, 32}), {1, 1, 1});

    const Matrix moved = Matrix::Placement({1, 0, 0}, {}) * placement;  // applies `placement` first, and then the other matrix
    ExpectNear(moved.Point({1, 1, 1}), {14, 21, 32});
}

TEST(Matrix, InverseOfAnyKind) {
    // Not a placement, so an inverse that relies on scale, turn and move would fail here.
    const Matrix matrix{{4, 0, 2, 1, 7, 5, 0, 0, 2, 1, 3, 0, 3, 0, 1, 1}};
    const Matrix product = matrix * matrix.Inverse();
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            EXPECT_NEAR(product(row, column), row == column ? 1 : 0, 1e-5f);

    // A scale of 0 loses the height, and the inverse is then all zeros rather than infinite.
    const Matrix flat = Matrix::Placement({1, 2, 3}, {}, {1, 0, 1});  // has no inverse
    for (const float element : flat.Inverse().m)
        EXPECT_EQ(element, 0);
}

TEST(Matrix, ProjectionsSeeFromMinusOneToOne) {
    // The view is along -z. With 90 degrees, half the height equals the distance, 101, and the
    // aspect of 2 doubles it to 202 for the width.
    const Matrix perspective = Matrix::Perspective(90, 2, 1, 101);
    ExpectNear(perspective.ProjectPoint({0, 0, -1}), {0, 0, -1});
    ExpectNear(perspective.ProjectPoint({202, 101, -101}), {1, 1, 1});
    const Matrix orthographic = Matrix::Orthographic(-4, 4, -2, 2, 0, 10);
    ExpectNear(orthographic.ProjectPoint({4, -2, -10}), {1, -1, 1});
    ExpectNear(orthographic.Inverse().ProjectPoint({1, -1, 1}), {4, -2, -10});
}
