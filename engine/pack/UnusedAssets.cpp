#include "engine/pack/UnusedAssets.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <utility>

namespace {

// Calls `visit` with the target of every reference in a value.
template <class Visit> void VisitReferences(const FieldType& type, const void* value, const Visit& visit) {
    if (type.Kind == FieldKind::Reference) {
        if (Object* target = static_cast<const RefBase*>(value)->GetObject())
            visit(*target, type.CountsUse);
    } else if (type.Kind == FieldKind::List && type.Element->Kind >= FieldKind::Reference) {
        const std::size_t count = type.Count(value);
        const char* element = static_cast<const char*>(type.First(value));
        for (std::size_t i = 0; i < count; ++i)
            VisitReferences(*type.Element, element + i * type.Element->Size, visit);
    } else if (type.Kind == FieldKind::Record) {
        for (const StoredField& field : type.GetClass().Fields)
            VisitReferences(*field.Type, field.In(value), visit);
    }
}

// Returns the object with which this part is destroyed: the root for children and components, else the object itself.
Object* WholeOf(Object& part) {
    const ClassInfo& type = part.GetClass();
    if (type.IsA(Class<SceneObject>::Info()))
        return static_cast<SceneObject&>(part).Root();
    if (type.IsA(Class<Component>::Info()) && static_cast<Component&>(part).HasSceneObject())
        return static_cast<Component&>(part).GetSceneObject().Root();
    return &part;
}

struct Asset {
    int Uses = 0;          // its use count, without the Use<T> in stored fields of the assets given to Among
    bool IsNeeded = false;
    std::vector<const Object*> Needs;
};

}  // namespace

std::vector<Object*> UnusedAssets::Among(const std::vector<Object*>& assets) {
    std::unordered_map<const Object*, Asset> known;
    for (const Object* asset : assets)
        known[asset].IsNeeded = asset->HideFlags == Object::HelperFlags;

    // Every living object needs the assets in its stored fields. What the given assets need is only noted here: it
    // counts if they are needed themselves.
    for (std::uint32_t slot = 1; slot < ObjectTable::SlotCount; ++slot) {
        Object* const object = ObjectTable::Slots[slot].Id ? ObjectTable::Slots[slot].Target : nullptr;
        if (!object)
            continue;
        const auto owner = known.find(WholeOf(*object));
        if (owner != known.end())
            owner->second.Uses += ObjectTable::UsesOf(*object);
        for (const StoredField& field : object->GetClass().Fields)
            VisitReferences(*field.Type, field.In(*object), [&](Object& target, bool isUse) {
                const auto needed = known.find(WholeOf(target));
                if (needed == known.end())
                    return;
                if (owner == known.end())
                    needed->second.IsNeeded = true;
                else
                    owner->second.Needs.push_back(needed->first);
                if (owner != known.end() && isUse)
                    --needed->second.Uses;
            });
    }

    std::vector<const Asset*> needed;
    for (auto& [object, asset] : known)
        if (asset.IsNeeded = asset.IsNeeded || asset.Uses > 0; asset.IsNeeded)
            needed.push_back(&asset);
    while (!needed.empty()) {
        const Asset& asset = *needed.back();
        needed.pop_back();
        for (const Object* other : asset.Needs)
            if (Asset& next = known[other]; !std::exchange(next.IsNeeded, true))
                needed.push_back(&next);
    }

    std::vector<Object*> unused;
    std::copy_if(assets.begin(), assets.end(), std::back_inserter(unused), [&](const Object* asset) { return !known[asset].IsNeeded; });
    return unused;
}
