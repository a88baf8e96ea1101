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
// A renderer says where it is (WorldBounds) and, when a camera has found it in view, what it looks like (Draw). Both
// must work from the state at that moment; Draw never runs in a frame of which no picture is wanted.
class Renderer : public Behaviour {
public:
    // Shared materials: a change shows for every user. The list may hold empty places.
    Material* SharedMaterial() const { return m_Materials.empty() ? nullptr : m_Materials.front().Get(); }
    void SetSharedMaterial(Material* material);
    std::vector<Material*> SharedMaterials() const;
    void SetSharedMaterials(const std::vector<Material*>& materials);
    // Copies of the materials for this renderer alone. The first call makes them, with the same names, and puts them in
    // place of the shared ones.
    Material* OwnMaterial();
    std::vector<Material*> OwnMaterials();
    // Whether what stands in the list is this material, or the copy that was made of it here.
    bool StandsFor(const Material* listed, const Material& material) const;

    // Values that go before those of its materials and change neither shared nor own ones.
    const PropertyBlock& Overrides() const { return m_Overrides; }
    void SetOverrides(PropertyBlock overrides) { m_Overrides = std::move(overrides); }

    const std::string& SortingLayerName() const { return m_SortingLayer; }
    void SetSortingLayerName(std::string_view name);
    int SortingOrder() const { return m_SortingOrder; }
    void SetSortingOrder(int order) { m_SortingOrder = order; }

    // The box around it, in world space.
    virtual Bounds WorldBounds() const = 0;
    // In view of any camera in the last picture that was drawn.
    bool IsVisible() const;

    // Classes below that override these call them too.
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
