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

static const Class<TextureFilter> s_Filter("FilterMode", [](Builder<TextureFilter>& c) {
    c.Value("Point", TextureFilter::Point);
    c.Value("Bilinear", TextureFilter::Bilinear);
    c.Value("Trilinear", TextureFilter::Trilinear);
});

static const Class<TextureWrap> s_Wrap("TextureWrapMode", [](Builder<TextureWrap>& c) {
    c.Value("Repeat", TextureWrap::Repeat);
    c.Value("Clamp", TextureWrap::Clamp);
});

const Class<Texture> Texture::s_Class("Texture", [](Builder<Texture>& c) {
    c.Base<Asset>();
    c.Saved("FilterMode", &Texture::m_Filter);
    c.Saved("WrapMode", &Texture::m_Wrap);
    c.Property("width", &Texture::Width);
    c.Property("height", &Texture::Height);
    c.Property("filterMode", &Texture::Filter, &Texture::SetFilter);
    c.Property("wrapMode", &Texture::Wrap, &Texture::SetWrap);
});
