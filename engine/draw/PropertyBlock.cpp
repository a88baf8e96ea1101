/*
 * Looks up and replaces values in a short, unsorted list of property numbers and variants. The
 * getters turn a name into its number with PropertyId, search with Find and take the value only if
 * the variant holds the type they ask for. Otherwise they return a default, without an error.
 */
#include "engine/draw/PropertyBlock.h"

// The pointer leads into the vector: a later Set that adds a property, or Clear, can make it
// invalid.
const PropertyBlock::Value* PropertyBlock::Find(int property) const {
    for (const auto& [id, value] : m_Values)
        if (id == property)
            return &value;
    return nullptr;
}

// Replaces a value in place, even by one of another type, so each property has at most one entry
// and Find can stop at the first match.
void PropertyBlock::Set(int property, Value value) {
    for (auto& [id, old] : m_Values)
        if (id == property) {
            old = std::move(value);
            return;
        }
    m_Values.emplace_back(property, std::move(value));
}

float PropertyBlock::GetFloat(std::string_view name) const {
    const Value* value = Find(PropertyId(name));
    const float* number = value ? std::get_if<float>(value) : nullptr;
    return number ? *number : 0;
}

Vector4 PropertyBlock::GetVector(std::string_view name) const {
    const Value* value = Find(PropertyId(name));
    const Vector4* vector = value ? std::get_if<Vector4>(value) : nullptr;
    return vector ? *vector : Vector4{};
}

Color PropertyBlock::GetColor(std::string_view name) const {
    const Vector4 v = GetVector(name);
    return {v.x, v.y, v.z, v.w};
}

Matrix PropertyBlock::GetMatrix(std::string_view name) const {
    const Value* value = Find(PropertyId(name));
    const Matrix* matrix = value ? std::get_if<Matrix>(value) : nullptr;
    return matrix ? *matrix : Matrix{};
}

Texture* PropertyBlock::GetTexture(std::string_view name) const {
    const Value* value = Find(PropertyId(name));
    const Use<Texture>* texture = value ? std::get_if<Use<Texture>>(value) : nullptr;
    return texture ? texture->Get() : nullptr;
}
