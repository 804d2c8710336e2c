#include "game/meta/rewards/collections/LetterCollectionBannerUI.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/MetaConfigs.h"
#include "game/flow/FSMManager.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/Constants.h"
#include "game/meta/rewards/collections/LetterCollectionController.h"
#include "game/save/CurrencyManager.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/ui/hud/CoinView.h"
#include "game/ui/hud/CurrencyFlyFx.h"

namespace game {

namespace {
GamePhase Phase() {
  const Ref<FSMManager> phases = FSMManager::Instance();
  return phases ? phases->CurrentPhase : GamePhase::MAIN_MENU;
}
}  // namespace

void LetterCollectionBannerUI::OnCreated() {
  area = Get<Rect>();
  _hiddenAnchoredPosition = area->Position();
  Reset();
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) {
    if (phase == GamePhase::FAILURE) SlideTo(_hiddenAnchoredPosition.y);  // the HUD says there how far he came
  });
}
void LetterCollectionBannerUI::OnStart() {
  if (!Config<KWZLetterCollectionConfig>().LetterCollection) Object().SetActive(false);
}
void LetterCollectionBannerUI::OnDisabled() {
  _moveTween.Stop();
  steps.Stop();
  area->SetPosition(_hiddenAnchoredPosition);
  Reset();
}

void LetterCollectionBannerUI::Reset() {
  _currency->SetAlpha(0);
  StopTweens(_backgroundComplete);
  _backgroundComplete->SetColor(_backgroundComplete->Color().WithAlpha(0));
  _closedChest->SetActive(true);
  _openChest->SetActive(false);
}

void LetterCollectionBannerUI::SlideTo(float y) {
  _moveTween.Stop();
  _moveTween = area->MoveTo({_hiddenAnchoredPosition.x, y}, _movementSpeed).Play(this);
}

void LetterCollectionBannerUI::ShowNotificationBanner(const std::string& word, int progress) {
  constexpr float untilLetter = 0.75f, untilChest = 0.25f;
  if (word.empty() || !IsAwake()) return;
  steps.Stop();
  Reset();
  SlideTo(_hiddenAnchoredPosition.y - _distance);
  const int letters = std::clamp(progress, 0, static_cast<int>(word.size()));
  const bool isFull = letters == static_cast<int>(word.size());
  if (isFull) PayCoins();
  _wordBg->SetText(word);
  _word->SetText(word);
  _word->ShowLetters(std::max(letters - 1, 0));

  Sequence show;
  show.CallAt(untilLetter, [this, letters, isFull] {
    _word->ShowLetters(letters);
    SagaMapSoundManager::Play(isFull ? SagaMapSoundEffectType::BigStar : SagaMapSoundEffectType::SmallStar);
  });
  if (isFull) {
    show.CallAt(untilLetter, [this] { FinishCollect(); });
    show.CallAt(untilLetter + untilChest, [this] {
      _closedChest->SetActive(false);
      _openChest->SetActive(true);
    });
  }
  show.CallAt(_duration, [this] { SlideTo(_hiddenAnchoredPosition.y); });
  show.CallAt(_duration + _movementSpeed, [this] { Reset(); });
  steps = show.Play(this);
}

void LetterCollectionBannerUI::FinishCollect() {
  constexpr float untilCoins = 0.3f;
  _currency->SetAlpha(1);
  _backgroundComplete->ColorTo(_backgroundComplete->Color().WithAlpha(1), 0.25f).Play(this);
  CallAfter(this, Seconds(untilCoins), [this] { ShowCoins(); });
  if (const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance()) {
    analytics->SendCustomEvent(Constants::Tracking::LetterCollection::c_LETTER_COLLECTION_REWARD_ID);
  }
}

// They come with the win of the level, also when it ends before they have flown.
void LetterCollectionBannerUI::PayCoins() {
  if (!LetterCollectionController::TryDeferCoins(m_Quantity)) CurrencyManager::AddCurrency(m_Quantity);
}

// The purse shows them already.
void LetterCollectionBannerUI::ShowCoins() {
  const int reward = m_Quantity;
  const int before = CurrencyManager::GetCurrency() + LetterCollectionController::PendingCoins() - reward;
  const Ref<CoinView> purse = m_DestinationPosition ? m_DestinationPosition->FindAbove<CoinView>() : nullptr;
  if (!_coinFly || !purse) return;
  const bool wasAway = !purse->isVisible();
  const GamePhase phase = Phase();
  if (wasAway) purse->Show();
  purse->SetDisplayedText(before);
  const auto show = [purse, before, reward](int landed, int count) {
    if (purse && count > 0) purse->SetDisplayedText(before + reward * landed / count);
  };
  const auto end = [this, purse, wasAway, phase] {
    if (!purse) return;
    purse->SetDisplayedText(CurrencyManager::GetCurrency() + LetterCollectionController::PendingCoins());
    if (!wasAway) return;
    CallAfter(this, Seconds(_walletHideDelay), [purse, phase] {
      if (purse && Phase() == phase) purse->Hide();
    });
  };
  _coinFly->Play(_openChest->Get<Rect>(), m_DestinationPosition, reward, {.onParticleHit = show, .onComplete = end});
}

}  // namespace game
