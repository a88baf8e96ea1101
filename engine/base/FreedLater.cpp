#include "engine/base/FreedLater.h"

#include <cstddef>
#include <cstdlib>
#include <new>
#include <utility>

constinit thread_local std::uint64_t FreedLater::s_Count = 0;
constinit thread_local std::uint64_t FreedLater::s_Latest = 0;

// Stands before the memory.
struct alignas(__STDCPP_DEFAULT_NEW_ALIGNMENT__) FreedLater::Block {
    std::uint64_t MadeAt;  // the count at that time; once it is freed, the largest number
    Block* Next;           // of those that are freed

    static constexpr std::uint64_t Freed = ~std::uint64_t{0};
    static constinit thread_local Block* s_Freed;

    static void* Make(std::size_t size) noexcept {
        auto* const block = size <= PTRDIFF_MAX - sizeof(Block) ? static_cast<Block*>(std::malloc(sizeof(Block) + size)) : nullptr;
        if (!block)
            return nullptr;
        block->MadeAt = s_Count;
        return block + 1;
    }

    static void Free(void* memory) noexcept {
        if (!memory)
            return;
        Block* const block = static_cast<Block*>(memory) - 1;
        if (block->MadeAt == Freed)  // what has ended may end once more, with who still held it
            return;
        if (block->MadeAt >= s_Latest || !IsOn) {
            std::free(block);
        } else {
            block->MadeAt = Freed;
            block->Next = std::exchange(s_Freed, block);
        }
    }
};

constinit thread_local FreedLater::Block* FreedLater::Block::s_Freed = nullptr;

void FreedLater::FreeAll() {
    for (Block* block = std::exchange(Block::s_Freed, nullptr); block;)
        std::free(std::exchange(block, block->Next));
}

// All forms that may be paired with each other. Those for larger alignments have pairs of their own.
void* operator new(std::size_t size) {
    if (void* const memory = FreedLater::Block::Make(size)) [[likely]]
        return memory;
    throw std::bad_alloc();
}
void* operator new[](std::size_t size) { return operator new(size); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return FreedLater::Block::Make(size); }
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept { return FreedLater::Block::Make(size); }

void operator delete(void* memory) noexcept { FreedLater::Block::Free(memory); }
void operator delete[](void* memory) noexcept { FreedLater::Block::Free(memory); }
void operator delete(void* memory, std::size_t) noexcept { FreedLater::Block::Free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { FreedLater::Block::Free(memory); }
void operator delete(void* memory, const std::nothrow_t&) noexcept { FreedLater::Block::Free(memory); }
void operator delete[](void* memory, const std::nothrow_t&) noexcept { FreedLater::Block::Free(memory); }
