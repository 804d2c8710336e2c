#include "game/run/lettersandwords/LetterCollectionBannerUI.h"

#include <algorithm>
#include <utility>

#include "base/Letters.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/hud/CoinView.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/save/CurrencyManager.h"

namespace game {

namespace {
GamePhase Phase() {
  const Ref<FSMManager> phases = FSMManager::Instance();
  return phases ? phases->CurrentPhase : GamePhase::MAIN_MENU;
}
int CountLetters(const std::string& word) { return static_cast<int>(base::SplitLetters(word).size()); }
}  // namespace

void LetterCollectionBannerUI::OnCreated() {
  area_ = Get<Rect>();
  hiddenAnchoredPosition_ = area_->Position();
  ResetState();
  FSMManager::onGamePhaseChanged.Add(this, [this](GamePhase, GamePhase phase) {
    // After a failure, the HUD shows the progress. Coins that have not flown yet are paid by a win, or not at all.
    if (phase != GamePhase::FAILURE && phase != GamePhase::MAIN_MENU) return;
    steps_.Stop();
    coins_.Stop();
    ReleasePurse();
    Close();
  });
}
void LetterCollectionBannerUI::OnStart() {
  if (!Config<KWZLetterCollectionConfig>().LetterCollection) Object().SetActive(false);
}
void LetterCollectionBannerUI::OnDisabled() {
  moveTween_.Stop();
  steps_.Stop();
  ReleasePurse();
  area_->SetPosition(hiddenAnchoredPosition_);
  ResetState();
}

void LetterCollectionBannerUI::ResetState() {
  currency->SetAlpha(0);
  StopTweens(backgroundComplete);
  backgroundComplete->SetColor(backgroundComplete->Color().WithAlpha(0));
  OpenChest(false);
}

void LetterCollectionBannerUI::OpenChest(bool isOpen) {
  if (closedChest) closedChest->SetActive(!isOpen);
  if (openChest) openChest->SetActive(isOpen);
}

void LetterCollectionBannerUI::Close() {
  SlideTo(hiddenAnchoredPosition_.y);
  currency->SetAlpha(0);
  StopTweens(backgroundComplete);
  backgroundComplete->ColorTo(backgroundComplete->Color().WithAlpha(0), 0.05f).Play(this);
}

void LetterCollectionBannerUI::SlideTo(float y) {
  moveTween_.Stop();
  moveTween_ = area_->MoveTo({hiddenAnchoredPosition_.x, y}, movementSpeed).Play(this);
}

void LetterCollectionBannerUI::ShowNotificationBanner(const std::string& letterWord, int progress) {
  constexpr float untilLetter = 0.75f, untilChest = 0.25f;
  if (letterWord.empty() || !IsAwake()) return;
  steps_.Stop();
  ResetState();
  SlideTo(hiddenAnchoredPosition_.y - distance);
  const int length = CountLetters(letterWord);
  const int letters = std::clamp(progress, 0, length);
  const bool isFull = letters == length;
  if (isFull && coinFly) PayCoins();
  wordBg->SetText(letterWord);
  word->SetText(letterWord);
  word->ShowLetters(std::max(letters - 1, 0));

  Sequence show;
  show.CallAt(untilLetter, [this, letterWord, letters] { DelayedAnimation(letterWord, letters); });
  if (isFull) show.CallAt(untilLetter + untilChest, [this] { OpenChest(true); });
  show.CallAt(duration, [this] { Close(); });
  show.CallAt(duration + movementSpeed, [this] { ResetState(); });
  steps_ = show.Play(this);
}

void LetterCollectionBannerUI::DelayedAnimation(const std::string& letterWord, int progress) {
  const bool isFull = progress >= CountLetters(letterWord);
  word->ShowLetters(progress);
  SagaMapSoundManager::Play(isFull ? SagaMapSoundEffectType::BigStar : SagaMapSoundEffectType::SmallStar);
  if (!isFull) return;
  FinishCollect();
  backgroundComplete->ColorTo(backgroundComplete->Color().WithAlpha(1), 0.25f).Play(this);
}

void LetterCollectionBannerUI::FinishCollect() {
  constexpr float untilCoins = 0.3f;
  currency->SetAlpha(1);
  coins_ = CallAfter(this, Seconds(untilCoins), [this] { ShowCoins(); });
  VortelAnalyticsManager::Track(Constants::Tracking::LetterCollection::c_LETTER_COLLECTION_REWARD_ID);
}

// The win of the level pays the coins, even if it comes before they have flown.
void LetterCollectionBannerUI::PayCoins() {
  if (!LetterCollectionController::TryDeferCoins(m_Quantity)) CurrencyManager::AddCurrency(m_Quantity);
  waitingPurse_ = FindWallet(destinationPosition);
  if (waitingPurse_) waitingPurse_->SetOnTheWay(m_Quantity);
}
void LetterCollectionBannerUI::ReleasePurse() {
  if (const Ref<CoinView> purse = std::exchange(waitingPurse_, nullptr)) purse->SetOnTheWay(0);
}

Ref<CoinView> LetterCollectionBannerUI::FindWallet(Ref<Component> destination) {
  const Ref<CoinView> around = destination ? destination->FindAbove<CoinView>() : nullptr;
  return around ? around : CoinView::Instance();
}
bool LetterCollectionBannerUI::IsVisible(const CoinView& wallet) {
  constexpr float seen = 0.01f;
  return wallet.Object().IsActiveInScene() && (!wallet.group || wallet.group->Alpha() > seen);
}

// Flies the coins even without a counter.
void LetterCollectionBannerUI::ShowCoins() {
  if (!coinFly || !IsAwake()) return;
  const int reward = m_Quantity;
  const Ref<CoinView> purse = FindWallet(destinationPosition);
  if (purse) FinishTweens(purse->Place());  // the coins need its final position
  const bool isLeaving = purse && purse->group && !purse->isVisible();
  const bool wasAway = purse && (isLeaving || !IsVisible(*purse));
  const GamePhase phase = Phase();
  if (wasAway) purse->Show();
  waitingPurse_ = purse;
  if (purse) purse->SetOnTheWay(reward);
  const Ref<LetterCollectionBannerUI> self = *this;  // the coins continue without the banner
  const auto show = [self, reward](int landed, int count) {
    if (self && self->waitingPurse_ && count > 0) self->waitingPurse_->SetOnTheWay(reward - reward * landed / count);
  };
  const auto end = [self, purse, wasAway, phase, delay = walletHideDelay] {
    if (self) self->ReleasePurse();
    if (!wasAway || !purse) return;
    CallAfter(purse, Seconds(delay), [purse, phase] {
      if (Phase() == phase) purse->Hide();
    });
  };
  const Ref<Rect> origin = openChest ? openChest->Get<Rect>() : area_;
  coinFly->Play(origin, destinationPosition, reward, {.onParticleHit = show, .onComplete = end});
}

}  // namespace game
