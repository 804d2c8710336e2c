#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/platform/Device.h"
#include "sdk/core/OstraLifecycleService.h"

namespace sdk {

// Asks the device for the language that the player has chosen, at this moment.
struct DeviceLocaleResolver {
  static std::string GetDeviceLocale() { return engine::Device::KnownLanguage(); }  // "en_US"; may be empty
};

// The player's language as a tag such as "fr-CA". Read again when he comes back to the game. Main thread only.
class LocaleService : public base::Referable {
 public:
  explicit LocaleService(OstraLifecycleService& lifecycle,
                         std::function<std::string()> source = DeviceLocaleResolver::GetDeviceLocale);
  std::string DeviceLocale() const { return locale_; }  // empty when the device does not tell

  // "en_US.UTF-8" gives "en-US"; extensions and "und" are dropped.
  static std::string Normalize(std::string tag);

 private:
  void Refresh(bool) { locale_ = Normalize(source_()); }
  std::function<std::string()> source_;
  std::string locale_;
};

}  // namespace sdk
