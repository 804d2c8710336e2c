#pragma once
#include <exception>
#include <functional>
#include <string>

#include "base/Log.h"

namespace base {

// Stands between those who log and the log: gets each line, with the exception behind it if there is one, and writes
// with WriteLog what shall be seen. What it logs itself is written at once. From any thread; none at first.
using LogHandler = std::function<void(LogLevel, const std::string& line, const std::exception_ptr& error)>;
void SetLogHandler(LogHandler handler);
void WriteLog(LogLevel level, const std::string& line);

// "Tower/Ball: no ground", "The save failed. no ground"
std::string WithReason(const std::string& text, const std::exception_ptr& error);

}  // namespace base
