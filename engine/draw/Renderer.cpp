/*
 * Manages the materials of a renderer and tells CameraRender when the renderer is enabled or
 * disabled. m_Materials is the list in use, in which shared materials and own copies can be mixed.
 * m_OwnMaterials records by Id which copies were made here and from what: MakeOwn uses it to copy
 * a material only once, StandsFor to match a copy with its original, and the destructor to find
 * the copies again.
 */
#include "engine/draw/Renderer.h"

#include "engine/draw/CameraRender.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

// Destroys the copies of materials that were made for this renderer, unless something else uses them.
Renderer::~Renderer() {
    // Has to come first: the list's own uses would otherwise count in UsesOf, and copies still in
    // the list would be kept.
    m_Materials.clear();
    for (const OwnCopy& copy : m_OwnMaterials)
        if (Object* material = ObjectTable::FindById(copy.Id); material && ObjectTable::UsesOf(*material) == 0)
            Destroy(material);
}

void Renderer::OnEnabled() { CameraRender::Add(*this); }

void Renderer::OnDisabled() { CameraRender::Remove(*this); }

void Renderer::SetSharedMaterial(Material* material) {
    // Makes the first place if there is none. Places after the first keep their materials.
    if (m_Materials.empty())
        m_Materials.emplace_back();
    m_Materials.front() = material;
}

// Empty places stay in the result as null, so that each index still belongs to the same part of
// the mesh.
std::vector<Material*> Renderer::SharedMaterials() const {
    std::vector<Material*> materials;
    for (const Use<Material>& material : m_Materials)
        materials.push_back(material.Get());
    return materials;
}

void Renderer::SetSharedMaterials(const std::vector<Material*>& materials) { m_Materials.assign(materials.begin(), materials.end()); }

// `place` refers to an entry of m_Materials, so the assignment below puts the copy into the list.
// If the material with Id 7 is copied as 12, {12, 7} is recorded; the next call finds 12 among the
// copies and returns it unchanged.
Material* Renderer::MakeOwn(Use<Material>& place) {
    Material* material = place.Get();
    if (!material || std::ranges::find(m_OwnMaterials, material->Id(), &OwnCopy::Id) != m_OwnMaterials.end())
        return material;
    auto* copy = new Material(material);
    m_OwnMaterials.push_back({copy->Id(), material->Id()});
    place = copy;
    return copy;
}

// With the record {12, 7}, a listed 12 stands for 12 and for 7, but a listed 7 doesn't stand for
// 12. An empty place stands for nothing.
bool Renderer::StandsFor(const Material* listed, const Material& material) const {
    return listed == &material || (listed && std::ranges::any_of(m_OwnMaterials, [&](const OwnCopy& copy) {
                                       return copy.Id == listed->Id() && copy.Original == material.Id();
                                   }));
}

Material* Renderer::OwnMaterial() { return m_Materials.empty() ? nullptr : MakeOwn(m_Materials.front()); }

std::vector<Material*> Renderer::OwnMaterials() {
    std::vector<Material*> materials;
    for (Use<Material>& material : m_Materials)
        materials.push_back(MakeOwn(material));
    return materials;
}

void Renderer::SetSortingLayerName(std::string_view name) { m_SortingLayer = name; }

bool Renderer::IsVisible() const { return CameraRender::WasSeen(m_SeenInRender); }

const Class<Renderer> Renderer::s_Class("Renderer", [](Builder<Renderer>& c) {
    c.Base<Behaviour>();
    c.Field("SharedMaterials", &Renderer::m_Materials, &Renderer::SharedMaterials, &Renderer::SetSharedMaterials);
    c.Field("SortingLayerName", &Renderer::m_SortingLayer, &Renderer::SetSortingLayerName);
    c.Field("SortingOrder", &Renderer::m_SortingOrder, &Renderer::SetSortingOrder);
    c.Property("SharedMaterial", &Renderer::SharedMaterial, &Renderer::SetSharedMaterial);
    // Setting stores the given materials as they are. They are copied when OwnMaterials is next
    // read.
    c.Property("OwnMaterials", &Renderer::OwnMaterials, &Renderer::SetSharedMaterials);
    c.Property("OwnMaterial", &Renderer::OwnMaterial, &Renderer::SetSharedMaterial);
    c.Property("WorldBounds", &Renderer::WorldBounds);
    c.Property("IsVisible", &Renderer::IsVisible);
});
