#pragma once

#include "engine/ui/Shadow.h"

// Draws the graphic four more times behind itself: moved towards each corner, and with EffectColor in place of its own color.
class Outline : public Shadow {
public:
    void ModifyMesh(VertexBuffer& mesh) override;

private:
    static const Class<Outline> s_Class;
};
