#pragma once
#include "sdk/core/LogCategory.h"

namespace sdk {

LogCategory& AdsLog();

enum class LyrLogLevel { None, Error, Warning, Debug };

// What the advert network has to say, in the log of the adverts. From any thread.
struct LyrLogger {
  inline static std::atomic<LyrLogLevel> CurrentLogLevel = LyrLogLevel::Debug;  // with None not even errors are written

  template <class... Values>
  static void LogError(std::string_view text, const Values&... values) {
    if (CurrentLogLevel >= LyrLogLevel::Error) AdsLog().ErrorTag("LyrSdk", text, values...);
  }
  template <class... Values>
  static void LogWarning(std::string_view text, const Values&... values) {
    if (CurrentLogLevel >= LyrLogLevel::Warning) AdsLog().WarnTag("LyrSdk", text, values...);
  }
  template <class... Values>
  static void LogDebug(std::string_view text, const Values&... values) {
    if (CurrentLogLevel >= LyrLogLevel::Debug) AdsLog().InfoTag("LyrSdk", text, values...);
  }
};

}  // namespace sdk
