/*
 * Checks which parts of a model get an extra material and which of equal ones go again. Four parts
 * share one skin, materials are added and removed by name, and `looks` lists what each part then
 * wears.
 */
#include "client/looks/GameTownShaderControl.h"

#include "engine/object/Class.h"
#include "tests/draw/Shapes.h"

using testing::ElementsAre;

namespace {
class Holograms : public DrawTest {};
}  // namespace

TEST_F(Holograms, LieOverWhatIsCalledABody) {
    SceneObject* const model = SceneObject::Create("Model");
    const auto make = [](const char* name) {
        auto* const material = new Material(Shader::Find("Model/Lit"));
        material->SetName(name);
        return material;
    };
    Material* const skin = make("Skin");
    const auto add = [&](const char* name) {
        SceneObject* const part = SceneObject::Create(name);
        part->SetParent(model);
        part->AddComponent<Shape>()->SetSharedMaterial(skin);
        return part->GetComponent<Shape>();
    };
    const Shape *const body = add("UpperBody"), *const head = add("Head"), *const small = add("body"), *const hidden = add("Body");
    // This name would match, but the part is inactive, so it must keep just its skin. The part
    // called "body" differs in case alone and is left out as well.
    hidden->GetSceneObject().SetActive(false);
    const auto looks = [](const Shape* part) {
        std::vector<std::string> names;
        for (const Material* const material : part->SharedMaterials())
            names.push_back(material ? material->Name() : "");
        return names;
    };

    for (Material* const material : {make("Glow"), make("Glow"), make("Dust")})
        GameTownShaderControl::AddToBody(model, material);
    // One call takes one of the two equal materials: Skin, Glow, Glow, Dust becomes Skin, Glow,
    // Dust.
    GameTownShaderControl::RemoveFromBody(model, "Glow");
    EXPECT_THAT(looks(body), ElementsAre("Skin", "Glow", "Dust"));
    for (const Shape* const part : {head, small, hidden})
        EXPECT_THAT(looks(part), ElementsAre("Skin"));
    // The first of these calls takes the last Glow; the second finds none and must change nothing.
    GameTownShaderControl::RemoveFromBody(model, "Glow");
    GameTownShaderControl::RemoveFromBody(model, "Glow");
    EXPECT_THAT(looks(body), ElementsAre("Skin", "Dust"));
    GameTownShaderControl::AddToBody(nullptr, skin);
}
