#pragma once

#include "engine/draw/PropertyBlock.h"
#include "engine/draw/Shader.h"

#include <string>
#include <string_view>
#include <vector>

// A shader with values for its properties. A property that the shader doesn't have can be set, but reads as 0 or nothing, and
// a matrix as the identity.
class Material : public Asset {
public:
    Material();  // plain white
    explicit Material(Shader* shader);
    explicit Material(const Material* original);

    Shader* GetShader() const { return m_Shader.Get(); }
    void SetShader(Shader* shader);

    bool HasProperty(std::string_view name) const;
    void SetFloat(std::string_view name, float value);
    void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetVector(std::string_view name, const Vector4& value);
    void SetColor(std::string_view name, const Color& value);
    void SetMatrix(std::string_view name, const Matrix& value);
    void SetTexture(std::string_view name, Texture* value);
    float GetFloat(std::string_view name) const;
    int GetInt(std::string_view name) const;
    Vector4 GetVector(std::string_view name) const;
    Color GetColor(std::string_view name) const;
    Texture* GetTexture(std::string_view name) const;

    Texture* MainTexture() const { return GetTexture("_MainTex"); }  // the property "_MainTex"
    void SetMainTexture(Texture* texture) { SetTexture("_MainTex", texture); }
    Color MainColor() const { return GetColor("_Color"); }  // the property "_Color"
    void SetMainColor(const Color& color) { SetColor("_Color", color); }

    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);
    bool IsKeywordEnabled(std::string_view keyword) const;

    // Materials with a queue up to 2500 count as opaque and are drawn first. Setting -1 restores the shader's own queue.
    int RenderQueue() const;
    void SetRenderQueue(int queue) { m_RenderQueue = queue; }

    // Copies the shader, values, keywords and queue of another material; the name stays.
    void CopyFrom(const Material& other);

    const PropertyBlock& Properties() const { return m_Properties; }

private:
    friend class GraphicsDevice;

    static const Class<Material> s_Class;

    // The value of a shader's property in content files. The kind of the property decides which one counts: Number, Vector or
    // Picture.
    struct Property {
        std::string Name;
        float Number = 0;
        Color Vector;
        Use<Texture> Picture;
        static const Class<Property> s_Class;
    };
    void TakeStored();
    const struct ShaderProperty* Known(int property) const;

    std::string m_StoredShader = "Model/Unlit";
    std::vector<Property> m_StoredProperties;

    Use<Shader> m_Shader;
    PropertyBlock m_Properties;
    std::vector<std::string> m_Keywords;
    int m_RenderQueue = -1;
};
