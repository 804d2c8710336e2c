#pragma once
#include "game/common/Game.h"

namespace engine {
class Templates;
}

namespace scenes {

// Popups.cpp calls these functions, which add the templates of the popups. Each popup lies in the folder of its
// subject.
void AddAccountLoadingPopup(engine::Templates& templates);
void AddAccountPopups(engine::Templates& templates);  // which of two accounts to keep; signing out and deleting
void AddBoosterPopup(engine::Templates& templates);   // three bubbles over the first rings
void AddCrossPromoPopup(engine::Templates& templates);
void AddMissionPopups(engine::Templates& templates);  // the missions tab, and the screens of a mission level
void AddPrivacyPopup(engine::Templates& templates);
void AddProfilePopup(engine::Templates& templates);
void AddRevivePopup(engine::Templates& templates);  // shown after a failed run
void AddSettingsPopup(engine::Templates& templates);
void AddSurveyPopup(engine::Templates& templates);
void AddWinPopup(engine::Templates& templates);    // shown after a won level
void AddWorldPopup(engine::Templates& templates);  // shown when the home screen becomes a country of the world

}  // namespace scenes
