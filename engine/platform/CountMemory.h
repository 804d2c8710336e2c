#pragma once
#include <cstdlib>
#include <new>

#include "engine/platform/Stopwatch.h"

// Counts the main thread's allocations in Stopwatch::allocations. Include it in one .cpp file of a program. Does
// nothing with the thread sanitizer, which has its own operators.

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
