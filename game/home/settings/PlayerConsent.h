#pragma once
#include <string>

#include "sdk/facade/Vendors.h"

namespace game {

// The player's choices about personal data. Where the law asks for consent, or if the country is unknown, nothing is
// allowed until the player has answered the ConsentScreen of the first start. Elsewhere everything is allowed. The
// player can change both choices in the popup "privacy", which the SDK opens for the game's privacy buttons.
class PlayerConsent : public sdk::ConsentProvider {
 public:
  static void AllowAds(bool allowed);
  static void AllowAnalytics(bool allowed);  // false also deletes the events that have not been sent yet
  static void ShowPolicy();                  // opens the privacy policy

  void Ask(std::function<void(sdk::Consent)> answered) override;
  sdk::Consent Current() const override;
  void ShowSettings(std::function<void()> closed) override;

  struct Debug {
    inline static std::string country;  // for driven runs: replaces the country of the phone's language settings
  };
};

}  // namespace game
