#pragma once
#include <functional>
#include <string>

#include "base/SharedTask.h"

namespace debugger {
class Screen;

// Adds a button to the page of the live features. It calls `sync`, then shows the page with the new data.
void AddSyncButton(Screen& screen, const std::string& label, std::function<base::AnySharedTask()> sync);

}  // namespace debugger
