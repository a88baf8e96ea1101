/*
 * Keeps shader values under the numbers of their properties. Setters by name convert the name with
 * PropertyId and go on to the setter by number, and all of them end in the private Set. The types
 * share one entry for each number: after SetFloat and then SetVector with the same name, the float
 * is gone and GetFloat gives 0.
 */
#pragma once

#include "engine/draw/Shader.h"
#include "engine/draw/Texture.h"

#include <variant>
#include <vector>

// Values for a shader's properties, by name. Values that aren't set read as 0, null or the identity matrix.
class PropertyBlock {
public:
    using Value = std::variant<float, Vector4, Matrix, Use<Texture>>;

    void SetFloat(int property, float value) { Set(property, value); }
    void SetVector(int property, const Vector4& value) { Set(property, value); }
    // Kept as a vector with r, g, b, a in x, y, z, w, the order in which GetColor reads them back.
    void SetColor(int property, const Color& value) { Set(property, Vector4{value.r, value.g, value.b, value.a}); }
    void SetMatrix(int property, const Matrix& value) { Set(property, value); }
    // A null texture makes an entry as well, so IsEmpty is false afterwards. Only Clear takes
    // entries out.
    void SetTexture(int property, Texture* value) { Set(property, Use<Texture>(value)); }
    void SetFloat(std::string_view name, float value) { SetFloat(PropertyId(name), value); }
    void SetVector(std::string_view name, const Vector4& value) { SetVector(PropertyId(name), value); }
    void SetColor(std::string_view name, const Color& value) { SetColor(PropertyId(name), value); }
    void SetMatrix(std::string_view name, const Matrix& value) { SetMatrix(PropertyId(name), value); }
    void SetTexture(std::string_view name, Texture* value) { SetTexture(PropertyId(name), value); }

    float GetFloat(std::string_view name) const;
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Matrix GetMatrix(std::string_view name) const;
    Texture* GetTexture(std::string_view name) const;

    const Value* Find(int property) const;
    bool IsEmpty() const { return m_Values.empty(); }
    void Clear() { m_Values.clear(); }

private:
    void Set(int property, Value value);

    std::vector<std::pair<int, Value>> m_Values;  // few: searched from the front
};
