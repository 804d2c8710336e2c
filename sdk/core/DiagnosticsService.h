#pragma once
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "base/LogHandler.h"
#include "base/SharedEvent.h"
#include "sdk/core/CoreSettings.h"

namespace sdk {

// Passes log lines on to a crash service, a file or a console. Receives the lines of each category that has all
// channels of ChannelFilter. Thread-safe. Exceptions that an adapter throws, and lines that it logs while it is called,
// appear only in this device's log: no registered adapter receives them.
class ILogAdapter {
 public:
  virtual ~ILogAdapter() = default;
  virtual LogChannelType ChannelFilter() const = 0;
  // `message` is the whole line, with the name of the category.
  virtual void Debug(const LogCategory& category, const std::string& message) = 0;
  virtual void Info(const LogCategory& category, const std::string& message) = 0;
  virtual void Warn(const LogCategory& category, const std::string& message) = 0;
  virtual void Error(const LogCategory& category, const std::string& message) = 0;
  virtual void Exception(const LogCategory& category, const std::exception_ptr& error) = 0;
  virtual void Exception(const LogCategory& category, const std::exception_ptr& error, const std::string& message) = 0;
};

// The log settings of all categories. While the service registry has no DiagnosticsService, everything is logged, but
// only on the device.
class DiagnosticsService : public std::enable_shared_from_this<DiagnosticsService> {
 public:
  explicit DiagnosticsService(LogVerbosity verbosity = LogVerbosity::Info, bool timestamps = false)
      : EnableLogTimestamps(timestamps), Verbosity(verbosity) {}
  explicit DiagnosticsService(const CoreSettings& settings);

  std::atomic<bool> EnableLogTimestamps;
  std::atomic<bool> RuntimeDebugLogsEnabled = true;  // false: only errors are written
  std::atomic<LogVerbosity> Verbosity;
  const bool CaptureOstraLogs = false;
  const sdk::LogFilteringSettings LogFilteringSettings;

  void Register(std::shared_ptr<ILogAdapter> adapter);
  std::vector<std::shared_ptr<ILogAdapter>> Adapters() const;

  // Filters the log of engine and game by LogFilteringSettings, and sends its errors to the adapters for
  // LogChannelType::Remote, in the category "CoreLogger.External". Does nothing if CaptureOstraLogs is false. The
  // service must be owned by a shared_ptr. If several services do this, only the latest one filters the log.
  void StartCaptureOstraLogs();

  // Raises OnLogReceivedEvent for each line that is written to this device's log: with the line, the description of its
  // exception or an empty text, and the level. Raised on the thread that logs.
  void StartListeningForApplicationLogs();
  base::SharedEvent<void(const std::string& condition, const std::string& stackTrace, base::LogLevel)>
      OnLogReceivedEvent{"OnLogReceivedEvent"};

  // ---- for callers outside this game ----
  void StopCaptureOstraLogs() { isCapturing_ = false; }

 private:
  friend class OstraLogAdapter;
  // Writes to this device's log.
  static void Write(base::LogLevel level, const std::string& line, const std::exception_ptr& error);
  void Handle(base::LogLevel level, const std::string& line, const std::exception_ptr& error);
  bool IsFiltered(base::LogLevel level, const std::string& line, bool isException) const;
  void FollowLog();

  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<ILogAdapter>> adapters_;
  std::atomic<bool> isCapturing_ = false;
};

// Writes to this device's log. Receives every category of its channel, even while the service registry has no
// DiagnosticsService.
class OstraLogAdapter : public ILogAdapter {
 public:
  LogChannelType ChannelFilter() const override { return LogChannelType::Local; }
  void Debug(const LogCategory&, const std::string& message) override;
  void Info(const LogCategory&, const std::string& message) override;
  void Warn(const LogCategory&, const std::string& message) override;
  void Error(const LogCategory&, const std::string& message) override;
  void Exception(const LogCategory& category, const std::exception_ptr& error) override;
  void Exception(const LogCategory& category, const std::exception_ptr& error, const std::string& message) override;
};

}  // namespace sdk
