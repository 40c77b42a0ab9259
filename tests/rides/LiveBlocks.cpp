/*
 * Counts the blocks that plain new has handed out and delete has not yet taken back, by replacing
 * the global operators for the whole program.
 */
#include "tests/rides/LiveBlocks.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<int> blocks{0};

int rides::CountLiveBlocks() { return blocks; }

void* operator new(std::size_t size) {
    if (void* block = std::malloc(size)) {
        ++blocks;
        return block;
    }
    throw std::bad_alloc();
}

void operator delete(void* block) noexcept {
    blocks -= block ? 1 : 0;
    std::free(block);
}

void operator delete(void* block, std::size_t /*size*/) noexcept { operator delete(block); }
