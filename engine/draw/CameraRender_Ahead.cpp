// Draws renderers that were never in view, and skies, into tiny textures that nobody sees. A graphics device takes long for
// the first triangle of each look (shader program, textures and render state). Without this, it would do so in the very
// frame in which a new scene comes into view.
#include "engine/device/Processor.h"
#include "engine/draw/CameraRender.h"
#include "engine/draw/DrawHooks.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Projector.h"
#include "engine/draw/SkyBox.h"
#include "engine/frame/Clock.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <array>
#include <exception>
#include <limits>
#include <utility>

namespace {

constexpr int Size = 5;  // pixels, the sides of the tiny textures: devices treat textures of 4 or 8 pixels unlike a screen

// The ways in which a renderer is drawn, as devices prepare a look anew for each of them. Ways 0 to 3 combine two flags:
// AmongSolid, with something solid in the depth buffer, and InMirror, into the texture of a mirror, without the screen's
// multisampling. ToLight is for cameras that draw shadows, with one shader for all renderers: those that were already in
// view still need this way.
enum Way { AmongSolid = 1, InMirror = 2, ToLight = 4 };

// The CPU time for this work in one frame. A look that exceeds it is still finished. Slow frames give more time, since
// waiting for the next frame would take longer than the work.
std::int64_t NanosecondsInFrame() { return static_cast<std::int64_t>(std::max(0.008, Clock::UnscaledDeltaTime() / 4.0) * 1e9); }

RenderTexture* MakePicture() { return new RenderTexture(Size, Size, 24); }

RenderTexture* PictureLikeScreen() {
    static BuiltIn<RenderTexture> s_Picture(MakePicture);
    RenderTexture* const picture = s_Picture.Get();
    const int samples = Drawing::ScreenPicture()->Samples();
    if (picture->Samples() != samples) {
        picture->Release();
        picture->SetSamples(samples);
    }
    return picture;
}

RenderTexture* PictureLikeMirror() {
    static BuiltIn<RenderTexture> s_Picture(MakePicture);
    return s_Picture.Get();
}

// Stands for what a mirror will show.
Texture* PictureInMirror() {
    static BuiltIn<Texture2D> s_Picture([] { return new Texture2D(Size, Size); });
    return s_Picture.Get();
}

// Stands for the shadow that a projector will throw.
Texture* PictureOnSlide() {
    static BuiltIn<Texture2D> s_Picture([] { return new Texture2D(16, 16); });
    return s_Picture.Get();
}

// All components of a kind, also on inactive objects.
template <class T> std::vector<Component*> FindAll() {
    std::vector<Component*> found;
    for (std::uint32_t i = 0; i < ObjectTable::SlotCount; ++i) {
        Object* const object = ObjectTable::Slots[i].Id ? ObjectTable::Slots[i].Target : nullptr;
        if (auto* const component = dynamic_cast<Component*>(object); dynamic_cast<T*>(component) && component->HasSceneObject())
            found.push_back(component);
    }
    return found;
}

bool IsMirror(const Component* component) { return dynamic_cast<const BeforeDrawHook*>(component); }

}  // namespace

bool CameraRender::DrawAhead() {
    std::vector<Component*> lights = FindAll<Camera>();
    std::erase_if(lights, [](const Component* one) { return !static_cast<const Camera*>(one)->ReplacementShader(); });
    // The last way in which each renderer is drawn. Those that have been in view only need ToLight.
    const int lastWay = lights.empty() ? ToLight - 1 : ToLight;
    const auto nextWay = [](const Renderer& one) {
        return one.m_SeenInRender ? std::max<int>(one.m_WaysDrawnAhead, ToLight) : one.m_WaysDrawnAhead;
    };
    std::vector<Component*> unseen = FindAll<Renderer>();
    std::erase_if(unseen, [&](const Component* component) { return nextWay(static_cast<const Renderer&>(*component)) > lastWay; });
    const std::vector<Camera*> cameras = Camera::All();
    const auto camera = std::ranges::find_if(cameras, [](const Camera* one) { return !one->ReplacementShader(); });
    if (unseen.empty() || camera == cameras.end())
        return false;
    const std::vector<Component*> skies = FindAll<SkyBox>(), mirrors = FindAll<BeforeDrawHook>(), projectors = FindAll<Projector>();
    unseen.insert(unseen.begin(), skies.begin(), skies.end());

    GraphicsDevice& device = GraphicsDevice::Get();
    const GraphicsDevice::Surroundings before = device.GetSurroundings();
    // With a fixed frame time, equal runs have to take the same number of frames: so all work is done at once.
    const bool takesFrames = !(Clock::FixedFrameTime() > 0);
    const std::int64_t begin = Processor::ThreadCpuTime(), most = NanosecondsInFrame();
    const std::int64_t end = takesFrames ? begin + most : std::numeric_limits<std::int64_t>::max();
    bool isDone = true;
    for (Component* const component : unseen) {
        const Scene* const scene = component->GetSceneObject().GetScene();
        const bool isMirrored =
            std::ranges::any_of(mirrors, [scene](const Component* mirror) { return mirror->GetSceneObject().GetScene() == scene; });
        auto* const renderer = dynamic_cast<Renderer*>(component);
        for (int way = renderer ? nextWay(*renderer) : 0; way <= (renderer ? lastWay : ToLight - 1); ++way) {
            if (Processor::ThreadCpuTime() >= end) {
                isDone = false;
                break;
            }
            if (renderer)
                renderer->m_WaysDrawnAhead = static_cast<std::uint8_t>(way + 1);
            if (way == ToLight)
                for (Component* const light : lights)
                    CameraRender(static_cast<Camera&>(*light)).DrawAhead(*component, InMirror, {});
            else if (!(way & InMirror) || isMirrored)
                CameraRender(**camera).DrawAhead(*component, way, projectors);
        }
    }
    device.SetSurroundings(before);
    if (isDone)
        device.TakeMemory();
    // Also true after the last look if this call took long. Then the caller waits for one more frame, so that the frame in
    // which things come into view has its time for itself.
    return takesFrames && Processor::ThreadCpuTime() > begin + most / 4;
}

void CameraRender::DrawAhead(Component& component, int way, std::span<Component* const> projectors) {
    GraphicsDevice& device = GraphicsDevice::Get();
    m_Target = way & InMirror ? PictureLikeMirror() : PictureLikeScreen();
    if (!device.SetTarget(m_Target))
        return;
    device.SetViewport(0, 0, Size, Size);
    device.ClearDepth();
    if (way & AmongSolid)
        device.MarkDepth();
    device.ForgetDepth();
    m_Pixels = {0, 0, Size, Size};
    m_IsAhead = true;
    m_Surroundings = MakeSurroundings();
    device.SetSurroundings(m_Surroundings);
    if (const auto* const sky = dynamic_cast<const SkyBox*>(&component)) {
        if (sky->GetMaterial())
            DrawSky(*sky->GetMaterial());
    } else {
        DrawAhead(static_cast<Renderer&>(component), projectors);
    }
}

void CameraRender::DrawAhead(Renderer& renderer, std::span<Component* const> projectors) {
    Brush brush(m_Camera, *this);
    try {
        Ask(renderer, brush);
    } catch (const std::exception&) {
        return;  // the error is logged when the renderer comes into view
    }
    // Effects have nothing to draw before they play: instead, a triangle is drawn with each of their materials.
    if (m_Opaque.empty() && m_Others.empty())
        for (int i = 0; i < static_cast<int>(renderer.m_Materials.size()); ++i)
            brush.DrawTriangles(std::array<Vertex, 3>{}, std::array<std::uint16_t, 3>{0, 1, 2}, {}, nullptr, i);
    if (std::ranges::any_of(renderer.GetSceneObject().Components(), IsMirror))
        m_OtherTextures = PictureInMirror();
    UploadTriangles();
    DrawItems(m_Opaque);
    Texture* const own = std::exchange(m_OtherTextures, PictureOnSlide());
    for (const Component* const projector : projectors)
        DrawSlide(static_cast<const Projector&>(*projector), m_Opaque);
    m_OtherTextures = own;
    if (!m_Others.empty() && m_Target == PictureLikeScreen())
        KeepDepth();
    DrawItems(m_Others);
}
