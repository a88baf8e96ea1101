#pragma once

#include "engine/draw/Mesh.h"
#include "engine/object/Behaviour.h"

// Waves that run in rings to the middle of a surface. They move the mesh of its object itself, which has to be one of its own: all
// that shows the same mesh moves along. Its triangles become flat facets.
class Water final : public Behaviour {
public:
    void OnEnabled() override;
    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<Water> s_Class;

    void SplitMeshVertices(Mesh& mesh);
    void PlaceWaves();
    void UpdateWaves();
    void UpdateEdgeBlend();

    float waveFrequency = 0.53f;  // how often each place rises and falls in a second
    float waveHeight = 0.48f;
    float waveLength = 0.71f;
    bool edgeBlend = true;
    bool forceFlatShading = true;

    Use<Mesh> waveMesh;
    std::vector<Vector3> waveVertices;
    std::vector<Vector2> wavePlaces;  // beside the vertices: sine and cosine of where each stands between two crests
    float placedLength = 0;  // the wave length that they are for
};
