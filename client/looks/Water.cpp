#include "client/looks/Water.h"

#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/frame/Clock.h"
#include "engine/model/MeshFilter.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cmath>
#include <numeric>

namespace {

constexpr const char* EdgeBlendKeyword = "WATER_EDGEBLEND_ON";
constexpr Vector3 WaveOrigin{2, 0, 2};  // in the mesh's own space

// Soft shores need to know how deep the water is.
void AskForDepth() {
    if (Camera* const main = Camera::Main())
        main->AddDepthTexture(DepthTextureMode::Depth);
}

}  // namespace

// Asks for the depth now, and not only in OnStarted, so that shores are soft from the first picture on. Water whose scene is only loaded
// for later doesn't: then the main camera belongs to another scene.
void Water::OnEnabled() {
    UpdateEdgeBlend();
    const Camera* const main = Camera::Main();
    if (edgeBlend && main && main->GetSceneObject().GetScene() == GetSceneObject().GetScene())
        AskForDepth();
}

void Water::OnStarted() {
    AskForDepth();
    const auto* const filter = GetSceneObject().GetComponent<MeshFilter>();
    waveMesh = filter ? filter->GetMesh() : nullptr;
    if (waveMesh)
        SplitMeshVertices(*waveMesh);
}

void Water::OnFrame() {
    if (waveMesh)
        UpdateWaves();
    UpdateEdgeBlend();
    if (edgeBlend)
        AskForDepth();
}

// Each triangle gets corners of its own, and with them a normal of its own.
void Water::SplitMeshVertices(Mesh& mesh) {
    std::vector<int> triangles = mesh.Triangles();
    waveVertices.clear();
    for (const int corner : triangles)
        waveVertices.push_back(mesh.Vertices()[static_cast<std::size_t>(corner)]);
    std::iota(triangles.begin(), triangles.end(), 0);
    mesh.SetVertices(waveVertices);
    mesh.SetTriangles(triangles);
    mesh.RecalculateBounds();
    mesh.RecalculateNormals();
}

// Stores the sine and cosine of each place's phase. As sin(a + b) = sin(a) cos(b) + cos(a) sin(b), a frame then only needs those of its
// own time.
void Water::PlaceWaves() {
    placedLength = waveLength;
    wavePlaces.clear();
    for (const Vector3& vertex : waveVertices) {
        const float distance = std::fmod(Distance({vertex.x, 0, vertex.z}, WaveOrigin), waveLength);
        const float angle = (distance / waveLength) * 6.2831855f;
        wavePlaces.push_back(waveLength == 0 ? Vector2{} : Vector2{std::sin(angle), std::cos(angle)});
    }
}

void Water::UpdateWaves() {
    if (wavePlaces.size() != waveVertices.size() || placedLength != waveLength)
        PlaceWaves();
    const float turns = waveFrequency * ((Clock::Time() * 3.1415927f) * 2);
    const Vector2 now{waveHeight * std::cos(turns), waveHeight * std::sin(turns)};
    for (std::size_t i = 0; i < waveVertices.size(); ++i)
        waveVertices[i].y = wavePlaces[i].x * now.x + wavePlaces[i].y * now.y;
    waveMesh->SetVertices(waveVertices);
    waveMesh->RecalculateNormals();
    if (auto* const filter = GetSceneObject().GetComponent<MeshFilter>())
        filter->SetMesh(waveMesh.Get());
}

// Sets the keyword, which is the same for all water.
void Water::UpdateEdgeBlend() {
    edgeBlend = edgeBlend && RenderSupport::DepthTextures();
    edgeBlend ? Shader::EnableKeyword(EdgeBlendKeyword) : Shader::DisableKeyword(EdgeBlendKeyword);
}

const Class<Water> Water::s_Class("Water", [](Builder<Water>& c) {
    c.Base<Behaviour>();
    c.Saved("waveFrequency", &Water::waveFrequency);
    c.Saved("waveHeight", &Water::waveHeight);  // from the still surface up to a crest, in units of the mesh
    c.Saved("waveLength", &Water::waveLength);  // from crest to crest, in units of the mesh; 0: no waves
    c.Saved("edgeBlend", &Water::edgeBlend);  // water fades where the ground is near; the newest enabled Water decides for all
    c.Saved("forceFlatShading", &Water::forceFlatShading);  // changes nothing
});
