#pragma once

#include "engine/math/Vector.h"
#include "engine/script/Bind.h"

#include <string_view>

class ClassInfo;

// A property that is a float or a Vector3, found by the name under which its class registered it. Written through
// its setter, if it has one.
class NamedProperty {
public:
    // Throws KeyError when the class has none of this name, TypeError when it is of another kind or can't be written.
    static NamedProperty OfNumber(const ClassInfo& type, std::string_view name);
    static NamedProperty OfVector3(const ClassInfo& type, std::string_view name);

    // The instance is an `Object*`, or a record of the class if that doesn't derive from Object. Read stores a float or a
    // Vector3 at `value`.
    void Read(void* instance, void* value) const;
    void Write(void* instance, float value) const;
    void Write(void* instance, const Vector3& value) const;

private:
    NamedProperty(const ClassInfo& type, std::string_view name, const Bind::ValueType& kind, const char* kindName);

    void Write(void* instance, const Bind::Argument& value) const;

    const ScriptMember* m_Member = nullptr;
};
