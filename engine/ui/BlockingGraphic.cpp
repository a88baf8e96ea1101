/*
 * Clears the mesh it is asked to fill, so this MaskableGraphic takes part without any vertices.
 */
#include "engine/ui/BlockingGraphic.h"

#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

void BlockingGraphic::FillMesh(VertexBuffer& mesh) { mesh.Clear(); }

const Class<BlockingGraphic> BlockingGraphic::s_Class("BlockingGraphic", [](Builder<BlockingGraphic>& c) { c.Base<MaskableGraphic>(); });
