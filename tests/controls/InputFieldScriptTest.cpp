#include "tests/script/ScriptFixture.h"

// Scripts make texts and input fields, read their sizes and hear of changes.
TEST_F(ScriptFixture, WorksWithTextsAndInputFields) {
    ASSERT_EQ(Run(R"(
        local screen = SceneObject.New("Screen")
        screen:AddComponent("Canvas")
        local object = SceneObject.New("Name")
        object.transform:SetParent(screen.transform, false)
        Label = object:AddComponent("Text")
        Label.fontSize = 30
        Label.alignment = TextAlignment.MiddleCenter
        Field = screen:AddComponent("InputField")
        Field.textComponent = Label
        Heard = ""
        Field.onValueChanged:AddListener(function(text) Heard = Heard .. text .. ";" end)
        Field.text = "你好"
        Field.text = "你好"
        Field.characterLimit = 3
        Field.text = "monster"
    )"), "");
    EXPECT_EQ(Run("return Heard .. Label.text .. Field.caretPosition"), "你好;mon;mon0");
    EXPECT_EQ(Run("Label.text = '好好' return Label.preferredWidth >= 60"), "True");
}
