#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "base/Record.h"
#include "sdk/analytics/Properties.h"

namespace sdk {

// When the partner is asked, and how long it may take. Two remote-tuning items have the same values; the second one is
// older.
struct LyrAmbitConfiguration {
  bool enabled = true;
  int delay = 150;  // milliseconds
  static const base::Record& Fields();
};
struct AmbitConfiguration : LyrAmbitConfiguration {
  static const base::Record& Fields();
};

// The partner's own library, for devices that have it.
class LyrAmbitPlatform {
 public:
  virtual ~LyrAmbitPlatform() = default;
  virtual void Initialize(const LyrAmbitConfiguration& configuration) = 0;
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
  static void Initialize(const LyrAmbitConfiguration& configuration);
  // `trigger` is what happens, such as "ad_load_request".
  static void RefreshSignal(const std::string& trigger, const std::string& adId, const std::string& placement);
  static Properties GetLatestSignals();  // of the partner; none unless it is in use

  // For testers.
  static bool IsSdkInitialized();
  static std::string SDKVersion();
  static LyrAmbitConfiguration LoadedAmbitConfig();  // the latest one, also when it switches the partner off
  static Properties LatestSignals();                 // the latest answer
  static std::string LatestPlacement();              // "rv", "interstitial"; empty for none

  // For the start-up. None at the end.
  static void Connect(std::unique_ptr<LyrAmbitPlatform> platform);
};

}  // namespace sdk
