/*
 * Defines the set of configuration records once, as macro lists of pairs: a class and the name of
 * its member. Code that uses a list passes in a macro with two parameters, and the preprocessor
 * expands it for each pair. This header does so to declare the classes and the members; the source
 * file does so to create the defaults and to tie each class to its member. Config and SetConfig
 * then reach the members through Live(). As these steps share one list, adding or removing a pair
 * changes them together.
 */
#pragma once
#include <memory>

namespace game {

// The records that the tuning can change: the class of the record, and the name of its member in RemoteConfigsData. To
// add a record, add a line here.
#define REMOTE_CONFIGS(RECORD)                                           \
  RECORD(KWZAutoQualitySettingsConfig, KWZAutoQualitySettingsConfig)     \
  RECORD(KWZLifeSystemConfig, KWZLifeSystemConfig)                       \
  RECORD(KWGameplayTweaksConfig, KWGameplayTweaksConfig)                 \
  RECORD(ImprovedGraphicsConfig, ImprovedGraphicsConfig)                 \
  RECORD(GraphicSettingsConfig, GraphicSettingsConfig)                   \
  RECORD(ColorSchemesConfig, ColorSchemesConfig)                         \
  RECORD(PlayerControlls, PlayerControlls)                               \
  RECORD(BonusEndContinue, BonusEndContinue)                             \
  RECORD(TrunkStyle, TrunkStyle)                                         \
  RECORD(CoinsCollecting, CoinsCollecting)                               \
  RECORD(VTL_BallConfigs, VTL_BallConfigs)                               \
  RECORD(VTL_BallRotationRotation, VTL_BallRotationRotation)             \
  RECORD(VTL_BallAnimation, VTL_BallAnimation)                           \
  RECORD(VTL_BallVFX, VTL_BallVFX)                                       \
  RECORD(BonusEndProgress, BonusEndProgress)                             \
  RECORD(SoundsList, SoundsList)                                         \
  RECORD(HapticConfig, HapticConfig)                                     \
  RECORD(HapticsV1Config, HapticsV1Config)                               \
  RECORD(PlatformDestructConfig, PlatformDestructConfig)                 \
  RECORD(BonusEndRace, BonusEndRace)                                     \
  RECORD(SoundConfig, SoundConfig)                                       \
  RECORD(BonusEndConfig, BonusEndConfig)                                 \
  RECORD(MainCameraConfig, MainCameraConfig)                             \
  RECORD(VTL_SimplerUIConfig_Extensions, VTL_SimplerUIConfig_Extensions) \
  RECORD(VTL_LevelFinishFeelConfig, VTL_LevelFinishFeelConfig)           \
  RECORD(VTL_ScoreStreak, VTL_ScoreStreak)                               \
  RECORD(ComboTextRaritiesConfig, ComboTextRaritiesConfig)               \
  RECORD(GameBackgroundConfig, GameBackgroundConfig)                     \
  RECORD(SplashParticleConfig, SplashParticleConfig)                     \
  RECORD(EndlessModeConfig, EndlessModeConfig)                           \
  RECORD(EndPlatformBreakConfig, EndPlatformBreakConfig)                 \
  RECORD(NewSplatterVisualsConfig, NewSplatterVisualsConfig)             \
  RECORD(BallNewAnimationConfig, BallNewAnimationConfig)                 \
  RECORD(BoostPowerUpNewModelConfig, BoostPowerUpNewModelConfig)         \
  RECORD(PlatformBounceConfig, PlatformBounceConfig)                     \
  RECORD(PlatformSpawnConfig, PlatformSpawnConfig)                       \
  RECORD(StartPlatformDestroyableConfig, StartPlatformDestroyableConfig) \
  RECORD(FeverBoosterArrowConfig, FeverBoosterArrowConfig)               \
  RECORD(FeverVFXConfig, FeverVFXConfig)                                 \
  RECORD(FeverCameraShakeConfig, FeverCameraShakeConfig)                 \
  RECORD(KWZRemoteConfig, KWZRemoteConfig)                               \
  RECORD(KWZExoticLevelsRemoteConfig, KWZExoticLevelsRemoteConfig)       \
  RECORD(KWZThematicsLevelsConfig, KWZThematicsLevelsConfig)             \
  RECORD(KWZNewLevelsConfig, KWZNewLevelsConfig)                         \
  RECORD(KWZHandMadeLevels20to30, KWZHandMadeLevels20to30)               \
  RECORD(KWZHandMadeLevels31to40, KWZHandMadeLevels31to40)               \
  RECORD(LevelLength, LevelLength)                                       \
  RECORD(ZNT_LevelsTest, ZNT_LevelsTest)                                 \
  RECORD(ClassicPoolsDifficultyConfig, ClassicPoolsDifficultyConfig)     \
  RECORD(VTL_DataDrivenLevelsConfig, VTL_DataDrivenLevelsConfig)         \
  RECORD(VTL_DynamicDifficultyConfig, VTL_DynamicDifficultyConfig)       \
  RECORD(GeneralConfig, GeneralConfig)                                   \
  RECORD(KWZRaceModeRemoteConfig, KWZRaceModeRemoteConfig)               \
  RECORD(KWZLetterCollectionConfig, KWZLetterCollectionConfig)           \
  RECORD(KWZSagaMapZoningConfig, KWZSagaMapZoningConfig)                 \
  RECORD(KWZMissionConfig, KWZMissionConfig)                             \
  RECORD(KWZAppRatingConfig, KWZAppRatingConfig)                         \
  RECORD(KWZCasualUIConfig, KWZCasualUIConfig)                           \
  RECORD(KWNewUIButtonsConfig, KWNewUIButtonsConfig)                     \
  RECORD(KWZLeagueConfig, KWZLeagueConfig)                               \
  RECORD(VortelMasterConfig, VortelMasterConfig)                         \
  RECORD(VortelWorldMapConfig, VortelWorldMapConfig)                     \
  RECORD(VortelMasterADConfig, VortelMasterADConfig)                     \
  RECORD(VortelMasterASMRConfig, VortelMasterASMRConfig)                 \
  RECORD(VortelMasterAutoplayConfig, VortelMasterAutoplayConfig)         \
  RECORD(VortelAfterISAdsConfig, VortelAfterISAdsConfig)                 \
  RECORD(VTL_SeasonalSkinEvents, VTL_SeasonalSkinEvents)                 \
  RECORD(NotificationsConfig, NotificationsConfig)                       \
  RECORD(VTL_ReviveUI, VTL_ReviveUI)                                     \
  RECORD(SagaMapReworkConfig, SagaMapReworkConfig)                       \
  RECORD(SagaMapScrollConfig, SagaMapScrollConfig)                       \
  RECORD(SkipSagaMapConfig, SkipSagaMapConfig)                           \
  RECORD(VTL_SkipSagaMapOnFirstLevels, VTL_SkipSagaMapOnFirstLevels)     \
  RECORD(ArcadeCrossPromoConfig, ArcadeCrossPromoConfig)                 \
  RECORD(LevelStartUIConfig, LevelStartUIConfig)                         \
  RECORD(FTUEvents, FTUEvents)                                           \
  RECORD(SkinRewardButtons, SkinRewardButtons)                           \
  RECORD(AdsExtraConfig, AdsExtraConfig)                                 \
  RECORD(VTL_BannerTriggerConfig, VTL_BannerTriggerConfig)               \
  RECORD(VTL_CloudSaveConfig, VTL_CloudSaveConfig)                       \
  RECORD(VTL_SceneTransitionConfig, VTL_SceneTransitionConfig)           \
  RECORD(VTL_SkinConfig, VTL_SkinConfig)                                 \
  RECORD(VTL_InterstitialFallbackConfig, VTL_InterstitialFallbackConfig) \
  RECORD(VTL_SurveyPopup, VTL_SurveyPopup)                               \
  RECORD(VTL_PlayerProfileStats, VTL_PlayerProfileStats)                 \
  RECORD(AfterLevelFinish, AfterLevelFinish)                             \
  RECORD(SingularMissionsConfig, SingularMissionsConfig)                 \
  RECORD(VTL_SingularMissionExtensions, VTL_SingularMissionExtensions)   \
  RECORD(WorldLeaderboardConfig, WorldLeaderboardConfig)                 \
  RECORD(CurrencyConfig, CurrencyConfig)                                 \
  RECORD(VTL_NewWinScreenConfig, VTL_NewWinScreenConfig)                 \
  RECORD(VTL_NumberAbbreviationConfig, VTL_NumberAbbreviationConfig)     \
  RECORD(ReviveAmountsConfig, ReviveAmountsConfig)                       \
  RECORD(RvRecoveryConfig, RvRecoveryConfig)                             \
  RECORD(KWZHighAngleCameraConfig, KWZHighAngleCameraConfig)

// The records that the tuning does not change.
#define LOCAL_CONFIGS(RECORD)                                             \
  RECORD(WorldV3Config, WorldConfig)                                      \
  RECORD(WorldV3ContinentSegmentationConfig, ContinentSegmentationConfig) \
  RECORD(CountryMilestonesConfig, CountryMilestonesConfig)                \
  RECORD(PaintBucketInMainMenuConfig, PaintBucketInMainMenu)              \
  RECORD(GoldenShieldConfig, GoldenShield)                                \
  RECORD(EconomyConfig, EconomyConfig)

// Joins both lists for code that must handle each record, whether the tuning can change it or not.
// There is no separator between the entries, so the macro that is passed in has to bring its own
// semicolons. A class may appear only once in the two lists together, since a second entry would
// define its Field specialization again; a member name must be unique too.
#define ALL_CONFIGS(RECORD) REMOTE_CONFIGS(RECORD) LOCAL_CONFIGS(RECORD)

// Uses only the class and ignores the member name: the pair GoldenShieldConfig and GoldenShield
// gives "struct GoldenShieldConfig;".
#define DECLARE(Type, name) struct Type;
// Declarations are enough here because a shared_ptr may point to an incomplete class. Files that
// include this header therefore do not depend on the headers of all records, and a change to one
// record does not recompile them. To read a field, a file must still include the header of that
// record.
ALL_CONFIGS(DECLARE)
#undef DECLARE

// The whole configuration: one record of each class, never null. A record never changes; it is replaced. So read it at
// each use, with Config<PlayerControlls>().
struct RemoteConfigsData {
  // Defined in the source file because creating a record needs the complete class. A new pair in
  // the lists therefore also needs the header of its class included there. The destructor can stay
  // implicit: each shared_ptr remembers from its creation how to destroy its record.
  RemoteConfigsData();  // with the defaults of all classes
  // Returns the same object at each call, and not as const, because SetConfig assigns to its
  // members. A copy of the object shares the records with it at first; a later SetConfig replaces
  // the pointer in the live object only, so the copy keeps the records it had.
  static RemoteConfigsData& Live();

  bool UseAbvary = true;  // unused
// The prefix game:: is needed because many members have the name of their class. After the member
// PlayerControlls is declared, the plain name PlayerControlls means the member inside this struct,
// no longer the class. The const in the pointer type enforces that a record is replaced as a whole
// and not edited in place.
#define FIELD(Type, name) std::shared_ptr<const game::Type> name;
  // Expands to one pointer for each pair. For example, WorldV3Config and WorldConfig give
  // "std::shared_ptr<const game::WorldV3Config> WorldConfig;". The pointers start out null, and
  // the constructor fills them from the same list.
  ALL_CONFIGS(FIELD)
#undef FIELD
};

}  // namespace game
