#pragma once

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"

#include <array>

class Material;
class RenderTexture;
class Texture;

// Drawing over whole pictures. A null target is the screen.
namespace ImagePass {

// Fills the target with the source, as it is or through one pass of a material. For this pass, the source replaces the
// material's main texture.
void Copy(Texture* source, RenderTexture* target);
void Copy(Texture* source, RenderTexture* target, Material& material, int pass = 0);

// Fills a part of the target, in pixels from the bottom left. Only for use while a camera draws, as it is never put off.
void CopyInto(Texture& source, RenderTexture& target, const Rect& part);

// Draws one quad with a pass of a material that needs a value of its own at each corner: the shader gets the corner's z as
// it is. x and y go from (0, 0), bottom left, to (1, 1), whatever the target's size. List the corners in order around the quad.
struct Corner {
    Vector2 Uv;
    Vector3 Position;
};
void DrawQuad(RenderTexture* target, Material& material, int pass, const std::array<Corner, 4>& corners);

}  // namespace ImagePass
