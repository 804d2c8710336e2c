#pragma once
#include <functional>
#include <memory>
#include <string>

#include "sdk/core/OstraLifecycleService.h"

namespace sdk {

// The player's language as a tag such as "fr-CA". Read again when he comes back to the game. Main thread only.
class LocaleService : public base::Referable {
 public:
  explicit LocaleService(OstraLifecycleService& lifecycle, std::function<std::string()> source = DeviceTag);
  std::string DeviceLocale() const { return locale_; }  // empty when the device does not tell

  // "en_US.UTF-8" gives "en-US"; extensions and "und" are dropped.
  static std::string Normalize(std::string tag);
  static std::string DeviceTag();  // as the device writes it: "en_US.UTF-8"; may be empty

 private:
  void Refresh(bool) { locale_ = Normalize(source_()); }
  std::function<std::string()> source_;
  std::string locale_;
};

}  // namespace sdk
