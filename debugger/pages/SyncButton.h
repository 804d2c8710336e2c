#pragma once
#include <functional>
#include <string>

#include "base/SharedTask.h"

namespace debugger {
class Screen;

// A button on the page of the live features that asks the server, and then shows what has come.
void AddSyncButton(Screen& screen, const std::string& label, std::function<base::AnySharedTask()> sync);

}  // namespace debugger
