#include "game/home/leagues/LeagueRewardPanel.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/leagues/League.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/mapchests/TrophyChest.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/ballskins/SkinRewardButtonsTypeSwitch.h"
#include "game/save/CurrencyManager.h"

namespace game {

void LeagueRewardPanel::OnCreated() {
  claimButton->Clicked.Add(this, &LeagueRewardPanel::Claim);
  closeArea->Clicked.Add(this, &LeagueRewardPanel::CloseRewardPanel);
}

void LeagueRewardPanel::UpdateLeaguesRewardPanel(const League& completed, bool coinsOnly) {
  Object().SetActive(true);
  StopRoutines();
  StopTweens(this);
  isOpening_ = false;
  lastUnlockedSkin_ = nullptr;
  onlyCoins_ = coinsOnly;
  reward_ = completed.chestRewardData;
  league->SetUpView(completed);
  if (title) title->SetText(LocalizationManager::GetString("LEAGUE_DONE"));
  DressChest(completed);
  ball->SetActive(false);
  for (Component* later :
       std::initializer_list<Component*>{prize.Get(), coinPanel.Get(), closeArea.Get(), nextEquipButtons.Get()}) {
    later->Object().SetActive(false);
  }
  coinPanel->Place().SetScale(1);  // it may have been closed while pulsing
  claimButton->Object().SetActive(true);
}

void LeagueRewardPanel::DressChest(const League& completed) {
  const ChestRewardData& own = completed.chestRewardData;
  chest->Close("sprites/large/" + (own.chest3d.empty() ? completed.chest : own.chest3d));
  if (bgRenderer) {
    bgRenderer->SetTint(own.bgColor.empty() ? Color::White : Color::Hex(own.bgColor));
  }
  if (!chest->coinsParticles) return;
  chest->coinsParticles->colors.clear();
  if (own.fxTrailsColor.empty()) return;
  const Color face = Color::Hex(own.fxTrailsColor);
  const Color back = own.fxTrailsOverColor.empty() ? face : Color::Hex(own.fxTrailsOverColor);
  chest->coinsParticles->colors = {{face, back}};
}

void LeagueRewardPanel::Claim() {
  if (std::exchange(isOpening_, true)) return;
  claimButton->Object().SetActive(false);
  HapticController::Play(HapticPreset::Medium, HapticPreset::Light);
  SkinData* skin = onlyCoins_ ? nullptr : SkinManager::GetRandomLockedSkinDataByType(reward_.rewardSkinType);
  if (!skin && !onlyCoins_ && otherSkinType) skin = SkinManager::GetRandomLockedSkinDataByType(*otherSkinType);
  if (skin) {
    skin->Unlock();
    LeaguesManager::TakeChest();
  }
  StartRoutine(Open(skin));
}

Routine LeagueRewardPanel::Open(SkinData* skin) {
  co_await RealSeconds(chest->LaunchClaimBehaviour() + 0.1);
  prize->Object().SetActive(true);
  prize->Place().SetScale(0);
  if (skin) {
    co_await UnlockSkin(*skin);
  } else {
    co_await OnClaimCoins();
  }
}

Routine LeagueRewardPanel::UnlockSkin(SkinData& skin) {
  co_await RealSeconds(secondsToBall);
  if (showBall) showBall(skin);
  ball->SetActive(true);
  prize->Place().ScaleTo(1, 0.75f).Ease(Ease::OutBounce).InRealTime().Play(this);
  co_await RealSeconds(0.75);
  if (title) title->SetText(LocalizationManager::Capitals(LocalizationManager::GetString("NEW_SKIN")));
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  HapticController::Play(HapticPreset::Heavy);
  lastUnlockedSkin_ = &skin;
  nextEquipButtons->ConfigureChestReward(true, [this] { CloseRewardPanel(); }, [this] { EquipSkin(); });
  nextEquipButtons->Object().SetActive(true);
}

void LeagueRewardPanel::EquipSkin() {
  const Ref<SkinManager> skins = SkinManager::Instance();
  if (skins && skins->EquipRewardSkin(lastUnlockedSkin_)) CloseRewardPanel();
}

// Counts up the coins, and pays them when the number is readable.
Routine LeagueRewardPanel::OnClaimCoins() {
  coinPanel->Object().SetActive(true);
  prize->Place().ScaleTo(1, 0.4f).Ease(Ease::OutBack).InRealTime().Play(this);
  const auto show = [this](double coins) { coinPanel->SetText(Format("+{}", RoundToInt(coins))); };
  Change(0, reward_.rewardAmount, secondsToCoins, show).InRealTime().Play(this);
  co_await RealSeconds(secondsToCoins);
  CurrencyManager::AddCurrency(reward_.rewardAmount);
  LeaguesManager::TakeChest();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::CoinCollect);
  coinPanel->Place().ScaleTo(0.15f, 0.25f).Relative().Punch().InRealTime().Play(this);
  closeArea->Object().SetActive(true);
  co_await RealSeconds(3.5);
  CloseRewardPanel();
}

void LeagueRewardPanel::CloseRewardPanel() {
  StopRoutines();
  lastUnlockedSkin_ = nullptr;
  if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) return leagues->ToggleRankUpPanel(true);
  Object().SetActive(false);
}

}  // namespace game
