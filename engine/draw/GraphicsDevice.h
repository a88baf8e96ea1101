#pragma once

#include "engine/draw/DrawList.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/RenderTexture.h"
#include "engine/draw/ShaderTable.h"
#include "engine/draw/Texture2D.h"
#include "engine/math/Matrix.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

// There is no graphics device with OpenGL ES 3, or it has been closed.
class GraphicsError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Does all drawing, with OpenGL ES 3. Created at its first use: for the window if there is one, else off screen, on a
// software device if need be. Only for this folder, and for AssetReader, which sends new meshes to the device.
class GraphicsDevice {
public:
    static GraphicsDevice& Get();  // throws GraphicsError when there can be none
    static void Close();           // for good
    ~GraphicsDevice();

    // Sets where drawing goes. False when the texture can't have pixels; the reason has been logged.
    bool SetTarget(RenderTexture* target);
    void SetViewport(int x, int y, int width, int height);
    void SetClip(const Rect* pixels);  // null: the viewport
    // Draw calls may leave out this part of a target from now on, as something will cover it. With null, everything is drawn again.
    void SetCovered(const RenderTexture* target, const Rect& pixels = {});
    void Clear(const Color& color);
    // Both clear the depth buffer, the second one also the marks in the stencil buffer. A buffer without content isn't
    // cleared, and a whole buffer only once it is used again.
    void ClearDepth();
    void ClearDepthAndMarks();
    void MarkDepth();  // makes later draw calls test depth, as if something solid had been drawn

    // Values that shader programs get whatever the material is. Set anew for each render of a camera.
    struct Surroundings {
        Matrix WorldToView, ViewToClip;
        Vector3 Eye;
        float Near = 0, Far = 1;
        Vector3 LightDirection{0, -1, 0};  // in which it shines
        Color LightColor = Color::Black;
        Color Ambient = Color::White;
        Color Fog = Color::Clear;  // of opacity 0: none
        Vector4 FogRange;          // kind, start, end, density
        Matrix WorldToSlide;       // of the projector whose slide is being drawn
        Rect DrawnPart{0, 0, 1, 1};  // the part of the target in which the camera draws
    };
    const Surroundings& GetSurroundings() const { return m_Surroundings; }
    void SetSurroundings(const Surroundings& surroundings);

    struct Look {
        const Material* DrawnWith = nullptr;
        int Pass = 0;
        const Shader* Instead = nullptr;            // a replacement shader
        const PropertyBlock* Overrides = nullptr;
        Texture* MainTexture = nullptr;             // instead of the material's
        Texture* OtherTextures = nullptr;           // instead of all the material's textures that MainTexture doesn't replace
        const DrawLook::StencilUse* Stencil = nullptr;
        bool FlipsFaces = false;
        bool IsSkinned = false;
        bool CoversPicture = false;                 // a pass over a whole picture, without a depth test
        const Rect* Clip = nullptr;                 // in the shape's own space, where SetClip can't do it
    };
    // Sets what the next draw calls draw with. False when the look has no shader program that can be used.
    bool SetLook(const Look& look);

    // Geometry on the device.
    struct Shape {
        std::uint32_t VertexArray = 0, Vertices = 0, Indices = 0;
        std::size_t VertexBytes = 0;
        std::vector<std::uint32_t> PartStarts;  // in bytes
        bool ShortIndices = false;
    };
    const Shape& ShapeOf(const Mesh& mesh);
    const Shape& ShapeOf(DrawList& list);
    // A grid that covers a whole picture, x and y from 0 to 1. Its cells are small enough to compute gradual changes, such
    // as the colours of the sky, only at the vertices.
    static constexpr int GridSize = 24;
    const Shape& PictureGrid();
    const Shape& Stream(std::span<const Vertex> vertices, std::span<const std::uint32_t> indices);

    void Draw(const Shape& shape, std::uint32_t startByte, std::uint32_t indexCount, const Matrix& objectToWorld,
              std::span<const Matrix> bones = {});
    // Draws lines between the vertices of each pair, one pixel wide, in world space.
    void DrawLines(std::span<const Vertex> ends);

    void Take(Texture& texture) { NameOf(texture); }  // uploads it before its first use
    void TakeMemory();                                // gets memory from the system before a new scene is drawn
    void Discard(RenderTexture& texture);
    void CopyPicture(RenderTexture& from, const Rect& pixels, RenderTexture& to);  // copies a part of `from` over the whole of `to`
    void CopyDepth(RenderTexture& from);  // to where shaders find it as "_CameraDepthTexture"
    void ForgetDepth() { m_HasDepth = false; }  // shaders read that everything is far away, until the next CopyDepth
    void ReadPixels(RenderTexture& from, int x, int y, int width, int height, Color32* pixels);
    // Copies the picture to the window, unless it was drawn directly into that: then its content is lost afterwards.
    void ShowOnWindow(RenderTexture& picture, int width, int height);

    bool Make(RenderTexture& texture);  // creates its pixels if it has none; false when that fails

    // Free what the device has of an object. Called when the object is destroyed or released; harmless without a device.
    static void Forget(Texture& texture);
    static void Forget(RenderTexture& texture);
    static void ForgetShape(std::uint32_t& number);

    int DrawCalls = 0, Triangles = 0;
    std::size_t SentBytes = 0;

private:
    struct Program;
    struct Platform;
    // The program that draws a shader's pass with certain keywords, and what the shader says of each of the program's properties.
    struct Variant {
        Program* Uses = nullptr;
        std::vector<const ShaderProperty*> Own;
    };
    // Where drawing goes.
    struct Place {
        RenderTexture* Target = nullptr;  // null: unknown, so it has to be set anew
        int Viewport[4] = {0, 0, 1, 1};   // left, bottom, width, height
        int Clip[4] = {0, 0, 1, 1};
        bool IsWhole() const;  // nothing of the target is left out
    };
    static constexpr std::uint32_t Skinned = 1u << 31, Clipped = 1u << 30, Foggy = 1u << 29,
                                   Plain = 1u << 28;  // bits beside those of the shader's keywords

    GraphicsDevice();
    static std::unique_ptr<GraphicsDevice> s_Device;

    Program* ProgramFor(const ShaderSource& source, const ShaderPass& pass, std::uint32_t keywords);
    void FindProperties(Program& program);
    const Variant& VariantFor(const Shader& shader, const ShaderPass& pass, std::uint32_t keywords);
    static bool IsPlain(const Look& look);

    // The parts of SetLook.
    void ApplyState(const ShaderPass& pass, const Look& look);
    void ApplyBlend(Blend blend);
    void ApplyDepth(Compare test, bool writes);
    void ApplyStencil(const DrawLook::StencilUse& stencil);
    void ApplySurroundings(Program& program);
    void ApplyProperties(const Variant& variant, const Look& look);
    // Returns the property's own texture or, if none is set, the one that the shader names.
    static Texture* TextureIn(const PropertyBlock::Value* value, const ShaderProperty* known);

    Shape& NewShape(std::uint32_t& number);
    void DeleteShape(Shape& shape);
    void MakeBuffers(Shape& shape);
    static void FillVertices(const Mesh& mesh);
    static void FillTriangles(Shape& shape, const Mesh& mesh);
    void LayOutVertices(Shape& shape);
    void Bind(const Shape& shape);

    std::uint32_t NameOf(Texture& texture);
    static Texture* FlatNormal();
    void BindTexture(int unit, std::uint32_t name);
    void Upload(Texture2D& texture);
    void ApplySampling(Texture& texture, bool hasMipMaps);
    void Resolve(RenderTexture& texture);
    void GoTo(const Place& place);
    void DrawElements(const Shape& shape, std::uint32_t startByte, std::uint32_t indexCount) const;

    // `buffers` are those of the target, as bits of OpenGL.
    void Empty(std::uint32_t buffers);
    void EmptyNow(std::uint32_t buffers);
    void PrepareBuffers(std::uint32_t buffers, bool writes);  // has to be called before each use

    std::unique_ptr<Platform> m_Platform;  // destroyed last, as the destructors of the others need it
    std::map<std::pair<const ShaderProgram*, std::string>, std::unique_ptr<Program>> m_Programs;  // by program and #defines
    std::map<std::pair<const ShaderPass*, std::uint32_t>, Variant> m_Variants;
    std::vector<std::unique_ptr<Shape>> m_Shapes;  // by number; 0 is none
    std::vector<std::uint32_t> m_FreeShapes;
    Shape m_Stream, m_Grid;
    std::uint32_t m_BonesBuffer = 0;
    std::uint32_t m_DepthPicture = 0, m_DepthFramebuffer = 0;
    bool m_HasDepth = false;
    int m_DepthWidth = 0, m_DepthHeight = 0;

    Surroundings m_Surroundings;
    std::uint32_t m_SurroundingsStamp = 1;

    // The state that OpenGL was set to last, so that only changes are sent.
    Program* m_Program = nullptr;
    std::array<std::uint32_t, 16> m_BoundTextures{};
    int m_ActiveUnit = 0;
    std::uint32_t m_VertexArray = 0;
    Place m_Place;
    const RenderTexture* m_CoveredTarget = nullptr;
    int m_Covered[4] = {};  // left, bottom, right, top
    struct State {
        int Blend = -1, Cull = -1, Front = -1, DepthTest = -1, DepthWrite = -1, ColorWrite = -1;
        std::int64_t Stencil = -1;
    } m_State;
};
