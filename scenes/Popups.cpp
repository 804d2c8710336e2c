#include "scenes/Popups.h"

#include "game/home/startup/PopupBootstrap.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Cover.h"

namespace scenes {
using namespace game;
using Id = GamePopupRequests;

PopupCatalog Popups() {
  PopupCatalog catalog;
  catalog.matchWidthOrHeight = 0;  // the whole interface is 1080 units wide
  catalog.dimmingAboveOthers = 0.5f;
  catalog.clearsViewWhileClosing = true;
  catalog.guardsTaps = true;
  catalog.bannerHeight = [] {
    const auto ads = VortelAdsManager::Instance();
    return ads && ads->IsBannerShown() ? VortelAdsManager::bannerHeight : 0.0f;
  };
  catalog.popups = {
      {.id = Id::Settings, .prewarmCount = 1},
      {.id = Id::Privacy, .hideCoveredPopups = true},
      {.id = Id::PlayerProfile, .hideCoveredPopups = true},
      {.id = Id::AccountMerge, .priority = 10, .hideCoveredPopups = true},
      {.id = Id::AccountSignOut, .hideCoveredPopups = true},
      {.id = Id::AccountDelete, .hideCoveredPopups = true},
      {.id = Id::AccountReplace, .hideCoveredPopups = true},
      {.id = Id::Survey},
      {.id = Id::ArcadeCrossPromo},
      {.id = Id::WorldNews},
      {.id = Id::AccountLoading, .hideCoveredPopups = true},
      {.id = Id::WinFlow,
       .backdropColor = Color::Hex("3B48D0").WithAlpha(0.7f),
       .prewarmCount = 1,
       .arrival = PopupArrival::Hurried},
      {.id = Id::BonusLevel, .priority = 10},
      {.id = Id::BossLevel, .priority = 10},
      {.id = Id::Revive, .backdropColor = Color::Hex("34209A").WithAlpha(0.68f), .prewarmCount = 1},
      {.id = Id::Missions},
      {.id = Id::MissionObjective, .arrival = PopupArrival::Awaited},
      {.id = Id::MissionEnd},
      {.id = Id::MissionRevive},
      {.id = Id::Boosters,
       .modal = false,  // the player can turn the tower behind it
       .backdrop = PopupBackdrop::None},
      {.id = Id::TrophyChest, .backdropColor = Color::Hex("5B3BE0").WithAlpha(0.96f)},
      {.id = Id::ChestRoom, .priority = 5, .backdropColor = Color::Hex("5B3BE0").WithAlpha(0.96f)},
      {.id = Id::SeasonalWordHunt,
       .cachePolicy = PopupCachePolicy::DestroyOnClose},  // the next one may have the colours of another season
      {.id = Id::SeasonalWordHuntTutorial, .hideCoveredPopups = true},
      {.id = Id::RaceStart},
      {.id = Id::RacePodium, .priority = 5},
      {.id = Id::RaceNoPodium, .priority = 5},
      {.id = Id::LeagueLeaderboard,
       .backdrop = PopupBackdrop::None,
       .prewarmCount = 1,
       .arrival = PopupArrival::Hurried},
      {.id = Id::LeagueInfo, .backdrop = PopupBackdrop::None},
      {.id = Id::LeagueReward, .backdrop = PopupBackdrop::None},
      {.id = Id::LeagueRankUp, .backdrop = PopupBackdrop::None},
      {.id = Id::SkinShop, .backdrop = PopupBackdrop::None, .cachePolicy = PopupCachePolicy::DestroyOnClose},
  };
  for (PopupDefinition& popup : catalog.popups) {
    popup.resourcesPath = popup.id;  // templates have the names of their popups
    if (popup.backdropColor == PopupDefinition().backdropColor) popup.backdropColor = CoverColor;
  }
  return catalog;
}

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
  AddLeaderboardPopup(templates);
  AddLeaguePopups(templates);
  PopupBootstrap::Initialize(Popups());
}

}  // namespace scenes
