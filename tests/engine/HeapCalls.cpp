/*
 * Replaces the global allocation functions with ones built on malloc and free, and counts the
 * allocations in an atomic counter that several threads can increase at once.
 */
#include "engine/HeapCalls.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<long> calls;

long HeapCalls() {
    return calls;
}

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++calls;
    // malloc(0) may return null, which the throwing form would take for a failure.
    return std::malloc(size ? size : 1);
}

void* operator new(std::size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
