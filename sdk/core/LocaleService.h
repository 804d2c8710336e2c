#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace sdk {

// Finds the language that the player has chosen at this moment.
struct DeviceLocaleResolver {
  // Returns the language chosen for this game, otherwise the phone's: "en-US". May be empty.
  static std::string GetDeviceLocale();

  // Returns a locale of an Android phone, as its "toLanguageTag" writes it. Set by phone builds before the core starts;
  // null here. `source` is one of:
  // - "app": the language chosen for this game. Since Android 13 (SDK_INT 33), it is the first of
  //   "getApplicationLocales" of the system service "locale".
  // - "system": the phone's language. Call "getSystem", "getConfiguration" and "getLocales" of
  //   "android.content.res.Resources". Before SDK_INT 24, read the field "locale" of the configuration.
  inline static std::function<std::string(const std::string& source)> ReadAndroidLocale;
};

// The player's language as a tag such as "fr-CA". Read again when the player returns to the game. Main thread only.
class LocaleService : public base::Referable, public Disposable {
 public:
  // `source` returns the language and replaces DeviceLocaleResolver.
  explicit LocaleService(OstraLifecycleService& lifecycle, std::function<std::string()> source = nullptr);
  void Dispose() override { Expire(); }  // stops updating the language
  std::string LogName() const override { return "LocaleService"; }
  std::string DeviceLocale() const { return locale_; }  // empty if unknown

  // Turns "en_US.UTF-8" into "en-US"; drops extensions and "und".
  static std::string Normalize(std::string tag);

 private:
  void Refresh(bool) { locale_ = source_(); }
  std::function<std::string()> source_;
  std::string locale_;
};

}  // namespace sdk
