#pragma once
#include <atomic>
#include <cstdint>
#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "base/Errors.h"
#include "base/Text.h"

namespace sdk {

enum class LogVerbosity { Debug, Info, Warning, Error };
enum class LogChannelType { None = 0, Local = 1, Remote = 2, All = 3 };

// A named source of log lines. Lines below the verbosity of DiagnosticsService are dropped; errors always pass.
// Thread-safe.
//
//   static LogCategory& log = context.GetOrCreateCategory("Storage");
//   log.Info("{} files", count);          // "NakamaLogger.Storage: 3 files"
//   log.WarnTag("Retry", "slow");         // "NakamaLogger.Storage: [Retry] slow"
//
// Without values the text is written unchanged, including braces.
class LogCategory {
 public:
  explicit LogCategory(std::string name, LogChannelType channel = LogChannelType::All);
  const std::string& Name() const { return name_; }
  LogChannelType ChannelType() const { return channel_; }
  LogVerbosity Verbosity() const;  // the lowest level that is logged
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

  // Call in a catch block with std::current_exception().
  void Exception(const std::exception_ptr& error) const { Dispatch(LogVerbosity::Error, "", "", error); }
  template <class... Values>
  void Exception(const std::exception_ptr& error, std::string_view text, const Values&... values) const {
    Dispatch(LogVerbosity::Error, "", Fill(text, values...), error);
  }
  template <class... Values>
  void ExceptionTag(const std::exception_ptr& error, std::string_view tag, std::string_view text,
                    const Values&... values) const {
    Dispatch(LogVerbosity::Error, tag, Fill(text, values...), error);
  }
  // For a failure without an exception.
  template <class... Values>
  void Exception(std::string_view text, const Values&... values) const {
    Exception(std::make_exception_ptr(base::Error(Fill(text, values...))));
  }
  // Logs a mistake of the caller instead of throwing.
  template <class Error, class... Arguments>
  void ThrowOrLog(Arguments&&... arguments) const {
    Exception(std::make_exception_ptr(Error(std::forward<Arguments>(arguments)...)));
  }

  // Returns the line that adapters receive: "NakamaLogger.Storage: 3 files". If DiagnosticsService::EnableLogTimestamps
  // is set, the line begins with the time, such as "[12:03:59] ", which may be a second old.
  std::string FormatMessage(std::string_view message) const;

 private:
  template <class... Values>
  static std::string Fill(std::string_view text, const Values&... values) {
    if constexpr (sizeof...(values) == 0) {
      return std::string(text);
    } else {
      return base::Format(text, values...);
    }
  }
  template <class... Values>
  void Write(LogVerbosity level, std::string_view tag, std::string_view text, const Values&... values) const {
    if (Passes(level)) Dispatch(level, tag, Fill(text, values...), nullptr);
  }
  bool Passes(LogVerbosity level) const;
  void Dispatch(LogVerbosity level, std::string_view tag, const std::string& text, const std::exception_ptr&) const;

  std::string name_;
  LogChannelType channel_;
  mutable std::atomic<std::int64_t> lastTimeStampTicks_ = 0;
  mutable std::atomic<int> lastTimeStamp_ = 0;  // seconds of the day
};

// Owns the categories of one component.
class LogContext {
 public:
  explicit LogContext(std::string name) : name_(std::move(name)) {}
  // `channel` has an effect only at the first call for a name.
  LogCategory& GetOrCreateCategory(const std::string& name, LogChannelType channel = LogChannelType::All);

 private:
  std::string name_;
  std::mutex mutex_;
  std::map<std::string, std::unique_ptr<LogCategory>> categories_;
};

LogCategory& CoreLog();  // "CoreLogger.Core", for the SDK's own core

}  // namespace sdk
