/*
 * Holds what all textures share: how they are sampled and their tie to the graphics device. The
 * setters don't call OpenGL, they only mark the sampling as stale.
 */
#include "engine/draw/Texture.h"

#include "engine/draw/GraphicsDevice.h"
#include "engine/object/Class.h"

// The derived part is already destroyed here, so Forget mustn't call Width or Height.
Texture::~Texture() { GraphicsDevice::Forget(*this); }

void Texture::SetFilter(TextureFilter filter) {
    m_Filter = filter;
    m_SamplingIsStale = true;
}

void Texture::SetWrap(TextureWrap wrap) {
    m_Wrap = wrap;
    m_SamplingIsStale = true;
}

static const Class<TextureFilter> s_Filter("TextureFilter");

static const Class<TextureWrap> s_Wrap("TextureWrap");

const Class<Texture> Texture::s_Class("Texture", [](Builder<Texture>& c) {
    c.Base<Asset>();
    c.Field("Filter", &Texture::m_Filter, &Texture::SetFilter);
    c.Field("Wrap", &Texture::m_Wrap, &Texture::SetWrap);
    c.Property("Width", &Texture::Width);
    c.Property("Height", &Texture::Height);
});
