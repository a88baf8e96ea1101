#include "engine/draw/Texture.h"

#include "engine/draw/GraphicsDevice.h"

Texture::~Texture() { GraphicsDevice::Forget(*this); }

void Texture::SetFilter(TextureFilter filter) {
    m_Filter = filter;
    m_SamplingIsStale = true;
}

void Texture::SetWrap(TextureWrap wrap) {
    m_Wrap = wrap;
    m_SamplingIsStale = true;
}

static const Class<TextureFilter> s_Filter("TextureFilter", [](Builder<TextureFilter>& c) {
    c.Value("Point", TextureFilter::Point);
    c.Value("Bilinear", TextureFilter::Bilinear);
    c.Value("Trilinear", TextureFilter::Trilinear);
});

static const Class<TextureWrap> s_Wrap("TextureWrap", [](Builder<TextureWrap>& c) {
    c.Value("Repeat", TextureWrap::Repeat);
    c.Value("Clamp", TextureWrap::Clamp);
});

const Class<Texture> Texture::s_Class("Texture", [](Builder<Texture>& c) {
    c.Base<Asset>();
    c.Field("Filter", &Texture::m_Filter, &Texture::SetFilter);
    c.Field("Wrap", &Texture::m_Wrap, &Texture::SetWrap);
    c.Property("Width", &Texture::Width);
    c.Property("Height", &Texture::Height);
});
