#include "engine/base/FreedLater.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <new>
#include <utility>

constinit thread_local std::uint64_t FreedLater::s_Count = 0;
constinit thread_local std::uint64_t FreedLater::s_Latest = 0;

// The header in front of each allocation. If the alignment is larger than the header, there is a gap between header and memory.
struct alignas(__STDCPP_DEFAULT_NEW_ALIGNMENT__) FreedLater::Block {
    std::uint64_t MadeAt;  // s_Count when it was allocated; `Freed` once it is freed
    Block* Next;           // the next block that was freed and waits for FreeAll

    static constexpr std::uint64_t Freed = ~std::uint64_t{0};
    static constinit thread_local Block* s_Freed;

    static std::size_t DistanceFor(std::align_val_t alignment) { return std::max(sizeof(Block), static_cast<std::size_t>(alignment)); }

    static void* Make(std::size_t size) noexcept {
        return size <= PTRDIFF_MAX - sizeof(Block) ? Begin(std::malloc(sizeof(Block) + size), sizeof(Block)) : nullptr;
    }
    static void* Make(std::size_t size, std::align_val_t alignment) noexcept {
        const std::size_t step = DistanceFor(alignment);
        return size <= PTRDIFF_MAX - 2 * step ? Begin(std::aligned_alloc(step, step + (size + step - 1) / step * step), step) : nullptr;
    }

    static void* Begin(void* block, std::size_t distance) noexcept {
        if (!block)
            return nullptr;
        static_cast<Block*>(block)->MadeAt = s_Count;
        return static_cast<std::byte*>(block) + distance;
    }

    static void Free(void* memory, std::align_val_t alignment = std::align_val_t{1}) noexcept {
        if (!memory)
            return;
        auto* const block = reinterpret_cast<Block*>(static_cast<std::byte*>(memory) - DistanceFor(alignment));
        if (block->MadeAt == Freed)  // a stale owner deletes it a second time
            return;
        if (block->MadeAt >= s_Latest) {
            std::free(block);
        } else {
            block->MadeAt = Freed;
            block->Next = std::exchange(s_Freed, block);
            GiveBackPages(block);
        }
    }

    // Scripts may replace large objects thousands of times in a frame, which could use up all memory. So the system gets the pages of
    // large blocks back at once. Their addresses stay valid, and reading there gives zeros.
    static void GiveBackPages(Block* block) noexcept {
        constexpr std::uintptr_t Large = 256 << 10;
        const auto page = static_cast<std::uintptr_t>(getpagesize());  // 16 KB on some ARM machines
        const std::uintptr_t end = (reinterpret_cast<std::uintptr_t>(block) + malloc_usable_size(block)) / page * page;
        const std::uintptr_t start = (reinterpret_cast<std::uintptr_t>(block + 1) + page - 1) / page * page;
        if (end > start + Large)
            madvise(reinterpret_cast<void*>(start), end - start, MADV_DONTNEED);
    }
};

constinit thread_local FreedLater::Block* FreedLater::Block::s_Freed = nullptr;

void FreedLater::FreeAll() {
    for (Block* block = std::exchange(Block::s_Freed, nullptr); block;)
        std::free(std::exchange(block, block->Next));
}

// The address sanitizer has its own functions for allocation, which report each use after free.
#if !__has_feature(address_sanitizer)

namespace {

void* Needed(void* memory) {
    if (!memory) [[unlikely]]
        throw std::bad_alloc();
    return memory;
}

}  // namespace

// All other forms of new and delete call these four.
void* operator new(std::size_t size) { return Needed(FreedLater::Block::Make(size)); }
void* operator new(std::size_t size, std::align_val_t alignment) { return Needed(FreedLater::Block::Make(size, alignment)); }
void operator delete(void* memory) noexcept { FreedLater::Block::Free(memory); }
void operator delete(void* memory, std::align_val_t alignment) noexcept { FreedLater::Block::Free(memory, alignment); }

#endif
