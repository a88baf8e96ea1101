#include "engine/draw/Drawing.h"

#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/CameraRender.h"
#include "engine/draw/RenderSettings.h"
#include "engine/frame/Clock.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

bool s_ScreenIsFresh = false;  // s_Screen holds this frame's picture, until the window shows it
int s_Drawing = 0;             // above 0 inside of a drawing: what hooks draw then can't be put off
Ref<RenderTexture> s_Screen;

// Something that should have been drawn into a render texture, but was put off as nobody looks: see Rendering.h.
struct PutOff {
    int Camera;  // the Id of the camera that draws; 0 when it is other code
    Ref<RenderTexture> Target;
    std::function<void()> Draw;
};
std::vector<PutOff> s_PutOff;  // the oldest first
bool s_TextureCamerasArePutOff = false;
constexpr std::size_t MostPutOff = 256;

void Remember(PutOff draw) {
    // A camera that draws into the same texture frame after frame needs to be remembered once.
    std::erase_if(s_PutOff, [&](const PutOff& old) {
        return !old.Target || (draw.Camera && old.Camera == draw.Camera && old.Target == draw.Target);
    });
    if (s_PutOff.size() == MostPutOff)
        s_PutOff.erase(s_PutOff.begin());
    s_PutOff.push_back(std::move(draw));
}

void RenderInto(Camera& camera, RenderTexture* target) {
    const Ref<RenderTexture> own = camera.Target();
    camera.SetTarget(target);
    CameraRender(camera).Run();
    camera.SetTarget(own.Get());
}

void DrawCameras(bool ofTextures) {
    std::vector<Ref<Camera>> cameras;
    for (Camera* camera : Camera::All())
        if ((camera->Target() != nullptr) == ofTextures)
            cameras.emplace_back(camera);
    for (const Ref<Camera>& camera : cameras)
        if (camera && camera->IsActiveAndEnabled())
            CameraRender(*camera).Run();
}

struct DrawingNow {
    DrawingNow() { ++s_Drawing; }
    ~DrawingNow() { --s_Drawing; }
};

void CatchUp() {
    const DrawingNow drawing;
    const std::vector<PutOff> draws = std::exchange(s_PutOff, {});
    const bool hasCameras = std::exchange(s_TextureCamerasArePutOff, false);
    if (hasCameras && !draws.empty())
        DrawCameras(true);  // the draws below may show textures of these cameras
    for (const PutOff& draw : draws)
        if (draw.Target)
            draw.Draw();
    if (hasCameras)
        DrawCameras(true);
}

// Whether Render was called for the same camera and texture in the last frame, too: then it probably is in every frame.
// False for a second call in the same frame.
bool IsDrawnInEveryFrame(const Camera& camera, const RenderTexture& target) {
    struct Drawn {
        int Camera, Target, Frame;
    };
    static std::vector<Drawn> latest;
    const int frame = Clock::FrameCount();
    std::erase_if(latest, [frame](const Drawn& drawn) { return drawn.Frame < frame - 1; });
    for (Drawn& drawn : latest)
        if (drawn.Camera == camera.Id() && drawn.Target == target.Id())
            return std::exchange(drawn.Frame, frame) < frame;
    latest.push_back({camera.Id(), target.Id(), frame});
    return false;
}

}  // namespace

bool Drawing::IsPutOff() { return !Rendering::IsWatched() && !s_Drawing; }

void Drawing::BeginFrame() {
    s_ScreenIsFresh = false;
    CameraRender::BeginFrame();
    if (IsPutOff())
        s_TextureCamerasArePutOff = true;
    else
        DrawCameras(true);
}

void Drawing::DrawScreen() {
    const DrawingNow drawing;
    GraphicsDevice& device = GraphicsDevice::Get();
    device.DrawCalls = device.Triangles = 0;
    device.SentBytes = 0;
    const int renders = CameraRender::Count();
    CameraRender::FindCover();
    DrawCameras(false);
    CameraRender::EndCover();
    CameraRender::DrawOverlays();
    ScreenCounts = {device.DrawCalls, device.Triangles, CameraRender::Count() - renders, device.SentBytes};
    s_ScreenIsFresh = true;
}

bool Drawing::TakePicture() { return std::exchange(s_ScreenIsFresh, false); }

void Drawing::Render(Camera& camera) {
    if (!IsPutOff()) {
        CameraRender(camera).Run();
        return;
    }
    RenderTexture* const target = camera.Target();
    if (!target)
        return;
    if (IsDrawnInEveryFrame(camera, *target)) {
        Remember({camera.Id(), target, [camera = Ref<Camera>(&camera), target = Ref<RenderTexture>(target)] {
                      if (camera && target)
                          RenderInto(*camera, target.Get());
                  }});
        return;
    }
    // Can't be put off: when somebody looks at the texture, the scene may have changed.
    const Ref<Camera> asked = &camera;
    try {
        CatchUp();
        if (camera.IsDestroyed())
            return;  // a hook that CatchUp has called may destroy the camera
        const DrawingNow drawing;
        if (asked)  // not destroyed by CatchUp
            CameraRender(camera).Run();
    } catch (const GraphicsError&) {
        // There is no graphics device. Code that reads the pixels gets the error.
    }
}

void Drawing::Fill(RenderTexture* target, std::function<void()> draw) {
    if (!IsPutOff())
        draw();
    else if (target)
        Remember({0, target, std::move(draw)});
}

RenderTexture* Drawing::ScreenPicture() {
    const int width = std::max(Screen::Width(), 1), height = std::max(Screen::Height(), 1);
    const int samples = std::max(RenderSettings::SampleCount, 1);
    RenderTexture* picture = s_Screen.Get();
    if (!picture) {
        picture = new RenderTexture(width, height, 24);
        picture->SetName("Screen");
        picture->HideFlags = Object::HelperFlags;
        s_Screen = picture;
    }
    if (picture->Width() != width || picture->Height() != height || picture->Samples() != samples) {
        picture->Release();
        picture->SetWidth(width);
        picture->SetHeight(height);
        picture->SetSamples(samples);
    }
    return picture;
}

void Drawing::ReadActive(int x, int y, int width, int height, const RowReader& read) {
    CatchUp();
    RenderTexture* source = RenderTexture::Active();
    if (!source) {
        source = ScreenPicture();
        if (!s_ScreenIsFresh)
            DrawScreen();
    }
    // Leaves out what lies outside the source. Scripts may ask for any rectangle, so x + width could overflow 32 bits.
    const std::int64_t left = std::max(x, 0), bottom = std::max(y, 0);
    const std::int64_t right = std::min<std::int64_t>(std::int64_t(x) + width, source->Width());
    const std::int64_t top = std::min<std::int64_t>(std::int64_t(y) + height, source->Height());
    GraphicsDevice& device = GraphicsDevice::Get();
    if (left >= right || bottom >= top || !device.Make(*source))
        return;
    const int count = static_cast<int>(right - left), rows = static_cast<int>(top - bottom);
    std::vector<Color32> pixels(std::size_t(count) * rows);
    device.ReadPixels(*source, static_cast<int>(left), static_cast<int>(bottom), count, rows, pixels.data());
    // The screen is opaque, whatever opacity its pixels were left with.
    if (!RenderTexture::Active())
        for (Color32& pixel : pixels)
            pixel.a = 255;
    for (int row = 0; row < rows; ++row)
        read(static_cast<int>(left - x), static_cast<int>(bottom - y) + row, &pixels[std::size_t(row) * count], count);
}
