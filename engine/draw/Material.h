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

    Shader* GetShader() const { return m_Shader.Get(); }  // content writes its name, such as "UI/Gray"
    void SetShader(Shader* shader);

    bool HasProperty(std::string_view name) const;
    void SetFloat(std::string_view name, float value);
    void SetInt(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetVector(std::string_view name, const Vector4& value);
    void SetColor(std::string_view name, const Color& value);
    void SetMatrix(std::string_view name, const Matrix& value);
    void SetTexture(std::string_view name, Texture* value);
    float GetFloat(std::string_view name) const;     // the shader's own value if none was set
    int GetInt(std::string_view name) const;         // the value of GetFloat, rounded
    Vector4 GetVector(std::string_view name) const;  // the shader's own value if none was set
    Color GetColor(std::string_view name) const;     // the shader's own value if none was set
    Texture* GetTexture(std::string_view name) const;  // nothing if none was set

    Texture* MainTexture() const { return GetTexture("_MainTex"); }  // the property "_MainTex"
    void SetMainTexture(Texture* texture) { SetTexture("_MainTex", texture); }
    Color MainColor() const { return GetColor("_Color"); }  // the property "_Color"
    void SetMainColor(const Color& color) { SetColor("_Color", color); }

    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);          // a keyword that Shader.EnableKeyword has turned on stays on
    bool IsKeywordEnabled(std::string_view keyword) const;  // false for keywords that only Shader.EnableKeyword has turned on

    // Materials with a queue up to 2500 count as opaque and are drawn first. Setting -1 restores the shader's own queue.
    int RenderQueue() const;
    void SetRenderQueue(int queue) { m_RenderQueue = queue; }

    // Copies the shader, values, keywords and queue of another material; the name stays.
    void CopyFrom(const Material& other);

    const PropertyBlock& Properties() const { return m_Properties; }  // values in place of the shader's own ones

private:
    friend class GraphicsDevice;

    static const Class<Material> s_Class;

    // The value of a shader's property in content files. The kind of the property decides which one counts: Number, Vector or
    // Picture.
    struct Property {
        std::string Name;  // the shader's name for the property, such as "_Color"
        float Number = 0;
        Color Vector;  // also for colours
        Use<Texture> Picture;
        static const Class<Property> s_Class;
    };
    void TakeStored();
    const struct ShaderProperty* Known(int property) const;

    std::string m_StoredShader = "Model/Unlit";
    std::vector<Property> m_StoredProperties;

    Use<Shader> m_Shader;
    PropertyBlock m_Properties;
    std::vector<std::string> m_Keywords;  // the shader's keywords that are on
    int m_RenderQueue = -1;
};
