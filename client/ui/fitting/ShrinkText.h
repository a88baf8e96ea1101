#pragma once

#include "engine/ui/Text.h"

// A text that gets smaller until all of it can be seen: with BestFit, from the largest size that it may have down to the smallest.
class ShrinkText final : public Text {
public:
    int VisibleLines() const { return m_VisibleLines; }  // when it was last drawn

protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<ShrinkText> s_Class;

    void FillGeneratorToFit();

    int m_VisibleLines = 0;
};
