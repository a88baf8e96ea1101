#pragma once

#include "engine/draw/Texture.h"

// How colours are kept. Devices may use 8 bits a channel for the 16-bit formats Argb4444 and Argb1555, too.
enum class RenderTextureFormat : int {
    Argb32 = 0,  // 8 bits a channel
    Argb4444 = 5,
    Argb1555 = 6,
    Default = 7,
};

// A picture that cameras draw into and that materials and images can show. Its pixels are created by Create, or when they
// are first used. In scripts, RenderTexture.New takes width, height and DepthBits.
class RenderTexture : public Texture {
public:
    RenderTexture() = default;
    // The depth buffer always has 24 bits. A size that no device can hold is an error when the pixels are needed, not here.
    RenderTexture(int width, int height, int depthBits, RenderTextureFormat format = RenderTextureFormat::Default);
    ~RenderTexture() override;

    int Width() const override { return m_Width; }
    int Height() const override { return m_Height; }         // can be set whenever Width can
    int DepthBits() const { return m_DepthBits; }            // has no effect: there are always 24
    RenderTextureFormat Format() const { return m_Format; }  // has no effect: pixels always have 8 bits a channel
    int Samples() const { return m_Samples; }                // for each pixel: 1, 2, 4 or 8
    bool HasMipMaps() const { return m_MipMaps; }            // also keeps smaller copies of the picture, for things far away
    bool IsSrgb() const { return m_Srgb; }                   // has no effect

    // Can be set until Create or the first use, and again after Release. In between, changes are ignored with a warning.
    void SetWidth(int width);
    void SetHeight(int height);
    void SetDepthBits(int bits);
    void SetFormat(RenderTextureFormat format);
    void SetSamples(int samples);
    void SetMipMaps(bool on);
    void SetSrgb(bool on);

    // Creates the pixels before their first use; false when the device can't hold them. While nothing is drawn, as without a
    // window, the pixels are created later, and only a size of 0 or less gives false.
    bool Create();
    bool IsCreated() const { return m_Created; }
    void Release();          // frees the pixels, and keeps size and format; the next use creates new pixels
    void DiscardContents();  // tells the device that the present pixels aren't needed any more

    // The render texture from which Texture2D::ReadPixels reads. Nothing: the screen.
    static RenderTexture* Active();
    static void SetActive(RenderTexture* texture);

    // Returns a render texture from a pool, with undefined content, for passes that need it only for a moment.
    // ReleaseTemporary puts it back.
    static RenderTexture* GetTemporary(int width, int height, int depthBits = 0, RenderTextureFormat format = RenderTextureFormat::Default);
    static void ReleaseTemporary(RenderTexture* texture);  // gives a texture from GetTemporary back: it mustn't be used any more

private:
    friend class GraphicsDevice;

    static const Class<RenderTexture> s_Class;

    bool CanStillChange(const char* what) const;

    int m_Width = 256, m_Height = 256;
    int m_DepthBits = 0;
    RenderTextureFormat m_Format = RenderTextureFormat::Default;
    int m_Samples = 1;
    bool m_MipMaps = false;
    bool m_Srgb = false;
    bool m_Created = false;
    bool m_IsTemporary = false;

    // OpenGL names: the framebuffer, the depth buffer and, with multisampling, the framebuffer that is drawn into
    // instead, and its colour buffer.
    std::uint32_t m_Framebuffer = 0, m_DepthName = 0, m_SampledFramebuffer = 0, m_SampledColor = 0;
    bool m_NeedsResolve = false;
    bool m_IsWindow = false;  // drawn directly into the window, which needs no names
    // Bits of OpenGL: which buffers have content, and which have to be cleared before they are used.
    std::uint32_t m_FilledBuffers = 0, m_StaleBuffers = 0;
    bool m_HasFailed = false;  // its pixels couldn't be created, which has been logged
};
