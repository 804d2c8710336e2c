/*
 * Filters the advert network's messages by level, then hands them to the custom logger or, without
 * one, to a LyrCustomLogger that writes to AdsLog.
 */
#include "sdk/lyr/LyrLogger.h"

namespace sdk {

LogCategory& AdsLog() {
  static LogCategory& ads = *new LogCategory("MorvikTevla.Ads");
  return ads;
}

void LyrCustomLogger::Log(const std::string& givenTag, const std::string& message, LyrLogLevel level) {
  // The log category adds its own brackets.
  const bool hasBrackets = givenTag.starts_with('[') && givenTag.ends_with(']');
  // "[LyrSdk]" has 8 characters, so the 6 from index 1 give "LyrSdk".
  const std::string tag = hasBrackets ? givenTag.substr(1, givenTag.size() - 2) : givenTag;
  switch (level) {
    case LyrLogLevel::Error:
      return AdsLog().ErrorTag(tag, "{}", message);
    case LyrLogLevel::Warning:
      return AdsLog().WarnTag(tag, "{}", message);
    case LyrLogLevel::Debug:
      return AdsLog().InfoTag(tag, "{}", message);
    case LyrLogLevel::None:
      return;
  }
}

void LyrLogger::Log(const std::string& message, LyrLogLevel level) {
  static LyrCustomLogger& own = *new LyrCustomLogger;
  const LyrLogLevel wanted = CurrentLogLevel;
  // A higher level is less severe: Warning lets Error and Warning through and drops Debug.
  if (wanted == LyrLogLevel::None || wanted < level) return;
  // Read once, so that another thread cannot set it to null between the check and the call.
  ILyrCustomLogger* custom = CustomLogger;
  (custom ? *custom : own).Log("[LyrSdk]", message, level);
}

}  // namespace sdk
