#pragma once

#include <stdexcept>

// Something was asked of an object that is not there: never set, or destroyed.
class MissingReference : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class Object;

// Thrown where nobody knows which field the missing reference came from.
class UnnamedReference : public MissingReference {
public:
    using MissingReference::MissingReference;

    // The same error, naming all unset references of the object whose hook threw it: usually one of them is the cause.
    MissingReference NamedFor(const Object& object) const;
};
