#pragma once
#include <atomic>
#include <exception>
#include <string>

#include "base/Text.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

LogCategory& AdsLog();

enum class LyrLogLevel { None, Error, Warning, Debug };

// Receives the lines of LyrLogger. Called on any thread.
class ILyrCustomLogger {
 public:
  virtual ~ILyrCustomLogger() = default;
  virtual void Log(const std::string& tag, const std::string& message, LyrLogLevel level) = 0;
};

// Writes to the log of the adverts.
class LyrCustomLogger : public ILyrCustomLogger {
 public:
  void Log(const std::string& tag, const std::string& message, LyrLogLevel level) override;
};

// The log of the advert network. Takes a message, which is written unchanged, including braces, or a format with
// values. Thread-safe.
struct LyrLogger {
  inline static std::atomic<LyrLogLevel> CurrentLogLevel = LyrLogLevel::Debug;  // None also hides errors
  inline static std::atomic<ILyrCustomLogger*> CustomLogger = nullptr;          // null: a LyrCustomLogger

  static void Log(const std::string& message, LyrLogLevel level);

  static void LogError(const std::string& message) { Log(message, LyrLogLevel::Error); }
  static void LogError(const std::exception& error) { Log(error.what(), LyrLogLevel::Error); }
  static void LogWarning(const std::string& message) { Log(message, LyrLogLevel::Warning); }
  static void LogDebug(const std::string& message) { Log(message, LyrLogLevel::Debug); }

  template <class Value, class... More>
  static void LogError(std::string_view text, const Value& value, const More&... more) {
    Log(base::Format(text, value, more...), LyrLogLevel::Error);
  }
  template <class Value, class... More>
  static void LogWarning(std::string_view text, const Value& value, const More&... more) {
    Log(base::Format(text, value, more...), LyrLogLevel::Warning);
  }
  template <class Value, class... More>
  static void LogDebug(std::string_view text, const Value& value, const More&... more) {
    Log(base::Format(text, value, more...), LyrLogLevel::Debug);
  }
};

}  // namespace sdk
