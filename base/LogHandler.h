#pragma once
#include <exception>
#include <functional>
#include <string>

#include "base/Log.h"

namespace base {

// Filters the log: gets each line, with its exception or null, and passes on what is to be written by WriteLog. Lines
// that the handler logs itself are written directly. Called on any thread. Without a handler every line is written.
using LogHandler = std::function<void(LogLevel, const std::string& line, const std::exception_ptr& error)>;
void SetLogHandler(LogHandler handler);
void WriteLog(LogLevel level, const std::string& line);

// "Tower/Ball: no ground", "The save failed. no ground"
std::string WithReason(const std::string& text, const std::exception_ptr& error);

}  // namespace base
