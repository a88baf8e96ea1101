#include "tests/script/ScriptFixture.h"

// A script makes a text and an input field, listens to the field's changes, and reads the text's preferred width.
TEST_F(ScriptFixture, WorksWithTextsAndInputFields) {
    ASSERT_EQ(Run(R"(
        local screen = SceneObject.New("Screen")
        screen:AddComponent("Canvas")
        local object = SceneObject.New("Name")
        object.Transform:SetParent(screen.Transform, false)
        Label = object:AddComponent("Text")
        Label.FontSize = 30
        Label.Alignment = TextAlignment.MiddleCenter
        Field = screen:AddComponent("InputField")
        Field.TextComponent = Label
        Heard = ""
        Field.OnValueChanged:Add(function(text) Heard = Heard .. text .. ";" end)
        Field.Text = "你好"
        Field.Text = "你好"
        Field.CharacterLimit = 3
        Field.Text = "monster"
    )"),
              "");
    EXPECT_EQ(Run("return Heard .. Label.Text .. Field.CaretPosition"), "你好;mon;mon0");
    EXPECT_EQ(Run("Label.Text = '好好' return Label.PreferredWidth >= 60"), "True");
}
