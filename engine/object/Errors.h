#pragma once

#include <stdexcept>

// Thrown when something that code needs isn't there, for example because a reference was never set, its object was
// destroyed, or content lacks a component or child.
class MissingReference : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class Object;

// Thrown by code that doesn't know which field the missing reference came from.
class UnnamedReference : public MissingReference {
public:
    using MissingReference::MissingReference;

    // Returns the same error with a text that also names missing references: all in the stored fields of the object whose
    // code threw it and, in components beside and above that object, those that content has to set. Usually one of them is the cause.
    MissingReference NamedFor(const Object& object) const;
};
