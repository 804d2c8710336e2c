#include "game/home/settings/ConsentScreen.h"

#include <utility>

#include "base/Log.h"
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/home/settings/PlayerConsent.h"

namespace game {

void ConsentScreen::OnCreated() {
  allowAll->Clicked.Add(this, [this] { Answer(true, true); });
  next->Clicked.Add(this, [this] { Answer(ads->IsOn(), analytics->IsOn()); });
  policy->Clicked.Add(this, [] { PlayerConsent::ShowPolicy(); });
  AppEvents::Frame.Add(this, [this] {
    if (answered_) Input::TakeBackPress();  // the screens below must not get the key
  });
}

void ConsentScreen::Open(std::function<void()> answered) {
  answered_ = std::move(answered);
  screen->SetActive(true);
}

void ConsentScreen::Answer(bool allowsAds, bool allowsAnalytics) {
  if (!answered_) return;
  LogInfo("Consent: personalized ads {}, usage data {}", allowsAds, allowsAnalytics);
  PlayerConsent::AllowAds(allowsAds);
  PlayerConsent::AllowAnalytics(allowsAnalytics);
  screen->SetActive(false);
  std::exchange(answered_, nullptr)();
}

}  // namespace game
