#pragma once

#include "engine/draw/Mesh.h"
#include "engine/object/Behaviour.h"

// Waves on a surface that run in rings towards the point (2, 0, 2) of its mesh. They change the mesh that the object shows, so no other
// object should use the same mesh: it would move along. The triangles become flat facets.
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
    std::vector<Vector2> wavePlaces;  // for each vertex: sine and cosine of its phase in the wave
    float placedLength = 0;  // the wave length for which wavePlaces were computed
};
