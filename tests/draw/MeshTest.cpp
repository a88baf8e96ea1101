/*
 * Checks that a mesh keeps its arrays in step when its vertices are replaced, and that a mesh
 * which was already drawn can be rebuilt. The vertices set the length of the other attributes and
 * the range of the triangle indices, so they have to be set first.
 */
#include "engine/base/Errors.h"
#include "engine/draw/Mesh.h"
#include "tests/draw/Shapes.h"

class MeshTest : public DrawTest {};

TEST_F(MeshTest, KeepsAttributesAsLongAsItsVertices) {
    auto* mesh = new Mesh;
    mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}});
    // One color for four vertices is filled up with zeros, and nine texture coordinates are cut to
    // four.
    mesh->SetColors({{1, 2, 3, 4}});
    mesh->SetUv(1, std::vector<Vector2>(9, {1, 1}));
    EXPECT_THAT(mesh->Colors(), testing::ElementsAre(Color32(1, 2, 3, 4), Color32(0, 0, 0, 0), Color32(0, 0, 0, 0), Color32(0, 0, 0, 0)));
    EXPECT_EQ(mesh->Uv(1).size(), 4u);
    // Valid indices are 0 to 3, and their number must be a multiple of three.
    EXPECT_THROW(mesh->SetTriangles({0, 1, 4}), RangeError);
    EXPECT_THROW(mesh->SetTriangles({0, 1, -1}), RangeError);
    EXPECT_THROW(mesh->SetTriangles({0, 1}), RangeError);
    mesh->SetTriangles({0, 1, 2, 2, 3, 0});
    // Vertex 3 goes away, and with it the triangle 2, 3, 0 that used it.
    mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}});
    EXPECT_THAT(mesh->Triangles(), testing::ElementsAre(0, 1, 2));
}

// Gives each triangle vertices of its own, as flat shading needs them.
TEST_F(MeshTest, CanBeSplitInPlaceWhileItIsShown) {
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    auto* mesh = new Mesh;
    mesh->SetVertices({{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}});
    mesh->SetTriangles({0, 1, 2, 2, 3, 0});
    Shape* shape = AddSquare({0, 0, 0}, Color{1, 0, 0});
    shape->Drawn = mesh;
    mesh->RecalculateBounds();
    camera->Render();
    EXPECT_EQ(PixelAt(target, 5, 5), (Color32{255, 0, 0, 255}));

    const std::vector<Vector3> old = mesh->Vertices();
    std::vector<Vector3> split;
    std::vector<int> triangles;
    // Six indices become six vertices, numbered 0 to 5 and moved one unit to the right. The square
    // then spans 0 to 2, which clears pixel 5 and fills pixel 14.
    for (const int index : mesh->Triangles()) {
        split.push_back(old[index] + Vector3{1, 0, 0});
        triangles.push_back(static_cast<int>(triangles.size()));
    }
    mesh->SetVertices(split);
    mesh->SetTriangles(triangles);
    mesh->RecalculateBounds();
    mesh->RecalculateNormals();
    EXPECT_EQ(mesh->Normals()[5], (Vector3{0, 0, -1}));
    EXPECT_EQ(mesh->GetBounds().Center, (Vector3{1, 0, 0}));
    camera->Render();
    EXPECT_EQ(PixelAt(target, 5, 5), (Color32{0, 0, 0, 255}));
    EXPECT_EQ(PixelAt(target, 14, 5), (Color32{255, 0, 0, 255}));
}
