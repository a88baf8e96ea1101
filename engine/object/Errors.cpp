#include "engine/object/Errors.h"

#include "engine/object/Class.h"

namespace {

bool IsMissing(const FieldType& type, const void* value) {
    if (type.Kind == FieldKind::Reference)
        return !static_cast<const RefBase*>(value)->GetObject();
    if (type.Kind != FieldKind::List || type.Element->Kind != FieldKind::Reference)
        return false;
    for (std::size_t i = 0; i < type.Count(value); ++i)
        if (IsMissing(*type.Element, static_cast<const char*>(type.First(value)) + i * type.Element->Size))
            return true;
    return false;
}

}  // namespace

MissingReference UnnamedReference::NamedFor(const Object& object) const {
    std::string names;
    for (const StoredField& field : object.GetClass().Fields)
        if (IsMissing(*field.Type, field.In(static_cast<const void*>(&object))))
            names += (names.empty() ? "" : ", ") + field.Name;
    if (names.empty())
        return MissingReference(what());
    return MissingReference(what() + (" The " + object.GetClass().Name) + " of \"" + object.Name() + "\" has no " + names + ".");
}
