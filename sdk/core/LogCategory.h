#pragma once
#include <atomic>
#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/Text.h"

namespace sdk {

enum class LogVerbosity { Debug, Info, Warning, Error };
enum class LogChannelType { None = 0, Local = 1, Remote = 2, All = 3 };

// A named source of log lines. What is below the verbosity of the diagnostics is dropped; errors always pass. From any
// thread.
//
//   static LogCategory& log = context.GetOrCreateCategory("Storage");
//   log.Info("{} files", count);          // "NakamaLogger.Storage: 3 files"
//   log.WarnTag("Retry", "slow");         // "NakamaLogger.Storage: [Retry] slow"
//
// Without values the text is written as it stands, braces included.
class LogCategory {
 public:
  explicit LogCategory(std::string name, LogChannelType channel = LogChannelType::All);
  const std::string& Name() const { return name_; }
  LogChannelType ChannelType() const { return channel_; }
  std::atomic<bool> Enabled = true;

  template <class... Values>
  void Debug(std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Debug, "", text, values...);
  }
  template <class... Values>
  void Info(std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Info, "", text, values...);
  }
  template <class... Values>
  void Warn(std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Warning, "", text, values...);
  }
  template <class... Values>
  void Error(std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Error, "", text, values...);
  }
  template <class... Values>
  void DebugTag(std::string_view tag, std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Debug, tag, text, values...);
  }
  template <class... Values>
  void InfoTag(std::string_view tag, std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Info, tag, text, values...);
  }
  template <class... Values>
  void WarnTag(std::string_view tag, std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Warning, tag, text, values...);
  }
  template <class... Values>
  void ErrorTag(std::string_view tag, std::string_view text, const Values&... values) const {
    Write(LogVerbosity::Error, tag, text, values...);
  }

  // In a catch block: std::current_exception().
  void Exception(const std::exception_ptr& error, std::string_view text = "") const;
  // Reports a mistake of the caller without stopping him.
  template <class Error, class... Arguments>
  void ThrowOrLog(Arguments&&... arguments) const {
    Exception(std::make_exception_ptr(Error(std::forward<Arguments>(arguments)...)));
  }

 private:
  template <class... Values>
  void Write(LogVerbosity level, std::string_view tag, std::string_view text, const Values&... values) const {
    if (!Passes(level)) return;
    if constexpr (sizeof...(values) == 0) {
      Dispatch(level, tag, std::string(text), nullptr);
    } else {
      Dispatch(level, tag, base::Format(text, values...), nullptr);
    }
  }
  bool Passes(LogVerbosity level) const;
  void Dispatch(LogVerbosity level, std::string_view tag, const std::string& text, const std::exception_ptr&) const;

  std::string name_;
  LogChannelType channel_;
};

// The categories of one component. They live as long as the program.
class LogContext {
 public:
  explicit LogContext(std::string name) : name_(std::move(name)) {}
  // The channel counts at the first request of a name.
  LogCategory& GetOrCreateCategory(const std::string& name, LogChannelType channel = LogChannelType::All);

 private:
  std::string name_;
  std::mutex mutex_;
  std::map<std::string, std::unique_ptr<LogCategory>> categories_;
};

LogCategory& CoreLog();  // of the SDK's own core

// Receives the lines of the categories whose channels cover its own.
class LogAdapter {
 public:
  virtual ~LogAdapter() = default;
  virtual LogChannelType ChannelFilter() const = 0;
  virtual void Write(const LogCategory& category, LogVerbosity level, const std::string& line,
                     const std::exception_ptr& error) = 0;
};

// What all categories obey. Until one is in the service registry, everything is logged, and only locally.
class DiagnosticsService {
 public:
  explicit DiagnosticsService(LogVerbosity verbosity = LogVerbosity::Info, bool timestamps = false)
      : EnableLogTimestamps(timestamps), Verbosity(verbosity) {}

  std::atomic<bool> EnableLogTimestamps;
  std::atomic<bool> RuntimeDebugLogsEnabled = true;  // off: nothing below errors is written
  std::atomic<LogVerbosity> Verbosity;

  void Register(std::shared_ptr<LogAdapter> adapter);
  std::vector<std::shared_ptr<LogAdapter>> Adapters() const;

 private:
  mutable std::mutex mutex_;
  std::vector<std::shared_ptr<LogAdapter>> adapters_;
};

}  // namespace sdk
