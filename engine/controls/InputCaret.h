#pragma once

#include "engine/ui/Graphic.h"

#include <string>

class InputField;

// Draws the caret or the selection of an input field, on a child of the text's object. Only enabled while the field
// gets the keys. Internal to this folder.
class InputCaret final : public MaskableGraphic {
public:
    void Follow(InputField& field);
    void OnFrame() override;

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<InputCaret> s_Class;

    Ref<InputField> m_Field;
    float m_ShownSince = 0;  // when it last moved: a caret that moves doesn't blink
    std::string m_KnownComposition;
};
