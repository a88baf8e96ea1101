#pragma once

// For what a library makes and has its own function to free: std::unique_ptr<BIO, Freed<BIO_free_all>>.
template <auto Free> struct Freed {
    template <class T> void operator()(T* thing) const { Free(thing); }
};
