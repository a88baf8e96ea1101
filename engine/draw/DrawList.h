#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Vertex.h"
#include "engine/math/Bounds.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <optional>
#include <vector>

class Camera;
class SceneObject;

// How a piece is drawn. Pieces with equal looks can share a draw call.
struct DrawLook {
    // Comparison and operation codes are those of materials: 8 always, 4 less or equal, 3 equal ...; 0 keep, 2 replace,
    // 3 and 4 count up and down.
    struct StencilUse {
        std::uint8_t Reference = 0, Compare = 8, Operation = 0, ReadMask = 255, WriteMask = 255;
        bool DrawsColor = true;
        bool operator==(const StencilUse&) const = default;
    };

    Use<Material> DrawnWith;              // null: the plain material of user interfaces
    Use<Texture> Shows;                   // replaces the material's main texture; null: the material's own, or white
    std::optional<Rect> Clip;             // in the list's space
    std::optional<StencilUse> Stencil;    // no value: as the material says

    bool operator==(const DrawLook& other) const;
};

// The finished mesh of one user-interface element, and how it is drawn. Changes are copied when the list is drawn next;
// vertices that neither changed nor moved within the list's buffer aren't copied again.
class DrawPiece {
public:
    ~DrawPiece();  // leaves its list

    // In the element's own space.
    void SetGeometry(std::vector<Vertex> vertices, std::vector<std::uint16_t> triangles);
    const std::vector<Vertex>& Vertices() const { return m_Vertices; }
    const std::vector<std::uint16_t>& Triangles() const { return m_Triangles; }

    // Sets the matrix from the element's space to the list's. Here and in the functions below, setting the present value
    // again costs nothing.
    void SetPlacement(const Matrix& toList);
    // Multiplied with the vertex colours: the element's tint, and the opacity of the canvas groups on its object and above.
    void SetTint(const Color& tint);
    void SetLook(const DrawLook& look);
    void SetVisible(bool visible);
    bool IsVisible() const { return m_Visible; }

private:
    friend class DrawList;

    void MarkVertices();
    void MarkOrder();
    void Measure();
    bool IsCutOff() const;
    Rect SolidPart() const;

    std::vector<Vertex> m_Vertices;
    std::vector<std::uint16_t> m_Triangles;
    Bounds m_Bounds;  // in the element's own space
    Matrix m_Placement;
    Color m_Tint = Color::White;
    DrawLook m_Look;
    bool m_Visible = true;

    class DrawList* m_List = nullptr;
    std::optional<Rect> m_Box;  // the box around the piece in the list's plane; no value: it sticks out of that plane
    bool m_BoxIsStale = true;
    bool m_IsDrawn = false;
    int m_Batch = 0;
    std::uint32_t m_FirstVertex = 0;
    bool m_VerticesAreStale = true;
};

// The pieces of a canvas, drawn one on top of the other. Pieces with equal looks can share a draw call, unless a piece that
// is drawn between them lies under the upper one. Pieces that lie outside their clip area aren't drawn. All this is
// worked out when the list is drawn, and not with each change.
class DrawList {
public:
    DrawList();
    ~DrawList();
    DrawList(const DrawList&) = delete;
    DrawList& operator=(const DrawList&) = delete;

    // Sets all pieces in drawing order, lowest first. The caller still owns them; a deleted piece leaves the list by itself.
    void SetPieces(std::vector<DrawPiece*> lowestFirst);
    const std::vector<DrawPiece*>& Pieces() const { return m_Pieces; }

    // Where the list stands among everything else that is drawn.
    enum class Where {
        World,    // seen by every camera with the layer in its mask and without a replacement shader
        Camera,   // by one camera only
        Overlay,  // on the finished screen; the list's space is screen pixels, origin bottom left
    };
    Where Place = Where::World;
    Ref<Camera> OnlyCamera;
    int Layer = 0;
    // With Where::Camera, models below this object are drawn at the list's place in the order, unless theirs is higher.
    Ref<SceneObject> Holder;
    Matrix Placement;                 // from the list's space to the world; not for overlays
    Vector3 Middle;                   // in the list's space: the point to which DistanceFrom measures
    std::string SortingLayer = "Default";
    int SortingOrder = 0;
    bool Visible = true;
    // The distance along the view. Of two lists at the same place in the order, the nearer one covers the other.
    float DistanceFrom(const Matrix& worldToView) const;
    // Sets which lists lie on top where sorting layer, order and distance are equal.
    static void SetOrderOfEquals(const std::vector<DrawList*>& lowestFirst);

    // A rectangle that is certain to be opaque.
    struct Solid {
        Rect Area;  // in the list's space
        int Batch;  // the index of the batch that draws it
    };
    // Returns the largest such rectangle that it finds; no value if none has an area above `leastArea`.
    std::optional<Solid> FindSolid(float leastArea);

    // Draw calls that the present pieces need.
    int BatchCount();
    // How often vertices of a piece were copied since the list was made.
    std::uint64_t CopiedPieces() const { return m_CopiedPieces; }

private:
    friend class CameraRender;
    friend class DrawPiece;
    friend class GraphicsDevice;

    struct Batch {
        DrawLook Look;
        std::uint32_t FirstIndex, IndexCount;
    };
    void BringUpToDate();
    void Rebuild();
    class Coverage;
    void FormBatches();
    int FindBatch(const DrawPiece& piece, int first, Coverage& coverage);
    void FillTriangles();
    void CopyVertices(DrawPiece& piece);

    std::vector<DrawPiece*> m_Pieces;
    std::vector<DrawPiece*> m_StalePieces;
    bool m_OrderIsStale = true;
    std::vector<Batch> m_Batches;
    std::vector<Vertex> m_Vertices;
    std::vector<std::uint32_t> m_Triangles;
    std::uint32_t m_StaleFrom = 0, m_StaleTo = 0;  // vertices that differ from the device's
    bool m_TrianglesAreStale = true;
    std::uint32_t m_DeviceNumber = 0;
    std::uint64_t m_CopiedPieces = 0;
};
