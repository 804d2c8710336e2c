#include "game/home/settings/PrivacyPopupView.h"

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "game/common/helpers/GamePause.h"
#include "game/home/settings/PlayerConsent.h"
#include "game/parts/sound/SagaMapSoundManager.h"

namespace game {

void PrivacyPopupView::OnInitialize() {
  ads->Changed.Add(this, [](bool on) {
    SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
    PlayerConsent::AllowAds(on);
  });
  analytics->Changed.Add(this, [](bool on) {
    SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
    PlayerConsent::AllowAnalytics(on);
  });
  policy->Clicked.Add(this, [] {
    SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
    PlayerConsent::ShowPolicy();
  });
  close->Clicked.Add(this, [this] { RequestClose(); });
}

void PrivacyPopupView::OnPrepare(const std::any&) {
  const sdk::Consent consent = PlayerConsent().Current();
  ads->SetOn(consent.ads);
  analytics->SetOn(consent.analytics);
  GamePause::Hold(GamePause::Reason::Privacy);
}

void PrivacyPopupView::OnRelease(PopupCompletion) { GamePause::Release(GamePause::Reason::Privacy); }
void PrivacyPopupView::OnDestroyed() { GamePause::Release(GamePause::Reason::Privacy); }  // may be destroyed while open

}  // namespace game
