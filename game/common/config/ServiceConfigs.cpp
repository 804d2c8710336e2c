/*
 * Describes the fields of the records for screens, level changes, ads, notifications and accounts,
 * so that the tuning can fill them by name. The structs and their default values are in the
 * header; the lists here add only the names. RemoteConfigsLoader later fetches whole records and
 * stores them, and nothing in this code checks or combines the values.
 */
#include "game/common/config/ServiceConfigs.h"

namespace game {

// Each list names the members of one struct exactly as they are declared, and these names are also
// the keys of the tuning. Renaming a member therefore needs the same change in its list and in the
// tuning data, and a new member must be added to its list as well.
RECORD_FIELDS(GeneralConfig, ShopIntroductionLevel, InfiniteReviveAppearLevel)
RECORD_FIELDS(KWZCasualUIConfig, AddBoostOnRevive, IsSagaMapMainMenu, SkinShop, ReviveScreen)
RECORD_FIELDS(KWNewUIButtonsConfig, IsNewNavBar)
RECORD_FIELDS(LevelStartUIConfig, enabled, settingsEnabled, coinWalletEnabled, mapButtonEnabled)
RECORD_FIELDS(VTL_NewWinScreenConfig, TitlePhase, RewardPhase, ShowTitlePhase, ShowSkipHint)
RECORD_FIELDS(VTL_ReviveUI, ANIM_NO_THANKS_DELAY_TIME, ANIM_NO_THANKS_APPEAR_TIME)
RECORD_FIELDS(VTL_NumberAbbreviationConfig, abbreviateScore, abbreviateCoins, scoreMinDigits, coinMinDigits)
RECORD_FIELDS(KWZAppRatingConfig, OverrideMorvikTevlaSettings, MinimumGamesPlayed)
RECORD_FIELDS(VTL_SurveyPopup, enabled, sessionInterval, levelThreshold)
RECORD_FIELDS(ArcadeCrossPromoConfig, IsEnabled, showPopupOnStart, startShowingFromSessionNumber,
              showPopupSessionInterval, useSessionInterval, useHoursInterval, showPopupHoursInterval, gameCountDelay)
RECORD_FIELDS(VTL_SceneTransitionConfig, sequentialLevelReload, preserveGameplayScene, instantGameplayEntry)
RECORD_FIELDS(AfterLevelFinish, SkipReturnToSaga)
RECORD_FIELDS(FTUEvents, MaxLevel, EventEachPlatform)
RECORD_FIELDS(AdsExtraConfig, FSStartFromLevel, BannerStartFromLevel)
RECORD_FIELDS(VTL_BannerTriggerConfig, sagaMap, gameplayPreStart, gameplay, success, failure, bonusEnd)
RECORD_FIELDS(VortelAfterISAdsConfig, IsInterstitialBreakEnabled)
RECORD_FIELDS(VTL_InterstitialFallbackConfig, isEnabled, resumeTimeout)
RECORD_FIELDS(RvRecoveryConfig, StaleCheckEnabled, ReloadAfterSecondsUnavailable, ReloadCooldownSeconds,
              ReloadOnShowFailure, ReloadOnForeground)
RECORD_FIELDS(NotificationsConfig, IsEnabled, RetentionNotificationsEnabled, RetentionNotificationsInactivityDuration,
              StartShowingFromSessionNumber, EventNotificationsEnabled, RetentionNotificationsRepeatEnabled,
              WordOfDayNotificationsEnabled)
RECORD_FIELDS(VTL_CloudSaveConfig, enabled, pollIntervalSeconds, enabledClusters)
RECORD_FIELDS(VTL_PlayerProfileStats, enabled)

}  // namespace game
