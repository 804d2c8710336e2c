#include "game/common/config/Limits.h"

#include <algorithm>

#include "base/Log.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/config/TowerConfigs.h"

namespace game {

template <class Number>
static void Keep(const char* name, Number& value, Number least, Number most) {
  if (value >= least && value <= most) return;
  const Number wanted = value;
  value = value > most ? most : least;  // also replaces NaN
  base::LogWarning("[RemoteConfigsLoader] {} must be {} to {}, not {}. Using {}.", name, least, most, wanted, value);
}

void Limits::Apply(BonusEndContinue& config) { Keep("BonusEndContinue.CloseType", config.CloseType, 0, 1); }

void Limits::Apply(CoinsCollecting& config) {
  Keep("CoinsCollecting.LayersInPlatform", config.LayersInPlatform, 1, 20);
  Keep("CoinsCollecting.Value", config.Value, 0, 1000);  // not negative, since the player would lose coins
}

void Limits::Apply(ImprovedGraphicsConfig& config) {
  Keep("ImprovedGraphicsConfig.BgParticleRate", config.BgParticleRate, 0.0f, 100.0f);
}

void Limits::Apply(KWGameplayTweaksConfig& config) {
  // The sign has no meaning: gravity always points down.
  if (config.Gravity < 0) config.Gravity = -std::max(config.Gravity, -1000000);
  Keep("KWGameplayTweaksConfig.Gravity", config.Gravity, 30, 1000);
  // A bounce of 0.1 s; the ball could not reach a gap with a shorter bounce.
  const float leastBounce = static_cast<float>(config.Gravity) / 20;
  // A bounce of 4 s; a longer bounce would bore the player.
  const float mostBounce = 2 * static_cast<float>(config.Gravity);
  Keep("KWGameplayTweaksConfig.mcUpVelocity", config.mcUpVelocity, leastBounce, mostBounce);
  Keep("KWGameplayTweaksConfig.startDrag", config.startDrag, 0.0f, 10.0f);  // from 50 on, the ball hangs in the air
  Keep("KWGameplayTweaksConfig.finalDrag", config.finalDrag, 0.0f, 10.0f);
}

void Limits::Apply(KWZLeagueConfig& config) {
  Keep("KWZLeagueConfig.MaxNameCharacters", config.MaxNameCharacters, 3, 1000);
}

// The screen has room for eight hearts.
void Limits::Apply(KWZLifeSystemConfig& config) { Keep("KWZLifeSystemConfig.StartLives", config.StartLives, 1, 8); }

void Limits::Apply(KWZMissionConfig& config) {
  // 5 is the largest prize of a mission.
  Keep("KWZMissionConfig.BoosterMaxQuantity", config.BoosterMaxQuantity, 5, 1'000'000);
  Keep("KWZMissionConfig.RVBuyBoosterQuantity", config.RVBuyBoosterQuantity, 1, 1'000'000);
  Keep("KWZMissionConfig.CollectibleObjectiveCount", config.CollectibleObjectiveCount, 1, 100);
  // The player sees the prize in this time, and cannot continue in another way.
  Keep("KWZMissionConfig.AutoContinueWinScreenDuration", config.AutoContinueWinScreenDuration, 1.0f, 30.0f);
}

void Limits::Apply(KWZNewLevelsConfig& config) {
  Keep("KWZNewLevelsConfig.platformOffset", config.platformOffset, 10, 75);
}

void Limits::Apply(LevelLength& config) { Keep("LevelLength.Factor", config.Factor, 0.1f, 10.0f); }

void Limits::Apply(MainCameraConfig& config) { Keep("MainCameraConfig.FOV", config.FOV, 10.0f, 150.0f); }

void Limits::Apply(PlatformSpawnConfig& config) {
  Keep("PlatformSpawnConfig.OffsetFactor", config.OffsetFactor, 0.8f, 5.0f);
}

void Limits::Apply(PlayerControlls& config) { Keep("PlayerControlls.sensitivty", config.sensitivty, 0.1f, 10.0f); }

void Limits::Apply(SagaMapScrollConfig& config) {
  Keep("SagaMapScrollConfig.touchSensitivity", config.touchSensitivity, 0.01f, 10.0f);
}

// A thicker trunk would hide the ball.
void Limits::Apply(TrunkStyle& config) { Keep("TrunkStyle.Scale", config.Scale, 0.0f, 1.4f); }

// A task with a minimum of 0 would be completed before the player reads it.
void Limits::Apply(SingularMissionsConfig& config) {
  const auto keep = [](const char* name, int& minimum) { Keep(name, minimum, 1, 1'000'000); };
  keep("SingularMissionsConfig.BounceCountOverrideMinimum", config.BounceCountOverrideMinimum);
  keep("SingularMissionsConfig.BreakPlatformsOverrideMinimum", config.BreakPlatformsOverrideMinimum);
  keep("SingularMissionsConfig.CompleteLevelsOverrideMinimum", config.CompleteLevelsOverrideMinimum);
  keep("SingularMissionsConfig.ScorePointsOverrideMinimum", config.ScorePointsOverrideMinimum);
  keep("SingularMissionsConfig.UseBoostersOverrideMinimum", config.UseBoostersOverrideMinimum);
}

// The type chooses the buttons with which the player continues after winning a ball.
void Limits::Apply(SkinRewardButtons& config) { Keep("SkinRewardButtons.Type", config.Type, 0, 2); }

// The button with which the player leaves a lost run must appear.
void Limits::Apply(VTL_ReviveUI& config) {
  Keep("VTL_ReviveUI.ANIM_NO_THANKS_DELAY_TIME", config.ANIM_NO_THANKS_DELAY_TIME, 0.0f, 10.0f);
  Keep("VTL_ReviveUI.ANIM_NO_THANKS_APPEAR_TIME", config.ANIM_NO_THANKS_APPEAR_TIME, 0.0f, 5.0f);
}

void Limits::Apply(VortelMasterConfig& config) {
  Keep("VortelMasterConfig.amountEnergyReward", config.amountEnergyReward, 1, 1'000'000);  // the reward for a video
}

// At the top rank, the player would have nobody to overtake.
void Limits::Apply(WorldLeaderboardConfig& config) {
  Keep("WorldLeaderboardConfig.StartingRank", config.StartingRank, 100, 1'000'000);
}

}  // namespace game
