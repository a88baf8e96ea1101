#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/PropertyBlock.h"
#include "engine/math/Bounds.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Brush;
template <class T> class Class;

// Base of components that cameras draw: meshes, sprites, particles, trails.
//
// A renderer says where it is (WorldBounds) and, when a camera has found it in view, what it looks like (Draw). Both must
// work from the state at that moment. Draw isn't called in every frame, and may also be called for a renderer that was
// never in view (see Rendering::DrawAhead).
class Renderer : public Behaviour {
public:
    // SharedMaterial is the first of SharedMaterials, in which places may be empty. A change to a shared material shows on
    // everything that uses it.
    Material* SharedMaterial() const { return m_Materials.empty() ? nullptr : m_Materials.front().Get(); }
    void SetSharedMaterial(Material* material);
    std::vector<Material*> SharedMaterials() const;  // one for each part of the mesh
    void SetSharedMaterials(const std::vector<Material*>& materials);
    // Copies of the materials for this renderer alone. Getting them copies the materials that are still shared, with the same
    // names, and puts the copies in their place.
    Material* OwnMaterial();
    std::vector<Material*> OwnMaterials();  // all materials, each as a copy for this renderer alone
    // Whether `listed`, from this renderer's list of materials, is `material` or the renderer's own copy of it.
    bool StandsFor(const Material* listed, const Material& material) const;

    // Values with which the renderer is drawn instead of those of its materials. The materials don't change.
    const PropertyBlock& Overrides() const { return m_Overrides; }
    void SetOverrides(PropertyBlock overrides) { m_Overrides = std::move(overrides); }

    // Sprites, effects and canvases on a higher sorting layer cover those on lower ones.
    const std::string& SortingLayerName() const { return m_SortingLayer; }
    void SetSortingLayerName(std::string_view name);
    int SortingOrder() const { return m_SortingOrder; }  // in a sorting layer, higher numbers cover lower ones
    void SetSortingOrder(int order) { m_SortingOrder = order; }

    // The box around the renderer, in world space.
    virtual Bounds WorldBounds() const = 0;
    // Whether the renderer was in view of any camera when the last frame was drawn.
    bool IsVisible() const;

    // Derived classes that override OnEnabled or OnDisabled have to call these, too.
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    friend class Brush;
    friend class CameraRender;

    ~Renderer() override;

    virtual void Draw(Brush& brush) = 0;

private:
    static const Class<Renderer> s_Class;

    Material* MakeOwn(Use<Material>& place);

    std::vector<Use<Material>> m_Materials;
    struct OwnCopy {
        int Id, Original;
    };
    std::vector<OwnCopy> m_OwnMaterials;  // the Ids of the copies that were made here, and of their originals
    PropertyBlock m_Overrides;
    std::string m_SortingLayer = "Default";
    int m_SortingOrder = 0;
    std::uint32_t m_SeenInRender = 0;
    std::uint8_t m_WaysDrawnAhead = 0;
};
