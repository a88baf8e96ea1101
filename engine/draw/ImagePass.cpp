/*
 * Draws one quad over a picture or a part of it. The public functions end in the first Draw below,
 * which sets target, viewport and matrices, streams four vertices and puts the camera's values
 * back. Passes that can be put off go through Drawing::Fill with everything they need captured;
 * CopyInto draws at once.
 */
#include "engine/draw/ImagePass.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Material.h"
#include "engine/draw/RenderTexture.h"
#include "engine/object/BuiltIn.h"

namespace {

const Material& PlainCopy() {
    // A static inside the function, so the shader isn't looked up before the first call.
    static BuiltIn<Material> material([] { return new Material(Shader::Find("Hidden/Copy")); });
    return *material.Get();
}

// Bottom left, top left, top right, bottom right: the order around the quad that the triangles in
// Draw expect.
constexpr std::array<ImagePass::Corner, 4> WholePicture{
    {{{0, 0}, {0, 0, 0}}, {{0, 1}, {0, 1, 0}}, {{1, 1}, {1, 1, 0}}, {{1, 0}, {1, 0, 0}}}};

Rect WholeOf(const RenderTexture& picture) { return {0, 0, static_cast<float>(picture.Width()), static_cast<float>(picture.Height())}; }

void Draw(Texture* source, RenderTexture* to, const Rect& part, const Material& material, int pass,
          const std::array<ImagePass::Corner, 4>& corners) {
    GraphicsDevice& device = GraphicsDevice::Get();
    // A texture can't be read and drawn into at once: one that is drawn over itself is copied first.
    if (source == to) {
        RenderTexture* copy = RenderTexture::GetTemporary(to->Width(), to->Height());
        device.CopyPicture(*to, WholeOf(*to), *copy);
        // Goes only one level deep, since the source is now the copy and no longer the target.
        Draw(copy, to, part, material, pass, corners);
        RenderTexture::ReleaseTemporary(copy);
        return;
    }
    if (!device.SetTarget(to))
        return;
    // The corners' 0 to 1 is stretched over this rectangle, so the same quad can fill a part or
    // the whole. Fractions of a pixel are cut off.
    device.SetViewport(static_cast<int>(part.x), static_cast<int>(part.y), static_cast<int>(part.width), static_cast<int>(part.height));
    // Sets matrices with which corners from 0 to 1 cover the picture in every shader program. All other values of the
    // camera stay.
    const GraphicsDevice::Surroundings before = device.GetSurroundings();
    GraphicsDevice::Surroundings flat = before;
    flat.WorldToView = {};
    flat.ViewToClip = Matrix::Orthographic(0, 1, 0, 1, -100, 100);
    device.SetSurroundings(flat);
    if (device.SetLook({.DrawnWith = &material, .Pass = pass, .MainTexture = source, .CoversPicture = true})) {
        std::array<Vertex, 4> vertices;
        for (int i = 0; i < 4; ++i) {
            vertices[i].Position = corners[i].Position;
            vertices[i].Uv[0] = corners[i].Uv;
        }
        constexpr std::uint32_t triangles[] = {0, 1, 2, 2, 3, 0};
        device.Draw(device.Stream(vertices, triangles), 0, 6, {});
    }
    // Also reached when SetLook fails, so that the camera's own matrices come back either way.
    device.SetSurroundings(before);
}

void Draw(Texture* source, RenderTexture* target, const Material& material, int pass, const std::array<ImagePass::Corner, 4>& corners) {
    // Looked up when the pass is drawn, which for one that was put off is later than the request.
    RenderTexture* const to = target ? target : Drawing::ScreenPicture();
    Draw(source, to, WholeOf(*to), material, pass, corners);
}

// A pass that is put off gets a copy of the material, as it is now.
void Fill(Texture* source, RenderTexture* target, Material& material, int pass, const std::array<ImagePass::Corner, 4>& corners) {
    // Drawn at once, the pass can use the caller's material itself, as nothing can change it in
    // between.
    if (!Drawing::IsPutOff()) {
        Draw(source, target, material, pass, corners);
        return;
    }
    Drawing::Fill(
        target, [source = Ref<Texture>(source), target = Ref<RenderTexture>(target), material = Keep<Material>(new Material(&material)),
                 pass, corners] { Draw(source.Get(), target.Get(), *material, pass, corners); });
}

}  // namespace

void ImagePass::Copy(Texture* source, RenderTexture* target) {
    if (!source)
        return;
    Drawing::Fill(target, [source = Ref<Texture>(source), target = Ref<RenderTexture>(target)] {
        // Tested again because the picture may be gone by the time this runs.
        if (source)
            Draw(source.Get(), target.Get(), PlainCopy(), 0, WholePicture);
    });
}

void ImagePass::Copy(Texture* source, RenderTexture* target, Material& material, int pass) {
    Fill(source, target, material, pass, WholePicture);
}

void ImagePass::CopyInto(Texture& source, RenderTexture& target, const Rect& part) {
    Draw(&source, &target, part, PlainCopy(), 0, WholePicture);
}

void ImagePass::DrawQuad(RenderTexture* target, Material& material, int pass, const std::array<Corner, 4>& corners) {
    Fill(nullptr, target, material, pass, corners);
}
