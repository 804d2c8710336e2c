/*
 * Describes how the popups open and makes them available. Popups fills a catalog with general
 * settings and one entry for each popup, then gives the entries without a colour of their own the
 * common one. AddPopups registers the templates by calling one function for each subject, and then
 * starts the popup system with that catalog. Entries and templates meet only through the
 * template's name, which the compiler cannot check.
 */
#include "scenes/popups/Popups.h"

#include "game/flow/PopupBootstrap.h"
#include "game/services/VortelAdsManager.h"
#include "scenes/chests/Templates.h"
#include "scenes/collections/Templates.h"
#include "scenes/kit/Cover.h"
#include "scenes/leagues/Templates.h"
#include "scenes/popups/ExoticLevelPopups.h"
#include "scenes/popups/Templates.h"
#include "scenes/race/Templates.h"
#include "scenes/skins/Templates.h"

namespace scenes {
using namespace game;

// Builds a new catalog at each call, so changing a returned copy does not affect the one that
// AddPopups has handed over.
PopupCatalog Popups() {
  PopupCatalog catalog;
  catalog.matchWidthOrHeight = 0;  // the whole interface is 1080 units wide
  catalog.dimmingAboveOthers = 0.5f;
  catalog.clearsViewWhileClosing = true;
  catalog.guardsTaps = true;
  // A function instead of a number, because the banner can come and go while the game runs.
  // Without an ads manager, or while no banner is shown, the height is 0.
  catalog.bannerHeight = [] {
    const auto ads = VortelAdsManager::Instance();
    return ads && ads->IsBannerShown() ? VortelAdsManager::bannerHeight : 0.0f;
  };
  // The id is what a request names; resourcesPath must equal the name under which the template was
  // added, as "Booster popup" does in BoosterPopup.cpp. Renaming one side alone leaves the entry
  // without its template. Fields that are left out keep the defaults of PopupDefinition.
  catalog.popups = {
      {.id = "settings", .resourcesPath = "Settings popup", .prewarmCount = 1},
      {.id = "privacy", .resourcesPath = "Privacy popup", .hideCoveredPopups = true},
      {.id = "player-profile", .resourcesPath = "Profile popup", .hideCoveredPopups = true},
      {.id = "account-merge", .resourcesPath = "Account merge popup", .priority = 10, .hideCoveredPopups = true},
      {.id = "account-signout-confirm", .resourcesPath = "Sign-out popup", .hideCoveredPopups = true},
      {.id = "account-delete-confirm", .resourcesPath = "Delete account popup", .hideCoveredPopups = true},
      {.id = "survey", .resourcesPath = "Survey popup"},
      {.id = "arcade-cross-promo", .resourcesPath = "Cross-promo popup"},
      {.id = "world-news", .resourcesPath = "World popup"},
      {.id = "account-loading", .resourcesPath = "Account loading popup", .hideCoveredPopups = true},
      {.id = "win-flow",
       .resourcesPath = "Win popup",
       .backdropColor = Color::Hex("3B48D0").WithAlpha(0.7f),
       .prewarmCount = 1,
       .arrival = PopupArrival::Hurried},
      {.id = "bonus-level", .resourcesPath = "Bonus level popup", .priority = 10},
      {.id = "boss-level", .resourcesPath = "Boss level popup", .priority = 10},
      {.id = "revive",
       .resourcesPath = "Revive popup",
       .backdropColor = Color::Hex("34209A").WithAlpha(0.68f),
       .prewarmCount = 1},
      {.id = "challenges", .resourcesPath = "Missions popup"},
      {.id = "mission-objective", .resourcesPath = "Mission objective popup", .arrival = PopupArrival::Awaited},
      {.id = "mission-end", .resourcesPath = "Mission end popup"},
      {.id = "mission-revive", .resourcesPath = "Mission revive popup"},
      {.id = "booster-selection",
       .resourcesPath = "Booster popup",
       .modal = false,  // the player can turn the tower behind it
       .backdrop = PopupBackdrop::None},
      {.id = "trophy-chest", .resourcesPath = "Chest popup", .backdropColor = Color::Hex("5B3BE0").WithAlpha(0.96f)},
      {.id = "chest-room",
       .resourcesPath = "Chest room popup",
       .priority = 5,
       .backdropColor = Color::Hex("5B3BE0").WithAlpha(0.96f)},
      {.id = "seasonal-word-hunt",
       .resourcesPath = "Season hunt popup",
       .cachePolicy = PopupCachePolicy::DestroyOnClose},  // the next one may have the colours of another season
      {.id = "seasonal-word-hunt-tutorial", .resourcesPath = "Season hunt tutorial", .hideCoveredPopups = true},
      {.id = "race-start", .resourcesPath = "Race offer popup"},
      {.id = "race-result-podium", .resourcesPath = "Race podium popup", .priority = 5},
      {.id = "race-result-no-podium", .resourcesPath = "Race consolation popup", .priority = 5},
      {.id = "league-leaderboard",
       .resourcesPath = "League leaderboard popup",
       .backdrop = PopupBackdrop::None,
       .prewarmCount = 1,
       .arrival = PopupArrival::Hurried},
      {.id = "league-info", .resourcesPath = "League info popup", .backdrop = PopupBackdrop::None},
      {.id = "league-reward", .resourcesPath = "League reward popup", .backdrop = PopupBackdrop::None},
      {.id = "league-rank-up", .resourcesPath = "League rank-up popup", .backdrop = PopupBackdrop::None},
      {.id = "skin-shop",
       .resourcesPath = "Skin shop popup",
       .backdrop = PopupBackdrop::None,
       .cachePolicy = PopupCachePolicy::DestroyOnClose},
  };
  // Runs after the list is complete. "settings" names no colour and gets CoverColor, while
  // "win-flow" keeps its own.
  for (PopupDefinition& popup : catalog.popups) {
    // A colour equal to the default counts as not set, so an entry cannot ask for the default
    // colour on purpose.
    if (popup.backdropColor == PopupDefinition().backdropColor) popup.backdropColor = CoverColor;
  }
  return catalog;
}

// A new popup needs both a call here, or inside one of these functions, and an entry in Popups.
// Some calls add several templates, such as those for accounts and missions.
void AddPopups(Templates& templates) {
  AddSettingsPopup(templates);
  AddPrivacyPopup(templates);
  AddProfilePopup(templates);
  AddAccountPopups(templates);
  AddSurveyPopup(templates);
  AddCrossPromoPopup(templates);
  AddWorldPopup(templates);
  AddAccountLoadingPopup(templates);
  AddWinPopup(templates);
  AddRevivePopup(templates);
  AddExoticLevelPopups(templates);
  AddMissionPopups(templates);
  AddBoosterPopup(templates);
  AddRacePopups(templates);
  AddChestPopup(templates);
  AddChestRoomPopup(templates);
  AddHuntPopups(templates);
  AddSkinShopPopup(templates);
  AddLeaguePopups(templates);
  // Comes last, so that the templates are registered before the system learns of the popups that
  // use them. This matters for entries with a prewarmCount, which may want their template early.
  PopupBootstrap::Initialize(Popups());
}

}  // namespace scenes
