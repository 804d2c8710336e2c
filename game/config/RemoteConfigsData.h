#pragma once
#include <memory>

namespace game {

// The records that the remote configuration can change. A new one gets a line here, and nothing else.
#define REMOTE_CONFIGS(RECORD)           \
  RECORD(KWZAutoQualitySettingsConfig)   \
  RECORD(KWZLifeSystemConfig)            \
  RECORD(KWGameplayTweaksConfig)         \
  RECORD(ImprovedGraphicsConfig)         \
  RECORD(GraphicSettingsConfig)          \
  RECORD(ColorSchemesConfig)             \
  RECORD(PlayerControlls)                \
  RECORD(BonusEndContinue)               \
  RECORD(TrunkStyle)                     \
  RECORD(CoinsCollecting)                \
  RECORD(VTL_BallConfigs)                \
  RECORD(VTL_BallRotationRotation)       \
  RECORD(VTL_BallAnimation)              \
  RECORD(VTL_BallVFX)                    \
  RECORD(BonusEndProgress)               \
  RECORD(SoundsList)                     \
  RECORD(HapticConfig)                   \
  RECORD(HapticsV1Config)                \
  RECORD(PlatformDestructConfig)         \
  RECORD(BonusEndRace)                   \
  RECORD(SoundConfig)                    \
  RECORD(BonusEndConfig)                 \
  RECORD(MainCameraConfig)               \
  RECORD(VTL_SimplerUIConfig_Extensions) \
  RECORD(VTL_LevelFinishFeelConfig)      \
  RECORD(VTL_ScoreStreak)                \
  RECORD(ComboTextRaritiesConfig)        \
  RECORD(GameBackgroundConfig)           \
  RECORD(SplashParticleConfig)           \
  RECORD(EndlessModeConfig)              \
  RECORD(EndPlatformBreakConfig)         \
  RECORD(NewSplatterVisualsConfig)       \
  RECORD(BallNewAnimationConfig)         \
  RECORD(BoostPowerUpNewModelConfig)     \
  RECORD(PlatformBounceConfig)           \
  RECORD(PlatformSpawnConfig)            \
  RECORD(StartPlatformDestroyableConfig) \
  RECORD(FeverBoosterArrowConfig)        \
  RECORD(FeverVFXConfig)                 \
  RECORD(FeverCameraShakeConfig)         \
  RECORD(KWZRemoteConfig)                \
  RECORD(KWZExoticLevelsRemoteConfig)    \
  RECORD(KWZThematicsLevelsConfig)       \
  RECORD(KWZNewLevelsConfig)             \
  RECORD(KWZHandMadeLevels20to30)        \
  RECORD(KWZHandMadeLevels31to40)        \
  RECORD(LevelLength)                    \
  RECORD(ZNT_LevelsTest)                 \
  RECORD(ClassicPoolsDifficultyConfig)   \
  RECORD(VTL_DataDrivenLevelsConfig)     \
  RECORD(VTL_DynamicDifficultyConfig)    \
  RECORD(GeneralConfig)                  \
  RECORD(KWZRaceModeRemoteConfig)        \
  RECORD(KWZLetterCollectionConfig)      \
  RECORD(KWZSagaMapZoningConfig)         \
  RECORD(KWZMissionConfig)               \
  RECORD(KWZAppRatingConfig)             \
  RECORD(KWZCasualUIConfig)              \
  RECORD(KWNewUIButtonsConfig)           \
  RECORD(KWZLeagueConfig)                \
  RECORD(VortelMasterConfig)             \
  RECORD(VortelWorldMapConfig)           \
  RECORD(VortelMasterADConfig)           \
  RECORD(VortelMasterASMRConfig)         \
  RECORD(VortelMasterAutoplayConfig)     \
  RECORD(VortelAfterISAdsConfig)         \
  RECORD(VTL_SeasonalSkinEvents)         \
  RECORD(NotificationsConfig)            \
  RECORD(VTL_ReviveUI)                   \
  RECORD(SagaMapReworkConfig)            \
  RECORD(SagaMapScrollConfig)            \
  RECORD(SkipSagaMapConfig)              \
  RECORD(VTL_SkipSagaMapOnFirstLevels)   \
  RECORD(ArcadeCrossPromoConfig)         \
  RECORD(LevelStartUIConfig)             \
  RECORD(FTUEvents)                      \
  RECORD(SkinRewardButtons)              \
  RECORD(AdsExtraConfig)                 \
  RECORD(VTL_BannerTriggerConfig)        \
  RECORD(VTL_CloudSaveConfig)            \
  RECORD(VTL_SceneTransitionConfig)      \
  RECORD(VTL_SkinConfig)                 \
  RECORD(VTL_InterstitialFallbackConfig) \
  RECORD(VTL_SurveyPopup)                \
  RECORD(VTL_PlayerProfileStats)         \
  RECORD(AfterLevelFinish)               \
  RECORD(SingularMissionsConfig)         \
  RECORD(VTL_SingularMissionExtensions)  \
  RECORD(WorldLeaderboardConfig)         \
  RECORD(CurrencyConfig)                 \
  RECORD(VTL_NewWinScreenConfig)         \
  RECORD(VTL_NumberAbbreviationConfig)   \
  RECORD(ReviveAmountsConfig)            \
  RECORD(RvRecoveryConfig)               \
  RECORD(KWZHighAngleCameraConfig)

// The records that only the game itself fills: class and name.
#define LOCAL_CONFIGS(RECORD)                                             \
  RECORD(WorldV3Config, WorldConfig)                                      \
  RECORD(WorldV3ContinentSegmentationConfig, ContinentSegmentationConfig) \
  RECORD(CountryMilestonesConfig, CountryMilestonesConfig)                \
  RECORD(PaintBucketInMainMenuConfig, PaintBucketInMainMenu)              \
  RECORD(GoldenShieldConfig, GoldenShield)                                \
  RECORD(EconomyConfig, EconomyConfig)

#define DECLARE_LOCAL_CONFIG(Type, name) struct Type;
#define DECLARE_REMOTE_CONFIG(Type) struct Type;
REMOTE_CONFIGS(DECLARE_REMOTE_CONFIG)
LOCAL_CONFIGS(DECLARE_LOCAL_CONFIG)
#undef DECLARE_REMOTE_CONFIG
#undef DECLARE_LOCAL_CONFIG

// Everything that tunes the game: one record of each class, none of them ever missing. Records never change; a new one
// takes the place of the old one, so read them at each use, with Config<PlayerControlls>().
struct RemoteConfigsData {
  RemoteConfigsData();  // with the defaults of all classes

  bool UseAbvary = true;
#define FIELD(Type, name) std::shared_ptr<const game::Type> name;
#define FIELD_NAMED_LIKE_ITS_TYPE(Type) FIELD(Type, Type)
  REMOTE_CONFIGS(FIELD_NAMED_LIKE_ITS_TYPE)
  LOCAL_CONFIGS(FIELD)
#undef FIELD_NAMED_LIKE_ITS_TYPE
#undef FIELD
};

}  // namespace game
