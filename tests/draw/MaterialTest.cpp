/*
 * Checks how materials keep their properties, how renderers share or copy them, and what their
 * shaders draw. A renderer starts with shared materials and gets a copy when its own is asked for;
 * the copy then takes the shared one's place in that renderer. The drawing tests render squares
 * and read pixels back.
 */
#include "engine/draw/Material.h"
#include "engine/object/Class.h"
#include "tests/draw/Shapes.h"

class MaterialTest : public DrawTest {};

TEST_F(MaterialTest, TakesAnyPropertyAndGivesOnlyThoseOfItsShader) {
    Material material(Shader::Find("UI/Transition"));
    EXPECT_TRUE(material.HasProperty("_Progress"));
    EXPECT_EQ(material.GetColor("_Color"), Color::White);  // the shader's own value
    material.SetFloat("_Progress", 0.25f);
    // Setting a property that the shader lacks is allowed, but has no effect: reading it gives 0
    // or null.
    material.SetFloat("_Unknown", 1);
    material.SetTexture("_Unknown2", Texture2D::White());
    EXPECT_EQ(material.GetFloat("_Progress"), 0.25f);
    EXPECT_FALSE(material.HasProperty("_Unknown"));
    EXPECT_EQ(material.GetFloat("_Unknown"), 0);
    EXPECT_EQ(material.GetTexture("_Unknown2"), nullptr);
    EXPECT_EQ(material.RenderQueue(), 3000);
    EXPECT_EQ(Shader::Find("No/Such"), nullptr);
}

TEST_F(MaterialTest, IsSharedUntilARendererAsksForItsOwn) {
    Shape *first = AddSquare({}, {}), *second = AddSquare({}, {});
    Material* shared = MakeMaterial("Model/Unlit", {1, 0, 0, 1});
    shared->SetName("Body");
    // The empty second slot must still be there after the first material was copied.
    first->SetSharedMaterials({shared, nullptr});
    second->SetSharedMaterials({shared});

    Material* own = first->OwnMaterial();
    EXPECT_NE(own, shared);
    EXPECT_EQ(own->Name(), "Body");
    EXPECT_EQ(first->OwnMaterial(), own);
    EXPECT_THAT(first->OwnMaterials(), testing::ElementsAre(own, nullptr));
    EXPECT_EQ(first->SharedMaterial(), own);
    // Changes the copy alone; the second renderer still has the shared material in red.
    own->SetMainColor({0, 1, 0, 1});
    EXPECT_EQ(second->SharedMaterial()->MainColor(), (Color{1, 0, 0, 1}));

    // A copy of the object shares the original's own material. When the copy is destroyed, the material stays.
    const auto* copy = SceneObject::Copy(&first->GetSceneObject())->GetComponent<Shape>();
    EXPECT_EQ(copy->SharedMaterial(), own);
    // The Ref becomes false if the material is destroyed, so it shows whether the copied object
    // took the material along.
    const Ref<Material> watched = own;
    DestroyNow(&copy->GetSceneObject());
    EXPECT_TRUE(watched);
}

// Glyphs, for example, are written into their texture one by one, between draws.
TEST_F(MaterialTest, ShowsWhatIsWrittenIntoAPictureLater) {
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    Texture2D* const pictures[] = {new Texture2D(1, 1), new Texture2D(1, 1)};
    for (int i = 0; i < 2; ++i) {
        pictures[i]->SetPixels({{255, 255, 255, 255}});
        Material* material = MakeMaterial("Model/Unlit", Color::White);
        material->SetMainTexture(pictures[i]);
        AddSquare({i * 2 - 1.0f, 0, 0}, {})->SetSharedMaterials({material});
    }
    // Holds what each picture should show by now. Both are checked after each write, since a write
    // to one must not disturb the other.
    Color32 shown[] = {{255, 255, 255, 255}, {255, 255, 255, 255}};
    for (const Color32 color : {Color32{255, 0, 0, 255}, Color32{0, 255, 0, 255}, Color32{0, 0, 255, 255}})
        for (int written = 0; written < 2; ++written) {
            // Both pictures have been drawn before one is rewritten. If the second draw still used
            // the old content, the checks below would fail.
            camera->Render();
            // The assignment hands the color to the picture and to the expected values at once.
            pictures[written]->SetPixels({shown[written] = color});
            camera->Render();
            EXPECT_EQ(PixelAt(target, 4, 8), shown[0]);
            EXPECT_EQ(PixelAt(target, 12, 8), shown[1]);
        }
}

// Each listed shader has the properties beside it, and all but "Shadow/Projector" draw something.
TEST_F(MaterialTest, HasEveryShaderThatIsAskedFor) {
    RenderTexture* target = MakeTarget();
    Camera* camera = AddCamera(target);
    Shape* square = AddSquare({0, 0, 0}, {});
    const struct {
        const char* Shader;
        const char* Keyword;
        std::vector<const char*> Properties;
    } wanted[] = {
        {"UI/Default", "", {"_MainTex", "_Color", "_Stencil", "_StencilComp"}},
        {"UI/Gray", "", {}},
        {"UI/Overlay", "", {}},
        {"UI/Rendered", "", {"_EnableMask"}},
        {"UI/Transition", "", {"_MainTex", "_Progress"}},
        {"UI/Emoji", "", {"_EmojiTex"}},
        {"Effect/Alpha", "", {"_TintColor"}},
        {"Effect/Add", "", {"_TintColor", "_Stencil", "_StencilComp"}},
        {"Model/Face", "", {"_MainTex", "_BumpMap"}},
        {"Model/Page", "", {"_Color", "_Gray"}},
        {"Model/Evolution", "", {"_Progress"}},
        {"Model/Hologram", "", {}},
        {"Surface/Mirror", "", {"_ReflectionTex"}},
        {"Surface/Water", "", {"_ReflectionTex"}},
        {"Surface/Water", "WATER_EDGEBLEND_ON", {}},
        {"Shadow/Projector", "", {"_ShadowTex", "_bulerWidth", "_shadowfactor"}},
        {"WenkGame/Character/Standard_Toon_light", "", {}},
        {"WenkGame/Character/Standard_Toon_light", "_ORTHOGRAPHIC", {}},
        {"WenkGame/Character/Standard_Toon_Hair_light", "_ORTHOGRAPHIC", {}},
    };
    for (const auto& [name, keyword, properties] : wanted) {
        ASSERT_NE(Shader::Find(name), nullptr) << name;
        auto* material = new Material(Shader::Find(name));
        for (const char* property : properties)
            EXPECT_TRUE(material->HasProperty(property)) << name << ' ' << property;
        material->EnableKeyword(keyword);
        // These textures are set whatever the shader is; one without such a property ignores them,
        // as the first test shows.
        material->SetTexture("_ReflectionTex", Texture2D::White());
        material->SetTexture("_ShadowTex", Texture2D::White());
        square->SetSharedMaterial(material);
        // A blue of 0.2 is stored as 0.2 * 255 = 51, with alpha 0. A pixel that differs in any
        // channel counts as drawn, so even opaque black does.
        camera->SetBackground({0, 0, 0.2f, 0});
        camera->Render();
        if (std::string_view(name) != "Shadow/Projector")
            EXPECT_NE(PixelAt(target, 8, 8), (Color32{0, 0, 51, 0})) << name << ' ' << keyword;
    }
}
