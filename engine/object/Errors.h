#pragma once

#include <stdexcept>

// Something was asked of an object that is not there: never set, or destroyed.
class MissingReference : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class Object;

// One that can't say what is missing.
class UnnamedReference : public MissingReference {
public:
    using MissingReference::MissingReference;

    // The same, with what this object lacks, which was at work: mostly it is one of these that content should have set.
    MissingReference NamedFor(const Object& object) const;
};
