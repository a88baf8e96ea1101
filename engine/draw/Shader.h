#pragma once

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"

#include <string>
#include <string_view>
#include <vector>

class Texture;
template <class T> class Class;

// Returns the number of a property's name. It is the same for the whole run, so callers can look it up once and keep it.
int PropertyId(std::string_view name);
const std::string& PropertyName(int id);

// What turns triangles into pixels, found by name. Shaders are built into the program, see ShaderTable.h.
class Shader : public Asset {
public:
    static Shader* Find(std::string_view name);  // nothing when no shader has that name
    static std::vector<std::string_view> Names();

    bool HasProperty(int property) const;
    int PassCount() const;
    int RenderQueue() const;  // unless the material says otherwise
    std::string Tag(std::string_view name) const;
    // Of a replacement shader: the pass for objects whose shader has this "RenderType". -1: they are not drawn.
    int PassFor(std::string_view renderType) const;

    // Global keywords and values apply to all materials whose shader knows their names. A material's own value takes precedence.
    static void EnableKeyword(std::string_view keyword);
    static void DisableKeyword(std::string_view keyword);                      // a material for which the keyword was turned on keeps it
    static bool IsKeywordEnabled(std::string_view keyword);                    // whether the keyword is on for all materials
    static void SetGlobalFloat(std::string_view name, float value);            // for all materials without a value of their own
    static float GetGlobalFloat(std::string_view name);                        // 0 if none was set
    static void SetGlobalVector(std::string_view name, const Vector4& value);  // for all materials without a value of their own
    static Vector4 GetGlobalVector(std::string_view name);                     // zeros if none was set
    static void SetGlobalMatrix(std::string_view name, const Matrix& value);
    static Matrix GetGlobalMatrix(std::string_view name);
    static void SetGlobalFloatArray(std::string_view name, std::vector<float> values);
    static std::vector<float> GetGlobalFloatArray(std::string_view name);
    static void SetGlobalTexture(std::string_view name, Texture* texture);  // for all materials without a texture of their own
    static Texture* GetGlobalTexture(std::string_view name);                // nothing if none was set

private:
    friend class GraphicsDevice;
    friend class Material;

    static const Class<Shader> s_Class;

    const struct ShaderProperty* FindProperty(int property) const;

    const struct ShaderSource* m_Source = nullptr;
};
