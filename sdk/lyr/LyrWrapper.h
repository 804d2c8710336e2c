#pragma once
#include "sdk/analytics/Properties.h"

namespace sdk {

enum class LyrSetupMode { WithMediation, Standalone };

// Joins our advert network to the rest of the SDK: sets it up, and tells it what happens to adverts and games when the
// player allows it. Main thread only.
struct LyrWrapper {
  using Parameters = Properties;  // texts, which the plug-in hears in this order
  // Only the first call counts. Within another network's mediation it is that one which starts the plug-in.
  static void Setup(LyrSetupMode mode, bool consent, Parameters parameters = {});
  static void ChangeConsent(bool consent);  // the player has changed his mind
  static void Close();
};

}  // namespace sdk
