#pragma once
#include "sdk/facade/Vendors.h"

namespace game {

// The player's choices about personal data. Everything is allowed until the player switches it off in the popup
// "privacy", which the SDK opens for the game's privacy buttons.
class PlayerConsent : public sdk::ConsentProvider {
 public:
  static void AllowAds(bool allowed);
  static void AllowAnalytics(bool allowed);

  void Ask(std::function<void(sdk::Consent)> answered) override;
  sdk::Consent Current() const override;
  void ShowSettings(std::function<void()> closed) override;
};

}  // namespace game
