#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Record.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

// Settings of LyrAmbit, which asks a partner's library for signals about the phone's surroundings.
struct LyrAmbitConfig {
  static constexpr std::uint32_t DefaultDelay = 150;
  bool enabled = true;
  std::uint32_t delay = DefaultDelay;  // milliseconds that the library may take for an answer
};

// The remote tuning can set the same values, in LyrAmbitConfiguration or in the older AmbitConfiguration.
struct LyrAmbitConfiguration {
  bool enabled = true;
  std::int64_t delay = LyrAmbitConfig::DefaultDelay;
  LyrAmbitConfig ToConfig() const;
  static const base::Record& Fields();
};
struct AmbitConfiguration : LyrAmbitConfiguration {
  static const base::Record& Fields();
};

// The reasons for a request, as the partner knows them.
struct LyrAmbitTriggerNames {
  static constexpr const char* TriggerBeforeBidRequest = "before_bid_request";
  static constexpr const char* TriggerADLoadRequest = "ad_load_request";
  static constexpr const char* TriggerADLoaded = "ad_loaded";
  static constexpr const char* TriggerADShown = "ad_shown";
  static constexpr const char* TriggerADShowFailed = "ad_show_failed";
  static constexpr const char* TriggerADClicked = "ad_clicked";
  static constexpr const char* TriggerADClosed = "ad_closed";
  static constexpr const char* Unknown = "unknown";  // stands in place of an advert's id while there is no advert
};

// The partner's own library, for devices that support it.
class ILyrAmbit {
 public:
  virtual ~ILyrAmbit() = default;
  virtual void Initialize(const LyrAmbitConfig& configuration) = 0;
  virtual bool IsInitialized() const = 0;
  virtual std::string Version() const = 0;
  // Calls `answered` on any thread, or never.
  virtual void GetSignals(const std::string& trigger, const std::string& adId, const std::string& placement,
                          std::function<void(Properties signals)> answered) = 0;
  virtual Properties GetLatestSignals() const = 0;
};

// Asks a partner for signals about the phone's surroundings. Without the partner's library there are no signals.
class LyrAmbit {
 public:
  // The first enabled configuration is used. Until then, the partner is not asked for signals.
  void Initialize(const LyrAmbitConfig& configuration);
  // Asks for new signals. Call it whenever something happens to an advert; `trigger` is one of LyrAmbitTriggerNames.
  void RefreshSignal(const std::string& trigger, const std::string& adId, const std::string& placement);
  Properties GetLatestSignals() const;  // empty unless the partner is in use

  // Store the latest placement and the latest signals, which all objects of this class share. Thread-safe.
  static void SavePlacement(const std::string& placement);
  static void SaveSignals(Properties signals);

  // For testers.
  static bool IsSdkInitialized();
  static std::string SDKVersion();
  static LyrAmbitConfig LoadedAmbitConfig();  // the latest configuration, even if it disables the partner
  static Properties LatestSignals();          // those of the latest SaveSignals
  static std::string LatestPlacement();       // "rv", "interstitial"; empty if there is none

  // Sets the partner's library. Call it at the start, and with null before the program ends.
  static void Connect(std::unique_ptr<ILyrAmbit> platform);

 private:
  bool isInitialized_ = false;
};

// For a partner's library that returns texts: converts "true", "42" and "1.5" to typed values.
struct LyrAmbitSdkUtils {
  using Texts = std::vector<std::pair<std::string, std::string>>;  // names and values

  // ---- for callers outside this game ----
  static Properties ConvertToTypedValues(const Texts& texts);  // keeps the order
};

}  // namespace sdk
