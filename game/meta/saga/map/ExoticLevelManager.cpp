/*
 * Offers a bonus or boss level when the schedule has one for the current level, and counts those
 * that are still waiting. The check runs once after each preparation, or is put off until the skin
 * shop closes. Play and ContinueClicked answer the offer through LevelChoice, whose answered state
 * keeps it from coming back; Play goes on to StartRVLevel, which chooses the level and reloads.
 * SelectWaiting takes up a waiting level instead, and moves the last-taken number that
 * CountWaiting measures against.
 */
#include "game/meta/saga/map/ExoticLevelManager.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/config/Config.h"
#include "game/config/ExoticLevelSchedule.h"
#include "game/flow/GameManager.h"
#include "game/flow/IWorldMap.h"
#include "game/flow/SceneLoader.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelChoice.h"
#include "game/meta/rewards/skins/CasualUIManager.h"
#include "game/tower/Base.h"
#include "game/ui/popups/ScenePopupBindings.h"

namespace game {

struct ExoticLevelManager::Offer {
  LevelType type;
  const char *popup, *event, *number;  // of the popup; analytics events begin with this; their value
};
const ExoticLevelManager::Offer ExoticLevelManager::bonus = {LevelType::ASRM, "bonus-level", "AsmrLevel",
                                                             "AsmrLevelNumber"};
const ExoticLevelManager::Offer ExoticLevelManager::boss = {LevelType::BOSS, "boss-level", "BossLevel",
                                                            "BossLevelNumber"};
const ExoticLevelManager::Offer& ExoticLevelManager::Of(LevelType type) {
  return type == LevelType::BOSS ? boss : bonus;
}

static int CurrentLevel() { return PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Get(0); }

static void Track(const std::string& event, const char* number, int value) {
  const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance();
  if (!analytics) return;
  analytics->AddNewEvent(number, value);
  analytics->SendCustomEvent(event);
}

void ExoticLevelManager::OnStart() {
  if (const Ref<CasualUIManager> shop = CasualUIManager::Instance()) {
    shop->OnSkinShopStatusChanged.Add(this, [this](bool isOpen) {
      // The flag is cleared as it is read, so only the first closing after a postponed check runs
      // it; at other times closing the shop does nothing here.
      if (!isOpen && std::exchange(waitsForShop_, false)) CheckIfExoticLevelAvailable();
    });
  }
  PrepareForNewLevel();
  if (!SceneLoader::IsGameplayPrewarming()) CompleteLevelPreparation();
}

void ExoticLevelManager::PrepareForNewLevel() {
  StopRoutines();
  // A popup that is still up would carry the offer of the level before into the new one.
  for (const Offer* offer : {&bonus, &boss}) ScenePopupBindings::Hide(*this, offer->popup);
  isBonusLevel = isBossLevel = waitsForShop_ = false;
  levelPrepared_ = true;
  completionDelivered_ = false;
}
void ExoticLevelManager::SuspendForLevelTransition() {
  StopRoutines();
  // Forgetting the shop as well keeps one that closes during the transition from starting the
  // check.
  levelPrepared_ = waitsForShop_ = false;
}
void ExoticLevelManager::CompleteLevelPreparation() {
  if (!levelPrepared_ || completionDelivered_) return;
  // Set before the returns below, so a call that ends there is spent too and the check is not
  // tried again until the next preparation.
  completionDelivered_ = true;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!showEvenWithSagaMap || (scenes && scenes->IsForScreenOnly())) return;
  waitsForShop_ = ScenePopupBindings::IsShowing(*this, "skin-shop");
  if (!waitsForShop_) CheckIfExoticLevelAvailable();
}

bool ExoticLevelManager::HasOffer() {
  const auto world = IWorldMap::Instance();
  if (world && world->IsQuestBeingPlayedNow()) return false;  // he has chosen this level; the other one waits at home
  return LevelChoice::Type() == LevelType::NORMAL && !LevelChoice::IsOfferAnswered() &&
         (ExoticLevelSchedule::IsScheduled(CurrentLevel(), LevelType::ASRM) ||
          ExoticLevelSchedule::IsScheduled(CurrentLevel(), LevelType::BOSS));
}

void ExoticLevelManager::CheckIfExoticLevelAvailable() {
  if (!HasOffer()) return;
  for (const Offer* offer : {&bonus, &boss}) {
    if (ExoticLevelSchedule::IsScheduled(CurrentLevel(), offer->type)) Show(*offer);
  }
}

void ExoticLevelManager::Show(const Offer& offer) {
  if (LevelChoice::IsOfferAnswered()) return;
  // The answer may come between the request and this callback, so it is checked again before a
  // number is stored and reported. The captured reference stays valid because both offers are
  // static.
  ScenePopupBindings::Show(*this, offer.popup, [&offer] {
    if (LevelChoice::IsOfferAnswered()) return;
    LevelChoice::SetNumber(offer.type, CalculateLevelIDFromLevelNumber(CurrentLevel() + 1, offer.type));
    Track(std::string(offer.event) + "PopUp", offer.number, LevelChoice::Number(offer.type));
  });
}

// Turns a count into a zero-based number: a count of 3 gives 2, while 0 and 1 both give 0.
int ExoticLevelManager::CalculateLevelIDFromLevelNumber(int level, LevelType type) {
  return std::max(ExoticLevelSchedule::CountBefore(level, type) - 1, 0);
}

void ExoticLevelManager::Play(LevelType type) {
  const Offer& offer = Of(type);
  Track(std::string(offer.event) + "Play", offer.number, LevelChoice::Number(type));
  (type == LevelType::BOSS ? isBossLevel : isBonusLevel) = true;
  StartRVLevel(true);
}

// Without success the choice falls back to NORMAL and the offer stays unanswered, so HasOffer can
// still find it.
void ExoticLevelManager::StartRVLevel(bool success) {
  const LevelType chosen = isBossLevel ? LevelType::BOSS : isBonusLevel ? LevelType::ASRM : LevelType::NORMAL;
  isBonusLevel = isBossLevel = false;
  LevelChoice::Choose(success ? chosen : LevelType::NORMAL);
  if (!success) return;
  LevelChoice::AnswerOffer();
  const auto last = LevelChoice::LastTaken(chosen);
  // The level taken here must not also count as waiting, so the last-taken number moves on by one.
  // When none is stored yet, CountWaiting sets the starting point.
  if (LevelChoice::IsExotic() && last) LevelChoice::SetLastTaken(chosen, *last + 1);
  if (!showEvenWithSagaMap) {
    if (const Ref<GameManager> game = GameManager::Instance()) game->ReloadScene();
    return;
  }
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!scenes) return;
  SceneLoader::playsAtOnce = true;
  scenes->ReloadSagaMap(true);
  Graphics::HoldPicture();
}

// -1 before the first one.
static int LatestWaiting(LevelType type, bool onlyDeclined) {
  // Once the offer is answered, the current level's own one counts as well: at level 7 the limit
  // is then 8 instead of 7.
  const int declined = CurrentLevel() + (LevelChoice::IsOfferAnswered() ? 1 : 0);
  const int due =
      Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) + 2;  // with that of the level after
  return ExoticLevelSchedule::CountBefore(onlyDeclined ? declined : due, type) - 1;
}

// The distance from the last one taken to the latest one due: with 4 as the latest and 2 taken
// last, two are waiting. The first call for a kind stores the latest as its start and returns 0.
// The lower bound covers a last-taken number that is already ahead of the latest.
int ExoticLevelManager::CountWaiting(LevelType type, bool onlyDeclined) {
  const int latest = LatestWaiting(type, onlyDeclined);
  const auto last = LevelChoice::LastTaken(type);
  if (!last) LevelChoice::SetLastTaken(type, latest);  // what was before does not count
  return std::max(latest - last.value_or(latest), 0);
}

// One that he has left before it was won is still his.
void ExoticLevelManager::SelectWaiting(LevelType type) {
  const LevelType left = LevelChoice::Type();
  // The same kind is resumed under its old number, and nothing more is taken.
  if (left == type) return LevelChoice::Select(type);
  // Leaving the other kind unfinished gives that level back, so it counts as waiting again. With
  // boss at 3 and bonus at 4, changing from boss to bonus puts boss back to 2 and takes bonus
  // number 5.
  if (LevelChoice::IsExotic()) LevelChoice::SetLastTaken(left, LevelChoice::LastTaken(left).value_or(0) - 1);
  const int next = LevelChoice::LastTaken(type).value_or(0) + 1;
  LevelChoice::SetLastTaken(type, next);
  LevelChoice::SetNumber(type, next);
  LevelChoice::Select(type);
}

void ExoticLevelManager::ContinueClicked() {
  // Answered even when no popup is showing. The loop hides and reports at most one, looking for
  // the boss popup first.
  LevelChoice::AnswerOffer();
  for (const Offer* offer : {&boss, &bonus}) {
    if (!ScenePopupBindings::IsShowing(*this, offer->popup)) continue;
    ScenePopupBindings::Hide(*this, offer->popup);
    return Track(std::string(offer->event) + "Skip", offer->number, LevelChoice::Number(offer->type));
  }
}

}  // namespace game
