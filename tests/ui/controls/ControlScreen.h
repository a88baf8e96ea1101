#pragma once

#include "engine/pack/Resources.h"
#include "tests/pack/PackedContent.h"
#include "tests/ui/panels/ScriptPanel.h"

#include <memory>

// Base of tests that open a screen from content. Each object on it is a global of the scripts, under its own name.
class ControlScreen : public ScriptPanel {
protected:
    // Packs a screen with these elements and opens it as the game opens its panels: copied first, and then moved to its parent.
    void Open(const std::string& elements) {
        std::map<std::string, std::string> files = FilesOfTheGame({"resources/Shapes/Disc.png"});
        for (const char* const sprite : {"Own", "Lit", "Held", "Grey"})
            files[std::string("resources/") + sprite + ".lua"] =
                "return Sprite {Texture = 'resources/Shapes/Disc', PixelRect = {0, 0, 64, 32}}";
        files["resources/Start.lua"] = "return {}";
        files["resources/Screen.lua"] = "return Object 'Screen' {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}}," + elements + "}";
        Content = std::make_unique<PackedContent>(files);
        ASSERT_TRUE(Resources::Open(Content->Out())) << Content->Messages;
        Screen = SceneObject::Copy(Resources::Load<SceneObject>("Screen"));
        Screen->GetTransform().SetParent(Root);
        Screen->GetTransform().SetLocalScale({1, 1, 1});
        Screen->GetTransform().SetLocalPosition({});
        RectTransform::Of(&Screen->GetTransform())->SetSizeDelta({});
        Name(*Screen);
        Loop.Run();
    }
    // The value of a script's expression, as text.
    std::string See(const std::string& what) { return Run("return " + what); }

    std::unique_ptr<PackedContent> Content;
    Ref<SceneObject> Screen;

private:
    void Name(SceneObject& object) {
        Set(object.Name(), &object);
        for (int i = 0; i < object.ChildCount(); ++i)
            Name(*object.Child(i));
    }
};
