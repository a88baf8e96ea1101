#pragma once

#include "engine/object/Asset.h"

#include <cstdint>

template <class T> class Class;

enum class TextureFilter : int { Point = 0, Bilinear = 1, Trilinear = 2 };
enum class TextureWrap : int { Repeat = 0, Clamp = 1 };

// Something that materials and images can show: a picture, or what a camera has drawn.
class Texture : public Asset {
public:
    virtual int Width() const = 0;   // in pixels
    virtual int Height() const = 0;  // in pixels

    // Point: sharp pixels; Bilinear: smooth ones; Trilinear: smooth ones, and smaller copies of pictures for things far away.
    TextureFilter Filter() const { return m_Filter; }
    void SetFilter(TextureFilter filter);
    TextureWrap Wrap() const { return m_Wrap; }  // what is seen beyond the edges: the texture again, or the colour of its edge
    void SetWrap(TextureWrap wrap);

protected:
    friend class GraphicsDevice;

    ~Texture() override;

    TextureFilter m_Filter = TextureFilter::Bilinear;
    TextureWrap m_Wrap = TextureWrap::Clamp;

    // The OpenGL name of the texture, created at its first use, and whether filter and wrap have to be applied to it again.
    std::uint32_t m_DeviceName = 0;
    bool m_SamplingIsStale = true;
    int m_MipLimit = 0;  // RenderSettings::TextureMipLimit as it was applied last

private:
    static const Class<Texture> s_Class;
};
