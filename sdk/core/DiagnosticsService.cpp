/*
 * Receives the log of engine and game, filters it, writes it on this device and offers the lines
 * to subscribers. FollowLog installs a handler that leads to Handle, which drops filtered lines,
 * gives the others to Write and, while capturing, sends errors on to the remote channel.
 * OstraLogAdapter calls Write directly, so its messages skip the filters. The event is raised on
 * the one service in Listener(), whichever service handled the line.
 */
#include "sdk/core/DiagnosticsService.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/SharedSlot.h"

namespace sdk {
using base::LogLevel;

// The service that raises OnLogReceivedEvent.
static base::SharedSlot<std::weak_ptr<DiagnosticsService>>& Listener() {
  // Never destroyed, so that lines logged while the program's static objects are being destroyed
  // still find it. The weak pointer does not keep the service alive.
  static auto& listener = *new base::SharedSlot(std::make_shared<std::weak_ptr<DiagnosticsService>>());
  return listener;
}

DiagnosticsService::DiagnosticsService(const CoreSettings& settings)
    : EnableLogTimestamps(settings.logAddTimestamp),
      Verbosity(settings.logVerbosityRelease),
      CaptureOstraLogs(settings.captureOstraLogs),
      LogFilteringSettings(settings.logFilteringSettings) {}

void DiagnosticsService::Register(std::shared_ptr<ILogAdapter> adapter) {
  if (!adapter) return CoreLog().ThrowOrLog<base::ArgumentNullError>("adapter", "adapter cannot be null");
  const std::lock_guard lock(mutex_);
  adapters_.push_back(std::move(adapter));
}

std::vector<std::shared_ptr<ILogAdapter>> DiagnosticsService::Adapters() const {
  const std::lock_guard lock(mutex_);
  // Returns a copy made under the lock, so callers can go through it while another thread
  // registers an adapter.
  return adapters_;
}

// ---- the log of engine and game ----

void DiagnosticsService::StartCaptureOstraLogs() {
  // Without this setting, this call leaves isCapturing_ alone, and Handle filters and forwards
  // only if it is set.
  if (!CaptureOstraLogs) return;
  isCapturing_ = true;
  FollowLog();
}
void DiagnosticsService::StartListeningForApplicationLogs() {
  // The latest service to call this takes the event over from the one before.
  Listener().Exchange(std::make_shared<std::weak_ptr<DiagnosticsService>>(weak_from_this()));
  FollowLog();
}

// Passes the log of engine and game to this service from now on. The handler is never removed: when the service is
// destroyed, each line is written unchanged.
void DiagnosticsService::FollowLog() {
  // weak_from_this is empty until a shared_ptr owns the service. Called from the constructor, this
  // would install a handler that never reaches Handle.
  base::SetLogHandler(
      [weak = weak_from_this()](LogLevel level, const std::string& line, const std::exception_ptr& error) {
        const auto self = weak.lock();
        self ? self->Handle(level, line, error) : base::WriteLog(level, line);
      });
}

void DiagnosticsService::Handle(LogLevel level, const std::string& line, const std::exception_ptr& error) {
  // A filtered line is gone entirely: it is not written, raises no event and is not sent on.
  if (isCapturing_ && IsFiltered(level, line, error != nullptr)) return;
  Write(level, line, error);
  if (!isCapturing_ || level != LogLevel::Error) return;
  static LogCategory& external = *new LogCategory("CoreLogger.External", LogChannelType::Remote);
  error ? external.Exception(error, line) : external.Error(line);
}

// Errors and exceptions pass any verbosity, so that failures stay visible. A prefix may hide exceptions.
bool DiagnosticsService::IsFiltered(LogLevel level, const std::string& line, bool isException) const {
  if (level == LogLevel::Error && !isException) return false;
  const auto least = level == LogLevel::Info ? LogVerbosity::Info : LogVerbosity::Warning;
  // With Verbosity at Warning, an Info line is below (Warning > Info) and a Warning line is not.
  // At Error, both are below.
  const bool isBelow = level != LogLevel::Error && Verbosity > least;
  if (LogFilteringSettings.filterOstraLogsWithVerbosity && isBelow) return true;
  if (!LogFilteringSettings.enablePrefixLogFiltering) return false;
  const std::string text = base::ToUpper(line);
  return std::ranges::any_of(LogFilteringSettings.logFilteringPrefixes, [&text](const std::string& prefix) {
    // Every line starts with an empty prefix, so a blank entry in the settings would otherwise
    // hide nearly the whole log.
    return !base::IsBlank(prefix) && text.starts_with(base::ToUpper(prefix));
  });
}

void DiagnosticsService::Write(LogLevel level, const std::string& line, const std::exception_ptr& error) {
  base::WriteLog(level, line);
  const auto listener = Listener().Get()->lock();
  if (!listener) return;
  thread_local bool isRaising = false;  // a subscriber may log, too
  // A line logged by a subscriber is written but not raised again, which would recurse without
  // end. The flag belongs to the thread, so lines from other threads are still raised.
  if (std::exchange(isRaising, true)) return;
  const auto report = [](const std::exception_ptr& failure) {
    // Goes straight to the log, since raising the event for a subscriber's failure could make it
    // fail again.
    base::WriteLog(LogLevel::Error, "OnLogReceivedEvent subscriber threw: " + base::Describe(failure));
  };
  listener->OnLogReceivedEvent.RaiseReporting(report, line, error ? base::Describe(error) : "", level);
  isRaising = false;
}

// ---- the log on this device ----

void OstraLogAdapter::Debug(const LogCategory&, const std::string& message) {
  // Debug messages are written as Info, so subscribers to the event cannot tell the two apart.
  DiagnosticsService::Write(LogLevel::Info, message, nullptr);
}
void OstraLogAdapter::Info(const LogCategory&, const std::string& message) {
  DiagnosticsService::Write(LogLevel::Info, message, nullptr);
}
void OstraLogAdapter::Warn(const LogCategory&, const std::string& message) {
  DiagnosticsService::Write(LogLevel::Warning, message, nullptr);
}
void OstraLogAdapter::Error(const LogCategory&, const std::string& message) {
  DiagnosticsService::Write(LogLevel::Error, message, nullptr);
}
void OstraLogAdapter::Exception(const LogCategory& category, const std::exception_ptr& error) {
  // No message comes with this error, so the category formats the description here; the other
  // overload writes the message it was given, with the reason added.
  DiagnosticsService::Write(LogLevel::Error, category.FormatMessage(base::Describe(error)), error);
}
void OstraLogAdapter::Exception(const LogCategory&, const std::exception_ptr& error, const std::string& message) {
  DiagnosticsService::Write(LogLevel::Error, base::WithReason(message, error), error);
}

}  // namespace sdk
