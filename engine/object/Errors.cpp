/*
 * Adds likely causes to the text of an UnnamedReference. NamedFor starts with the object that
 * threw, then walks from its scene object up through the parents and looks at the other components
 * on the way. WhatItLacks turns the null references of one object into a sentence, with IsMissing
 * as the test for each field.
 */
#include "engine/object/Errors.h"

#include "engine/object/Class.h"
#include "engine/object/Component.h"
#include "engine/object/SceneObject.h"

namespace {

bool IsMissing(const FieldType& type, const void* value) {
    if (type.Kind == FieldKind::Reference)
        return !static_cast<const RefBase*>(value)->GetObject();
    if (type.Kind != FieldKind::List || type.Element->Kind != FieldKind::Reference)
        return false;
    // One null element makes the whole list count as missing; an empty list doesn't.
    for (std::size_t i = 0; i < type.Count(value); ++i)
        if (IsMissing(*type.Element, static_cast<const char*>(type.First(value)) + i * type.Element->Size))
            return true;
    return false;
}

// " The Shop of "Page" has no Price, Buy.", or nothing.
std::string WhatItLacks(const Object& object, bool onlyNeeded) {
    std::string names;
    for (const StoredField& field : object.GetClass().Fields)
        if ((field.IsNeeded || !onlyNeeded) && IsMissing(*field.Type, field.In(static_cast<const void*>(&object))))
            names += (names.empty() ? "" : ", ") + field.Name;
    return names.empty() ? "" : " The " + object.GetClass().Name + " of \"" + object.Name() + "\" has no " + names + ".";
}

}  // namespace

MissingReference UnnamedReference::NamedFor(const Object& object) const {
    std::string text = what() + WhatItLacks(object, false);
    // The missing reference may be a field of a component further up: a button calls functions of its panel.
    const auto* const component = dynamic_cast<const Component*>(&object);
    // GetSceneObject would throw for a component without an object. A null place skips the walk,
    // so only the object's own fields are named.
    const SceneObject* place = component && component->HasSceneObject() ? &component->GetSceneObject() : nullptr;
    for (; place; place = place->Parent())
        for (const Component* const other : place->Components())
            if (other != component)
                text += WhatItLacks(*other, true);
    return MissingReference(text);
}
