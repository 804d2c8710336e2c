#pragma once
#include <atomic>
#include <exception>
#include <string>

#include "base/Text.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

LogCategory& AdsLog();

enum class LyrLogLevel { None, Error, Warning, Debug };

// Where the lines of LyrLogger go. Called from any thread.
class ILyrCustomLogger {
 public:
  virtual ~ILyrCustomLogger() = default;
  virtual void Log(const std::string& tag, const std::string& message, LyrLogLevel level) = 0;
};

// The log of the adverts.
class LyrCustomLogger : public ILyrCustomLogger {
 public:
  void Log(const std::string& tag, const std::string& message, LyrLogLevel level) override;
};

// What the advert network has to say: a message as it stands, braces included, or a text with its values. From any
// thread.
struct LyrLogger {
  inline static std::atomic<LyrLogLevel> CurrentLogLevel = LyrLogLevel::Debug;  // with None not even errors are written
  inline static std::atomic<ILyrCustomLogger*> CustomLogger = nullptr;          // none is a LyrCustomLogger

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
