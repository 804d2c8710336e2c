#pragma once
#include "sdk/analytics/Properties.h"

namespace sdk {

enum class LyrSetupMode { WithMediation, Standalone };

// Connects our advert network to the rest of the SDK. Sets the network up and, if the player allows that, reports to it
// which adverts were shown and how runs have ended. Main thread only.
struct LyrWrapper {
  using Parameters = Properties;  // texts, passed to the plug-in in this order
  // Does nothing if the network is already set up. In a mediation, the mediating network starts the plug-in.
  static void Setup(LyrSetupMode mode, bool consent, Parameters parameters = {});
  static void ChangeConsent(bool consent);  // call when the player has changed the consent
  static void Close();
};

}  // namespace sdk
