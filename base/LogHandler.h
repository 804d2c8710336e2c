#pragma once
#include <exception>
#include <functional>
#include <string>

#include "base/Log.h"

namespace base {

// Filters the log. The handler gets each line, with its exception or null, and calls WriteLog for lines that are to be
// written. Lines that the handler logs itself are written directly. Called on any thread. Without a handler every line
// is written.
using LogHandler = std::function<void(LogLevel, const std::string& line, const std::exception_ptr& error)>;
void SetLogHandler(LogHandler handler);
void WriteLog(LogLevel level, const std::string& line);

// From now on, WriteLog passes each line to `output` instead of writing it to the standard error output. Called on any
// thread, but never twice at the same time. Null: the standard error output again.
using LogOutput = void (*)(LogLevel, const std::string& line);
void SetLogOutput(LogOutput output);

// Appends ": " and the description of the error to the text: "Tower/Ball: no ground". If the text ends with a full
// stop, appends a space instead of ": ".
std::string WithReason(const std::string& text, const std::exception_ptr& error);

}  // namespace base
