#pragma once
#include <cstdint>
#include <functional>

#include "sdk/facade/IMtParamsGenerator.h"

namespace sdk {

// Tells the game's server the analytics session, the player's language, and the attribution service's id of the device.
class NakamaMtParamsGenerator : public IMtParamsGenerator, public IMtParamsGeneratorAsync {
 public:
  static constexpr const char* LIMITED_AD_TRACKING_ID = "00000000-0000-0000-0000-000000000000";

  explicit NakamaMtParamsGenerator(std::int64_t patienceMs = 5000) : patienceMs_(patienceMs) {}

  // Returns "session_id", and "locale" if the device has a language.
  std::map<std::string, std::string> GetParameters() override;
  // Returns "adjust_ad_Id". It is LIMITED_AD_TRACKING_ID if the service does not answer in time.
  std::map<std::string, base::SharedTask<std::string>> GetParametersAsync() override;

  // Returns the language of the game's texts. Null in this game, which uses the device's language. Other games have the
  // package "Morvik.Distribution.Localization", which sets this to its "LanguageCode".
  inline static std::function<std::string()> LanguageCode;
  static std::string ResolveLocale();                           // "FR"; empty if no language is known
  static std::string NormalizeLocale(const std::string& code);  // turns "pt-BR" into "PT"; empty without a language

 private:
  static base::SharedTask<std::string> GetAdjustAdIdAsync(std::int64_t patienceMs);

  const std::int64_t patienceMs_;
};

}  // namespace sdk
