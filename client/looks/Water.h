#pragma once

#include "engine/draw/Mesh.h"
#include "engine/object/Behaviour.h"

// Waves that run in rings to the middle of a surface. They change the mesh that its object shows, so no other object should use the
// same mesh: it would move along. The triangles become flat facets.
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
    std::vector<Vector2> wavePlaces;  // for each vertex: sine and cosine of its place between two crests
    float placedLength = 0;  // the wave length for which wavePlaces were computed
};
