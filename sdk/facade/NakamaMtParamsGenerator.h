#pragma once
#include <cstdint>
#include <functional>

#include "sdk/facade/IMtParamsGenerator.h"

namespace sdk {

// Tells the game's server in which session and language the player is, and by which id the attribution service knows
// his device.
class NakamaMtParamsGenerator : public IMtParamsGenerator, public IMtParamsGeneratorAsync {
 public:
  static constexpr const char* LIMITED_AD_TRACKING_ID = "00000000-0000-0000-0000-000000000000";

  explicit NakamaMtParamsGenerator(std::int64_t patienceMs = 5000) : patienceMs_(patienceMs) {}

  // "session_id", and "locale" when the device names a language.
  std::map<std::string, std::string> GetParameters() override;
  // "adjust_ad_Id": LIMITED_AD_TRACKING_ID when the service does not answer in time.
  std::map<std::string, base::SharedTask<std::string>> GetParametersAsync() override;

  // For a package that chooses the language of all texts, as "Morvik.Distribution.Localization" does: its
  // "LanguageCode". Our game has none, and is in the device's language.
  inline static std::function<std::string()> LanguageCode;
  static std::string ResolveLocale();                           // "FR"; empty when nobody names a language
  static std::string NormalizeLocale(const std::string& code);  // "pt-BR" gives "PT"; empty when there is no language

 private:
  static base::SharedTask<std::string> GetAdjustAdIdAsync(std::int64_t patienceMs);

  const std::int64_t patienceMs_;
};

}  // namespace sdk
