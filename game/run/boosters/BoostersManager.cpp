#include "game/run/boosters/BoostersManager.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "engine/scene/Transform.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/mc.h"
#include "game/run/boosters/BoosterMobView.h"
#include "game/run/boosters/MegaFeverBoostManager.h"
#include "game/run/boosters/MidasHandBoostManager.h"
#include "game/run/boosters/ShieldBoostManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionsDatas.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/MainCamera.h"
#include "game/save/SaveData.h"
#include "game/save/sections/WalletData.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using BoosterType = BoostersManager::BoosterType;
using Names = Constants::Tracking::MissionsTab;
constexpr const char *popupId = GamePopupRequests::Boosters,
                     *BOOSTER_LAST_SELECTED_TYPE_KEY = "BOOSTER_LAST_SELECTED_TYPE",
                     *BOOSTER_RV_COUNT = PlayerPrefsKeys::BOOSTER_VIDEOS;
constexpr float heightThatDeclines = 15;
constexpr const char* inRunKey = "BOOSTER_IN_RUN";  // the booster of a run that has not ended yet

namespace {
struct Booster {
  BoosterType type;
  MissionRewardType reward;
  const char *picture, *color, *effect;
  int (WalletData::*quantity)() const;
  void (WalletData::*setQuantity)(int);
};
constexpr Booster boosters[] = {
    {BoosterType::Shield, MissionRewardType::Shield, "icons/shield!", "2FB8F0", "BOOSTER_SHIELD_DOES",
     &WalletData::ShieldBoosters, &WalletData::SetShieldBoosters},
    {BoosterType::MidasHand, MissionRewardType::MidasHand, "icons/raised-hand!", "9A6BFF", "BOOSTER_MIDASHAND_DOES",
     &WalletData::MidasHandBoosters, &WalletData::SetMidasHandBoosters},
    {BoosterType::Fever, MissionRewardType::Fever, "icons/fire!", "FF6B5E", "BOOSTER_FEVER_DOES",
     &WalletData::FeverBoosters, &WalletData::SetFeverBoosters},
};
const Booster* Known(BoosterType type) {
  const auto* const found = std::ranges::find(boosters, type, &Booster::type);
  return found == std::end(boosters) ? nullptr : found;
}
}  // namespace

ENUM_NAMES(BoosterType, None, Shield, Fever, MidasHand)

BoosterType BoostersManager::BoosterFor(MissionRewardType reward) {
  const auto* const found = std::ranges::find(boosters, reward, &Booster::reward);
  return found == std::end(boosters) ? BoosterType::None : found->type;
}
const char* BoostersManager::PictureOf(BoosterType type) { return Known(type)->picture; }
Color BoostersManager::ColorOf(BoosterType type) { return Color::Hex(Known(type)->color); }
std::string BoostersManager::WhatItDoes(BoosterType type) {
  return LocalizationManager::GetString(Known(type)->effect);
}

void BoostersManager::OnStart() {
  KnownFromStart::OnStart();
  FSMManager::onGamePhaseChanged.Add(this, &BoostersManager::OnPhaseChanged);
  FSMManager::RunOver.Add(this, [] { Preferences::Delete(inRunKey); });
  CloseBoosterMobView();
  // The phone has ended the game during the run for which the booster was taken.
  const auto unspent = static_cast<BoosterType>(Preferences::GetInt(inRunKey));
  Preferences::Delete(inRunKey);
  if (Known(unspent)) AddBoosterQuantity(unspent, 1);
}

void BoostersManager::PrepareForNewLevel() {
  CloseBoosterMobView();
  powerUpUsed_.clear();
  lastUsed_ = BoosterType::None;
}

// ---- the stock ----

int BoostersManager::GetBoosterQuantity(BoosterType type) const {
  const Booster* const booster = Known(type);
  return booster ? (SaveData::Wallet().*booster->quantity)() : 0;
}

void BoostersManager::SetQuantity(BoosterType type, std::int64_t quantity) {
  const Booster* const booster = Known(type);
  if (!booster) return;
  // Keeps a stock that is already larger.
  const int most = std::max(Config<KWZMissionConfig>().BoosterMaxQuantity, GetBoosterQuantity(type));
  (SaveData::Wallet().*booster->setQuantity)(static_cast<int>(std::clamp<std::int64_t>(quantity, 0, most)));
  UncompleteMissions();  // before subscribers are called
  BoostersQuantityChanged.Raise();
}
void BoostersManager::AddBoosterQuantity(BoosterType type, int quantity) {
  SetQuantity(type, std::int64_t{GetBoosterQuantity(type)} + quantity);
}
void BoostersManager::MultiplyBoosterQuantity(BoosterType type, int factor) {
  SetQuantity(type, std::int64_t{GetBoosterQuantity(type)} * factor);
}
void BoostersManager::RemoveBoosterQuantity(BoosterType type, int quantity) {
  lastUsed_ = type;
  SetQuantity(type, std::int64_t{GetBoosterQuantity(type)} - quantity);
}

// Lets the player win a booster again after the last one is used.
void BoostersManager::UncompleteMissions() {
  const KWZMissionConfig& config = Config<KWZMissionConfig>();
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  if (!config.Mission || !config.UncompleteMissionsOnNoMoreBooster || !missions || !missions->missionsDatas) return;
  for (const Booster& booster : boosters) {
    if (HasBooster(booster.type)) continue;
    missions->missionsDatas->UncompleteAllMissionsWithRewardType(booster.reward);
    if (booster.type == lastUsed_) Preferences::Set(PlayerPrefsKeys::MISSION_FORCE_NEW_MISSION_FEEDBACK, 1);
  }
}

// ---- the choice ----

void BoostersManager::OnPhaseChanged(GamePhase previous, GamePhase phase) {
  if (phase != GamePhase::GAME) return CloseBoosterMobView();
  const KWZMissionConfig& config = Config<KWZMissionConfig>();
  const bool hasAny = std::ranges::any_of(AllTypes, [this](BoosterType type) { return HasBooster(type); });
  if (!config.Mission || LevelManager::CurrentType() == LevelType::MISSION) return;
  const bool isRevived = previous == GamePhase::FAILURE;
  if (!isRevived && (hasAny || config.CanRVBuyBoosters || offersEmptyOnes)) ShowChoice();
}

void BoostersManager::ShowChoice() {
  const auto opened = [this](BoosterMobView& choice) {
    boosterPopupOpen = true;
    const bool skippable = Config<KWZMissionConfig>().SkippableBoosterPopup;
    if (!skippable) BlockInputs(true);
    choice.Show(skippable);
    // Hides the progress of the small mission, which has the same place on the screen.
    if (const auto mission = SingularMissionProgressView::Instance()) mission->Hide(true);
  };
  const auto closed = [this](PopupCompletion) { ChoiceClosed(); };
  if (ScenePopupBindings::Show<BoosterMobView>(*this, popupId, opened, closed) || !boostersMobView) return;
  boostersMobView->Object().SetActive(true);
  opened(*boostersMobView);
}

// Closes the choice if the player just plays on, without a tap.
void BoostersManager::OnFrame() {
  if (!boosterPopupOpen) return;
  const Ref<MainCamera> view = MainCamera::Instance();  // the player turns the camera, not the tower
  const Ref<mc> ball = mc::Instance();
  const float turned = view ? view->Place().Rotation().ToEuler().y : 0;
  const float margin = closeBoosterPopupOnMovementMargin;
  const bool hasTurned = turned > margin && turned < 360 - margin;
  if (hasTurned || !ball || ball->Place().Position().y <= heightThatDeclines) CloseBoosterMobView();
}

void BoostersManager::CloseBoosterMobView() {
  ChoiceClosed();
  if (!ScenePopupBindings::Hide(*this, popupId) && boostersMobView) boostersMobView->Object().SetActive(false);
}
void BoostersManager::ChoiceClosed() {
  if (std::exchange(boosterPopupOpen, false)) BlockInputs(false);
}

void BoostersManager::BlockInputs(bool state) {
  if (const Ref<mc> ball = mc::Instance()) ball->isActive = !state;
}

void BoostersManager::SelectBooster(BoosterType type) {
  if (!Known(type)) return;
  Preferences::Set(BOOSTER_LAST_SELECTED_TYPE_KEY, static_cast<int>(type));
  if (HasBooster(type)) return DoBooster(type, [this] { CloseBoosterMobView(); });
  if (Config<KWZMissionConfig>().CanRVBuyBoosters) return FillForVideo(type);
  BoosterButtonClicked.Raise(type);
}

void BoostersManager::SelectBooster(int number) { SelectBooster(static_cast<BoosterType>(number)); }

// Gives the booster after the video, even if the choice has closed in the meantime.
void BoostersManager::FillForVideo(BoosterType type) {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads || !ads->IsVideoReady()) return;
  const auto watched = [self = Ref<BoostersManager>(this), type](bool success) {
    if (!self) return;
    // The player may have tapped another booster during the video.
    Preferences::Set(BOOSTER_LAST_SELECTED_TYPE_KEY, static_cast<int>(type));
    self->OnRVWatched(success);
  };
  ads->ShowVideo(watched, BOOSTER_REWARDED_TYPE);
}

int BoostersManager::GetRvCount() { return Preferences::GetInt(BOOSTER_RV_COUNT); }
void BoostersManager::SetRvCount() { Preferences::Set(BOOSTER_RV_COUNT, GetRvCount() + 1); }

void BoostersManager::OnRVWatched(bool successful) {
  const auto type = static_cast<BoosterType>(Preferences::GetInt(BOOSTER_LAST_SELECTED_TYPE_KEY));
  if (!successful || !Known(type)) return;
  AddBoosterQuantity(type, Config<KWZMissionConfig>().RVBuyBoosterQuantity);
  SetRvCount();
  VortelAnalyticsManager::Track(Names::c_POWERUP_COLLECTED_ID, {{Names::c_POWERUP_TYPE_ID, base::NameOf(type)},
                                                                {Names::c_LEVEL_ID, Base::levelNumber()},
                                                                {Names::c_COUNT_ID, GetRvCount()},
                                                                {Names::c_RV_TYPE_ID, BOOSTER_REWARDED_TYPE}});
}

// ---- the effect of a booster ----

void BoostersManager::NotePaid(BoosterType type) {
  if (Preferences::GetInt(inRunKey) == static_cast<int>(type)) Preferences::Delete(inRunKey);
}

template <class Manager>
static bool Use() {
  const Ref<Manager> manager = Manager::Instance();
  if (manager) manager->UseBooster();
  return static_cast<bool>(manager);
}

void BoostersManager::DoBooster(BoosterType type, const std::function<void()>& onBoosterUsed) {
  if (!HasBooster(type)) return;
  const bool works = type == BoosterType::Shield  ? Use<ShieldBoostManager>()
                     : type == BoosterType::Fever ? Use<MegaFeverBoostManager>()
                                                  : Use<MidasHandBoostManager>();
  if (!works) return;
  // Plays no sound for the shield, which has its own.
  if (type != BoosterType::Shield) SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  RemoveBoosterQuantity(type, 1);
  Preferences::Set(inRunKey, static_cast<int>(type));
  powerUpUsed_ = base::NameOf(type);
  VortelAnalyticsManager::Track(Names::c_POWERUP_USED_ID,
                                {{Names::c_LEVEL_ID, Base::levelNumber()}, {Names::c_POWERUP_TYPE_ID, powerUpUsed_}});
  if (onBoosterUsed) onBoosterUsed();
}

}  // namespace game
