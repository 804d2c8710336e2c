#include "game/home/mapchests/TrophyChestPanel.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/mapchests/TrophyChest.h"
#include "game/home/mapchests/TrophyRoadCoinPanel.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

static void Grow(Component& part, float delay = 0) {
  part.Object().SetActive(true);
  SpringUp(part.Place(), 0.35f).Delay(delay).InRealTime().Play(part);
}
static void Shrink(Component& part) {
  StopTweens(part.Place());
  part.Place().ScaleTo(0, 0.15f).Ease(Ease::InQuad).InRealTime().Play(part);
}

void TrophyChestPanel::OnCreated() {
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    const bool waits = noThanks->Object().IsActive() && !claimWithVideo->Object().IsActive();
    if (!isLoaded || !waits) return;
    claimShownAt_ = engine::Clock::ForegroundTime();
    Grow(*claimWithVideo);
  });
  engine::Interface::BeforePress.Add(this, &TrophyChestPanel::JudgeTap);
}
void TrophyChestPanel::JudgeTap() {
  const engine::Fingers::Finger* const finger = engine::Input::OnUi();
  if (finger && finger->wasPressed) isTapHasty_ = taps_.IsHasty(finger->position);
}
bool TrophyChestPanel::IsRefusalMeant() const {
  constexpr double toReact = 0.75;
  const bool isClaimSeen = engine::Clock::ForegroundTime() > claimShownAt_ + toReact;
  return claimWithVideo->Object().IsActive() && isClaimSeen && !isTapHasty_;
}
void TrophyChestPanel::Later(double seconds, std::function<void()> action) {
  CallAfter(this, RealSeconds(seconds), std::move(action));
}
void TrophyChestPanel::OnDisabled() {
  StopTweens(this);
  if (coinFly) coinFly->StopAll();
}

// ---- the offer ----

void TrophyChestPanel::ShowOffer(const Offer& offer) {
  taps_.Begin({.reaction = 0});  // HastyTaps::Appear is not called, so that a series stays hasty however long it is
  isTapHasty_ = false;
  claimShownAt_ = engine::Clock::ForegroundTime();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  for (const Ref<GameObject>& part : {ballTitle, purse}) part->SetActive(false);
  ball->Object().SetActive(false);
  coinGain->Object().SetActive(false);
  for (const Ref<Button>& button : {claim, claimWithVideo, noThanks}) button->Object().SetActive(false);
  nextEquipButtons->Object().SetActive(false);
  chest->Close(offer.hasSkin || offer.isEvent ? "sprites/large/chest-epic" : "sprites/large/chest");
  game::Show(videoSign, !offer.isFree);
  promise->SetText(offer.hasSkin ? LocalizationManager::GetString("CHEST_SKIN")
                                 : Format("{} +{}", LocalizationManager::GetString("CHEST_COINS"), offer.coins));
  title->SetText(LocalizationManager::GetString(offer.isEvent ? "HUNT_PRIZE" : "CHEST_FOUND"));
  promise->Object().SetActive(false);
  Grow(*title, 0.1f);
  if (!offer.isEvent) Grow(*promise, 0.2f);
  if (offer.isFree) return Grow(*claim, 0.4f);
  if (offer.canWatch) Grow(*claimWithVideo, 0.4f);
  Grow(*noThanks, offer.canWatch ? 1.4f : 0.4f);
}

void TrophyChestPanel::HideOffer() {
  for (const Ref<Button>& button : {claim, claimWithVideo, noThanks}) button->Object().SetActive(false);
}

// ---- reward ----

float TrophyChestPanel::OpenChest() {
  HideOffer();
  game::Show(videoSign, false);
  Shrink(*title);
  Shrink(*promise);
  return chest->LaunchClaimBehaviour();
}

void TrophyChestPanel::ShowSkin(const SkinData& skin, int coins) {
  const float open = OpenChest();
  Later(open + secondsToBall, [this, &skin] { ShowBall(skin); });
  if (coins > 0) Later(open + secondsToCoinsWithBall, [this, coins] { ShowGain(coins); });
  const float toNext = coins > 0 ? std::max(secondsToCoinsWithBall, secondsToNext) : secondsToNext;
  Later(open + toNext, [this] { EndChestAnimation(EGiftType::SKIN); });
}

void TrophyChestPanel::EndChestAnimation(EGiftType gift) {
  HapticController::Play(HapticPreset::Heavy);
  const auto answer = [](void (TrophiesRoadManager::*action)()) {
    return [action] {
      if (const Ref<TrophiesRoadManager> road = Expected<TrophiesRoadManager>()) (road.Get()->*action)();
    };
  };
  const Ref<TrophiesRoadManager> road = TrophiesRoadManager::Instance();
  const bool canEquip = gift == EGiftType::SKIN && road && road->HasNewSkin();
  nextEquipButtons->ConfigureChestReward(canEquip, answer(&TrophiesRoadManager::CloseTrophyRoadPanel),
                                         answer(&TrophiesRoadManager::EquipSkin));
  if (const auto popup = FindAbove<BoundPopupView>()) popup->backButton = nextEquipButtons->ClaimButton();
  Grow(*nextEquipButtons);
}

void TrophyChestPanel::ShowBall(const SkinData& skin) {
  showBall(skin);
  Transform& place = ball->Place();
  StopTweens(ball);
  constexpr float depth = 330;  // how far the chest is below the ball
  ball->Object().SetActive(true);
  place.SetScale(0.2f);
  place.SetLocalPosition({0, -depth, 0});
  Sequence rise;
  rise.Then(place.MoveTo({0, 40, 0}, 0.38f).Ease(Ease::OutCubic));
  rise.With(place.ScaleTo(1, 0.5f).Ease(Ease::OutBack));
  rise.Then(place.MoveTo({0, 0, 0}, 0.3f).Ease(Ease::InOutSine));
  rise.Then(place.MoveTo({0, 18, 0}, 1.2f).Ease(Ease::InOutSine).BackAndForth(Tween::Forever));
  rise.InRealTime().Play(ball);
  place.SetLocalRotation(Rotation::Euler(0, 0, -5));
  place.TurnTo(Rotation::Euler(0, 0, 5), 1.6f)
      .Ease(Ease::InOutSine)
      .BackAndForth(Tween::Forever)
      .InRealTime()
      .Play(ball);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  Grow(*ballTitle->Get<Rect>(), 0.3f);
}

void TrophyChestPanel::ShowCoins(int gain, std::function<void()> seen) {
  const float toCoins = OpenChest() + secondsToCoins;
  Later(toCoins, [this, gain] { ShowGain(gain); });
  if (seen) return Later(toCoins + secondsToRead, std::move(seen));
  Later(toCoins, [this] { EndChestAnimation(EGiftType::SOFTCURRENCY); });
}

void TrophyChestPanel::ShowGain(int gain) {
  coinGain->SetText(Format("+{0}", gain));
  Grow(*coinGain);
  purse->SetActive(true);
  coinCount->SetGainCountTxt(gain, true);
  coinFly->Play(chest, purseIcon, gain);
}

}  // namespace game
