#pragma once

// Lets a std::unique_ptr free an object of a C library by that library's own function: std::unique_ptr<BIO, Freed<BIO_free_all>>.
template <auto Free> struct Freed {
    template <class T> void operator()(T* thing) const { Free(thing); }
};
