/*
 * Offers a bonus or boss level when the schedule has one for the current level, and keeps the
 * answer in the preferences. PrepareForNewLevel arms the check, CompleteLevelPreparation runs it
 * once, and Show stores and reports the number of the offered level. Play marks the chosen kind
 * and reloads the saga map, while ContinueClicked hides the popup and reports the skip. Both write
 * EXOTIC_SHOWED_POPUP, which Show reads so as not to ask twice.
 */
#include "game/meta/saga/ExoticLevelManager.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/config/Config.h"
#include "game/config/ExoticLevelSchedule.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/tower/Base.h"
#include "game/ui/ScenePopupBindings.h"

namespace game {
using Keys = PlayerPrefsKeys;

struct ExoticLevelManager::Offer {
  LevelType type;
  const char *popup, *event, *number;  // of the popup; analytics events begin with this; their value
  PlayerPrefsBoolAccessor& selected;
  PlayerPrefsIntAccessor& current;
};
const ExoticLevelManager::Offer ExoticLevelManager::bonus = {LevelType::ASRM,
                                                             "bonus-level",
                                                             "AsmrLevel",
                                                             "AsmrLevelNumber",
                                                             Keys::EXOTIC_BONUS_LEVELS,
                                                             Keys::EXOTIC_BONUS_CURRENT_LEVEL};
const ExoticLevelManager::Offer ExoticLevelManager::boss = {LevelType::BOSS,
                                                            "boss-level",
                                                            "BossLevel",
                                                            "BossLevelNumber",
                                                            Keys::EXOTIC_BOSS_LEVELS,
                                                            Keys::EXOTIC_BOSS_CURRENT_LEVEL};
// Every type but BOSS gets the bonus offer, NORMAL too.
const ExoticLevelManager::Offer& ExoticLevelManager::Of(LevelType type) {
  return type == LevelType::BOSS ? boss : bonus;
}

static int CurrentLevel() { return Keys::VORTEL_CURRENT_LEVEL.Get(0); }

static void Track(const std::string& event, const char* number, int value) {
  const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance();
  if (!analytics) return;
  analytics->AddNewEvent(number, std::to_string(value));
  analytics->SendCustomEvent(event);
}

void ExoticLevelManager::OnStart() {
  PrepareForNewLevel();
  // While gameplay is prewarming, the check is left to a later call of CompleteLevelPreparation.
  if (!SceneLoader::IsGameplayPrewarming()) CompleteLevelPreparation();
}

void ExoticLevelManager::PrepareForNewLevel() {
  StopRoutines();
  levelPrepared = true;
  completionDelivered = false;
}
void ExoticLevelManager::SuspendForLevelTransition() {
  StopRoutines();
  levelPrepared = false;
}
void ExoticLevelManager::CompleteLevelPreparation() {
  // A second call, or one after SuspendForLevelTransition, does nothing until PrepareForNewLevel
  // has run again.
  if (!levelPrepared || completionDelivered) return;
  completionDelivered = true;
  CheckIfExoticLevelAvailable();
}

void ExoticLevelManager::CheckIfExoticLevelAvailable() {
  if (Keys::EXOTIC_BONUS_LEVELS.Get(false) || Keys::EXOTIC_BOSS_LEVELS.Get(false) || Keys::MISSION.Get(false)) return;
  for (const Offer* offer : {&bonus, &boss}) {
    if (ExoticLevelSchedule::IsScheduled(CurrentLevel(), offer->type)) Show(*offer);
  }
}

void ExoticLevelManager::Show(const Offer& offer) {
  // The preference holds the level of the last answer: with 5 stored, levels up to 5 stay silent
  // and 6 may ask. As the default is 0, level 0 gets no offer.
  if (Preferences::GetInt(Keys::EXOTIC_SHOWED_POPUP, 0) >= CurrentLevel()) return;
  // On true the rest is left to the callback, which runs Show again from the top, level check
  // included. It may hold the offer by reference because both offers are static.
  if (ScenePopupBindings::Show(*this, offer.popup, [this, &offer] { Show(offer); })) return;
  if (!ScenePopupBindings::IsBound(*this, offer.popup)) return;  // this scene has no such popup
  offer.current.Set(CalculateLevelIDFromLevelNumber(CurrentLevel() + 1, offer.type));
  Track(std::string(offer.event) + "PopUp", offer.number, offer.current.Get(0));
}

// Zero-based place of the last scheduled level below the given one. With boss levels at 4 and 9,
// Show passes 10 at level 9 so that 9 itself counts: two are found, and the result is 1. None
// found also gives 0.
int ExoticLevelManager::CalculateLevelIDFromLevelNumber(int level, LevelType type) {
  int count = 0;
  for (int index = 0; index < level; ++index) count += ExoticLevelSchedule::IsScheduled(index, type);
  return std::max(count - 1, 0);
}

void ExoticLevelManager::Play(LevelType type) {
  const Offer& offer = Of(type);
  Track(std::string(offer.event) + "Play", offer.number, offer.current.Get(0));
  // Both flags are written, so choosing one kind clears the other.
  bonus.selected.Set(&offer == &bonus);
  boss.selected.Set(&offer == &boss);
  Preferences::Set(Keys::EXOTIC_SHOWED_POPUP, CurrentLevel());
  if (const Ref<SceneLoader> scenes = SceneLoader::Instance()) scenes->ReloadSagaMap(true);
}

void ExoticLevelManager::ContinueClicked() {
  // Stored before the search, so the level counts as answered even when neither popup is showing.
  Preferences::Set(Keys::EXOTIC_SHOWED_POPUP, CurrentLevel());
  for (const Offer* offer : {&boss, &bonus}) {
    if (!ScenePopupBindings::IsShowing(*this, offer->popup)) continue;
    ScenePopupBindings::Hide(*this, offer->popup);
    return Track(std::string(offer->event) + "Skip", offer->number, offer->current.Get(0));
  }
}

}  // namespace game
