/*
 * Resolves a name to one number inside an object's fields, then reads and writes it as a float,
 * whichever number type is stored. Find does the lookups by name once and keeps pointers to the
 * field and to a fitting setter, so Get and Set search for nothing. Get reads the object's memory
 * directly, while Set goes through the setter if there is one and writes to memory otherwise. Both
 * need an instance that came from Find, as a default one has no field.
 */
#include "engine/model/NumberField.h"

#include "engine/math/Math.h"
#include "engine/object/Class.h"

#include <cstring>

namespace {

// Gives 0 for kinds without parts, which makes Find refuse a dotted name on them.
int PartCount(FieldKind kind) {
    switch (kind) {
    case FieldKind::Vector2: return 2;
    case FieldKind::Vector3: return 3;
    case FieldKind::Vector4:
    case FieldKind::Color: return 4;
    default: return 0;
    }
}

bool IsNumber(FieldKind kind) {
    return kind == FieldKind::Float || kind == FieldKind::Double || kind == FieldKind::Int || kind == FieldKind::Bool;
}

// Whether the member has a setter that takes the value of a field of this kind.
bool Takes(const ScriptMember& member, FieldKind kind) {
    if (!member.IsVariable || !member.Set || member.Set.ParameterCount != 2)
        return false;
    switch (member.Set.Parameters[1]->Kind) {
    case Bind::ValueKind::Real: return kind == FieldKind::Float || kind == FieldKind::Double;
    case Bind::ValueKind::Integer: return kind == FieldKind::Int;
    case Bind::ValueKind::Bool: return kind == FieldKind::Bool;
    case Bind::ValueKind::Floats: return PartCount(kind) > 0;
    default: return false;
    }
}

// Goes from the class itself up through its bases, so the nearest fitting member wins. A member of
// the same name whose setter takes another kind is passed over.
const ScriptMember* FindSetter(const ClassInfo& type, const StoredField& field) {
    for (const ClassInfo* info = &type; info; info = info->Base)
        for (const ScriptMember& member : info->Members)
            if (member.Name == field.Name && Takes(member, field.Type->Kind))
                return &member;
    return nullptr;
}

}  // namespace

std::optional<NumberField> NumberField::Find(const ClassInfo& type, std::string_view name) {
    const std::size_t dot = name.find('.');
    NumberField found;
    found.m_Field = type.FindField(name.substr(0, dot));
    if (!found.m_Field)
        return std::nullopt;
    const FieldKind kind = found.m_Field->Type->Kind;
    if (dot == name.npos) {
        if (!IsNumber(kind))
            return std::nullopt;
    } else {
        const std::string_view part = name.substr(dot + 1), names = kind == FieldKind::Color ? "rgba" : "xyzw";
        // Insists on one letter, as find would also place "xy" or an empty part at 0. For "z" the
        // place is 2, which a Vector2 with its 2 parts refuses below; npos is refused there too.
        const std::size_t place = part.size() == 1 ? names.find(part) : names.npos;
        if (place >= static_cast<std::size_t>(PartCount(kind)))
            return std::nullopt;
        found.m_Part = static_cast<int>(place);
    }
    found.m_Setter = FindSetter(type, *found.m_Field);
    return found;
}

float NumberField::Get(Object& object) const {
    const void* place = m_Field->In(object);
    switch (m_Field->Type->Kind) {
    case FieldKind::Bool: return *static_cast<const bool*>(place) ? 1.0f : 0.0f;
    case FieldKind::Int: return static_cast<float>(*static_cast<const int*>(place));
    case FieldKind::Double: return static_cast<float>(*static_cast<const double*>(place));
    // m_Part stays 0 for a plain Float, so that is read like the first part of a vector.
    default: return static_cast<const float*>(place)[m_Part];
    }
}

void NumberField::Set(Object& object, float value) const {
    void* place = m_Field->In(object);
    const FieldKind kind = m_Field->Type->Kind;
    if (!m_Setter) {
        switch (kind) {
        case FieldKind::Bool: *static_cast<bool*>(place) = value >= 0.5f; return;
        case FieldKind::Int: *static_cast<int*>(place) = Math::TruncateToInt(value); return;
        case FieldKind::Double: *static_cast<double*>(place) = value; return;
        default: static_cast<float*>(place)[m_Part] = value; return;
        }
    }
    Bind::Argument arguments[2];
    arguments[0].Instance.Target = &object;
    Bind::Argument& argument = arguments[1];
    argument.IsMissing = false;
    switch (kind) {
    case FieldKind::Bool: argument.Truth = value >= 0.5f; break;
    case FieldKind::Int: argument.Integer = Math::TruncateToInt(value); break;
    case FieldKind::Float:
    case FieldKind::Double: argument.Real = value; break;
    default:
        // The setter takes the whole vector, so the other parts come from the object's present
        // value: setting "a" of (1, 0, 0, 1) to 0.5 passes (1, 0, 0, 0.5).
        std::memcpy(argument.Floats, place, static_cast<std::size_t>(PartCount(kind)) * sizeof(float));
        argument.Floats[m_Part] = value;
    }
    m_Setter->Set.Call(nullptr, m_Setter->Set, arguments);
}
