/*
 * Copies fields, sets references and runs hooks from type descriptions alone. Copy follows the
 * CopySteps of a class and leaves typed steps to CopyValue, which comes back to Copy for records
 * and calls itself for list elements. The map of copies is handed down all the way, so references
 * inside nested records and lists are redirected, too.
 */
#include "engine/object/Fields.h"

#include "engine/math/Curve.h"
#include "engine/object/Class.h"
#include "engine/object/CopyMap.h"

#include <algorithm>
#include <cstring>
#include <string>

namespace {

void CopyValue(const FieldType& type, const void* from, void* to, const Fields::CopyMap* copies) {
    switch (type.Kind) {
    case FieldKind::Text: *static_cast<std::string*>(to) = *static_cast<const std::string*>(from); break;
    case FieldKind::Curve: *static_cast<Curve*>(to) = *static_cast<const Curve*>(from); break;
    case FieldKind::Reference: {
        // A reference to an object in the copied tree moves to that object's copy; one to an
        // object outside keeps its target.
        Object* target = static_cast<const RefBase*>(from)->GetObject();
        if (target && copies)
            target = copies->CopyOr(*target);
        Fields::SetReference(type, to, target);
        break;
    }
    case FieldKind::List: {
        const std::size_t count = type.Count(from);
        const std::size_t size = type.Element->Size;
        const char* source = static_cast<const char*>(type.First(from));
        char* target = static_cast<char*>(type.Resize(to, count));
        // Plain elements are copied as one block, for example ten floats as 40 bytes. Others need
        // their own assignment, since they own memory or count uses.
        if (IsPlain(type.Element->Kind))
            std::copy_n(source, count * size, target);
        else
            for (std::size_t i = 0; i < count; ++i)
                CopyValue(*type.Element, source + i * size, target + i * size, copies);
        break;
    }
    case FieldKind::Record: Fields::Copy(type.GetClass(), from, to, copies); break;
    default: std::memcpy(to, from, type.Size);
    }
}

// Calls `act` for a value that is a record, or for each record in a list, but not for the records inside these.
template <class F> void VisitRecords(const FieldType& type, void* value, F act) {
    if (type.Kind == FieldKind::Record) {
        // It stops at the outer record because `act` goes on to the inner ones itself; visiting
        // them here would run their hooks twice.
        act(type.GetClass(), value);
    } else if (type.Kind == FieldKind::List && (type.Element->Kind == FieldKind::Record || type.Element->Kind == FieldKind::List)) {
        const std::size_t count = type.Count(value);
        char* const first = static_cast<char*>(const_cast<void*>(type.First(value)));
        for (std::size_t i = 0; i < count; ++i)
            VisitRecords(*type.Element, first + i * type.Element->Size, act);
    }
}

}  // namespace

// The order matters: the use is taken back while the field still refers to the old target, and
// counted again once it refers to the new one.
void Fields::SetReference(const FieldType& type, void* field, Object* target) {
    auto& reference = *static_cast<RefBase*>(field);
    if (type.CountsUse)
        reference.CountUse(-1);
    reference.SetObject(target);
    if (type.CountsUse)
        reference.CountUse(+1);
}

void Fields::Copy(const ClassInfo& type, const void* from, void* to, const CopyMap* copies) {
    for (const ClassInfo::CopyStep& step : type.CopySteps) {
        const void* const source = static_cast<const char*>(from) + step.Offset;
        void* const target = static_cast<char*>(to) + step.Offset;
        if (step.Type)
            CopyValue(*step.Type, source, target, copies);
        else
            std::memcpy(target, source, step.Size);
    }
}

// Inner records come first, so the hooks of the instance find them complete.
void Fields::RunAfterRead(const ClassInfo& type, void* instance) {
    for (const StoredField* field : type.RecordsWithHooks)
        VisitRecords(*field->Type, field->In(instance), RunAfterRead);
    for (const auto hook : type.AllAfterRead)
        hook(instance);
}

// Here the instance's hooks come first: records that they add to a list are visited afterwards,
// too.
void Fields::RunBeforeWrite(const ClassInfo& type, void* instance) {
    for (const auto hook : type.AllBeforeWrite)
        hook(instance);
    for (const StoredField* field : type.RecordsWithHooks)
        VisitRecords(*field->Type, field->In(instance), RunBeforeWrite);
}
