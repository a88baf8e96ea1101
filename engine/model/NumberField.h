#pragma once

#include <optional>
#include <string_view>

class ClassInfo;
class Object;
struct ScriptMember;
struct StoredField;

// One number in the stored fields of a class, as clips drive it: "FieldOfView", "Color.a", "AnchoredPosition.y". A switch
// is on from one half upwards.
class NumberField {
public:
    // None when the class has no such field.
    static std::optional<NumberField> Find(const ClassInfo& type, std::string_view name);

    float Get(Object& object) const;
    // Through the setter that scripts know by the same name, if there is one, so that all that hangs on it follows.
    void Set(Object& object, float value) const;

    bool operator==(const NumberField&) const = default;

private:
    const StoredField* m_Field = nullptr;
    int m_Part = 0;  // of a vector or colour
    const ScriptMember* m_Setter = nullptr;
};
