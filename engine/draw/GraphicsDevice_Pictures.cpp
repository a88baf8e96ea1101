/*
 * Keeps the OpenGL ES side of textures and render targets: makes and fills them at first use,
 * switches between targets, clears them and copies between them. A texture to be sampled goes
 * through NameOf, which uploads, makes or resolves it as needed, while drawing starts with
 * SetTarget, which calls Make and then GoTo. m_Place mirrors the bound framebuffer, viewport and
 * scissor box; code that binds framebuffers on its own empties it, so SetTarget has to come before
 * further drawing. The bits in m_FilledBuffers and m_StaleBuffers tell which buffers of a target
 * have content and which still wait for a clear.
 */
#include "engine/draw/GraphicsDevice.h"

#include "engine/draw/Drawing.h"
#include "engine/draw/RenderSettings.h"
#include "engine/log/Log.h"
#include "engine/object/BuiltIn.h"
#include "engine/picture/Picture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// The texture unit for changing textures, apart from those that are used for drawing.
constexpr int WorkUnit = 15;

// The two halves of the one GL_DEPTH24_STENCIL8 buffer of a target, which are best cleared
// together.
constexpr GLbitfield DepthAndMarks = GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;

// Whether this is the screen's picture, and can be drawn directly into the window, which saves a copy.
bool IsLikeWindow(const RenderTexture& picture) {
    // There may be no window, when drawing is off screen. A multisampled picture needs buffers of
    // its own, which Resolve then copies from.
    const Rendering::Window* window = Rendering::GetWindow();
    return window && &picture == Drawing::ScreenPicture() && picture.Samples() <= 1 && picture.Width() == window->Width() &&
           picture.Height() == window->Height();
}

}  // namespace

// Binds through a cache of what each unit holds, so m_BoundTextures and m_ActiveUnit must match
// OpenGL at all times. For a drawing unit that already has the texture nothing is sent, and the
// active unit may then be another one. For WorkUnit the unit is made active in any case, as the
// glTex calls that follow act on the active unit.
void GraphicsDevice::BindTexture(int unit, std::uint32_t name) {
    if (m_BoundTextures[unit] == name && unit != WorkUnit)
        return;
    if (m_ActiveUnit != unit) {  // also for a texture that is still bound to WorkUnit, as the caller will change it there
        glActiveTexture(GL_TEXTURE0 + unit);
        m_ActiveUnit = unit;
    }
    if (m_BoundTextures[unit] != name)
        glBindTexture(GL_TEXTURE_2D, name);
    m_BoundTextures[unit] = name;
}

// One pixel that stands for an even surface: with the usual decoding of c / 255 * 2 - 1, 128 gives
// about 0 and 255 gives 1, so the normal is (0, 0, 1).
Texture* GraphicsDevice::FlatNormal() {
    static BuiltIn<Texture2D> texture([] {
        auto* flat = new Texture2D(1, 1);
        flat->SetName("FlatNormal");
        flat->SetPixels({{128, 128, 255, 255}});
        return flat;
    });
    return texture.Get();
}

// Returns the OpenGL name after bringing the texture up to date, so it can change bindings of
// WorkUnit and, for a render texture, the target. Stale rows are uploaded before the sampling is
// set, because an upload with a new size makes the sampling stale, too.
std::uint32_t GraphicsDevice::NameOf(Texture& texture) {
    bool hasMipMaps = false;
    if (auto* rendered = dynamic_cast<RenderTexture*>(&texture)) {
        if (rendered == m_Place.Target)
            return NameOf(*Texture2D::Black());  // nothing can be read and written at once
        // The caller is drawing to another target, from which Make and Resolve may switch away.
        const Place before = m_Place;
        const bool isMade = Make(*rendered);
        if (isMade)
            Resolve(*rendered);
        // An empty m_Place shows that Make or Resolve bound other framebuffers. GoTo brings back
        // the viewport and clip of the caller as well, which SetTarget would reset to the whole
        // target.
        if (before.Target && !m_Place.Target)
            GoTo(before);
        if (!isMade)
            return NameOf(*Texture2D::Black());
        hasMipMaps = rendered->m_MipMaps;
    } else {
        auto& picture = static_cast<Texture2D&>(texture);
        hasMipMaps = picture.m_Filter == TextureFilter::Trilinear;
        if (picture.m_StaleFrom < picture.m_StaleTo)
            Upload(picture);
    }
    // The mip limit is a global setting that can change at any time, so each texture remembers the
    // one it was set up with. Without mipmaps the limit has no effect, and a difference is
    // ignored.
    if (texture.m_SamplingIsStale || (hasMipMaps && texture.m_MipLimit != RenderSettings::TextureMipLimit))
        ApplySampling(texture, hasMipMaps);
    return texture.m_DeviceName;
}

// Sends the stale rows, from m_StaleFrom up to but not including m_StaleTo, or the whole picture
// if its size differs from that on the device.
void GraphicsDevice::Upload(Texture2D& texture) {
    if (!texture.m_DeviceName)
        glGenTextures(1, &texture.m_DeviceName);
    BindTexture(WorkUnit, texture.m_DeviceName);
    const int width = texture.m_Width, height = texture.m_Height;
    const int from = texture.m_StaleFrom, to = std::min(texture.m_StaleTo, height);  // it may have been higher when rows were marked
    // Emptied before the pixels are fetched, so a picture that can't be decoded is reported once
    // and not at each use.
    texture.m_StaleFrom = texture.m_StaleTo = 0;
    std::span<const Color32> pixels;
    // Has to live until the upload below, as the span only points into it.
    std::vector<Color32> replacement;
    try {
        pixels = texture.Pixels();
    } catch (const std::exception& error) {
        Log::Error("\"" + texture.Name() + "\" is drawn white. " + error.what());
        replacement.resize(std::size_t(width) * height);
        pixels = replacement;
    }
    if (texture.m_DeviceWidth != width || texture.m_DeviceHeight != height) {
        texture.m_DeviceWidth = width;
        texture.m_DeviceHeight = height;
        // A new texture starts with a minifying filter that expects mipmaps, and without them it
        // can't be sampled, so NameOf has to call ApplySampling before the first use.
        texture.m_SamplingIsStale = true;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    } else {
        // For a texture 256 pixels wide with stale rows 10 to 14, this sends 4 rows, starting at
        // pixel 10 * 256 = 2560.
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, from, width, to - from, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data() + std::size_t(from) * width);
    }
    if (texture.m_Filter == TextureFilter::Trilinear)
        glGenerateMipmap(GL_TEXTURE_2D);
    if (!texture.m_File.empty())
        texture.m_Pixels = {};  // saves memory: they can be decoded again from the file, which is smaller
}

// Sets filters, wrapping and the finest mip level that may be used. Both stamps are updated first,
// so NameOf won't come here again until something changes.
void GraphicsDevice::ApplySampling(Texture& texture, bool hasMipMaps) {
    texture.m_SamplingIsStale = false;
    texture.m_MipLimit = RenderSettings::TextureMipLimit;
    BindTexture(WorkUnit, texture.m_DeviceName);
    const bool isSharp = texture.m_Filter == TextureFilter::Point;
    const GLint near = isSharp ? GL_NEAREST : GL_LINEAR;
    // The minifying filter may name mipmaps only if the texture has them, or OpenGL treats the
    // texture as incomplete.
    const GLint far = !hasMipMaps ? near : isSharp ? GL_NEAREST_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    const GLint wrap = texture.m_Wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    if (hasMipMaps)
        glGenerateMipmap(GL_TEXTURE_2D);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, far);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    // With a limit of 2, a texture of 256 x 256 pixels is sampled from level 2 on, which has 64 x
    // 64. Limits outside 0 to 4 are clamped.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, hasMipMaps ? std::clamp(RenderSettings::TextureMipLimit, 0, 4) : 0);
}

// Returns at once for a texture that has been made, so it is cheap to call before each use. Making
// one binds other framebuffers and leaves m_Place empty, whether it succeeds or not.
bool GraphicsDevice::Make(RenderTexture& texture) {
    if (texture.m_Framebuffer || texture.m_IsWindow)
        return true;
    if (IsLikeWindow(texture)) {
        // No objects are created: m_Framebuffer stays 0, which is the window's own framebuffer in
        // OpenGL. All of its buffers count as stale, as their content is unknown.
        texture.m_IsWindow = texture.m_Created = true;
        texture.m_StaleBuffers = GL_COLOR_BUFFER_BIT | DepthAndMarks;
        return true;
    }
    const int width = texture.m_Width, height = texture.m_Height;
    if (width < 1 || height < 1 || width > Picture::MaxSize || height > Picture::MaxSize) {
        // The flag keeps the message from being logged again at each attempt to use the texture.
        // Forget resets it.
        if (!texture.m_HasFailed)
            Log::Error("Render texture \"" + texture.Name() + "\" can't be " + std::to_string(width) + " x " + std::to_string(height) +
                       " pixels.");
        texture.m_HasFailed = true;
        return false;
    }

    glGenTextures(1, &texture.m_DeviceName);
    BindTexture(WorkUnit, texture.m_DeviceName);
    // Argb4444 and Argb1555 get 8 bits a channel, too: the memory that 16 bits a pixel would save isn't worth the loss of colour.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    texture.m_SamplingIsStale = true;
    // Cameras need depth even for a texture that asks for none, or what is behind would cover what is in front.
    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    // At most what the device can do: 8 samples become 4 if it has no more than 4. With 1 or fewer
    // the count is 0, which gives an ordinary renderbuffer.
    const int samples = texture.m_Samples > 1 ? std::min(texture.m_Samples, mostSamples) : 0;
    glGenRenderbuffers(1, &texture.m_DepthName);
    glBindRenderbuffer(GL_RENDERBUFFER, texture.m_DepthName);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width, height);

    glGenFramebuffers(1, &texture.m_Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, texture.m_Framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.m_DeviceName, 0);
    // With multisampling there are two framebuffers: drawing goes to the sampled one, and Resolve
    // copies its colours to the one with the texture.
    if (samples) {
        glGenFramebuffers(1, &texture.m_SampledFramebuffer);
        glGenRenderbuffers(1, &texture.m_SampledColor);
        glBindRenderbuffer(GL_RENDERBUFFER, texture.m_SampledColor);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, texture.m_SampledFramebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, texture.m_SampledColor);
    }
    // Goes to the framebuffer bound last, so to the sampled one if there is one. Depth must be
    // there, as it needs the same number of samples as the colours it is drawn with.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, texture.m_DepthName);
    const bool isGood = glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE && glGetError() != GL_OUT_OF_MEMORY;
    if (isGood) {
        texture.m_Created = true;
        // New buffers have undefined content. Depth and stencil are cleared when they are first
        // used, and colour right below.
        texture.m_StaleBuffers = DepthAndMarks;
        m_Place = {};
        // Calls Make again, which returns true at once because m_Framebuffer is set by now.
        SetTarget(&texture);
        Clear(Color::Clear);
    } else {
        if (!texture.m_HasFailed)
            Log::Error("The graphics device has no room for render texture \"" + texture.Name() + "\".");
        // Frees what was created before the failure. It also resets m_HasFailed, so the flag has
        // to be set after it.
        Forget(texture);
        texture.m_HasFailed = true;
    }
    m_Place = {};
    return isGood;
}

// Makes what was drawn readable through the texture: colours that still wait for a clear are
// cleared, samples are merged, and mipmaps are computed from the result. m_NeedsResolve limits the
// last two to once after each change.
void GraphicsDevice::Resolve(RenderTexture& texture) {
    if (texture.m_StaleBuffers & GL_COLOR_BUFFER_BIT) {  // nobody has drawn anything
        SetTarget(&texture);
        PrepareBuffers(GL_COLOR_BUFFER_BIT, true);
    }
    if (!texture.m_NeedsResolve)
        return;
    texture.m_NeedsResolve = false;
    if (texture.m_SampledFramebuffer) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, texture.m_SampledFramebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, texture.m_Framebuffer);
        // The scissor box would limit the copy, too. It is switched on again by GoTo, which the
        // empty m_Place leads to.
        glDisable(GL_SCISSOR_TEST);
        glBlitFramebuffer(
            0, 0, texture.m_Width, texture.m_Height, 0, 0, texture.m_Width, texture.m_Height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        m_Place = {};
    }
    if (texture.m_MipMaps) {
        BindTexture(WorkUnit, texture.m_DeviceName);
        glGenerateMipmap(GL_TEXTURE_2D);
    }
}

void GraphicsDevice::Forget(Texture& texture) {
    if (texture.m_DeviceName && s_Device) {
        glDeleteTextures(1, &texture.m_DeviceName);
        // OpenGL may give the number of a deleted texture to a new one. If it were still in the
        // cache, BindTexture would take the new texture for bound and skip it.
        std::ranges::replace(s_Device->m_BoundTextures, texture.m_DeviceName, 0u);
    }
    texture.m_DeviceName = 0;
}

// Puts the texture back to the state before Make, so it can be made again later, with another size
// if need be.
void GraphicsDevice::Forget(RenderTexture& texture) {
    // Otherwise m_Place would point to a texture that may be about to be destroyed, and SetTarget
    // could take its deleted framebuffer for bound.
    if (s_Device && s_Device->m_Place.Target == &texture)
        s_Device->m_Place = {};
    if (s_Device && texture.m_Framebuffer) {
        const GLuint framebuffers[] = {texture.m_Framebuffer, texture.m_SampledFramebuffer};
        const GLuint renderbuffers[] = {texture.m_DepthName, texture.m_SampledColor};
        // The names for multisampling are 0 if there was none, which OpenGL ignores.
        glDeleteFramebuffers(2, framebuffers);
        glDeleteRenderbuffers(2, renderbuffers);
    }
    texture.m_Framebuffer = texture.m_SampledFramebuffer = texture.m_DepthName = texture.m_SampledColor = 0;
    texture.m_NeedsResolve = texture.m_IsWindow = false;
    texture.m_FilledBuffers = texture.m_StaleBuffers = 0;
    texture.m_HasFailed = false;
    Forget(static_cast<Texture&>(texture));
}

// Targets

bool GraphicsDevice::SetTarget(RenderTexture* target) {
    if (!Make(*target))
        return false;
    // A target that is already set keeps its viewport and clip; a new one starts with both
    // covering all of it. A target that was just made counts as new, as Make has emptied m_Place.
    if (m_Place.Target != target)
        GoTo({target, {0, 0, target->m_Width, target->m_Height}, {0, 0, target->m_Width, target->m_Height}});
    return true;
}

// Sends everything in the place without comparing, so it also repairs state that other code has
// changed. The target must not be null and must have been made.
void GraphicsDevice::GoTo(const Place& place) {
    m_Place = place;
    const RenderTexture& target = *place.Target;
    glBindFramebuffer(GL_FRAMEBUFFER, target.m_SampledFramebuffer ? target.m_SampledFramebuffer : target.m_Framebuffer);
    glViewport(place.Viewport[0], place.Viewport[1], place.Viewport[2], place.Viewport[3]);
    glEnable(GL_SCISSOR_TEST);
    glScissor(place.Clip[0], place.Clip[1], place.Clip[2], place.Clip[3]);
}

// Applies to the current target. It also drops any clip, so SetClip has to come after it.
void GraphicsDevice::SetViewport(int x, int y, int width, int height) {
    const int viewport[] = {x, y, width, height};
    if (!std::ranges::equal(viewport, m_Place.Viewport)) {
        std::ranges::copy(viewport, m_Place.Viewport);
        glViewport(x, y, width, height);
    }
    SetClip(nullptr);
}

void GraphicsDevice::SetClip(const Rect* pixels) {
    const auto& [left, bottom, width, height] = m_Place.Viewport;
    int clip[] = {left, bottom, width, height};
    if (pixels) {
        // Pixels whose middle is inside.
        const auto edge = [](float at, int low, int high) {
            // Rounds so that a pixel counts if its middle is inside: a rectangle from 10.4 to 12.6
            // gives the edges 10 and 13, so pixels 10, 11 and 12, with middles at 10.5, 11.5 and
            // 12.5.
            at = std::ceil(at - 0.5f);
            // Limits the edge to the viewport before the conversion to int, which is undefined for
            // values out of range. The negated comparison sends NaN to the low edge.
            return !(at > static_cast<float>(low)) ? low : at > static_cast<float>(high) ? high : static_cast<int>(at);
        };
        clip[0] = edge(pixels->x, left, left + width);
        clip[1] = edge(pixels->y, bottom, bottom + height);
        // A rectangle turned inside out gives width 0, so nothing is drawn; glScissor refuses
        // negative sizes.
        clip[2] = std::max(edge(pixels->Right(), left, left + width) - clip[0], 0);
        clip[3] = std::max(edge(pixels->Top(), bottom, bottom + height) - clip[1], 0);
    }
    if (std::ranges::equal(clip, m_Place.Clip))
        return;
    std::ranges::copy(clip, m_Place.Clip);
    glScissor(clip[0], clip[1], clip[2], clip[3]);
}

void GraphicsDevice::SetCovered(const RenderTexture* target, const Rect& pixels) {
    // DrawElements draws in strips, which meet at the upper and lower edge of the covered part. With multisampling, a
    // software device draws the pixels on both sides of such an edge for each of the strips, and so twice, unless it is an
    // edge of the device's tiles, too.
    constexpr float Tile = 64;
    // Rounds inwards, so nothing outside the covered part is left out: from 50 to 250 gives 64 to
    // 192. If no whole tile remains, as from 10 to 100, nothing counts as covered.
    const float bottom = std::ceil(pixels.y / Tile) * Tile, top = std::floor(pixels.Top() / Tile) * Tile;
    m_CoveredTarget = bottom < top ? target : nullptr;
    const float edges[] = {std::ceil(pixels.x), bottom, std::floor(pixels.Right()), top};
    std::ranges::transform(edges, m_Covered, [](float edge) { return static_cast<int>(edge); });
}

bool GraphicsDevice::Place::IsWhole() const {
    // The viewport doesn't matter here, as glClear obeys only the scissor box. Needs a target.
    return Clip[0] <= 0 && Clip[1] <= 0 && Clip[0] + Clip[2] >= Target->m_Width && Clip[1] + Clip[3] >= Target->m_Height;
}

void GraphicsDevice::Clear(const Color& color) {
    // A clear of a part must not lose an older clear of the whole that is still waiting, so that
    // one is done first. It sets a clear colour of its own, which is why glClearColor comes after
    // it.
    if (!m_Place.IsWhole())
        PrepareBuffers(GL_COLOR_BUFFER_BIT, true);
    glClearColor(color.r, color.g, color.b, color.a);
    EmptyNow(GL_COLOR_BUFFER_BIT);
}

void GraphicsDevice::ClearDepth() { Empty(GL_DEPTH_BUFFER_BIT); }
void GraphicsDevice::ClearDepthAndMarks() { Empty(DepthAndMarks); }
void GraphicsDevice::MarkDepth() { PrepareBuffers(GL_DEPTH_BUFFER_BIT, true); }

// Clearing buffers as a whole is put off until they are used again.
void GraphicsDevice::Empty(std::uint32_t buffers) {
    RenderTexture& target = *m_Place.Target;
    // Buffers that nothing was written to since their last clear drop out here, so repeated clears
    // cost nothing.
    buffers &= target.m_FilledBuffers;
    if (m_Place.IsWhole()) {
        target.m_FilledBuffers &= ~buffers;
        target.m_StaleBuffers |= buffers;
    } else if (buffers) {
        // The rest of the buffer keeps its content, so it still counts as filled.
        EmptyNow(buffers);
    }
}

void GraphicsDevice::EmptyNow(std::uint32_t buffers) {
    // Depth and stencil are one buffer: clearing both is faster than clearing one. So the other one is cleared, too, unless
    // it has content, or still has to be cleared as a whole.
    if (buffers & DepthAndMarks)
        buffers |= DepthAndMarks & ~(m_Place.Target->m_FilledBuffers | m_Place.Target->m_StaleBuffers);
    // glClear obeys the write masks, so they are opened first. The cached state is updated along
    // with them, or a later draw call would rely on a mask that is no longer set.
    if (buffers & GL_COLOR_BUFFER_BIT && std::exchange(m_State.ColorWrite, 1) != 1)
        glColorMask(1, 1, 1, 1);
    if (buffers & GL_DEPTH_BUFFER_BIT && std::exchange(m_State.DepthWrite, 1) != 1)
        glDepthMask(1);
    if (buffers & GL_STENCIL_BUFFER_BIT) {
        glStencilMask(255);
        m_State.Stencil = -1;
    }
    glClear(buffers);
    m_Place.Target->m_StaleBuffers &= ~buffers;
    m_Place.Target->m_NeedsResolve = true;
}

// Does the clear that Empty put off, for the whole target whatever the clip is. With `writes` the
// buffers count as filled from now on, so the next clear takes effect; for mere reading they
// don't.
void GraphicsDevice::PrepareBuffers(std::uint32_t buffers, bool writes) {
    RenderTexture& target = *m_Place.Target;
    if (writes)
        target.m_FilledBuffers |= buffers;
    if (!(target.m_StaleBuffers & buffers))
        return;
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    // If depth or stencil is used, both are cleared if both are stale, in one go.
    EmptyNow(target.m_StaleBuffers & (buffers & DepthAndMarks ? DepthAndMarks : buffers));
    glEnable(GL_SCISSOR_TEST);
}

// Tells the driver that the content isn't needed any more, so it needn't be kept. Depth and
// stencil will be cleared at their next use; nobody may count on the colours until they are drawn
// or cleared anew.
void GraphicsDevice::Discard(RenderTexture& texture) {
    glBindFramebuffer(GL_FRAMEBUFFER, texture.m_Framebuffer);
    constexpr GLenum what[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, what);
    texture.m_FilledBuffers = 0;
    texture.m_StaleBuffers = DepthAndMarks;
    m_Place = {};
}

void GraphicsDevice::CopyPicture(RenderTexture& from, const Rect& pixels, RenderTexture& to) {
    if (!Make(from) || !Make(to))
        return;
    Resolve(from);
    // Between the buffers without multisampling: a multisampled one can't be the target of such a copy.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.m_Framebuffer);
    glDisable(GL_SCISSOR_TEST);
    const int left = static_cast<int>(pixels.x), bottom = static_cast<int>(pixels.y);
    const int width = static_cast<int>(pixels.width), height = static_cast<int>(pixels.height);
    glBlitFramebuffer(left, bottom, left + width, bottom + height, 0, 0, to.m_Width, to.m_Height, GL_COLOR_BUFFER_BIT,
                      width == to.m_Width && height == to.m_Height ? GL_NEAREST : GL_LINEAR);
    // The copy went straight to the texture. Resolving now would replace it with what the
    // multisampled buffer held before.
    to.m_NeedsResolve = false;
    m_Place = {};
}

void GraphicsDevice::CopyDepth(RenderTexture& from) {
    const int width = from.m_Width, height = from.m_Height;
    SetTarget(&from);
    // A clear that was put off has to be done now, or the copy would get the depth of an earlier
    // picture.
    PrepareBuffers(GL_DEPTH_BUFFER_BIT, false);
    // glTexStorage2D fixes the size for good, so another size needs a new texture. The sizes start
    // at 0, so the first call creates one, too.
    if (m_DepthWidth != width || m_DepthHeight != height) {
        glDeleteTextures(1, &m_DepthPicture);
        std::ranges::replace(m_BoundTextures, m_DepthPicture, 0u);
        glGenTextures(1, &m_DepthPicture);
        BindTexture(WorkUnit, m_DepthPicture);
        glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH24_STENCIL8, width, height);
        for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
        for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        if (!m_DepthFramebuffer)
            glGenFramebuffers(1, &m_DepthFramebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, m_DepthFramebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, m_DepthPicture, 0);
        m_DepthWidth = width;
        m_DepthHeight = height;
    }
    // Depth is taken from where it was drawn. Copying from a multisampled buffer needs equal
    // formats and the same rectangle on both sides, which is why the picture has the format and
    // size of the target.
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.m_SampledFramebuffer ? from.m_SampledFramebuffer : from.m_Framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, m_DepthFramebuffer);
    glDisable(GL_SCISSOR_TEST);
    // Copies the stencil buffer, too, though nothing reads it: a software device then copies all bytes as they are, in
    // a fraction of the time.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, GL_NEAREST);
    m_HasDepth = true;
    m_Place = {};
}

// Reads from the framebuffer with the merged colours, as glReadPixels can't read multisampled
// ones. Rows come from the bottom up, and `pixels` must have room for width * height of them.
void GraphicsDevice::ReadPixels(RenderTexture& from, int x, int y, int width, int height, Color32* pixels) {
    Resolve(from);
    glBindFramebuffer(GL_FRAMEBUFFER, from.m_Framebuffer);
    glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    m_Place = {};
}

void GraphicsDevice::ShowOnWindow(RenderTexture& picture, int width, int height) {
    // If nothing was drawn into a window picture, this clears it, so that the window doesn't show
    // leftovers.
    Resolve(picture);
    if (picture.m_IsWindow) {
        // Showing the window's buffer loses its content, so the next picture starts with all
        // buffers waiting for a clear.
        picture.m_FilledBuffers = 0;
        picture.m_StaleBuffers = GL_COLOR_BUFFER_BIT | DepthAndMarks;
    } else {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, picture.m_Framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glDisable(GL_SCISSOR_TEST);
        glBlitFramebuffer(0, 0, picture.m_Width, picture.m_Height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                          picture.m_Width == width && picture.m_Height == height ? GL_NEAREST : GL_LINEAR);
        m_Place = {};
    }
    // Whether a picture is drawn directly is decided in Make alone. Releasing it lets the next
    // Make decide again, in either direction.
    if (picture.m_IsWindow != IsLikeWindow(picture))
        picture.Release();  // the window has another size now
}
