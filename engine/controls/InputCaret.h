#pragma once

#include "engine/ui/Graphic.h"

#include <string>

class InputField;

// The caret or the selection of an input field, below its text. Only there while the field has the keys. Internal to this
// folder.
class InputCaret final : public MaskableGraphic {
public:
    void Follow(InputField& field);
    void OnFrame() override;

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<InputCaret> s_Class;

    Ref<InputField> m_Field;
    float m_ShownSince = 0;  // a caret that moves doesn't blink
    std::string m_KnownComposition;
};
