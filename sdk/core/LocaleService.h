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

  // Reads a locale of an Android phone, as its "toLanguageTag" writes it. "app": the first of "getApplicationLocales"
  // of the system service "locale", which exists since SDK_INT 33 of "android.os.Build$VERSION". "system": the locale
  // of "android.content.res.Resources", by "getSystem", "getConfiguration", "getLocales"; before 24, by the field
  // "locale". Set by phone builds before the core starts; null here.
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
