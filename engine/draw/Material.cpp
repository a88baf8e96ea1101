/*
 * Keeps a shader together with values, keywords and a queue that apply on top of it. Setters store
 * a value without asking the shader, while getters ask it first: an unknown property reads as zero
 * or null, a known one as the stored value or else the default. Values from content files wait in
 * m_StoredProperties until TakeStored sorts them by the kind that the shader declares.
 */
#include "engine/draw/Material.h"

#include "engine/draw/ShaderTable.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

constexpr std::string_view DefaultShader = "Model/Unlit";

}  // namespace

Material::Material() : Material(Shader::Find(DefaultShader)) {}

// A null shader gives the default one. If that isn't found either, m_Shader stays null and the
// name empty, which is why the other methods test the shader.
Material::Material(Shader* shader) : m_Shader(shader ? shader : Shader::Find(DefaultShader)) {
    SetName(m_Shader ? m_Shader->Name() : std::string());
}

// A null original gives a material with the default shader. The name has to be set here, since
// CopyFrom leaves it alone and the other constructor has used the shader's name.
Material::Material(const Material* original) : Material(original ? original->GetShader() : nullptr) {
    if (original) {
        CopyFrom(*original);
        SetName(original->Name());
    }
}

void Material::SetShader(Shader* shader) {
    // Null is ignored, so a material never loses its shader this way. Values that the new shader
    // doesn't know stay stored and count again once a shader that has them is set.
    if (shader)
        m_Shader = shader;
}

bool Material::HasProperty(std::string_view name) const {
    const Shader* shader = GetShader();
    // Asks the shader only: a value set for an unknown property doesn't make this true.
    return shader && shader->HasProperty(PropertyId(name));
}

void Material::SetFloat(std::string_view name, float value) { m_Properties.SetFloat(name, value); }
void Material::SetVector(std::string_view name, const Vector4& value) { m_Properties.SetVector(name, value); }
void Material::SetColor(std::string_view name, const Color& value) { m_Properties.SetColor(name, value); }
void Material::SetMatrix(std::string_view name, const Matrix& value) { m_Properties.SetMatrix(name, value); }
void Material::SetTexture(std::string_view name, Texture* value) { m_Properties.SetTexture(name, value); }

const ShaderProperty* Material::Known(int property) const {
    const Shader* shader = GetShader();
    return shader ? shader->FindProperty(property) : nullptr;
}

float Material::GetFloat(std::string_view name) const {
    const int property = PropertyId(name);
    const ShaderProperty* known = Known(property);
    if (!known)
        return 0;
    // The shader's default is a vector for every kind; a number is its x.
    return m_Properties.Find(property) ? m_Properties.GetFloat(name) : known->Default.x;
}

// Whole numbers are stored as floats, so they are exact only up to 16777216: SetInt with 16777217
// reads back as 16777216.
int Material::GetInt(std::string_view name) const { return Math::RoundToInt(GetFloat(name)); }

Vector4 Material::GetVector(std::string_view name) const {
    const int property = PropertyId(name);
    const ShaderProperty* known = Known(property);
    if (!known)
        return {};
    return m_Properties.Find(property) ? m_Properties.GetVector(name) : known->Default;
}

Color Material::GetColor(std::string_view name) const {
    const Vector4 v = GetVector(name);
    return {v.x, v.y, v.z, v.w};
}

// Unlike numbers and vectors, textures don't fall back to a default of the shader.
Texture* Material::GetTexture(std::string_view name) const { return Known(PropertyId(name)) ? m_Properties.GetTexture(name) : nullptr; }

void Material::EnableKeyword(std::string_view keyword) {
    // Keeps a keyword from being listed twice. DisableKeyword erases all matches, so it also copes
    // with duplicates from a content file.
    if (!IsKeywordEnabled(keyword))
        m_Keywords.emplace_back(keyword);
}

void Material::DisableKeyword(std::string_view keyword) { std::erase(m_Keywords, keyword); }

bool Material::IsKeywordEnabled(std::string_view keyword) const { return std::ranges::find(m_Keywords, keyword) != m_Keywords.end(); }

int Material::RenderQueue() const {
    // Any negative queue, not just -1, means the shader's own.
    if (m_RenderQueue >= 0)
        return m_RenderQueue;
    const Shader* shader = GetShader();
    return shader ? shader->RenderQueue() : 2000;
}

void Material::CopyFrom(const Material& other) {
    m_Shader = other.m_Shader;
    m_Properties = other.m_Properties;
    m_Keywords = other.m_Keywords;
    // Copies the raw value, not the result of RenderQueue(), so that -1 goes on following the
    // shader.
    m_RenderQueue = other.m_RenderQueue;
}

void Material::TakeStored() {
    // Has to come before the properties, as Known looks up their kinds in m_Shader. If the name
    // isn't found, the earlier shader stays and the properties are matched against that one.
    if (Shader* shader = Shader::Find(m_StoredShader))
        m_Shader = shader;
    else
        Log::Error("Material \"" + Name() + "\": there is no shader \"" + m_StoredShader + "\".");
    for (const Property& stored : m_StoredProperties) {
        const int property = PropertyId(stored.Name);
        const ShaderProperty* known = Known(property);
        // An unknown name costs only this one value; the loop goes on with the rest.
        if (!known)
            Log::Warning("Material \"" + Name() + "\": its shader has no property \"" + stored.Name + "\".");
        else if (known->What == ShaderProperty::Number)
            m_Properties.SetFloat(property, stored.Number);
        else if (known->What == ShaderProperty::Vector)
            m_Properties.SetColor(property, stored.Vector);
        else
            m_Properties.SetTexture(property, stored.Picture.Get());
    }
    m_StoredProperties.clear();
}

const Class<Material::Property> Material::Property::s_Class("Material.Property", [](Builder<Property>& c) {
    c.Saved("Name", &Property::Name);
    c.Saved("Number", &Property::Number);
    c.Saved("Vector", &Property::Vector);
    c.Saved("Picture", &Property::Picture);
});

const Class<Material> Material::s_Class("Material", [](Builder<Material>& c) {
    c.Base<Asset>();
    // Content files name the shader by a string, which TakeStored turns into m_Shader, while the
    // property of the same name below works with the Shader itself.
    c.OneOf("Shader", &Material::m_StoredShader, &Shader::Names);
    c.Property("Shader", &Material::GetShader, &Material::SetShader);
    c.Saved("Properties", &Material::m_StoredProperties);
    c.Saved("Keywords", &Material::m_Keywords);
    c.Field("RenderQueue", &Material::m_RenderQueue, &Material::RenderQueue, &Material::SetRenderQueue);
    c.AfterRead<&Material::TakeStored>();
    c.New<Shader*>();
    c.New<const Material*>();
    c.Property("MainTexture", &Material::MainTexture, &Material::SetMainTexture);
    c.Property("MainColor", &Material::MainColor, &Material::SetMainColor);
    c.Function("HasProperty", &Material::HasProperty);
    c.Function("SetFloat", &Material::SetFloat);
    c.Function("SetInt", &Material::SetInt);
    c.Function("SetVector", &Material::SetVector);
    c.Function("SetColor", &Material::SetColor);
    c.Function("SetTexture", &Material::SetTexture);
    c.Function("GetFloat", &Material::GetFloat);
    c.Function("GetInt", &Material::GetInt);
    c.Function("GetVector", &Material::GetVector);
    c.Function("GetColor", &Material::GetColor);
    c.Function("GetTexture", &Material::GetTexture);
    c.Function("EnableKeyword", &Material::EnableKeyword);
    c.Function("DisableKeyword", &Material::DisableKeyword);
    c.Function("IsKeywordEnabled", &Material::IsKeywordEnabled);
});
