#pragma once

#include "engine/object/Class.h"

// Functions for the stored fields of any class. `instance` points to a record, or to the Object base of an object.
namespace Fields {

// Sets a field of kind Reference; for a Use<T>, updates the use counts, too. The target is null or of the field's class.
void SetReference(const FieldType& type, void* field, Object* target);

class CopyMap;
// Copies all stored fields. Both instances must be of this class or a derived one. References to objects that `copies`
// contains are changed to refer to the copies.
void Copy(const ClassInfo& type, const void* from, void* to, const CopyMap* copies = nullptr);

// Run the hooks of an instance and of the records in it. RunAfterRead begins with the inner ones, RunBeforeWrite with
// the outer ones.
void RunAfterRead(const ClassInfo& type, void* instance);
void RunBeforeWrite(const ClassInfo& type, void* instance);

}  // namespace Fields
