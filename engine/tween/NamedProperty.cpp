/*
 * Looks up a variable of a class by name and then reads or writes it on instances, either directly
 * in memory or through its getter and setter. The constructor checks type and access once; Read
 * and Write rely on that and take raw pointers, so the instance must be of that class. The member
 * found is kept as a pointer into the ClassInfo, which therefore has to stay in place.
 */
#include "engine/tween/NamedProperty.h"

#include "engine/base/Errors.h"
#include "engine/object/Class.h"

#include <cstring>
#include <string>

namespace {

// Begins with the class itself, so its members hide those of the same name in its bases.
const ScriptMember* FindVariable(const ClassInfo& type, std::string_view name) {
    for (const ClassInfo* info = &type; info; info = info->Base)
        for (const ScriptMember& member : info->Members)
            if (member.Name == name && member.IsVariable && member.OfObject)
                return &member;
    return nullptr;
}

// Types are the same only if their addresses are. Parameter 0 of a setter is the object, so the
// value's type is at 1.
bool CanBeMoved(const ScriptMember& member, const Bind::ValueType& kind) {
    return (member.Field ? member.Field : member.Call.Gives) == &kind &&
           (member.Set ? member.Set.Parameters[1] == &kind : member.Field && !member.ReadOnly);
}

}  // namespace

NamedProperty::NamedProperty(const ClassInfo& type, std::string_view name, const Bind::ValueType& kind, const char* kindName)
    : m_Member(FindVariable(type, name)) {
    const std::string what = type.Name + " has no property \"" + std::string(name) + "\"";
    if (!m_Member)
        throw KeyError(what + ".");
    if (!CanBeMoved(*m_Member, kind))
        throw TypeError(what + " that is " + kindName + " and can be written.");
}

NamedProperty NamedProperty::OfNumber(const ClassInfo& type, std::string_view name) {
    return {type, name, Bind::Convert<float>::Type, "a number"};
}

NamedProperty NamedProperty::OfVector3(const ClassInfo& type, std::string_view name) {
    return {type, name, Bind::Convert<Vector3>::Type, "a Vector3"};
}

// The caller's value needs room for a float or a Vector3, whichever the constructor was asked for.
void NamedProperty::Read(void* instance, void* value) const {
    if (m_Member->Field) {
        const bool isNumber = m_Member->Field == &Bind::Convert<float>::Type;
        std::memcpy(value, static_cast<char*>(instance) + m_Member->Offset, isNumber ? sizeof(float) : sizeof(Vector3));
        return;
    }
    Bind::Argument object{};
    object.Instance.Target = instance;
    m_Member->Call.Compute(m_Member->Call, &object, value);
}

void NamedProperty::Write(void* instance, float value) const {
    Bind::Argument argument{};
    argument.Real = value;
    Write(instance, argument);
}

void NamedProperty::Write(void* instance, const Vector3& value) const {
    Bind::Argument argument{};
    std::memcpy(argument.Floats, &value, sizeof value);
    Write(instance, argument);
}

// A setter goes before the field here, whereas Read prefers the field.
void NamedProperty::Write(void* instance, const Bind::Argument& value) const {
    if (!m_Member->Set)
        return m_Member->Field->Assign(static_cast<char*>(instance) + m_Member->Offset, value);
    Bind::Argument arguments[2]{{}, value};
    arguments[0].Instance.Target = instance;
    m_Member->Set.Call(nullptr, m_Member->Set, arguments);
}
