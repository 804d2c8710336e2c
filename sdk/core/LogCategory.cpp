/*
 * Turns log calls into lines and hands them first to the device's own log, then to the adapters of
 * DiagnosticsService. Passes filters by level, FormatMessage adds the category name and perhaps
 * the time, and Dispatch delivers the result. The service is looked up at each call, so logging
 * also works before it is bound: lines then go to the local log only.
 */
#include "sdk/core/LogCategory.h"

#include <ctime>
#include <utility>

#include "base/Letters.h"
#include "base/Time.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace sdk {
namespace {
bool Covers(LogChannelType channel, LogChannelType filter) {
  // The channel must have all bits of the filter: All (3) covers Local (1), but Local does not
  // cover All. A filter of None accepts every channel.
  return (static_cast<int>(channel) & static_cast<int>(filter)) == static_cast<int>(filter);
}

void Pass(ILogAdapter& adapter, const LogCategory& category, LogVerbosity level, const std::string& line) {
  switch (level) {
    case LogVerbosity::Debug:
      return adapter.Debug(category, line);
    case LogVerbosity::Info:
      return adapter.Info(category, line);
    case LogVerbosity::Warning:
      return adapter.Warn(category, line);
    case LogVerbosity::Error:
      return adapter.Error(category, line);
  }
}
}  // namespace

LogCategory::LogCategory(std::string name, LogChannelType channel) : name_(std::move(name)), channel_(channel) {
  if (!base::IsBlank(name_)) return;
  // CoreLog has a name that is not blank, so creating it here can't lead back to this line.
  CoreLog().ThrowOrLog<base::ArgumentError>("Category name cannot be null or whitespace", "name");
  name_ = "Unknown";
}

LogVerbosity LogCategory::Verbosity() const {
  const auto diagnostics = MorvikTevlaServices::TryGet<DiagnosticsService>();
  return diagnostics ? diagnostics->Verbosity.load() : LogVerbosity::Debug;
}

bool LogCategory::Passes(LogVerbosity level) const {
  // Errors pass even if the category is disabled or runtime logs are switched off.
  if (level == LogVerbosity::Error) return true;
  if (!Enabled) return false;
  const auto diagnostics = MorvikTevlaServices::TryGet<DiagnosticsService>();
  return !diagnostics || (diagnostics->RuntimeDebugLogsEnabled && diagnostics->Verbosity <= level);
}

std::string LogCategory::FormatMessage(std::string_view message) const {
  const std::string line = name_ + ": " + std::string(message);
  const auto diagnostics = MorvikTevlaServices::TryGet<DiagnosticsService>();
  if (!diagnostics || !diagnostics->EnableLogTimestamps) return line;
  const std::int64_t now = base::Date::UtcNow().Ticks(), last = lastTimeStampTicks_;
  // The local time is worked out again only if there is none yet, the clock was set back or more
  // than a second has passed.
  if (last < 1 || now < last || now - last > 10'000'000) {  // one second
    const std::time_t seconds = std::time(nullptr);
    std::tm local{};
    localtime_r(&seconds, &local);
    // Stored before the ticks, so that a thread which sees the new ticks doesn't pair them with
    // the old time.
    lastTimeStamp_ = (local.tm_hour * 60 + local.tm_min) * 60 + local.tm_sec;
    lastTimeStampTicks_ = now;
  }
  // Read once, so that hours, minutes and seconds belong together. 43439 gives 12:03:59.
  const int time = lastTimeStamp_;
  return base::Format("[{:02}:{:02}:{:02}] ", time / 3600, time / 60 % 60, time % 60) + line;
}

// Lines that an adapter logs stay on the device: they would return to the adapter.
void LogCategory::Dispatch(LogVerbosity level, std::string_view tag, const std::string& text,
                           const std::exception_ptr& error) const {
  // Never deleted, so that static objects can still log while they are destroyed at exit.
  static OstraLogAdapter& local = *new OstraLogAdapter;
  thread_local bool isDispatching = false;
  const std::string message = FormatMessage(tag.empty() ? text : "[" + std::string(tag) + "] " + text);
  const auto pass = [&](ILogAdapter& adapter) {
    if (!Covers(channel_, adapter.ChannelFilter())) return;
    if (!error) return Pass(adapter, *this, level, message);
    text.empty() && tag.empty() ? adapter.Exception(*this, error) : adapter.Exception(*this, error, message);
  };
  pass(local);
  const auto diagnostics = MorvikTevlaServices::TryGet<DiagnosticsService>();
  // The flag belongs to the thread: a line logged inside an adapter stops here, after the local
  // log has received it.
  if (!diagnostics || std::exchange(isDispatching, true)) return;
  for (const auto& adapter : diagnostics->Adapters()) {
    try {
      pass(*adapter);
    } catch (...) {
      // Reported locally only, and the loop goes on, so one failing adapter doesn't keep the line
      // from the others.
      local.Exception(*this, std::current_exception(), FormatMessage("A log adapter failed"));
    }
  }
  isDispatching = false;
}

LogCategory& LogContext::GetOrCreateCategory(const std::string& name, LogChannelType channel) {
  const std::lock_guard lock(mutex_);
  auto& category = categories_[name];
  // A blank name is passed on as "", because the prefix and dot would hide from the constructor
  // that it is blank.
  if (!category) category = std::make_unique<LogCategory>(base::IsBlank(name) ? "" : name_ + "." + name, channel);
  return *category;
}

LogCategory& CoreLog() {
  static LogCategory& core = *new LogCategory("CoreLogger.Core");
  return core;
}

}  // namespace sdk
