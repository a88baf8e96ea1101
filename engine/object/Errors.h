#pragma once

#include <stdexcept>

// Something was asked of an object that is not there: never set, or destroyed.
class MissingReference : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// One that can't say what is missing.
class UnnamedReference : public MissingReference {
public:
    using MissingReference::MissingReference;
};
