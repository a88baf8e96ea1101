/*
 * Gives property names their numbers, makes Shader objects for the sources in AllShaders and
 * answers questions about a shader from its source. Find makes a shader when it is first asked for
 * and then returns the same object. Keywords and global values belong to no single shader: the
 * static functions keep them in ShaderGlobals, where names become numbers through the same
 * PropertyId as in property blocks.
 */
#include "engine/draw/Shader.h"

#include "engine/draw/PropertyBlock.h"
#include "engine/draw/ShaderGlobals.h"
#include "engine/draw/ShaderTable.h"
#include "engine/object/Class.h"
#include "engine/object/Ref.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

namespace {

// A number is the index of its name in Texts, so nothing may be removed or sorted there.
struct Names {
    std::unordered_map<std::string_view, int> Numbers;
    std::vector<std::unique_ptr<std::string>> Texts;  // never move in memory, as Numbers refers to them
};

// Made at the first call, so that static objects in other files can ask for numbers during their
// own construction, in whatever order they are built.
Names& AllNames() {
    static Names names;
    return names;
}

}  // namespace

// Numbers run from 0 in the order of first use: the fifth new name gets 4, and gets 4 again each
// time it is asked for. A name needn't belong to a shader, and merely reading a value by name
// registers it, too.
int PropertyId(std::string_view name) {
    Names& names = AllNames();
    if (const auto found = names.Numbers.find(name); found != names.Numbers.end())
        return found->second;
    const int number = static_cast<int>(names.Texts.size());
    names.Texts.push_back(std::make_unique<std::string>(name));
    // The key has to view the stored text, not `name`, whose characters may be gone after the
    // call.
    names.Numbers.emplace(*names.Texts.back(), number);
    return number;
}

// Throws std::out_of_range for a number that PropertyId hasn't given out. A negative one becomes a
// huge index and throws as well.
const std::string& PropertyName(int id) { return *AllNames().Texts.at(id); }

Shader* Shader::Find(std::string_view name) {
    static std::unordered_map<std::string_view, Ref<Shader>> made;
    // An entry whose Ref has become empty counts as not made: the code below then makes a new
    // shader and puts it into the same entry.
    if (const auto found = made.find(name); found != made.end() && found->second)
        return found->second.Get();
    for (const ShaderSource& source : AllShaders())
        if (source.Name == name) {
            auto* shader = new Shader;
            shader->SetName(std::string(name));
            shader->HideFlags = Object::HelperFlags;  // built in: there for the whole run
            // Points into the table, so the sources must stay where they are as long as shaders
            // exist.
            shader->m_Source = &source;
            ObjectTable::Own(*shader);
            // The key is the table's name, since the map keeps only a view and the caller's text
            // may not last.
            made[source.Name] = shader;
            return shader;
        }
    return nullptr;
}

std::vector<std::string_view> Shader::Names() {
    std::vector<std::string_view> names;
    for (const ShaderSource& source : AllShaders())
        names.push_back(source.Name);
    return names;
}

// Property numbers are common to all shaders and are no index into Properties, so the number is
// turned back into its name and searched for. The result points into the shader's source; null
// means that the shader has no such property.
const ShaderProperty* Shader::FindProperty(int property) const {
    if (!m_Source)
        return nullptr;
    const std::string_view name = PropertyName(property);
    const auto found = std::ranges::find(m_Source->Properties, name, &ShaderProperty::Name);
    return found == m_Source->Properties.end() ? nullptr : &*found;
}

bool Shader::HasProperty(int property) const { return FindProperty(property) != nullptr; }

int Shader::PassCount() const { return m_Source ? static_cast<int>(m_Source->Passes.size()) : 0; }

int Shader::RenderQueue() const { return m_Source ? m_Source->Queue : 2000; }

// RenderType is the only tag that is answered. Other names, and a shader without a source, give an
// empty string.
std::string Shader::Tag(std::string_view name) const {
    return m_Source && name == "RenderType" ? std::string(m_Source->RenderType) : std::string();
}

// Needs no check of m_Source, as PassCount is 0 without one and the loop doesn't run. The first
// match wins: if passes 1 and 2 are both for the type, the result is 1.
int Shader::PassFor(std::string_view renderType) const {
    for (int pass = 0; pass < PassCount(); ++pass)
        if (m_Source->Passes[pass].ForRenderType == renderType)
            return pass;
    return -1;
}

void Shader::EnableKeyword(std::string_view keyword) { ShaderGlobals::Get().Keywords.emplace(keyword); }

void Shader::DisableKeyword(std::string_view keyword) {
    auto& keywords = ShaderGlobals::Get().Keywords;
    // Erasing by iterator needs no std::string made from the view. Disabling a keyword that isn't
    // enabled does nothing.
    if (const auto found = keywords.find(keyword); found != keywords.end())
        keywords.erase(found);
}

bool Shader::IsKeywordEnabled(std::string_view keyword) { return ShaderGlobals::Get().Keywords.contains(keyword); }

void Shader::SetGlobalFloat(std::string_view name, float value) { ShaderGlobals::Get().Values.SetFloat(name, value); }
float Shader::GetGlobalFloat(std::string_view name) { return ShaderGlobals::Get().Values.GetFloat(name); }

void Shader::SetGlobalVector(std::string_view name, const Vector4& value) { ShaderGlobals::Get().Values.SetVector(name, value); }
Vector4 Shader::GetGlobalVector(std::string_view name) { return ShaderGlobals::Get().Values.GetVector(name); }

void Shader::SetGlobalMatrix(std::string_view name, const Matrix& value) { ShaderGlobals::Get().Values.SetMatrix(name, value); }
Matrix Shader::GetGlobalMatrix(std::string_view name) { return ShaderGlobals::Get().Values.GetMatrix(name); }

// Arrays are kept apart from Values, so a name can have an array and a single value at once. A new
// array replaces the old one whole, whatever their lengths.
void Shader::SetGlobalFloatArray(std::string_view name, std::vector<float> values) {
    ShaderGlobals::Get().Arrays[PropertyId(name)] = std::move(values);
}
std::vector<float> Shader::GetGlobalFloatArray(std::string_view name) {
    const auto& arrays = ShaderGlobals::Get().Arrays;
    // Searched with find, since operator[] would add an empty array for each name that is only
    // read.
    const auto found = arrays.find(PropertyId(name));
    return found == arrays.end() ? std::vector<float>() : found->second;
}

void Shader::SetGlobalTexture(std::string_view name, Texture* texture) { ShaderGlobals::Get().Values.SetTexture(name, texture); }
Texture* Shader::GetGlobalTexture(std::string_view name) { return ShaderGlobals::Get().Values.GetTexture(name); }

// Global matrices and float arrays aren't registered here, nor are the questions about properties,
// passes and tags.
const Class<Shader> Shader::s_Class("Shader", [](Builder<Shader>& c) {
    c.Base<Asset>();
    c.Function("Find", &Shader::Find);
    c.Function("EnableKeyword", &Shader::EnableKeyword);
    c.Function("DisableKeyword", &Shader::DisableKeyword);
    c.Function("IsKeywordEnabled", &Shader::IsKeywordEnabled);
    c.Function("SetGlobalFloat", &Shader::SetGlobalFloat);
    c.Function("GetGlobalFloat", &Shader::GetGlobalFloat);
    c.Function("SetGlobalVector", &Shader::SetGlobalVector);
    c.Function("GetGlobalVector", &Shader::GetGlobalVector);
    c.Function("SetGlobalTexture", &Shader::SetGlobalTexture);
    c.Function("GetGlobalTexture", &Shader::GetGlobalTexture);
});
