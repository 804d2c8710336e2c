#include "game/run/ball/PlayerRunTracking.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/Prizes.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/DynamicDifficulty.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
namespace {
// True in reward levels, whose rings do not count. Only towers that Base::CreateLevel builds have them.
bool IsRewardLevel() {
  const Ref<Base> tower = Base::Instance();
  return tower && tower->isRewardLevel && Config<KWZRemoteConfig>().SagaMapLevelGroupIndex == -1;
}

Ref<GamePlatformView> RingAt(int index) {
  const Ref<Base> tower = Base::Instance();
  if (!tower || index < 0 || index >= static_cast<int>(tower->platforms.size())) return nullptr;
  const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(index)];
  return ring ? ring->Get<GamePlatformView>() : nullptr;
}

void AddRing(sdk::Properties& properties, const Ref<GamePlatformView>& ring, int index) {
  properties["PlatformType"] = ring ? NameOf(ring->platformType) : "-1";
  properties["PlatformIndex"] = Format("{}", index + 1);
  properties["ring_id"] = ring && !ring->ringId.empty() ? ring->ringId : "-1";
  properties["ring_index"] = Format("{}", ring ? ring->ringIndex : -1);
}

void AddLevelType(sdk::Properties& properties, const GameManager& game) {
  const auto& start = game.AttemptStartProperties();
  const sdk::Value* atStart = start ? start->Find("level_type") : nullptr;
  properties["level_type"] = atStart ? *atStart : sdk::Value(NameOf(LevelManager::CurrentType()));
}

void AddExoticLevel(sdk::Properties& properties, const GameManager& game) {
  if (const auto& start = game.AttemptStartProperties()) {
    if (const sdk::Value* number = start->Find("ExoticLevelNumber")) properties["ExoticLevelNumber"] = *number;
  } else if (!LevelManager::IsOnPath()) {
    const Ref<LevelManager> levels = LevelManager::Instance();
    properties["ExoticLevelNumber"] = (levels ? levels->exoticLevelNumber : -1) + 1;
  }
}

void AddHelp(sdk::Properties& properties) {
  if (Config<KWZMissionConfig>().Mission) {
    const Ref<BoostersManager> boosters = BoostersManager::Instance();
    const std::string used = boosters ? boosters->GetPowerUpUsed() : "";
    properties["powerup_used"] = !used.empty();
    if (!used.empty()) properties["powerup_type"] = used;
  }
  const Ref<LifeSystemManager> lives = LifeSystemManager::Instance();
  if (lives && lives->IsEnabled()) {
    properties["lives_used"] = Config<KWZLifeSystemConfig>().StartLives - lives->GetLives();
  }
}
}  // namespace

int PlayerRunTracking::CoinsEarned() const {
  return player_.FeverCoinsCollected() + player_.RewardCoinsCollected() + Prizes::Win();
}

bool PlayerRunTracking::IsOnFeverMode() const {
  return player_.scoreInRow() > player_.feverCount() * (Base::levelNumber());
}

void PlayerRunTracking::CheckFeverPlatformPassed() {
  if (!IsOnFeverMode() || IsRewardLevel()) return;
  ++currentFeverPlatformPassed;
  SingularMissionsManager::Report("FEVER_PLATFORMS", 1);
  ChallengeManager::ChallengePointsEarned(ChallengeType::CT_FEVER_PLATFORMS, currentFeverPlatformPassed, true);
}

void PlayerRunTracking::ResetFeverPlatformPassed() {
  currentFeverPlatformPassed = 0;
  ChallengeManager::ChallengePointsEarned(ChallengeType::CT_FEVER_PLATFORMS, 0, true);
}

void PlayerRunTracking::CheckPlatformBounceCount() {
  if (!hasPassedFirstPlatform || !Base::Instance() || IsRewardLevel()) return;
  ++currentPlatformBounceCount;
  maxPlatformBounceCount = std::max(maxPlatformBounceCount, currentPlatformBounceCount);
  if (currentPlatformBounceCount == 1) SingularMissionsManager::Report("PAINT_PLATFORMS", 1);
}

static void AddCountry(sdk::Properties& properties, float way) {
  const auto world = IWorldMap::IsReached() ? IWorldMap::Instance() : nullptr;
  const auto country = world ? world->CountryOfLevel() : std::nullopt;
  const float earned = country ? world->GetActualProgress(way == 0 ? 1 : way) : 0;
  properties["continentid"] = country ? country->continent : "";
  properties["map_name"] = country ? country->name : "";
  properties["paint_earned"] = earned;
  properties["map_size"] = 0;
  if (country) properties["map_size"] = Format("{:.2f}", earned / 100 + country->progress);
}

// Returns the position of a ring in percent of the tower.
static float WayAt(int index) {
  const int last = std::max(Base::PlatformCount() - 1, 1);
  return static_cast<float>(index) / static_cast<float>(last) * 100;
}
static int CompletionAt(int index) { return static_cast<int>(WayAt(index)); }

void PlayerRunTracking::NoteOpenLoss() {
  const Ref<GameManager> game = GameManager::Instance();
  if (suspended_ || !game || !game->HasActiveAttempt()) return;
  const int index = player_.currentPlatformId();
  const Ref<GamePlatformView> ring = RingAt(index);
  DynamicDifficulty::RecordOpenLoss(game->AttemptLevelNumber(), static_cast<float>(CompletionAt(index)) / 100,
                                    ring ? ring->ringIndex : -1);
}

void PlayerRunTracking::LevelFinishTracking(bool win) {
  const Ref<GameManager> game = GameManager::Instance();
  if (suspended_ || !game || !game->HasActiveAttempt()) return;

  const int index = player_.currentPlatformId();
  const int completion = win ? 100 : CompletionAt(index);
  const Ref<GamePlatformView> ring = RingAt(index);
  const Ref<Base> tower = Base::Instance();
  const std::string level = Format("{}", game->AttemptAnalyticsLevel());

  sdk::Properties properties;
  properties["Completion"] = Format("{}", completion);
  properties["PlatformsCount"] = Format("{}", Base::PlatformCount());
  properties["BoostCount"] = tower ? tower->boostCount : 0;
  properties["BoostUsed"] = boostUsed;
  AddRing(properties, ring, index);
  properties["coin_balance"] = CurrencyManager::GetCurrency();
  properties["SkinName"] = Preferences::GetText(PlayerPrefsKeys::VORTEL_SKIN_CURRENT, "ball");
  properties["StartingSkinId"] = BallDresser::StartingSkinId();
  AddLevelType(properties, *game);
  properties["reviveCount"] = reviveCount;
  if (game->AttemptTryCount > 0) {
    properties["try_count"] = game->AttemptTryCount;
    properties["first_try"] = game->AttemptTryCount == 1;
  }
  properties["fevercount"] = feverCount;
  properties["feverplatformcount"] = feverPlatformCount;
  properties["diorama_id"] = PlayerInfo::Instance().currentTowerLevel;
  properties["lucky_disc_result"] = player_.RewardCoinsCollected();
  AddCountry(properties, win ? 100 : WayAt(index));
  properties["coin_earned"] = CoinsEarned();
  properties["egps_rv_used"] = reviveCount;
  properties["level"] = level;
  AddExoticLevel(properties, *game);
  AddHelp(properties);
  if (const auto difficulty = DynamicDifficulty::AnalyticsValue()) properties["dd"] = *difficulty;

  if (!game->TryCompleteAnalyticsAttempt()) return;
  DynamicDifficulty::Record(game->AttemptLevelNumber(), win, static_cast<float>(completion) / 100,
                            ring ? ring->ringIndex : -1);
  LogInfo("Level {} ({}): {}, {} points", level, base::NameOf(LevelManager::CurrentType()), win ? "won" : "lost",
          PlayerScoreSystem::Total());
  sdk::MorvikTevla::OnGameFinished(win, static_cast<float>(PlayerScoreSystem::Total()), level, properties);
}

}  // namespace game
