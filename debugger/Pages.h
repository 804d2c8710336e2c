#pragma once
#include <memory>
#include <vector>

#include "debugger/CustomDebugger.h"

namespace debugger {

// Returns all pages of the debug screen, sorted by SortByIndex.
std::vector<std::unique_ptr<CustomDebugger>> GetAllCustomDebugger();

void SortByIndex(std::vector<std::unique_ptr<CustomDebugger>>& pages);

}  // namespace debugger
