#pragma once
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "base/LogHandler.h"
#include "base/SharedEvent.h"
#include "sdk/core/CoreSettings.h"

namespace sdk {

// Receives the lines of the categories whose channels cover its own: a crash service, a file, a console. From any
// thread. What it throws is logged on the device; what it logs itself comes to no adapter.
class ILogAdapter {
 public:
  virtual ~ILogAdapter() = default;
  virtual LogChannelType ChannelFilter() const = 0;
  // The message is the whole line, with the name of the category.
  virtual void Debug(const LogCategory& category, const std::string& message) = 0;
  virtual void Info(const LogCategory& category, const std::string& message) = 0;
  virtual void Warn(const LogCategory& category, const std::string& message) = 0;
  virtual void Error(const LogCategory& category, const std::string& message) = 0;
  virtual void Exception(const LogCategory& category, const std::exception_ptr& error) = 0;
  virtual void Exception(const LogCategory& category, const std::exception_ptr& error, const std::string& message) = 0;
};

// What all categories obey. Until one is in the service registry, everything is logged, and only on the device.
class DiagnosticsService : public std::enable_shared_from_this<DiagnosticsService> {
 public:
  explicit DiagnosticsService(LogVerbosity verbosity = LogVerbosity::Info, bool timestamps = false)
      : EnableLogTimestamps(timestamps), Verbosity(verbosity) {}
  explicit DiagnosticsService(const CoreSettings& settings);

  std::atomic<bool> EnableLogTimestamps;
  std::atomic<bool> RuntimeDebugLogsEnabled = true;  // off: nothing below errors is written
  std::atomic<LogVerbosity> Verbosity;
  const bool CaptureOstraLogs = false;
  const sdk::LogFilteringSettings LogFilteringSettings;

  void Register(std::shared_ptr<ILogAdapter> adapter);
  std::vector<std::shared_ptr<ILogAdapter>> Adapters() const;

  // From here on what engine and game log is filtered, too, and their errors reach the remote adapters in the category
  // "CoreLogger.External". Nothing happens unless the settings want it. For a service that is shared; of several, the
  // latest does it.
  void StartCaptureOstraLogs();
  void StopCaptureOstraLogs() { isCapturing_ = false; }

  // From here on each line that is written to the log on this device raises the event: its text, the failure behind it
  // if there is one, and its level. On the thread that logs.
  void StartListeningForApplicationLogs();
  base::SharedEvent<void(const std::string& condition, const std::string& stackTrace, base::LogLevel)>
      OnLogReceivedEvent{"OnLogReceivedEvent"};

 private:
  friend class OstraLogAdapter;
  static void Write(base::LogLevel level, const std::string& line, const std::exception_ptr& error);  // on the device
  void Handle(base::LogLevel level, const std::string& line, const std::exception_ptr& error);
  bool IsFiltered(base::LogLevel level, const std::string& line, bool isException) const;
  void FollowLog();

  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<ILogAdapter>> adapters_;
  std::atomic<bool> isCapturing_ = false;
};

// The log on this device, which every category of its channel reaches, with or without diagnostics.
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
