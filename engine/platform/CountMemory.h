#pragma once
#include <cstdlib>
#include <new>

#include "engine/platform/Stopwatch.h"

// Counts what the main thread takes from the heap, in Stopwatch::allocations. For one .cpp file of a program.
// The thread sanitizer brings operators of its own.

#if !__has_feature(thread_sanitizer)
void* operator new(std::size_t size) {
  ++engine::Stopwatch::allocations;
  if (void* memory = std::malloc(size > 0 ? size : 1)) return memory;
  throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
  ++engine::Stopwatch::allocations;
  return std::malloc(size > 0 ? size : 1);
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
#endif
