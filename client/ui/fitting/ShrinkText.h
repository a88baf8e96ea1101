#pragma once

#include "engine/ui/Text.h"

// A text that, with BestFit, gets smaller until all of it can be seen: from the font size BestFitMax down to BestFitMin.
class ShrinkText final : public Text {
public:
    int VisibleLines() const { return m_VisibleLines; }  // the number of lines when the text was last drawn

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<ShrinkText> s_Class;

    void FillGeneratorToFit();

    int m_VisibleLines = 0;
};
