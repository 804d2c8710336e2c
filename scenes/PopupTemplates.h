#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

// Popups.cpp calls these functions, which add the templates of the popups. They lie in the folders of their subjects.
void AddAccountLoadingPopup(engine::Templates& templates);
void AddAccountPopups(engine::Templates& templates);   // which of two accounts to keep; signing out and deleting
void AddBoosterPopup(engine::Templates& templates);    // three bubbles over the first rings
void AddChestPopup(engine::Templates& templates);      // opens a chest of the map
void AddChestRoomPopup(engine::Templates& templates);  // three keys open the room
void AddCrossPromoPopup(engine::Templates& templates);
void AddExoticLevelPopups(engine::Templates& templates);  // the offers of a bonus level and of a boss level
void AddHuntPopups(engine::Templates& templates);         // the word hunt of a season
void AddLeaderboardPopup(engine::Templates& templates);   // the climb after a won level
void AddLeaguePopups(engine::Templates& templates);
void AddMissionPopups(engine::Templates& templates);  // the missions tab, and the screens of a mission level
void AddPrivacyPopup(engine::Templates& templates);
void AddProfilePopup(engine::Templates& templates);
void AddRacePopups(engine::Templates& templates);   // the offer of a race, and both results
void AddRevivePopup(engine::Templates& templates);  // shown after a failed run
void AddSettingsPopup(engine::Templates& templates);
void AddSkinShopPopup(engine::Templates& templates);
void AddSurveyPopup(engine::Templates& templates);
void AddWinPopup(engine::Templates& templates);    // shown after a won level
void AddWorldPopup(engine::Templates& templates);  // shown when the home screen becomes a country of the world

}  // namespace scenes
