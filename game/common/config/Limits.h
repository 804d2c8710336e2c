#pragma once

namespace game {
struct BonusEndContinue;
struct CoinsCollecting;
struct ImprovedGraphicsConfig;
struct KWGameplayTweaksConfig;
struct KWZLeagueConfig;
struct KWZLifeSystemConfig;
struct KWZMissionConfig;
struct KWZNewLevelsConfig;
struct LevelLength;
struct MainCameraConfig;
struct PlatformSpawnConfig;
struct PlayerControlls;
struct SagaMapScrollConfig;
struct SingularMissionsConfig;
struct SkinRewardButtons;
struct TrunkStyle;
struct VTL_ReviveUI;
struct VortelMasterConfig;
struct WorldLeaderboardConfig;

// Limits configured values to the range in which the game can be played, and logs each change. The loader calls Apply
// once for each record. Most records accept any value.
class Limits {
 public:
  template <class T>
  static void Apply(T&) {}
  static void Apply(BonusEndContinue& config);
  static void Apply(CoinsCollecting& config);
  static void Apply(ImprovedGraphicsConfig& config);
  static void Apply(KWGameplayTweaksConfig& config);
  static void Apply(KWZLeagueConfig& config);
  static void Apply(KWZLifeSystemConfig& config);
  static void Apply(KWZMissionConfig& config);
  static void Apply(KWZNewLevelsConfig& config);
  static void Apply(LevelLength& config);
  static void Apply(MainCameraConfig& config);
  static void Apply(PlatformSpawnConfig& config);
  static void Apply(PlayerControlls& config);
  static void Apply(SagaMapScrollConfig& config);
  static void Apply(SingularMissionsConfig& config);
  static void Apply(SkinRewardButtons& config);
  static void Apply(TrunkStyle& config);
  static void Apply(VTL_ReviveUI& config);
  static void Apply(VortelMasterConfig& config);
  static void Apply(WorldLeaderboardConfig& config);
};

}  // namespace game
