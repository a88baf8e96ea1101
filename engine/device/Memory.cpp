#include "engine/device/Memory.h"

#include <cstdio>
#include <malloc.h>
#include <unistd.h>

namespace Memory {
namespace {

struct Pages {
    unsigned long long Resident = 0, Data = 0;
};

Pages Read() {
    Pages pages;
    if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%*u %llu %*u %*u %*u %llu", &pages.Resident, &pages.Data) != 2)
            pages = {};
        std::fclose(file);
    }
    return pages;
}

std::uint64_t Bytes(unsigned long long pages) { return pages * static_cast<std::uint64_t>(::sysconf(_SC_PAGESIZE)); }

}  // namespace

std::uint64_t Used() { return Bytes(Read().Resident); }
std::uint64_t Reserved() { return Bytes(Read().Data); }

std::uint64_t HeapUsed() {
    const auto heap = ::mallinfo2();
    return heap.uordblks + heap.hblkhd;
}
std::uint64_t HeapReserved() {
    const auto heap = ::mallinfo2();
    return heap.arena + heap.hblkhd;
}

void GiveBack() { ::malloc_trim(0); }

}  // namespace Memory
