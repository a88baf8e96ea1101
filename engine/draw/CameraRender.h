#pragma once

#include "engine/draw/Brush.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Vertex.h"

#include <vector>

class Light;
class Projector;

// Draws a camera's picture once: finds the renderers in view and the canvases that the camera shows, collects what they draw,
// sorts that and draws it.
class CameraRender {
public:
    explicit CameraRender(Camera& camera) : m_Camera(camera) {}
    void Run();

    static Camera* CurrentCamera() { return s_Current ? &s_Current->m_Camera : nullptr; }
    static int Count() { return s_Count; }
    static void BeginFrame();

    // See Rendering::DrawAhead.
    static bool DrawAhead();

    // Finds the part of the screen that an opaque page of the user interface will cover. Draw calls may leave out that part until
    // EndCover, which is called before the page is drawn.
    static void FindCover();
    static void EndCover();

    // Draws the canvases that lie on top of what all cameras have drawn.
    static void DrawOverlays();

    // Everything that takes part in drawing. These objects add and remove themselves.
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Add(DrawList& list);
    static void Remove(DrawList& list);
    static void Add(Light& light);
    static void Remove(Light& light);
    static void Add(Projector& projector);
    static void Remove(Projector& projector);
    static void Add(class BeforeDrawHook& hook);
    static void Remove(BeforeDrawHook& hook);
    static bool WasSeen(std::uint32_t seenInRender);
    // The distance along the view, for sorting: 0 instead of NaN, which would break the order of the rest.
    static float DistanceAlong(const Matrix& view, const Vector3& point);

private:
    friend class Brush;

    // The place in the drawing order. For what isn't opaque, this counts before anything else.
    struct Place {
        int Layer = 0, Order = 0;
        auto operator<=>(const Place&) const = default;
    };

    // One thing to draw: a part of a mesh, triangles made for this picture, or a canvas.
    struct Item {
        Place At;  // the members down to Sequence are for sorting
        int Floor = 0, Queue = 0;
        float Distance = 0;
        int Sequence = 0;

        const Material* DrawnWith = nullptr;
        const PropertyBlock* Overrides = nullptr;
        const Mesh* OfMesh = nullptr;
        DrawList* OfList = nullptr;
        Texture* MainTexture = nullptr;
        int Part = 0;
        int Placement = -1;                       // in m_Placements; -1: in world space already
        int FirstBone = 0, BoneCount = 0;
        std::uint32_t FirstIndex = 0, IndexCount = 0;  // in m_Triangles; from UploadTriangles on, in m_Stream
        int SceneLayer = 0;
    };

    void FindVisible();
    static Place PlaceOf(const DrawList& list);
    void FindCanvases();
    Place PlaceOfCanvasAbove(const SceneObject& object) const;
    void CallHooks();
    void Collect();
    bool HasOnlyCanvases() const;
    void Ask(Renderer& renderer, Brush& brush);
    bool IsCovered(const Bounds& box) const;
    void Add(Item& item);
    GraphicsDevice::Surroundings MakeSurroundings() const;
    void DrawEverything();
    void UploadTriangles();
    static std::span<const Item> TakeFloor(int floor, std::span<const Item>& items);
    void DrawBackground();
    void KeepDepth();
    void DrawItems(std::span<const Item> items);
    void DrawItem(const Item& item, const Material* slide);
    int ReplacementPass(const Shader& replacement, const Material& material) const;
    void LightFor(int layer);
    void DrawSky(const Material& material);
    void DrawProjectors(std::span<const Item> solid);
    void DrawSlide(const Projector& projector, std::span<const Item> solid);
    void DrawDebugLines();
    void RunImageHooks();

    void DrawAhead(Component& component, int way, std::span<Component* const> projectors);
    void DrawAhead(Renderer& renderer, std::span<Component* const> projectors);

    static const Light* LightOn(int layer);
    // The material for triangles, canvas elements and debug lines that have none of their own.
    static const Material& PlainInterface();
    static void DrawCanvas(DrawList& list, const Matrix& worldToClip, const Rect& pixels);

    Camera& m_Camera;
    RenderTexture* m_Target = nullptr;
    Matrix m_View, m_Projection;
    Rect m_Pixels;
    std::vector<Ref<Renderer>> m_Visible;
    std::vector<DrawList*> m_Canvases;
    // The places of all screen canvases. Each begins a floor: the depth buffer is cleared there, so that nothing lower
    // can hide what follows.
    std::vector<Place> m_Floors;

    // The renderer whose Draw is running, and what all its items have in common.
    Renderer* m_Renderer = nullptr;
    Item m_Sorting;
    std::vector<Item> m_Opaque, m_Others;

    // Made for this picture.
    std::vector<Matrix> m_Placements, m_Bones;
    std::vector<Vertex> m_Vertices;
    std::vector<std::uint32_t> m_Triangles;
    const GraphicsDevice::Shape* m_Stream = nullptr;

    GraphicsDevice::Surroundings m_Surroundings;
    const Light* m_Light = nullptr;
    bool m_LightIsSet = false;
    bool m_IsAhead = false;  // for DrawAhead: draws only one triangle of each mesh
    Texture* m_OtherTextures = nullptr;  // see GraphicsDevice::Look

    struct Cover {
        const Camera* Eye = nullptr;  // the camera that draws the page; null: no page covers enough, or EndCover was called
        const DrawList* List = nullptr;
        int Batch = 0;
        Rect Pixels;
    };
    static Cover s_Cover;

    static CameraRender* s_Current;
    static int s_Count;
};
