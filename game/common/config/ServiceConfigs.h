#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/config/Config.h"

// Screens, ads, notifications and accounts. Field names are keys of the tuning.
namespace game {

// ---- Screens ----

struct GeneralConfig {
  int ShopIntroductionLevel = 5;
  int InfiniteReviveAppearLevel = 0;  // from this level on, revives are unlimited; 0: always limited
  static const base::Record& Fields();
};

struct KWZCasualUIConfig {
  bool AddBoostOnRevive = true;
  bool IsSagaMapMainMenu = true;
  bool SkinShop = true;
  bool ReviveScreen = true;
  static const base::Record& Fields();
};

struct KWNewUIButtonsConfig {
  bool IsNewNavBar = true;
  static const base::Record& Fields();
};

struct LevelStartUIConfig {
  bool enabled = false;
  bool settingsEnabled = true;
  bool coinWalletEnabled = true;
  bool mapButtonEnabled = true;
  static const base::Record& Fields();
};

struct VTL_NewWinScreenConfig {
  float TitlePhase = 1;   // factor for the speed of this phase
  float RewardPhase = 1;  // the same for this phase
  bool ShowTitlePhase = true;
  bool ShowSkipHint = false;
  static const base::Record& Fields();
};

struct VTL_ReviveUI {
  float ANIM_NO_THANKS_DELAY_TIME = 2;  // seconds
  float ANIM_NO_THANKS_APPEAR_TIME = 0.5f;
  static const base::Record& Fields();
};

// Abbreviates scores and coins that have at least `scoreMinDigits` and `coinMinDigits` digits.
struct VTL_NumberAbbreviationConfig {
  bool abbreviateScore = true;
  bool abbreviateCoins = true;
  int scoreMinDigits = 7;
  int coinMinDigits = 4;
  static const base::Record& Fields();
};

struct KWZAppRatingConfig {
  bool OverrideMorvikTevlaSettings = false;
  int MinimumGamesPlayed = 5;
  static const base::Record& Fields();
};

struct VTL_SurveyPopup {
  bool enabled = false;
  int sessionInterval = 2;
  int levelThreshold = 7;
  static const base::Record& Fields();
};

struct ArcadeCrossPromoConfig {
  bool IsEnabled = false;
  bool showPopupOnStart = false;
  int startShowingFromSessionNumber = 2;
  int showPopupSessionInterval = 1;
  bool useSessionInterval = false;
  bool useHoursInterval = true;
  int showPopupHoursInterval = 24;
  int gameCountDelay = 2;
  static const base::Record& Fields();
};

// ---- Changes of level ----

struct VTL_SceneTransitionConfig {
  bool sequentialLevelReload = false;
  bool preserveGameplayScene = false;
  bool instantGameplayEntry = false;
  static const base::Record& Fields();
};

struct AfterLevelFinish {
  bool SkipReturnToSaga = false;
  static const base::Record& Fields();
};

// The levels up to `MaxLevel` send an analytics event at their start, and after every `EventEachPlatform` rings.
struct FTUEvents {
  int MaxLevel = 3;
  int EventEachPlatform = 10;
  static const base::Record& Fields();
};

// ---- Ads ----

// The first levels with interstitials and with the banner.
struct AdsExtraConfig {
  int FSStartFromLevel = 0;
  int BannerStartFromLevel = 0;
  static const base::Record& Fields();
};

// The screens that show the banner.
struct VTL_BannerTriggerConfig {
  bool sagaMap = false;
  bool gameplayPreStart = false;
  bool gameplay = true;
  bool success = true;
  bool failure = true;
  bool bonusEnd = true;
  static const base::Record& Fields();
};

struct VortelAfterISAdsConfig {
  bool IsInterstitialBreakEnabled = false;
  static const base::Record& Fields();
};

// Continues the game if the player has come back from an interstitial, but the interstitial does not report its end.
struct VTL_InterstitialFallbackConfig {
  bool isEnabled = false;
  float resumeTimeout = 1.5f;  // seconds since the player came back
  static const base::Record& Fields();
};

// When to load a rewarded video again.
struct RvRecoveryConfig {
  bool StaleCheckEnabled = false;
  float ReloadAfterSecondsUnavailable = 0;
  float ReloadCooldownSeconds = 10;
  bool ReloadOnShowFailure = false;
  bool ReloadOnForeground = false;
  static const base::Record& Fields();
};

// ---- Notifications and accounts ----

struct NotificationsConfig {
  bool IsEnabled = false;
  bool RetentionNotificationsEnabled = false;
  int RetentionNotificationsInactivityDuration = 2;  // days
  int StartShowingFromSessionNumber = 2;
  bool EventNotificationsEnabled = false;
  bool RetentionNotificationsRepeatEnabled = false;
  bool WordOfDayNotificationsEnabled = false;
  static const base::Record& Fields();
};

struct VTL_CloudSaveConfig {
  bool enabled = false;
  float pollIntervalSeconds = 15;
  std::vector<std::string> enabledClusters = {"progress", "wallet", "skins",   "collections", "missions",
                                              "race",     "league", "profile", "stats",       "onboarding"};
  static const base::Record& Fields();
};

struct VTL_PlayerProfileStats {
  bool enabled = true;
  static const base::Record& Fields();
};

}  // namespace game
