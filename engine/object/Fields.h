#pragma once

#include "engine/object/Class.h"

// What can be done with stored fields of any class without knowing it. An instance is a record, or an Object*.
namespace Fields {

// Sets a field of kind Reference, and counts the use if it is one. The target must be of the field's class, or none.
void SetReference(const FieldType& type, void* field, Object* target);

// Copies all stored fields. Both must be of this class or below it. References to something that was copied along are
// turned to its copy.
class CopyMap;
void Copy(const ClassInfo& type, const void* from, void* to, const CopyMap* copies = nullptr);

// The hooks of a record or object, after those of the records inside it. Call them around reading and writing.
void RunAfterRead(const ClassInfo& type, void* instance);
void RunBeforeWrite(const ClassInfo& type, void* instance);

}  // namespace Fields
