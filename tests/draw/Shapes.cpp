/*
 * Builds the small scenes that drawing tests share and reads back what was drawn. AddSquare and
 * AddCamera create an object with one component each, and AddSquare takes its material from
 * MakeMaterial. Read goes through the active render texture, which is shared state, and leaves it
 * at null.
 */
#include "tests/draw/Shapes.h"

#include "engine/object/Class.h"

const Class<Shape> Shape::s_Class("Shape", [](Builder<Shape>& c) {
    c.Base<Renderer>();
    c.Saved("Drawn", &Shape::Drawn);
});

DrawTest::DrawTest() { ClassInfo::DescribeAll(); }

Material* DrawTest::MakeMaterial(const char* shader, const Color& color, int queue) {
    auto* material = new Material(Shader::Find(shader));
    material->SetMainColor(color);
    material->SetRenderQueue(queue);
    return material;
}

Shape* DrawTest::AddSquare(const Vector3& position, const Color& color, int queue, int layer) {
    SceneObject* object = SceneObject::Create("Square");
    object->SetLayer(layer);
    object->GetTransform().SetPosition(position);
    auto* shape = object->AddComponent<Shape>();
    // The queue also picks the shader: the default 2000 gives Model/Unlit, while 3000 would give
    // Sprite/Default.
    shape->SetSharedMaterial(MakeMaterial(queue > 2500 ? "Sprite/Default" : "Model/Unlit", color, queue));
    return shape;
}

Camera* DrawTest::AddCamera(RenderTexture* target) {
    SceneObject* object = SceneObject::Create("Camera");
    object->GetTransform().SetPosition({0, 0, -10});
    auto* camera = object->AddComponent<Camera>();
    camera->SetOrthographic(true);
    // This is half the visible height, so 4 units are shown.
    camera->SetOrthographicSize(2);
    camera->SetClearing(ClearMode::Color);
    camera->SetBackground(Color::Black);
    camera->SetTarget(target);
    return camera;
}

Texture2D* DrawTest::Read(RenderTexture* target) {
    auto* picture = new Texture2D(target->Width(), target->Height());
    RenderTexture::SetActive(target);
    picture->ReadPixels({0, 0, static_cast<float>(target->Width()), static_cast<float>(target->Height())}, 0, 0);
    // A test that has made a target active itself must do so again after reading a pixel this way.
    RenderTexture::SetActive(nullptr);
    return picture;
}

// GoogleTest finds this function by its name when it prints a failed comparison. The casts make
// the channels print as numbers instead of characters.
void PrintTo(const Color32& c, std::ostream* out) {
    *out << '(' << int(c.r) << ' ' << int(c.g) << ' ' << int(c.b) << ' ' << int(c.a) << ')';
}
