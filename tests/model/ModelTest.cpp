#include "engine/app/MainLoop.h"
#include "engine/model/MeshFilter.h"
#include "engine/model/MeshRenderer.h"
#include "engine/model/SkinnedMeshRenderer.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/draw/Shapes.h"
#include "tests/pack/PackedContent.h"

class ModelTest : public DrawTest {
protected:
    // A strip from x = -1 to 1 whose right half follows a second bone, which stands half a unit above the middle.
    static SkinnedMeshRenderer* AddStrip() {
        auto* mesh = new Mesh;
        mesh->SetVertices(
            {{-1, -0.25f, 0}, {-1, 0.25f, 0}, {0, 0.25f, 0}, {0, -0.25f, 0}, {0, -0.25f, 0}, {0, 0.25f, 0}, {1, 0.25f, 0}, {1, -0.25f, 0}});
        mesh->SetTriangles({0, 1, 2, 2, 3, 0, 4, 5, 6, 6, 7, 4});
        std::vector<BoneWeight> weights(8);
        for (int i = 4; i < 8; ++i)
            weights[i].Bone[0] = 1;
        mesh->SetBoneWeights(weights);
        mesh->SetBindPoses({Matrix{}, Matrix::Placement({0, -0.5f, 0}, {})});
        mesh->RecalculateBounds();
        SceneObject* model = SceneObject::Create("Model");
        SceneObject* joint = SceneObject::Create("Joint");
        joint->SetParent(model);
        joint->GetTransform().SetLocalPosition({0, 0.5f, 0});
        auto* renderer = model->AddComponent<SkinnedMeshRenderer>();
        renderer->SetMesh(mesh);
        renderer->SetBones({&model->GetTransform(), &joint->GetTransform()});
        renderer->SetSharedMaterial(MakeMaterial("Model/Unlit", Color{1, 0, 0}));
        return renderer;
    }
};

// Pixels are a quarter of a unit wide. The middle of the picture lies between the pixels 7 and 8.
TEST_F(ModelTest, MeshesFollowTheirBones) {
    const Color32 red{255, 0, 0, 255}, black{0, 0, 0, 255};
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    SkinnedMeshRenderer* strip = AddStrip();
    camera->Render();
    EXPECT_EQ(PixelAt(target, 5, 8), red);
    EXPECT_EQ(PixelAt(target, 10, 8), red);

    // Turns the right half down about the joint, which is above the strip: that half then lies to the left of the joint.
    Transform* joint = strip->Bones()[1];
    joint->SetLocalRotation(Quaternion::Euler(0, 0, -90));
    camera->Render();
    EXPECT_EQ(PixelAt(target, 5, 8), red);
    EXPECT_EQ(PixelAt(target, 10, 8), black);
    EXPECT_EQ(PixelAt(target, 6, 7), red);
    EXPECT_EQ(PixelAt(target, 5, 8), red);
    EXPECT_EQ(strip->WorldBounds().Min(), (Vector3{-1, -0.5f, 0}));
    EXPECT_EQ(strip->WorldBounds().Max(), (Vector3{0, 0.5f, 0}));
    std::vector<Vector3> longer = strip->GetMesh()->Vertices();
    longer[0].x = longer[1].x = -3;
    strip->GetMesh()->SetVertices(longer);
    EXPECT_EQ(strip->WorldBounds().Min().x, -3);

    // The right half follows its bone away from the rest of the model. A mirrored model still shows its front side.
    joint->SetLocalRotation({});
    joint->SetPosition({1, 1.5f, 0});
    camera->Render();
    EXPECT_EQ(PixelAt(target, 14, 12), red);
    strip->GetTransform().SetLocalScale({-1, 1, 1});
    camera->Render();
    EXPECT_EQ(PixelAt(target, 1, 12), red);
    EXPECT_EQ(PixelAt(target, 10, 8), red);

    DestroyNow(&joint->GetSceneObject());
    camera->Render();
    EXPECT_EQ(PixelAt(target, 10, 8), red);
    EXPECT_EQ(PixelAt(target, 5, 8), red);
}

TEST_F(ModelTest, ContentCanUseBuiltInShapes) {
    PackedContent content({
        {"resources/Paint.lua", R"(return Material {Shader = "Model/Unlit", Properties = {{Name = "_Color", Vector = "#00ff00"}}})"},
        {"resources/Start.lua", R"(
            local function shape(name, x)
                return Object(name) {LocalPosition = {x, 0, 0}, MeshFilter {Shape = name}, MeshRenderer {SharedMaterials = {"Paint"}}}
            end
            return {shape("Capsule", -1), shape("Cube", 1)}
        )"},
    });
    ASSERT_TRUE(content.Pack()) << content.Messages;
    ASSERT_TRUE(Resources::Open(content.Out()));
    ASSERT_TRUE(Scenes::Replace("Start"));
    MainLoop::RunFrame();
    RenderTexture* target = MakeTarget();
    AddCamera(target)->Render();
    const Color32 green{0, 255, 0, 255}, black{0, 0, 0, 255};
    for (const auto& [x, y, color] :
         {std::tuple{4, 11, green}, {4, 4, green}, {4, 12, black}, {12, 8, green}, {12, 11, black}, {8, 8, black}})
        EXPECT_EQ(PixelAt(target, x, y), color) << x << " " << y;
    EXPECT_EQ(SceneObject::Find("Capsule")->GetComponent<MeshRenderer>()->WorldBounds().Size(), (Vector3{1, 2, 1}));
    EXPECT_EQ(MeshFilter::CreateObject(BuiltInShape::Cube)->GetComponent<MeshRenderer>()->WorldBounds().Size(), Vector3::One);
}
