#pragma once
#include <memory>
#include <vector>

#include "debugger/CustomDebugger.h"

namespace debugger {

// All pages of the debug screen, in the order of the list.
std::vector<std::unique_ptr<CustomDebugger>> GetAllCustomDebugger();

void SortByIndex(std::vector<std::unique_ptr<CustomDebugger>>& pages);

}  // namespace debugger
