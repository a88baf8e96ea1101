#pragma once

#include "engine/ui/Graphic.h"

// Draws nothing, and still catches the pointer over its rectangle.
class BlockingGraphic : public MaskableGraphic {
protected:
    void FillMesh(VertexBuffer& mesh) override;

private:
    static const Class<BlockingGraphic> s_Class;
};
