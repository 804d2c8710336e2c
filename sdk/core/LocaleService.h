#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace sdk {

// Finds out which language the player has chosen, at this moment.
struct DeviceLocaleResolver {
  // The one for this game, if he has chosen one, else that of the phone: "en-US". May be empty.
  static std::string GetDeviceLocale();

  // What a phone knows, by "toLanguageTag": for "app" the first of the "getApplicationLocales" of the system service
  // "locale", which Android has since the SDK_INT 33 of its "android.os.Build$VERSION", for "system" that of
  // "android.content.res.Resources": "getSystem", "getConfiguration", "getLocales", which was the field "locale" before
  // 24. Its build sets it before the core starts; there is none here.
  inline static std::function<std::string(const std::string& source)> ReadAndroidLocale;
};

// The player's language as a tag such as "fr-CA". Read again when he comes back to the game. Main thread only.
class LocaleService : public base::Referable, public Disposable {
 public:
  // `source` tells the language, in place of DeviceLocaleResolver.
  explicit LocaleService(OstraLifecycleService& lifecycle, std::function<std::string()> source = nullptr);
  void Dispose() override { Expire(); }  // reads it no more
  std::string LogName() const override { return "LocaleService"; }
  std::string DeviceLocale() const { return locale_; }  // empty when the device does not tell

  // "en_US.UTF-8" gives "en-US"; extensions and "und" are dropped.
  static std::string Normalize(std::string tag);

 private:
  void Refresh(bool) { locale_ = source_(); }
  std::function<std::string()> source_;
  std::string locale_;
};

}  // namespace sdk
