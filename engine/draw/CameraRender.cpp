/*
 * Turns what a camera sees into a sorted list of items and sends them to the graphics device. Run
 * first finds the renderers in view and calls hooks, which may change the scene; only then does it
 * read the camera's matrices, collect items from renderers and canvases, sort them, draw them
 * floor by floor and pass the result through the image hooks. The registries of renderers, lists,
 * lights, projectors and hooks are shared by all renders, as are the render numbers, the current
 * render and the cover. The cover is set by FindCover before cameras draw, lets Ask skip hidden
 * renderers, and has to end before the page itself is drawn.
 */
#include "engine/draw/CameraRender.h"

#include "engine/device/Screen.h"
#include "engine/draw/DebugLines.h"
#include "engine/draw/DrawHooks.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/ImagePass.h"
#include "engine/draw/Light.h"
#include "engine/draw/Projector.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/SkyBox.h"
#include "engine/draw/SortingLayers.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/math/Areas.h"
#include "engine/math/Math.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>

CameraRender* CameraRender::s_Current = nullptr;
int CameraRender::s_Count = 0;
CameraRender::Cover CameraRender::s_Cover;

namespace {

// Items with this queue number or a lower one go to m_Opaque, the rest to m_Others; 2500 is still
// opaque, 2501 isn't. Canvases use a queue above the limit, so they are sorted among the others.
constexpr int LastOpaqueQueue = 2500;
constexpr int CanvasQueue = 3000;
// Stands for the floor of an empty list, so that std::min picks the floor of the other list.
constexpr int TopFloor = std::numeric_limits<int>::max();

// All objects of a kind that take part in drawing.
template <class T> std::vector<T*>& All() {
    static std::vector<T*> all;
    return all;
}

template <class T> void Insert(T& one) { All<T>().push_back(&one); }
template <class T> void Erase(T& one) { std::erase(All<T>(), &one); }

// Raised before it is used, so the first render has number 1 and a renderer's 0 can mean that it
// was never seen.
std::uint32_t s_RenderNumber = 0;       // of the latest render of any camera
std::uint32_t s_FirstRenderOfFrame = 0;

// The six sides of what a camera sees, each with its normal to the inside.
struct Frustum {
    Vector4 Sides[6];

    // Takes the sides from the rows of a matrix that leads to clip space: a point is inside when
    // -w <= x, y, z <= w. Side 0 is w + x >= 0, side 1 is w - x >= 0, and so on for y and z. The
    // sides aren't scaled to unit length, which is fine as Sees only looks at the sign.
    explicit Frustum(const Matrix& m) {
        for (int i = 0; i < 6; ++i) {
            const int row = i / 2;
            const float sign = i % 2 ? -1.0f : 1.0f;
            Sides[i] = {m(3, 0) + sign * m(row, 0), m(3, 1) + sign * m(row, 1), m(3, 2) + sign * m(row, 2), m(3, 3) + sign * m(row, 3)};
        }
    }

    // False for boxes whose place is NaN or infinite.
    bool Sees(const Bounds& box) const {
        // For each side, tests the corner of the box that lies farthest towards the inside: the
        // center's value plus the extents weighted by the absolute normal. A box is left out only
        // when it lies wholly beyond one side, so some boxes near the corners of the view count as
        // seen though they aren't. The negated comparison also turns away NaN.
        const Vector3 &c = box.Center, &e = box.Extents;
        for (const Vector4& s : Sides)
            if (!(s.x * c.x + s.y * c.y + s.z * c.z + s.w + std::fabs(s.x) * e.x + std::fabs(s.y) * e.y + std::fabs(s.z) * e.z >= 0))
                return false;
        return std::isfinite(c.x + c.y + c.z);
    }
};

// A negative determinant of the upper 3x3 part means that the matrix mirrors. A scale of (-1, 1,
// 1) gives -1, while (-1, -1, 1) gives 1 and is only a turn.
bool Mirrors(const Matrix& m) {
    return m(0, 0) * (m(1, 1) * m(2, 2) - m(1, 2) * m(2, 1)) - m(0, 1) * (m(1, 0) * m(2, 2) - m(1, 2) * m(2, 0)) +
               m(0, 2) * (m(1, 0) * m(2, 1) - m(1, 1) * m(2, 0)) <
           0;
}

}  // namespace

// Keeps the order of creation, so that renderers that are equal in the drawing order don't change places when one is
// disabled and enabled.
void CameraRender::Add(Renderer& renderer) {
    std::vector<Renderer*>& all = All<Renderer>();
    // Needs the list to be sorted by Id already, which holds as this is the only place that
    // inserts renderers.
    all.insert(std::ranges::upper_bound(all, renderer.Id(), {}, &Renderer::Id), &renderer);
}
void CameraRender::Remove(Renderer& renderer) { Erase(renderer); }
void CameraRender::Add(DrawList& list) { Insert(list); }
void CameraRender::Remove(DrawList& list) { Erase(list); }
void CameraRender::Add(Light& light) { Insert(light); }
void CameraRender::Remove(Light& light) { Erase(light); }
void CameraRender::Add(Projector& projector) { Insert(projector); }
void CameraRender::Remove(Projector& projector) { Erase(projector); }
void CameraRender::Add(BeforeDrawHook& hook) { Insert(hook); }
void CameraRender::Remove(BeforeDrawHook& hook) { Erase(hook); }

const Material& CameraRender::PlainInterface() {
    static BuiltIn<Material> material([] { return new Material(Shader::Find("UI/Default")); });
    return *material.Get();
}

float CameraRender::DistanceAlong(const Matrix& view, const Vector3& point) {
    // A view looks along its negative z axis, so the sign is turned: a point at z = -5 in view
    // space is 5 away.
    const float distance = -view.Point(point).z;
    return std::isnan(distance) ? 0 : distance;
}

// The test for 0 matters until the first BeginFrame, while s_FirstRenderOfFrame is still 0 and the
// comparison alone would accept renderers that were never seen.
bool CameraRender::WasSeen(std::uint32_t seenInRender) { return seenInRender && seenInRender >= s_FirstRenderOfFrame; }

// Points to the render that comes next. After 7 renders it becomes 8, so a renderer last seen in
// render 7 no longer counts until another camera sees it.
void CameraRender::BeginFrame() { s_FirstRenderOfFrame = s_RenderNumber + 1; }

void CameraRender::Run() {
    // A second render of the same camera from within its own would nest without end. The exchange
    // lets the warning out once per camera, not once per frame.
    if (m_Camera.m_IsRendering) {
        if (!std::exchange(m_Camera.m_HasWarned, true))
            Log::Warning("The camera \"" + m_Camera.Name() + "\" can't draw while it is drawing: something that it sees asks for that.");
        return;
    }
    const Keep<Camera> keep(&m_Camera);  // a hook may destroy it
    // Marks the camera as drawing and makes this render the current one until Run returns, by
    // whichever way. Outer brings back the render around this one, as a hook may make another
    // camera draw. It is declared after keep and so ends before it, while the camera can still be
    // reached.
    struct Current {
        CameraRender* Outer;
        explicit Current(CameraRender* render) : Outer(std::exchange(s_Current, render)) { render->m_Camera.m_IsRendering = true; }
        ~Current() {
            s_Current->m_Camera.m_IsRendering = false;
            s_Current = Outer;
        }
    } current(this);

    // Has to come before CallHooks, which only calls hooks on objects with a visible renderer.
    FindVisible();
    CallHooks();
    if (m_Camera.IsDestroyed())
        return;
    // Counts renders that got past the hooks, even if the target turns out to be unusable below.
    ++s_Count;

    // Taken after the hooks: what they changed counts.
    m_Target = m_Camera.Target() ? m_Camera.Target() : Drawing::ScreenPicture();
    m_View = m_Camera.View();
    m_Projection = m_Camera.Projection();
    m_Pixels = m_Camera.PixelRect();
    GraphicsDevice& device = GraphicsDevice::Get();
    // Written as a negation so that a NaN size ends the render, too. Parts smaller than one pixel
    // would become a viewport of size 0.
    if (!(m_Pixels.width >= 1 && m_Pixels.height >= 1) || !device.SetTarget(m_Target))
        return;
    // Has to come before Collect: Add looks up an item's floor in m_Floors, which must be complete
    // and sorted by then.
    FindCanvases();
    Collect();
    // This camera draws the page that covers part of the screen (see FindCover), and other things, too. These may lie in front of the
    // page although they are drawn before it, so nothing of them may be left out.
    if (s_Cover.Eye == &m_Camera && !HasOnlyCanvases())
        EndCover();
    device.SetTarget(m_Target);
    device.SetViewport(
        static_cast<int>(m_Pixels.x), static_cast<int>(m_Pixels.y), static_cast<int>(m_Pixels.width), static_cast<int>(m_Pixels.height));
    // Kept in a member because LightFor and DrawSlide change single values in it and send the
    // whole again.
    m_Surroundings = MakeSurroundings();
    device.SetSurroundings(m_Surroundings);
    DrawEverything();
    RunImageHooks();
}

// Marks renderers with the number of this render, which WasSeen compares later. One that throws
// while giving its bounds is logged and left out, so that it can't stop the others. The list holds
// Refs because hooks run before it is used again.
void CameraRender::FindVisible() {
    const std::uint32_t number = ++s_RenderNumber;
    const Frustum frustum(m_Camera.Culling());
    const std::uint32_t mask = m_Camera.CullingMask();
    for (Renderer* renderer : All<Renderer>()) {
        if (!(mask & Layers::BitOf(renderer->GetSceneObject().Layer())))
            continue;
        try {
            if (!frustum.Sees(renderer->WorldBounds()))
                continue;
        } catch (const std::exception& error) {
            LogException(error);
            continue;
        }
        renderer->m_SeenInRender = number;
        m_Visible.emplace_back(renderer);
    }
}

void CameraRender::CallHooks() {
    if (All<BeforeDrawHook>().empty())
        return;
    // Collects the hooks before calling any: they may create, destroy and draw anything.
    std::vector<std::pair<Ref<Component>, BeforeDrawHook*>> calls;
    for (BeforeDrawHook* hook : All<BeforeDrawHook>()) {
        auto* component = dynamic_cast<Component*>(hook);
        if (!component || component->IsDestroyed() || !component->HasSceneObject())
            continue;
        const SceneObject& object = component->GetSceneObject();
        // A hook is called when any visible renderer sits on its own object; renderers on children
        // don't count.
        const bool isSeen =
            std::ranges::any_of(m_Visible, [&](const Ref<Renderer>& renderer) { return &renderer->GetSceneObject() == &object; });
        if (isSeen)
            calls.emplace_back(component, hook);
    }
    for (const auto& [component, hook] : calls) {
        if (m_Camera.IsDestroyed())
            return;
        // An earlier hook may have destroyed this component. The raw hook pointer beside it may
        // only be used while the Ref still holds.
        if (!component)
            continue;
        try {
            hook->OnBeforeDraw(m_Camera);
        } catch (const std::exception& error) {
            LogException(error);
        }
    }
}

// Collecting what is drawn

CameraRender::Place CameraRender::PlaceOf(const DrawList& list) { return {SortingLayers::Place(list.SortingLayer), list.SortingOrder}; }

// Picks the lists that this camera draws: those placed on a camera's screen only if it is their
// own camera, the remaining ones whenever the mask includes their layer. Overlays are left to
// DrawOverlays. With a replacement shader there are no canvases and so no floors above the lowest.
void CameraRender::FindCanvases() {
    if (m_Camera.ReplacementShader())
        return;
    for (DrawList* list : All<DrawList>()) {
        if (!list->Visible || list->Place == DrawList::Where::Overlay || !(m_Camera.CullingMask() & Layers::BitOf(list->Layer)))
            continue;
        const bool isOnScreen = list->Place == DrawList::Where::Camera;
        if (isOnScreen && list->OnlyCamera.Get() != &m_Camera)
            continue;
        m_Canvases.push_back(list);
        if (isOnScreen)
            m_Floors.push_back(PlaceOf(*list));
    }
    // Sorted for the binary search in Add. Two canvases at the same place share one floor, so the
    // depth isn't cleared between them.
    std::ranges::sort(m_Floors);
    m_Floors.erase(std::ranges::unique(m_Floors).begin(), m_Floors.end());
}

// The place of the nearest screen canvas on an object or above it; when there is none, a place below all others.
CameraRender::Place CameraRender::PlaceOfCanvasAbove(const SceneObject& object) const {
    // The outer loop climbs from the object to its parents, so the nearest holder wins. Without
    // floors there is no screen canvas to find, and the climb is saved.
    if (!m_Floors.empty())
        for (const SceneObject* above = &object; above; above = above->Parent())
            for (const DrawList* list : m_Canvases)
                if (list->Place == DrawList::Where::Camera && list->Holder.Get() == above)
                    return PlaceOf(*list);
    return {std::numeric_limits<int>::min(), 0};
}

// Fills m_Opaque and m_Others: first the renderers put in their items through the brush, then each
// canvas becomes a single item that DrawCanvas later splits into batches.
void CameraRender::Collect() {
    Brush brush(m_Camera, *this);
    // A camera with a culling matrix of its own may also count things as in view that lie beside its picture, or behind
    // the mirror for which it draws. These needn't be drawn.
    const Frustum drawn(m_Projection * m_View);
    const bool asksAgain = m_Camera.HasOwnCulling();
    for (const Ref<Renderer>& ref : m_Visible) {
        Renderer* renderer = ref.Get();
        // Asks again because the hooks ran after FindVisible and may have destroyed or disabled
        // the renderer.
        if (!renderer || !renderer->IsActiveAndEnabled())
            continue;
        try {
            if (!asksAgain || drawn.Sees(renderer->WorldBounds()))
                Ask(*renderer, brush);
        } catch (const std::exception& error) {
            LogException(error);
        }
    }

    for (DrawList* list : m_Canvases) {
        Item item;
        item.At = PlaceOf(*list);
        item.Queue = CanvasQueue;
        item.Distance = list->DistanceFrom(m_View);
        item.OfList = list;
        Add(item);
    }
}

// Sets up what the renderer's items share before Draw runs, as the brush works on this object
// during that call. Overrides are kept by pointer, so the renderer's block must stay alive until
// the items are drawn. An empty block becomes null, which lets DrawItems join the triangles.
void CameraRender::Ask(Renderer& renderer, Brush& brush) {
    const Bounds box = renderer.WorldBounds();
    if (IsCovered(box))
        return;
    m_Renderer = &renderer;
    m_Sorting = {};
    m_Sorting.At = {SortingLayers::Place(renderer.SortingLayerName()), renderer.SortingOrder()};
    m_Sorting.Overrides = renderer.Overrides().IsEmpty() ? nullptr : &renderer.Overrides();
    m_Sorting.SceneLayer = renderer.GetSceneObject().Layer();
    m_Sorting.Distance = DistanceAlong(m_View, box.Center);
    renderer.Draw(brush);
}

// The floor is the number of canvas places at or below the item's own. With floors at (0, 0) and
// (0, 5), an item at (-1, 9) gets floor 0, one at (0, 3) floor 1 and one at (0, 5) floor 2. A
// canvas thus stands on the floor that it begins. Sequence counts over both lists and settles ties
// in the order of adding.
void CameraRender::Add(Item& item) {
    item.Floor = static_cast<int>(std::ranges::upper_bound(m_Floors, item.At) - m_Floors.begin());
    item.Sequence = static_cast<int>(m_Opaque.size() + m_Others.size());
    (item.Queue <= LastOpaqueQueue ? m_Opaque : m_Others).push_back(item);
}

// Drawing

GraphicsDevice::Surroundings CameraRender::MakeSurroundings() const {
    GraphicsDevice::Surroundings s;
    s.WorldToView = m_View;
    s.ViewToClip = m_Projection;
    s.Eye = m_Camera.GetTransform().Position();
    s.Near = m_Camera.Near();
    s.Far = m_Camera.Far();
    s.Ambient = RenderSettings::AmbientColor;
    const Vector2 target{static_cast<float>(m_Target->Width()), static_cast<float>(m_Target->Height())};
    // The camera's part as fractions of the target: the right half of a target 1600 pixels wide
    // gives x = 0.5 and width = 0.5.
    s.DrawnPart = {m_Pixels.x / target.x, m_Pixels.y / target.y, m_Pixels.width / target.x, m_Pixels.height / target.y};
    if (RenderSettings::Fog) {
        s.Fog = RenderSettings::FogColor;
        s.Fog.a = 1;
        s.FogRange = {
            static_cast<float>(RenderSettings::FogKind), RenderSettings::FogStart, RenderSettings::FogEnd, RenderSettings::FogDensity};
    }
    return s;
}

// The brightest light that shines on a layer.
const Light* CameraRender::LightOn(int layer) {
    const Light* brightest = nullptr;
    for (const Light* light : All<Light>())
        if (light->CullingMask() & Layers::BitOf(layer) && (!brightest || light->Intensity() > brightest->Intensity()))
            brightest = light;
    return brightest;
}

void CameraRender::DrawEverything() {
    GraphicsDevice& device = GraphicsDevice::Get();
    const ClearMode clearing = m_Camera.Clearing();
    // Nothing keeps both colors and depth of what was drawn before. Sky clears the color as well,
    // so the background color shows when the camera has no usable sky box.
    if (clearing != ClearMode::Nothing)
        device.ClearDepthAndMarks();
    if (clearing == ClearMode::Color || clearing == ClearMode::Sky)
        device.Clear(m_Camera.Background());

    // Draws near things first: the GPU skips the pixels that they cover.
    std::ranges::sort(m_Opaque, [](const Item& a, const Item& b) {
        return std::tie(a.Floor, a.Queue, a.Distance, a.Sequence) < std::tie(b.Floor, b.Queue, b.Distance, b.Sequence);
    });
    // Distance is swapped between the two sides, so far things come first and nearer ones blend
    // over them: 10 is drawn before 4. Sorting by place also sorts by floor, since a higher place
    // never has a lower floor; TakeFloor depends on that.
    std::ranges::sort(m_Others, [](const Item& a, const Item& b) {
        return std::tie(a.At, a.Queue, b.Distance, a.Sequence) < std::tie(b.At, b.Queue, a.Distance, b.Sequence);
    });
    // Has to follow the sorting, as it lays out the indices in the final order, and come before
    // drawing, as it creates m_Stream.
    UploadTriangles();

    std::span<const Item> solid = m_Opaque, flat = m_Others;
    bool isLowest = true;
    do {
        // Takes the lowest floor that still has items in either list. With solid items on floors 0
        // and 2 and a flat one on 1, the loop runs for 0, 1 and 2. It also runs once without any
        // items, so that an empty scene still gets its sky and debug lines.
        const int floor = std::min(solid.empty() ? TopFloor : solid.front().Floor, flat.empty() ? TopFloor : flat.front().Floor);
        if (!isLowest)
            device.ClearDepth();
        const std::span<const Item> solidHere = TakeFloor(floor, solid);
        DrawItems(solidHere);
        DrawProjectors(solidHere);
        // The sky comes after the solid things, whose depth keeps it from being drawn over them,
        // and before the flat ones, which have to blend with it. Higher floors get none, as it
        // would hide the floors below.
        if (isLowest)
            DrawBackground();
        DrawItems(TakeFloor(floor, flat));
        if (isLowest)
            DrawDebugLines();
        isLowest = false;
    } while (!solid.empty() || !flat.empty());
}

// Removes the leading items, up to those of a higher floor, and returns them.
std::span<const CameraRender::Item> CameraRender::TakeFloor(int floor, std::span<const Item>& items) {
    // Relies on the items being sorted by floor. Gives an empty span when the list has nothing on
    // this floor.
    const auto end = std::ranges::find_if(items, [floor](const Item& item) { return item.Floor > floor; });
    const std::span<const Item> taken(items.begin(), end);
    items = {end, items.end()};
    return taken;
}

// Draws the sky where nothing solid stands, and keeps the depth of the solid things for shaders that need it later.
void CameraRender::DrawBackground() {
    if (m_Camera.Clearing() == ClearMode::Sky) {
        const auto* box = m_Camera.GetSceneObject().GetComponent<SkyBox>();
        if (const Material* sky = box && box->IsEnabled() ? box->GetMaterial() : nullptr)
            DrawSky(*sky);
    }
    if (m_Camera.DepthTextures())
        KeepDepth();
    else
        GraphicsDevice::Get().ForgetDepth();  // another camera's depth is of no use
}

// Copies the depth of the solid things, for shaders that draw after them.
void CameraRender::KeepDepth() {
    GraphicsDevice& device = GraphicsDevice::Get();
    device.CopyDepth(*m_Target);
    // Sets target and viewport again after the copy, so that the flat things go to this camera's
    // part of the target.
    device.SetTarget(m_Target);
    device.SetViewport(
        static_cast<int>(m_Pixels.x), static_cast<int>(m_Pixels.y), static_cast<int>(m_Pixels.width), static_cast<int>(m_Pixels.height));
}

// Triangles made for this picture go to the device in drawing order, so that neighbours lie side by side.
void CameraRender::UploadTriangles() {
    if (m_Triangles.empty())
        return;
    std::vector<std::uint32_t> inOrder;
    inOrder.reserve(m_Triangles.size());
    // FirstIndex changes its meaning here, from a place in m_Triangles to one in the stream. If B
    // (indices 0 to 5) is sorted after A (6 to 8), A then starts at 0 and B at 3. Being neighbours
    // is what lets DrawItems join items by adding up their counts.
    for (std::vector<Item>* items : {&m_Opaque, &m_Others})
        for (Item& item : *items)
            if (item.IndexCount) {
                const auto from = m_Triangles.begin() + item.FirstIndex;
                item.FirstIndex = static_cast<std::uint32_t>(inOrder.size());
                inOrder.insert(inOrder.end(), from, from + item.IndexCount);
            }
    m_Stream = &GraphicsDevice::Get().Stream(m_Vertices, inOrder);
}

void CameraRender::DrawItems(std::span<const Item> items) {
    for (std::size_t i = 0; i < items.size(); ++i) {
        const Item& item = items[i];
        if (item.OfList) {
            DrawCanvas(*item.OfList, m_Projection * m_View, m_Pixels);
            continue;
        }
        // Follows a run of triangle items with the same material and texture and no overrides, and
        // draws it with one call: counts of 6, 6 and 12 become 24. The inner loop moves i along,
        // so the joined items aren't drawn again. Only a copy grows; the sorted items are drawn
        // from the first index of the run.
        Item joined = item;
        if (item.IndexCount)
            for (; i + 1 < items.size() && items[i + 1].IndexCount && items[i + 1].DrawnWith == item.DrawnWith &&
                   items[i + 1].MainTexture == item.MainTexture && !item.Overrides && !items[i + 1].Overrides;
                 ++i)
                joined.IndexCount += items[i + 1].IndexCount;
        DrawItem(joined, nullptr);
    }
}

// Returns the pass of the replacement shader that draws things with this material; -1: they aren't drawn.
int CameraRender::ReplacementPass(const Shader& replacement, const Material& material) const {
    if (m_Camera.ReplacementTag().empty())
        return 0;
    const Shader* own = material.GetShader();
    // Picks the pass by the value that the material's own shader has for the tag. With an empty
    // tag, everything uses pass 0.
    return own ? replacement.PassFor(own->Tag(m_Camera.ReplacementTag())) : -1;
}

// Draws a mesh part or a run of triangles once per pass. A slide takes the place of the item's
// material and drops its overrides, which were meant for that material. Without a slide, the item
// must have a material.
void CameraRender::DrawItem(const Item& item, const Material* slide) {
    GraphicsDevice& device = GraphicsDevice::Get();
    GraphicsDevice::Look look;
    look.DrawnWith = slide ? slide : item.DrawnWith;
    look.Overrides = slide ? nullptr : item.Overrides;
    look.MainTexture = item.MainTexture;
    look.OtherTextures = m_OtherTextures;
    look.IsSkinned = item.BoneCount > 0;
    look.Instead = m_Camera.ReplacementShader();
    int passes = look.DrawnWith->GetShader() ? look.DrawnWith->GetShader()->PassCount() : 0;
    if (look.Instead) {
        look.Pass = ReplacementPass(*look.Instead, *item.DrawnWith);
        if (look.Pass < 0)
            return;
        // Makes the loop below run for the chosen pass only: pass 2 gives a limit of 3.
        passes = look.Pass + 1;
    }

    const Matrix placement = item.Placement < 0 ? Matrix{} : m_Placements[item.Placement];
    // A mirroring placement reverses the winding of the triangles, so front and back faces have to
    // be swapped for culling.
    look.FlipsFaces = Mirrors(placement);
    LightFor(item.SceneLayer);
    for (; look.Pass < passes; ++look.Pass) {
        if (!device.SetLook(look))
            continue;
        if (item.OfMesh) {
            const auto& shape = device.ShapeOf(*item.OfMesh);
            const auto indices = static_cast<std::uint32_t>(item.OfMesh->PartTriangles(item.Part).size());
            device.Draw(shape, shape.PartStarts[item.Part], m_IsAhead ? std::min(indices, 3u) : indices, placement,
                        {m_Bones.data() + item.FirstBone, static_cast<std::size_t>(item.BoneCount)});
        } else {
            // FirstIndex counts 32-bit indices, while the device wants bytes: index 6 lies at byte
            // 24.
            device.Draw(*m_Stream, item.FirstIndex * 4, item.IndexCount, {});
        }
    }
}

// Sets the layer's light for the shader programs, unless the last item had the same one.
void CameraRender::LightFor(int layer) {
    const Light* light = LightOn(layer);
    // Null is a valid result, for a layer without light, so m_Light alone can't tell whether
    // anything was sent yet. That is what m_LightIsSet is for.
    if (light == m_Light && m_LightIsSet)
        return;
    m_Light = light;
    m_LightIsSet = true;
    m_Surroundings.LightColor = light ? light->GetColor() * light->Intensity() : Color::Black;
    m_Surroundings.LightDirection = light ? light->GetTransform().Forward() : Vector3{0, -1, 0};
    GraphicsDevice::Get().SetSurroundings(m_Surroundings);
}

void CameraRender::DrawSky(const Material& material) {
    GraphicsDevice& device = GraphicsDevice::Get();
    // Each cell of the grid is two triangles, so six indices.
    if (device.SetLook({.DrawnWith = &material}))
        device.Draw(device.PictureGrid(), 0, GraphicsDevice::GridSize * GraphicsDevice::GridSize * 6, {});
}

// Throws each projector's slide onto the solid things that were just drawn and stand in its way.
void CameraRender::DrawProjectors(std::span<const Item> solid) {
    if (m_Camera.ReplacementShader())
        return;
    for (const Projector* projector : All<Projector>())
        DrawSlide(*projector, solid);
}

void CameraRender::DrawSlide(const Projector& projector, std::span<const Item> solid) {
    const Material* const slide = projector.GetMaterial();
    if (!slide)
        return;
    m_Surroundings.WorldToSlide = projector.WorldToSlide();
    // Makes the next LightFor send the surroundings even if the light stays the same. Without
    // this, the new WorldToSlide wouldn't reach the shader programs.
    m_LightIsSet = false;
    // Only parts of meshes receive the slide; triangles made for this picture are left out.
    // Objects on an ignored layer are, too.
    for (const Item& item : solid)
        if (item.OfMesh && !(projector.IgnoredLayers() & Layers::BitOf(item.SceneLayer)))
            DrawItem(item, slide);
}

void CameraRender::DrawDebugLines() {
    const std::vector<DebugLines::Line>& lines = DebugLines::OfFrame();
    if (lines.empty() || !(m_Camera.CullingMask() & Layers::BitOf(Layers::Default)) || m_Camera.ReplacementShader())
        return;
    std::vector<Vertex> ends;
    for (const DebugLines::Line& line : lines)
        for (const Vector3& end : {line.From, line.To})
            ends.push_back({.Position = end, .Color = line.Look});
    GraphicsDevice& device = GraphicsDevice::Get();
    if (device.SetLook({.DrawnWith = &PlainInterface()}))
        device.DrawLines(ends);
}

// Canvases

namespace {

// Converts an upright area to pixels, in the part of a target that a camera draws to.
Rect ToPixels(const Rect& area, const Matrix& toClip, const Rect& pixels) {
    // Maps clip space from -1 to 1 onto the camera's part. With x = 100 and a width of 800, a clip
    // x of 0.5 lands at 100 + 1.5 * 0.5 * 800 = 700.
    const auto toPixel = [&](float x, float y) {
        const Vector3 p = toClip.ProjectPoint({x, y, 0});
        return Vector2{pixels.x + (p.x + 1) * 0.5f * pixels.width, pixels.y + (p.y + 1) * 0.5f * pixels.height};
    };
    // Two opposite corners are enough because the area is upright. A negative scale can swap them,
    // so the smaller and larger values are sorted out afterwards.
    const Vector2 a = toPixel(area.x, area.y), b = toPixel(area.Right(), area.Top());
    return Rect::FromCorners({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
}

// True when x doesn't depend on the canvas's y, nor y on its x, and when w is the same across the
// canvas, so there is no perspective on it. The limit is relative to the scale, so it works for
// canvases of any size; one with no scale at all is never upright.
bool IsUpright(const Matrix& toClip) {
    return std::fabs(toClip(0, 1)) + std::fabs(toClip(1, 0)) + std::fabs(toClip(3, 0)) + std::fabs(toClip(3, 1)) <
           1e-6f * (std::fabs(toClip(0, 0)) + std::fabs(toClip(1, 1)));
}

// Uses the same rule as RunImageHooks: a disabled behaviour doesn't count, and a hook that isn't a
// behaviour counts as enabled.
bool HasImageHook(const Camera& camera) {
    return std::ranges::any_of(camera.GetSceneObject().Components(), [](const Component* one) {
        const auto* const behaviour = dynamic_cast<const Behaviour*>(one);
        return dynamic_cast<const ImageHook*>(one) && (!behaviour || behaviour->IsEnabled());
    });
}

}  // namespace

// Looks for the largest solid page of the first screen camera that has one. Stays without a cover
// when none exceeds half of that camera's picture.
void CameraRender::FindCover() {
    s_Cover = {};
    for (const Camera* const camera : Camera::All()) {
        if (camera->Target())
            continue;
        const Rect screen = camera->PixelRect();
        // A camera with a replacement shader draws no canvases. One that clears nothing keeps the
        // depth of earlier cameras, which could hide parts of the page.
        const bool isPlain = camera->Clearing() != ClearMode::Nothing && !camera->ReplacementShader();
        for (DrawList* const list : All<DrawList>()) {
            if (!isPlain || !list->Visible || list->Place != DrawList::Where::Camera || list->OnlyCamera.Get() != camera ||
                !(camera->CullingMask() & Layers::BitOf(list->Layer)))
                continue;
            const Matrix toClip = camera->Projection() * camera->View() * list->Placement;
            // FindSolid wants an area in the canvas's own units, hence the division by the pixels
            // that one square unit takes. On a 1920 x 1080 screen, half is 1036800 pixels; at 2
            // pixels per unit, a square unit has 4, so the page needs 259200.
            const float least = std::max(AreaOf(screen) / 2, AreaOf(s_Cover.Pixels)), unit = AreaOf(ToPixels({0, 0, 1, 1}, toClip, screen));
            const auto solid = IsUpright(toClip) ? list->FindSolid(least / unit) : std::nullopt;
            if (!solid)
                continue;
            // Pixels at its edge may be covered in part.
            const Rect part = Intersection(ToPixels(solid->Area, toClip, screen), screen);
            if (part.width > 2 && part.height > 2 && AreaOf(part) > least)
                s_Cover = {camera, list, solid->Batch, {part.x + 1, part.y + 1, part.width - 2, part.height - 2}};
        }
        // An image hook may mix covered pixels into those that are seen, as a blur does. So pages of later cameras
        // mustn't keep them from being drawn.
        if (s_Cover.Eye || HasImageHook(*camera))
            break;
    }
    if (s_Cover.Eye)
        GraphicsDevice::Get().SetCovered(Drawing::ScreenPicture(), s_Cover.Pixels);
}

void CameraRender::EndCover() {
    s_Cover = {};
    GraphicsDevice::Get().SetCovered(nullptr);
}

// Whether only canvases are drawn, and none that reads the stencil buffer: under the page, marks of other things may be missing.
bool CameraRender::HasOnlyCanvases() const {
    // A material counts as soon as it has this property, whatever its value, so the test rather
    // ends the cover too often than too seldom.
    static const int comparison = PropertyId("_StencilComp");
    const auto asksForMarks = [](const DrawList::Batch& batch) {
        return batch.Look.Stencil || (batch.Look.DrawnWith && batch.Look.DrawnWith->Properties().Find(comparison));
    };
    return m_Opaque.empty() && std::ranges::all_of(m_Others, [&](const Item& item) {
               if (!item.OfList)
                   return false;
               // The batches may be older than the list's contents, so they are rebuilt before
               // they are read.
               item.OfList->BringUpToDate();
               return std::ranges::none_of(item.OfList->m_Batches, asksForMarks);
           });
}

// Whether a page covers the box, with a margin, as boxes may be a little too small for what moves in them.
bool CameraRender::IsCovered(const Bounds& box) const {
    constexpr float Margin = 0.05f;  // of the picture's height
    // The page's own camera never skips anything, as its things may lie in front of the page.
    // Pictures for other targets aren't covered by the screen's page.
    if (!s_Cover.Eye || s_Cover.Eye == &m_Camera || m_Target != Drawing::ScreenPicture())
        return false;
    const Matrix toClip = m_Projection * m_View;
    // At a height of 1080 pixels the margin is 54, so a cover from 0 to 1920 only hides what lies
    // between 54 and 1866.
    const float margin = Margin * m_Pixels.height;
    const Rect& cover = s_Cover.Pixels;
    for (int i = 0; i < 8; ++i) {
        // The three bits of i choose the signs: i = 5 is the corner at +x, -y, +z. All eight
        // corners must lie under the page.
        const Vector3 corner = box.Center + Scale(box.Extents, {i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f});
        const Vector4 p = toClip * Vector4{corner.x, corner.y, corner.z, 1};
        // A corner at or behind the eye has no usable place in the picture, so the box counts as
        // not covered. NaN ends here, too.
        if (!(p.w > 0))
            return false;
        const float x = m_Pixels.x + (p.x / p.w + 1) * 0.5f * m_Pixels.width, y = m_Pixels.y + (p.y / p.w + 1) * 0.5f * m_Pixels.height;
        if (!(x > cover.x + margin && x < cover.Right() - margin && y > cover.y + margin && y < cover.Top() - margin))
            return false;
    }
    return true;
}

// Draws the batches of one canvas in their order, for a camera as well as for an overlay; it is
// static, so the matrix and the pixels come from the caller.
void CameraRender::DrawCanvas(DrawList& list, const Matrix& worldToClip, const Rect& pixels) {
    list.BringUpToDate();
    if (list.m_Batches.empty())
        return;
    GraphicsDevice& device = GraphicsDevice::Get();
    const GraphicsDevice::Shape& shape = device.ShapeOf(list);
    const Matrix toClip = worldToClip * list.Placement;
    // On an upright canvas that is seen straight on, clip areas are rectangles of pixels. Else the shader has to test each pixel.
    const bool isUpright = IsUpright(toClip);

    for (const DrawList::Batch& batch : list.m_Batches) {
        // Batches below the page may still leave out the covered part, but from the page's first
        // batch on every pixel counts. EndCover also resets List, so this happens once.
        if (&list == s_Cover.List && &batch - list.m_Batches.data() >= s_Cover.Batch)
            EndCover();
        const DrawLook& wanted = batch.Look;
        GraphicsDevice::Look look;
        look.DrawnWith = wanted.DrawnWith ? wanted.DrawnWith.Get() : &PlainInterface();
        look.MainTexture = wanted.Shows.Get();
        look.Stencil = wanted.Stencil ? &*wanted.Stencil : nullptr;
        const Shader* shader = look.DrawnWith->GetShader();
        if (wanted.Clip && isUpright) {
            const Rect area = ToPixels(*wanted.Clip, toClip, pixels);
            device.SetClip(&area);
        } else {
            // Removes the rectangle of the batch before, which would otherwise cut this one as
            // well.
            device.SetClip(nullptr);
            look.Clip = wanted.Clip ? &*wanted.Clip : nullptr;
        }
        for (; shader && look.Pass < shader->PassCount(); ++look.Pass)
            if (device.SetLook(look))
                device.Draw(shape, batch.FirstIndex * 4, batch.IndexCount, list.Placement);
    }
    // Keeps the last clip area from cutting what is drawn after this canvas.
    device.SetClip(nullptr);
}

void CameraRender::DrawOverlays() {
    std::vector<std::tuple<int, int, int, DrawList*>> overlays;
    // The running number stands before the pointer in the tuple, so overlays with equal layer and
    // order keep the order in which they were added, and the sorting never gets to compare
    // addresses.
    for (DrawList* list : All<DrawList>())
        if (list->Visible && list->Place == DrawList::Where::Overlay)
            overlays.emplace_back(SortingLayers::Place(list->SortingLayer), list->SortingOrder, static_cast<int>(overlays.size()), list);
    if (overlays.empty())
        return;
    std::ranges::sort(overlays);
    RenderTexture* screen = Drawing::ScreenPicture();
    GraphicsDevice& device = GraphicsDevice::Get();
    if (!device.SetTarget(screen))
        return;
    const float width = static_cast<float>(screen->Width()), height = static_cast<float>(screen->Height());
    device.SetViewport(0, 0, screen->Width(), screen->Height());
    // Depth and marks left by the cameras must not hide or cut the overlays.
    device.ClearDepthAndMarks();
    GraphicsDevice::Surroundings flat;
    // One unit is one pixel here, with the origin in a corner of the screen. The same matrix
    // serves as world to clip below, as there is no view.
    flat.ViewToClip = Matrix::Orthographic(0, width, 0, height, -1000, 1000);
    device.SetSurroundings(flat);
    for (const auto& [layer, order, place, list] : overlays)
        DrawCanvas(*list, flat.ViewToClip, {0, 0, width, height});
}

// Calls the hooks that change the finished picture, each with the result of the one before. They only work on whole
// textures: if the camera draws to a part of its target, they get a texture of that size.
void CameraRender::RunImageHooks() {
    // Holds Refs and collects them first, because a hook may destroy components, even those that
    // come later in this list.
    std::vector<Ref<Component>> hooks;
    for (Component* component : m_Camera.GetSceneObject().Components())
        if (dynamic_cast<ImageHook*>(component))
            hooks.emplace_back(component);
    const int width = static_cast<int>(m_Pixels.width), height = static_cast<int>(m_Pixels.height);
    // When the camera fills its target, a hook writes straight to it. Otherwise the hook writes to
    // a texture of the part's size, which is then copied into place, so that the rest of the
    // target stays as it is.
    const bool isShared = width != m_Target->Width() || height != m_Target->Height();
    for (const Ref<Component>& ref : hooks) {
        const auto* behaviour = dynamic_cast<const Behaviour*>(ref.Get());
        if (!ref || (behaviour && !behaviour->IsEnabled()))
            continue;
        GraphicsDevice& device = GraphicsDevice::Get();
        device.SetSurroundings(m_Surroundings);
        RenderTexture* const source = RenderTexture::GetTemporary(width, height);
        RenderTexture* const own = isShared ? RenderTexture::GetTemporary(width, height) : nullptr;
        // Taken anew for each hook, so it already contains the result of the one before. The copy
        // also keeps a hook from reading the texture that it writes to.
        device.CopyPicture(*m_Target, m_Pixels, *source);
        try {
            dynamic_cast<ImageHook*>(ref.Get())->OnImage(*source, own ? own : m_Camera.Target());
            if (own)
                ImagePass::CopyInto(*own, *m_Target, m_Pixels);
        } catch (const std::exception& error) {
            LogException(error);
        }
        // Stands after the catch so that both textures go back even when the hook throws.
        RenderTexture::ReleaseTemporary(own);
        RenderTexture::ReleaseTemporary(source);
    }
}
