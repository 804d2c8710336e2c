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

// Whether the partner is asked, and how long it may take.
struct LyrAmbitConfig {
  static constexpr std::uint32_t DefaultDelay = 150;
  bool enabled = true;
  std::uint32_t delay = DefaultDelay;  // milliseconds
};

// The same as remote-tuning items, of which the second one is older.
struct LyrAmbitConfiguration {
  bool enabled = true;
  std::int64_t delay = LyrAmbitConfig::DefaultDelay;
  LyrAmbitConfig ToConfig() const;
  static const base::Record& Fields();
};
struct AmbitConfiguration : LyrAmbitConfiguration {
  static const base::Record& Fields();
};

// What the partner is told as the reason for a question.
struct LyrAmbitTriggerNames {
  static constexpr const char* TriggerBeforeBidRequest = "before_bid_request";
  static constexpr const char* TriggerADLoadRequest = "ad_load_request";
  static constexpr const char* TriggerADLoaded = "ad_loaded";
  static constexpr const char* TriggerADShown = "ad_shown";
  static constexpr const char* TriggerADShowFailed = "ad_show_failed";
  static constexpr const char* TriggerADClicked = "ad_clicked";
  static constexpr const char* TriggerADClosed = "ad_closed";
  static constexpr const char* Unknown = "unknown";  // in place of an advert's id
};

// The partner's own library, for devices that have it.
class ILyrAmbit {
 public:
  virtual ~ILyrAmbit() = default;
  virtual void Initialize(const LyrAmbitConfig& configuration) = 0;
  virtual bool IsInitialized() const = 0;
  virtual std::string Version() const = 0;
  // Answers on any thread, or never.
  virtual void GetSignals(const std::string& trigger, const std::string& adId, const std::string& placement,
                          std::function<void(Properties signals)> answered) = 0;
  virtual Properties GetLatestSignals() const = 0;
};

// Asks a partner what is going on around the phone whenever something happens to an advert. Without the partner's
// library there are no signals.
class LyrAmbit {
 public:
  // The first configuration that is not disabled counts. Until then nobody is asked.
  void Initialize(const LyrAmbitConfig& configuration);
  // `trigger` is one of LyrAmbitTriggerNames.
  void RefreshSignal(const std::string& trigger, const std::string& adId, const std::string& placement);
  Properties GetLatestSignals() const;  // of the partner; none unless it is in use

  // The latest question and answer of all; from any thread.
  static void SavePlacement(const std::string& placement);
  static void SaveSignals(Properties signals);

  // For testers.
  static bool IsSdkInitialized();
  static std::string SDKVersion();
  static LyrAmbitConfig LoadedAmbitConfig();  // the latest one, also when it switches the partner off
  static Properties LatestSignals();          // the latest answer
  static std::string LatestPlacement();       // "rv", "interstitial"; empty for none

  // For the start-up. None at the end.
  static void Connect(std::unique_ptr<ILyrAmbit> platform);

 private:
  bool isInitialized_ = false;
};

// For a partner's library that answers with texts: "true", "42" and "1.5" become what they say.
struct LyrAmbitSdkUtils {
  using Texts = std::vector<std::pair<std::string, std::string>>;  // names and what belongs to them
  static Properties ConvertToTypedValues(const Texts& texts);      // in the same order
};

}  // namespace sdk
