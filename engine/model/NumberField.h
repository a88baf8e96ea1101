#pragma once

#include <optional>
#include <string_view>

class ClassInfo;
class Object;
struct ScriptMember;
struct StoredField;

// One number in the stored fields of a class, as clips change it: "FieldOfView", "Color.a", "AnchoredPosition.y". For a
// boolean, 0.5 and more is true.
class NumberField {
public:
    // Returns null when the class has no such field, or when that isn't a number.
    static std::optional<NumberField> Find(const ClassInfo& type, std::string_view name);

    float Get(Object& object) const;
    // Calls the setter that scripts have under the same name, if there is one, so that all that depends on the field follows.
    void Set(Object& object, float value) const;

    bool operator==(const NumberField&) const = default;

private:
    const StoredField* m_Field = nullptr;
    int m_Part = 0;  // index in a vector or colour
    const ScriptMember* m_Setter = nullptr;
};
