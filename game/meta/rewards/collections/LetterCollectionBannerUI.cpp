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
  area_ = Get<Rect>();
  hiddenAnchoredPosition_ = area_->Position();
  Reset();
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) {
    if (phase == GamePhase::FAILURE) SlideTo(hiddenAnchoredPosition_.y);  // the HUD says there how far he came
  });
}
void LetterCollectionBannerUI::OnStart() {
  if (!Config<KWZLetterCollectionConfig>().LetterCollection) Object().SetActive(false);
}
void LetterCollectionBannerUI::OnDisabled() {
  moveTween_.Stop();
  steps_.Stop();
  area_->SetPosition(hiddenAnchoredPosition_);
  Reset();
}

void LetterCollectionBannerUI::Reset() {
  currency->SetAlpha(0);
  StopTweens(backgroundComplete);
  backgroundComplete->SetColor(backgroundComplete->Color().WithAlpha(0));
  closedChest->SetActive(true);
  openChest->SetActive(false);
}

void LetterCollectionBannerUI::SlideTo(float y) {
  moveTween_.Stop();
  moveTween_ = area_->MoveTo({hiddenAnchoredPosition_.x, y}, movementSpeed).Play(this);
}

void LetterCollectionBannerUI::ShowNotificationBanner(const std::string& letterWord, int progress) {
  constexpr float untilLetter = 0.75f, untilChest = 0.25f;
  if (letterWord.empty() || !IsAwake()) return;
  steps_.Stop();
  Reset();
  SlideTo(hiddenAnchoredPosition_.y - distance);
  const int letters = std::clamp(progress, 0, static_cast<int>(letterWord.size()));
  const bool isFull = letters == static_cast<int>(letterWord.size());
  if (isFull) PayCoins();
  wordBg->SetText(letterWord);
  word->SetText(letterWord);
  word->ShowLetters(std::max(letters - 1, 0));

  Sequence show;
  show.CallAt(untilLetter, [this, letters, isFull] {
    word->ShowLetters(letters);
    SagaMapSoundManager::Play(isFull ? SagaMapSoundEffectType::BigStar : SagaMapSoundEffectType::SmallStar);
  });
  if (isFull) {
    show.CallAt(untilLetter, [this] { FinishCollect(); });
    show.CallAt(untilLetter + untilChest, [this] {
      closedChest->SetActive(false);
      openChest->SetActive(true);
    });
  }
  show.CallAt(duration, [this] { SlideTo(hiddenAnchoredPosition_.y); });
  show.CallAt(duration + movementSpeed, [this] { Reset(); });
  steps_ = show.Play(this);
}

void LetterCollectionBannerUI::FinishCollect() {
  constexpr float untilCoins = 0.3f;
  currency->SetAlpha(1);
  backgroundComplete->ColorTo(backgroundComplete->Color().WithAlpha(1), 0.25f).Play(this);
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
  const Ref<CoinView> purse = destinationPosition ? destinationPosition->FindAbove<CoinView>() : nullptr;
  if (!coinFly || !purse) return;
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
    CallAfter(this, Seconds(walletHideDelay), [purse, phase] {
      if (purse && Phase() == phase) purse->Hide();
    });
  };
  coinFly->Play(openChest->Get<Rect>(), destinationPosition, reward, {.onParticleHit = show, .onComplete = end});
}

}  // namespace game
