/*
 * Keeps the settings of render textures, while GraphicsDevice makes and frees their pixels. The
 * setters work only as long as m_Created is false; Release makes it false again. A pool shared by
 * all callers holds temporary textures that are free: GetTemporary takes one out or makes a new
 * one, and ReleaseTemporary puts it back.
 */
#include "engine/draw/RenderTexture.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <vector>

namespace {

Ref<RenderTexture> s_Active;
// In the order in which they were given back, the oldest in front. An entry can read as null, so
// its pointer is checked before use.
std::vector<Use<RenderTexture>> s_Pool;  // given back, to be used again
constexpr std::size_t PoolSize = 8;

}  // namespace

RenderTexture::RenderTexture(int width, int height, int depthBits, RenderTextureFormat format)
    : m_Width(width), m_Height(height), m_DepthBits(depthBits), m_Format(format) {}

// Forget is static and needs no GraphicsDevice::Get() here, and it is called even if the texture
// never had pixels.
RenderTexture::~RenderTexture() { GraphicsDevice::Forget(*this); }

// The setters ask this only when the new value differs. With a created texture 256 wide,
// SetWidth(256) does nothing silently, while SetWidth(512) logs the warning and leaves 256.
bool RenderTexture::CanStillChange(const char* what) const {
    if (!m_Created)
        return true;
    Log::Warning("\"" + Name() + "\" is in use: its " + what + " stays as it is.");
    return false;
}

void RenderTexture::SetWidth(int width) {
    if (width != m_Width && CanStillChange("width"))
        m_Width = width;
}

void RenderTexture::SetHeight(int height) {
    if (height != m_Height && CanStillChange("height"))
        m_Height = height;
}

void RenderTexture::SetDepthBits(int bits) {
    if (bits != m_DepthBits && CanStillChange("depth"))
        m_DepthBits = bits;
}

void RenderTexture::SetFormat(RenderTextureFormat format) {
    if (format != m_Format && CanStillChange("format"))
        m_Format = format;
}

void RenderTexture::SetSamples(int samples) {
    if (samples != m_Samples && CanStillChange("number of samples"))
        m_Samples = samples;
}

void RenderTexture::SetMipMaps(bool on) {
    if (on != m_MipMaps && CanStillChange("mip maps"))
        m_MipMaps = on;
}

void RenderTexture::SetSrgb(bool on) {
    if (on != m_Srgb && CanStillChange("colour space"))
        m_Srgb = on;
}

bool RenderTexture::Create() {
    // While drawing is put off, only the state changes. The pixels are created when something is drawn.
    if (Drawing::IsPutOff()) {
        // From here on the setters refuse changes, so the size can't change before the drawing
        // that was put off is done. A size such as 256 x 0 gives false, and the texture can still
        // be changed.
        m_Created = m_Width > 0 && m_Height > 0;
        return m_Created;
    }
    return GraphicsDevice::Get().Make(*this);
}

void RenderTexture::Release() {
    GraphicsDevice::Forget(*this);
    m_Created = false;
}

void RenderTexture::DiscardContents() {
    // Without a framebuffer there is nothing to discard. That is also so after a Create that was
    // put off, when m_Created is true already.
    if (m_Framebuffer)
        GraphicsDevice::Get().Discard(*this);
}

RenderTexture* RenderTexture::Active() { return s_Active.Get(); }

void RenderTexture::SetActive(RenderTexture* texture) { s_Active = texture; }

RenderTexture* RenderTexture::GetTemporary(int width, int height, int depthBits, RenderTextureFormat format) {
    // Only an exact match will do: a free texture of 512 x 512 isn't used for 256 x 256, and
    // Default and Argb32 count as different formats.
    const auto found = std::ranges::find_if(s_Pool, [&](const Use<RenderTexture>& use) {
        const RenderTexture* free = use.Get();
        return free && free->m_Width == width && free->m_Height == height && free->m_DepthBits == depthBits && free->m_Format == format;
    });
    RenderTexture* texture;
    if (found != s_Pool.end()) {
        // Read before the erase, which makes `found` invalid. Outside the pool the texture counts
        // as in use, so no second caller can get it.
        texture = found->Get();
        s_Pool.erase(found);
    } else {
        texture = new RenderTexture(width, height, depthBits, format);
        texture->SetName("Temporary");
        texture->HideFlags = Object::HelperFlags;
        // ReleaseTemporary accepts only textures with this mark.
        texture->m_IsTemporary = true;
    }
    // Set for textures from the pool as well, since their last user may have changed both.
    texture->SetFilter(TextureFilter::Bilinear);
    texture->SetWrap(TextureWrap::Clamp);
    return texture;
}

void RenderTexture::ReleaseTemporary(RenderTexture* texture) {
    if (!texture)
        return;
    // A texture that was in the pool twice would be handed to two callers at the same time.
    const bool isFree = std::ranges::any_of(s_Pool, [&](const auto& use) { return use.Get() == texture; });
    if (!texture->m_IsTemporary || isFree) {
        Log::Warning("\"" + texture->Name() + "\" is no temporary render texture in use.");
        return;
    }
    // With eight free textures, the one that has waited longest makes room for the new one.
    if (s_Pool.size() == PoolSize) {
        if (RenderTexture* oldest = s_Pool.front().Get())
            Destroy(oldest);
        s_Pool.erase(s_Pool.begin());
    }
    // The pixels aren't released, so the next caller that asks for the same size and format can
    // use them again.
    s_Pool.emplace_back(texture);
}

static const Class<RenderTextureFormat> s_Format("RenderTextureFormat");

const Class<RenderTexture> RenderTexture::s_Class("RenderTexture", [](Builder<RenderTexture>& c) {
    c.Base<Texture>();
    c.Field("Width", &RenderTexture::m_Width, &RenderTexture::SetWidth);
    c.Field("Height", &RenderTexture::m_Height, &RenderTexture::SetHeight);
    c.Field("DepthBits", &RenderTexture::m_DepthBits, &RenderTexture::SetDepthBits);
    c.Field("Format", &RenderTexture::m_Format, &RenderTexture::SetFormat);
    c.Field("Samples", &RenderTexture::m_Samples, &RenderTexture::SetSamples);
    c.New<int, int, int>();
    c.New<int, int, int, RenderTextureFormat>();
    c.Property("MipMaps", &RenderTexture::HasMipMaps, &RenderTexture::SetMipMaps);
    c.Property("Srgb", &RenderTexture::IsSrgb, &RenderTexture::SetSrgb);
    c.Property("Active", &RenderTexture::Active, &RenderTexture::SetActive);
    c.Function("Create", &RenderTexture::Create);
    c.Function("IsCreated", &RenderTexture::IsCreated);
    c.Function("Release", &RenderTexture::Release);
    c.Function("DiscardContents", &RenderTexture::DiscardContents);
    // A function pointer doesn't carry C++ default arguments, so those for depthBits and format
    // are repeated here and have to match the header.
    c.Function("GetTemporary", &RenderTexture::GetTemporary, Defaults(0, RenderTextureFormat::Default));
    c.Function("ReleaseTemporary", &RenderTexture::ReleaseTemporary);
});
