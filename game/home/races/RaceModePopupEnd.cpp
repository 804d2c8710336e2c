#include "game/home/races/RaceModePopupEnd.h"

#include <algorithm>

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/home/races/RaceHost.h"
#include "game/levels/Prizes.h"
#include "game/parts/namesandphotos/PlayerProfileView.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* placement = "RaceOverDoubleReward";
constexpr double longestFlight = 3, secondsToSeePurse = 0.4;

void RaceModePopupEnd::OnCreated() {
  for (const Ref<Button>& button : {multiplyButton, continueButton}) {
    if (button && button->Object().IsActive()) buttons_.emplace_back(button->Object());
  }
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(
      this, [this](bool isLoaded) { SetInteractable(multiplyButton, isLoaded); });
}

// Drops pending callbacks, so that the popup can be used again.
void RaceModePopupEnd::OnDisabled() {
  showing_.Next();
  locked_ = false;
}

void RaceModePopupEnd::Show(RaceHost& of) {
  showing_.Next();
  owner_ = of;
  locked_ = false;
  const RaceRules& rules = RaceRules::Get();
  coinReward_ = Prizes::Grown(rules.coinReward);
  if (!placeParent.empty()) ShowPodium();
  SetText(consolation, LocalizationManager::GetString(Race::HasTimedOut() ? "RACE_TIME_UP" : "RACE_OVER_TEXT"));
  ShowCoins();
  SetActiveAll(buttons_, true);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  SetInteractable(multiplyButton, ads && ads->IsVideoReady());
  if (purse) purse->Place().Parent()->Object().SetActive(false);
  HapticController::Play(HapticPreset::Light);
  sdk::MorvikTevla::OnRewardedVideoButtonShown(placement);
}

void RaceModePopupEnd::ShowPodium() {
  CallAfter(this, RealSeconds(secondsToSeeWinner), showing_.Only([this] {
    if (winFX) winFX->Play();
    SagaMapSoundManager::Play(winSound);
  }));
  const Race& race = owner_->race;
  const auto rank = static_cast<std::size_t>(race.playerRank);
  const std::vector<int>& coins = RaceRules::Get().coinPerRank;
  game::Show(playerView, false);  // views of an earlier race
  for (const Ref<PlayerProfileView>& view : racersView) game::Show(view, false);
  SetText(placeText, "");
  SetText(title, LocalizationManager::GetString(rank == 1 ? "RACE_WON" : "RACE_PODIUM"));
  if (rank < 1 || rank > placeParent.size() || rank > coins.size()) return;
  coinReward_ = Prizes::Grown(coins[rank - 1]);
  SetText(placeText, LocalizationManager::GetString(Format("RACE_PLACE_{}", rank)));
  const auto stand = [this](PlayerProfileView& view, const PlayerProfile& profile, std::size_t place) {
    if (!placeParent[place - 1]) return;
    view.Place().SetParent(placeParent[place - 1]->Place(), Transform::Keep::Local);
    view.Get<Rect>()->SetPosition({});
    view.Object().SetActive(true);
    view.Show(profile);
  };
  if (playerView) stand(*playerView, owner_->realPlayerProfile, rank);
  const bool hasAll = racersView.size() >= race.racers.size();
  std::size_t next = 0;
  for (std::size_t place = 1; place <= placeParent.size(); ++place) {
    const auto racer = std::ranges::find(race.racers, static_cast<int>(place), &Race::Racer::rank);
    if (place == rank || racer == race.racers.end()) continue;
    const std::size_t view = hasAll ? static_cast<std::size_t>(racer - race.racers.begin()) : next++;
    if (view < racersView.size() && racersView[view]) stand(*racersView[view], racer->profile, place);
  }
}

void RaceModePopupEnd::ShowCoins() { SetText(coinText, std::to_string(coinReward_)); }

void RaceModePopupEnd::DoubleRewardClicked() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (locked_ || !ads || !ads->IsVideoReady()) return;
  locked_ = true;
  const auto answered = [this](bool watched) {
    locked_ = watched;
    if (!watched) return;
    coinReward_ *= 2;
    ShowCoins();
    if (moneyFX) moneyFX->Play();
    HapticController::Play(HapticPreset::Medium);
    Collect(true);
  };
  ads->ShowVideo(showing_.Only(answered), placement);
}

void RaceModePopupEnd::ContinueClicked() {
  if (!std::exchange(locked_, true)) Collect(false);
}

// Pays at once, whatever happens during the animation.
void RaceModePopupEnd::Collect(bool doubled) {
  if (!owner_) return;
  if (!owner_->TryClaimResultReward(coinReward_, doubled)) return Close();
  SetActiveAll(buttons_, false);
  const auto close = showing_.Only([this] { Close(); });
  CallAfter(this, RealSeconds(longestFlight), close);
  const bool flies = coinFly && coinText && purse && (alwaysFlies || !Config<KWZCasualUIConfig>().IsSagaMapMainMenu);
  if (!flies && !doubled) close();
  if (!flies) return;
  const auto landed = [this, close] { CallAfter(this, RealSeconds(secondsToSeePurse), close); };
  GameObject& counter = purse->Place().Parent()->Object();
  counter.SetActive(true);
  coinFly->Play(coinText, counter.FindBelow<Picture>(), coinReward_,
                {.onParticleHit = CountInto(purse, coinReward_), .onComplete = landed});
}

void RaceModePopupEnd::Close() {
  if (owner_) owner_->CloseEndPopup();
}

}  // namespace game
