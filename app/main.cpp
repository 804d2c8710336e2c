#include <cstdlib>
#include <new>

#include "app/Program.h"
#include "engine/platform/Stopwatch.h"
#ifdef WITH_DEBUGGER
#include "debugger/Debugger.h"
#else
#include "sdk/core/PlatformUtils.h"
#endif

// Counts what the main thread takes from the heap: a running level should take nothing.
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

int main(int argumentCount, char** arguments) {
#ifdef WITH_DEBUGGER
  debugger::AddToGame();
#else
  sdk::PlatformUtils::IsForStores = true;
#endif
  return app::Run(argumentCount, arguments);
}
