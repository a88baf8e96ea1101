/*
 * Converts stored fields to JSON and back, guided by the FieldType of each field instead of by the
 * classes. WriteFields and WriteValue call each other to get through nested records and lists;
 * ReadFields and ReadValue do the same in the other direction. Hooks stay outside this recursion:
 * Write runs them before the first field is written, Read after the last one is set.
 */
#include "engine/object/FieldJson.h"

#include "engine/base/Errors.h"
#include "engine/math/Curve.h"
#include "engine/object/Fields.h"

#include <span>

namespace {

// The order in these tables is that of the floats in memory, since name i is paired with float i.
constexpr const char* PartsOfVector[] = {"x", "y", "z", "w"};
constexpr const char* PartsOfColor[] = {"r", "g", "b", "a"};
constexpr const char* PartsOfRect[] = {"x", "y", "width", "height"};
constexpr const char* PartsOfKey[] = {"time", "value", "inTangent", "outTangent"};

// The members' names of types that consist of floats only; empty for all other types.
std::span<const char* const> PartsOf(FieldKind kind) {
    // The shorter vectors take the first names of the shared table: Vector2 gets x and y, Vector3
    // also z.
    switch (kind) {
    case FieldKind::Vector2: return std::span(PartsOfVector, 2);
    case FieldKind::Vector3: return std::span(PartsOfVector, 3);
    case FieldKind::Vector4:
    case FieldKind::Quaternion: return PartsOfVector;
    case FieldKind::Color: return PartsOfColor;
    case FieldKind::Rect: return PartsOfRect;
    default: return {};
    }
}

// JSON null counts as an object without members, so it changes nothing. All other values that are no objects are errors.
const Json& ExpectMembers(const Json& json) {
    if (!json.IsObject() && !json.IsNull())
        throw TypeError("it is no object");
    return json;
}

std::span<const Json> ElementsOf(const Json& json) {
    if (!json.IsArray() && !json.IsNull())
        throw TypeError("it is no list");
    return json.Elements();
}

Json WriteFloats(std::span<const char* const> names, const float* values) {
    Json json = Json::Object();
    for (std::size_t i = 0; i < names.size(); ++i)
        json.Set(names[i], values[i]);
    return json;
}

// `values` must point to as many consecutive floats as there are names. A float whose name is
// absent keeps its value: {"y": 2} read into (1, 5, 3) gives (1, 2, 3).
void ReadFloats(const Json& json, std::span<const char* const> names, float* values) {
    ExpectMembers(json);
    for (std::size_t i = 0; i < names.size(); ++i)
        if (const Json* part = json.Find(names[i]))
            values[i] = static_cast<float>(ToDouble(*part));
}

Json WriteCurve(const Curve& curve) {
    Json keys = Json::Array();
    // The key is passed as four consecutive floats that begin at Time, so the layout of CurveKey
    // has to match PartsOfKey. ReadCurve relies on this, too.
    for (const CurveKey& key : curve.Keys())
        keys.Add(WriteFloats(PartsOfKey, &key.Time));
    Json json = Json::Object();
    json.Set("keys", std::move(keys));
    json.Set("before", static_cast<int>(curve.Before)).Set("after", static_cast<int>(curve.After));
    return json;
}

void ReadCurve(const Json& json, Curve& curve) {
    ExpectMembers(json);
    if (const Json* list = json.Find("keys")) {
        // The keys are collected in a new list first: when one of them can't be read, the
        // exception leaves the curve with its old keys. A list in the JSON replaces all keys, it
        // isn't merged with them.
        std::vector<CurveKey> keys;
        for (const Json& key : ElementsOf(*list))
            ReadFloats(key, PartsOfKey, &keys.emplace_back().Time);
        curve.SetKeys(std::move(keys));
    }
    if (const Json* before = json.Find("before"))
        curve.Before = static_cast<WrapMode>(ToInt32(*before));
    if (const Json* after = json.Find("after"))
        curve.After = static_cast<WrapMode>(ToInt32(*after));
}

// Declared ahead because WriteValue needs it for records, while it needs WriteValue for each
// field.
Json WriteFields(const ClassInfo& type, const void* instance);

Json WriteValue(const FieldType& type, const void* value) {
    switch (type.Kind) {
    case FieldKind::Bool: return *static_cast<const bool*>(value);
    case FieldKind::Int:
    case FieldKind::Enum: return *static_cast<const std::int32_t*>(value);
    case FieldKind::Int64: return *static_cast<const std::int64_t*>(value);
    case FieldKind::Float: return *static_cast<const float*>(value);
    case FieldKind::Double: return *static_cast<const double*>(value);
    case FieldKind::Text: return *static_cast<const std::string*>(value);
    case FieldKind::Curve: return WriteCurve(*static_cast<const Curve*>(value));
    case FieldKind::Reference: {
        const auto& reference = *static_cast<const RefBase*>(value);
        // Whether there is an object decides, not the stored Id: without one, the reference is
        // written as 0.
        return reference.GetObject() ? reference.Id() : 0;
    }
    case FieldKind::List: {
        Json list = Json::Array();
        // The element type is known only at run time, so elements are found by their size in
        // bytes: with a size of 12, the third begins at byte 24.
        const char* const first = static_cast<const char*>(type.First(value));
        for (std::size_t i = 0; i < type.Count(value); ++i)
            list.Add(WriteValue(*type.Element, first + i * type.Element->Size));
        return list;
    }
    case FieldKind::Record: return WriteFields(type.GetClass(), value);
    // Only the kinds that PartsOf knows get here: vectors, quaternions, colours and rectangles. A
    // new kind that doesn't consist of floats needs a case of its own, here and in ReadValue.
    default: return WriteFloats(PartsOf(type.Kind), static_cast<const float*>(value));
    }
}

Json WriteFields(const ClassInfo& type, const void* instance) {
    Json json = Json::Object();
    for (const StoredField& field : type.Fields)
        json.Set(field.Name, WriteValue(*field.Type, field.In(instance)));
    return json;
}

void ReadFields(const Json& json, const ClassInfo& type, void* instance);

// An Id for which no object is found sets the reference to null without an error. The class is
// checked first, because SetReference expects a target that fits the field.
void ReadReference(const Json& json, const FieldType& type, void* value) {
    Object* const target = ObjectTable::FindById(ToInt32(json));
    if (target && !target->GetClass().IsA(type.GetClass()))
        throw TypeError("it refers to a " + target->GetClass().Name);
    Fields::SetReference(type, value, target);
}

void ReadValue(const Json& json, const FieldType& type, void* value) {
    switch (type.Kind) {
    case FieldKind::Bool: *static_cast<bool*>(value) = ToInt32(json) != 0; break;
    case FieldKind::Int:
    case FieldKind::Enum: *static_cast<std::int32_t*>(value) = ToInt32(json); break;
    case FieldKind::Int64: *static_cast<std::int64_t*>(value) = ToInt64(json); break;
    case FieldKind::Float: *static_cast<float*>(value) = static_cast<float>(ToDouble(json)); break;
    case FieldKind::Double: *static_cast<double*>(value) = ToDouble(json); break;
    case FieldKind::Text:
        // Numbers and booleans are converted to text. For arrays and objects, Text() throws.
        *static_cast<std::string*>(value) = json.IsArray() || json.IsObject() ? json.Text() : json.TextForm();
        break;
    case FieldKind::Curve: ReadCurve(json, *static_cast<Curve*>(value)); break;
    case FieldKind::Reference: ReadReference(json, type, value); break;
    case FieldKind::List: {
        const std::span<const Json> elements = ElementsOf(json);
        // The list takes the length of the JSON array before its elements are read. In a
        // std::vector of three records, an array of two drops the third, and the first two keep
        // the members that the JSON doesn't name.
        char* element = static_cast<char*>(type.Resize(value, elements.size()));
        for (const Json& one : elements) {
            ReadValue(one, *type.Element, element);
            element += type.Element->Size;
        }
        break;
    }
    case FieldKind::Record: ReadFields(json, type.GetClass(), value); break;
    default: ReadFloats(json, PartsOf(type.Kind), static_cast<float*>(value)); break;
    }
}

void ReadFields(const Json& json, const ClassInfo& type, void* instance) {
    ExpectMembers(json);
    for (const StoredField& field : type.Fields) {
        const Json* const value = json.Find(field.Name);
        if (!value)
            continue;
        // Each level puts its field's name in front while the exception passes through, so a bad
        // Count inside a record field Cost is reported as "Cost: Count: ...". The type of the
        // error is kept for callers that tell them apart.
        try {
            ReadValue(*value, *field.Type, field.In(instance));
        } catch (const TypeError& error) {
            throw TypeError(field.Name + ": " + error.what());
        } catch (const FormatError& error) {
            throw FormatError(field.Name + ": " + error.what());
        } catch (const OverflowError& error) {
            throw OverflowError(field.Name + ": " + error.what());
        }
    }
}

}  // namespace

// The instance isn't const because its hooks may change it; what they store in its fields is still
// written.
Json FieldJson::Write(const ClassInfo& type, void* instance) {
    Fields::RunBeforeWrite(type, instance);
    return WriteFields(type, instance);
}

// When a value throws, the AfterRead hooks don't run, and fields that were read before it keep
// their new values.
void FieldJson::Read(const Json& json, const ClassInfo& type, void* instance) {
    ReadFields(json, type, instance);
    Fields::RunAfterRead(type, instance);
}
