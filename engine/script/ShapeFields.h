#pragma once

#include "engine/script/Convert.h"

#include <iterator>

// The fields of Vector3, Color, Ray and the like, which scripts have as tables. Internal to this folder.
namespace Bind {

struct ShapeField {
    const char* Name;
    Shape Inner = Shape::None;
};
struct ShapeDescription {
    const char* Name;
    int Count;
    ShapeField Fields[4];
};
inline constexpr ShapeDescription Shapes[] = {
    {"", 0, {}},
    {"Vector2", 2, {{"x"}, {"y"}}},
    {"Vector3", 3, {{"x"}, {"y"}, {"z"}}},
    {"Vector4", 4, {{"x"}, {"y"}, {"z"}, {"w"}}},
    {"Quaternion", 4, {{"x"}, {"y"}, {"z"}, {"w"}}},
    {"Color", 4, {{"r"}, {"g"}, {"b"}, {"a"}}},
    {"Rect", 4, {{"x"}, {"y"}, {"width"}, {"height"}}},
    {"Ray", 2, {{"Origin", Shape::Vector3}, {"Direction", Shape::Vector3}}},
    {"Bounds", 2, {{"Center", Shape::Vector3}, {"Extents", Shape::Vector3}}},
    {"Plane", 2, {{"Normal", Shape::Vector3}, {"Distance"}}},
};
static_assert(std::size(Shapes) == static_cast<int>(Shape::Plane) + 1);

constexpr int CountOf(Shape shape) { return Shapes[static_cast<int>(shape)].Count; }  // of its fields
constexpr const char* FieldName(Shape shape, int index) { return Shapes[static_cast<int>(shape)].Fields[index].Name; }

// Whether values of this type are passed as separate numbers. Lua code takes vectors apart before a direct call and
// puts them together after it (NativeFunctions.cpp): native code would need several times as long.
inline bool ComesAsNumbers(const ValueType& type) { return IsPlain(type.Form) && !type.MayBeMissing; }

}  // namespace Bind
