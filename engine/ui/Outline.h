#pragma once

#include "engine/ui/Shadow.h"

// A shadow to all four corners.
class Outline : public Shadow {
public:
    void ModifyMesh(VertexBuffer& mesh) override;

private:
    static const Class<Outline> s_Class;
};
