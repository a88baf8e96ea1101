#pragma once

#include <stdexcept>

// Errors that functions throw when they can't do their work. Their what() is plain text that may reach scripts and logs.

// A text or a file is malformed: a number, a pattern, a sound.
class FormatError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// A value is of another kind than the one asked for.
class TypeError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// A number doesn't fit where it should go.
class OverflowError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// An index or a value lies outside what exists.
class RangeError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// A map has no such key, or already has it where it must be new.
class KeyError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};
