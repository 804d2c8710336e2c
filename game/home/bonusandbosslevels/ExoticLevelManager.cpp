#include "game/home/bonusandbosslevels/ExoticLevelManager.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/Objects.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/ballshop/CasualUIManager.h"
#include "game/home/races/RaceModeManager.h"
#include "game/levels/nextlevel/ExoticLevelSchedule.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/tower/Base.h"

namespace game {
constexpr const char* nextOfferKey = "exoticNextOffer";  // no offer before this level

struct ExoticLevelManager::Offer {
  LevelType type;
  // `popup`: id of the popup; `event`: beginning of the names of analytics events; `number`: their parameter with the
  // level's number.
  const char *popup, *event, *number;
  Ref<GameObject> ExoticLevelManager::* placed;
};
const ExoticLevelManager::Offer ExoticLevelManager::bonus = {LevelType::ASRM, GamePopupRequests::BonusLevel,
                                                             "AsmrLevel", "AsmrLevelNumber",
                                                             &ExoticLevelManager::bonusLevelPopup};
const ExoticLevelManager::Offer ExoticLevelManager::boss = {LevelType::BOSS, GamePopupRequests::BossLevel, "BossLevel",
                                                            "BossLevelNumber", &ExoticLevelManager::bossLevelPopup};
const ExoticLevelManager::Offer& ExoticLevelManager::Of(LevelType type) {
  return type == LevelType::BOSS ? boss : bonus;
}

static int CurrentLevel() { return PlayerPrefsKeys::VORTEL_CURRENT_LEVEL.Get(0); }

void ExoticLevelManager::OnStart() {
  if (const Ref<CasualUIManager> shop = Expected<CasualUIManager>()) {
    shop->OnSkinShopStatusChanged.Add(this, [this](bool isOpen) {
      if (!isOpen && std::exchange(waitsForShop_, false)) CheckIfExoticLevelAvailable();
    });
  }
  PrepareForNewLevel();
  if (!SceneLoader::IsGameplayPrewarming()) CompleteLevelPreparation();
}

void ExoticLevelManager::PrepareForNewLevel() {
  StopRoutines();
  for (const Offer* offer : {&bonus, &boss}) Hide(*offer);
  isBonusLevel = isBossLevel = waitsForShop_ = racePopupStatusOnExoticPopup_ = false;
  awaitsLevel_ = true;
}
void ExoticLevelManager::SuspendForLevelTransition() {
  StopRoutines();
  awaitsLevel_ = waitsForShop_ = false;
}
void ExoticLevelManager::CompleteLevelPreparation() {
  if (!std::exchange(awaitsLevel_, false)) return;
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  if (!showEvenWithSagaMap || (scenes && scenes->IsForScreenOnly())) return;
  waitsForShop_ = ScenePopupBindings::IsShowing(*this, CasualUIManager::popup);
  if (!waitsForShop_) CheckIfExoticLevelAvailable();
}

static bool IsAnyScheduled(int level) {
  return ExoticLevelSchedule::IsScheduled(level, LevelType::ASRM) ||
         ExoticLevelSchedule::IsScheduled(level, LevelType::BOSS);
}

// Returns the level whose offer comes now: the current one, or an earlier one whose offer was put off until now.
static int OfferedLevel() {
  constexpr const char* putOff = PlayerPrefsKeys::EXOTIC_PUT_OFF_LEVEL;
  const int level = CurrentLevel();
  if (IsAnyScheduled(level) || !Preferences::Has(putOff) || Preferences::GetInt(putOff) != level - 1) return level;
  int offered = level - 1;
  while (offered > 0 && !IsAnyScheduled(offered)) --offered;
  return offered;
}

bool ExoticLevelManager::HasOffer() {
  const auto world = IWorldMap::Instance();
  // The player has chosen the quest's level; the offer waits at home.
  if (world && world->IsQuestBeingPlayedNow()) return false;
  if (LevelChoice::Type() != LevelType::NORMAL || LevelChoice::IsOfferAnswered()) return false;
  const int level = OfferedLevel();
  return IsAnyScheduled(level) && level >= Preferences::GetInt(nextOfferKey);
}

// The player likes bonus and boss levels: each has an offer again.
static void NoteAccepted() {
  LevelBreak::Accept(LevelBreak::Screen::LevelOffer);
  Preferences::Delete(nextOfferKey);
}
static void NoteRefused() {
  const int usual = Config<KWZExoticLevelsRemoteConfig>().ExoticLevelsSeparation;
  const int wait = LevelBreak::Refuse(LevelBreak::Screen::LevelOffer, usual);
  Preferences::Set(nextOfferKey, OfferedLevel() + wait);
}

void ExoticLevelManager::CheckIfExoticLevelAvailable() {
  if (!HasOffer()) return;
  const int level = OfferedLevel(), current = CurrentLevel();
  // An accepted level that the player has left before it began is offered again at once.
  constexpr auto screen = LevelBreak::Screen::LevelOffer;
  const bool waits = !LevelBreak::HasSeen(screen) && !LevelBreak::HasRoomFor(screen);
  Preferences::Set(PlayerPrefsKeys::EXOTIC_PUT_OFF_LEVEL, waits ? current : current - 1);
  if (waits) return;
  for (const Offer* offer : {&bonus, &boss}) {
    if (ExoticLevelSchedule::IsScheduled(level, offer->type)) Show(*offer);
  }
}

void ExoticLevelManager::Show(const Offer& offer) {
  if (LevelChoice::IsOfferAnswered()) return;
  const auto opened = [this, &offer] {
    if (LevelChoice::IsOfferAnswered()) return Hide(offer);  // answered while the popup was queued
    LevelChoice::SetNumber(offer.type, CalculateLevelIDFromLevelNumber(CurrentLevel() + 1, offer.type));
    VortelAnalyticsManager::Track(std::string(offer.event) + "PopUp",
                                  {{offer.number, LevelChoice::Number(offer.type)}});
    LevelBreak::Note(LevelBreak::Screen::LevelOffer);
  };
  const Ref<GameObject> view = this->*offer.placed;
  if (ScenePopupBindings::Show(*this, offer.popup, opened) || !view) return;
  ShowPlaced(*view);
  opened();
}

// Hides the race offer, since a placed view does not wait for other popups.
void ExoticLevelManager::ShowPlaced(GameObject& view) {
  const Ref<RaceModeManager> race = RaceModeManager::Instance();
  racePopupStatusOnExoticPopup_ |= race && race->GetPopupStatus();
  if (race) race->HidePopup(true);
  view.SetActive(true);
}

bool ExoticLevelManager::CheckIfRacePopupShouldBeShown() {
  const Ref<RaceModeManager> race = RaceModeManager::Instance();
  if (!race || !Config<KWZRaceModeRemoteConfig>().RaceMode) return false;
  if (!std::exchange(racePopupStatusOnExoticPopup_, false)) return false;
  race->ShowStartPopup();
  return true;
}

bool ExoticLevelManager::IsShowing(const Offer& offer) const {
  const Ref<GameObject>& view = this->*offer.placed;
  return (view && view->IsActive()) || ScenePopupBindings::IsShowing(*this, offer.popup);
}
void ExoticLevelManager::Hide(const Offer& offer) {
  ScenePopupBindings::Hide(*this, offer.popup);
  game::Show(this->*offer.placed, false);
}

int ExoticLevelManager::CalculateLevelIDFromLevelNumber(int level, LevelType type) {
  return std::max(ExoticLevelSchedule::CountBefore(level, type) - 1, 0);
}

void ExoticLevelManager::Play(LevelType type) {
  const Offer& offer = Of(type);
  VortelAnalyticsManager::Track(std::string(offer.event) + "Play", {{offer.number, LevelChoice::Number(type)}});
  (type == LevelType::BOSS ? isBossLevel : isBonusLevel) = true;
  NoteAccepted();
  StartRVLevel(true);
}

void ExoticLevelManager::StartRVLevel(bool success) {
  const LevelType chosen = isBossLevel ? LevelType::BOSS : isBonusLevel ? LevelType::ASRM : LevelType::NORMAL;
  isBonusLevel = isBossLevel = false;
  LevelChoice::Choose(success ? chosen : LevelType::NORMAL);
  if (!success) return;
  LevelChoice::AnswerOffer();
  // the offers have closed with the scene
  for (const Offer* offer : {&bonus, &boss}) game::Show(this->*offer->placed, false);
  const auto last = LevelChoice::LastTaken(chosen);
  if (LevelChoice::IsExotic() && last) LevelChoice::SetLastTaken(chosen, *last + 1);
  if (!showEvenWithSagaMap) {
    if (const Ref<GameManager> game = Expected<GameManager>()) game->ReloadScene();
    return;
  }
  const Ref<SceneLoader> scenes = Expected<SceneLoader>();
  if (!scenes) return;
  SceneLoader::playsAtOnce = true;
  scenes->ReloadSagaMap(true);
  Graphics::HoldPicture();
}

// Returns the first level whose bonus or boss level does not wait for the player yet.
static int LevelThatIsNotDue(bool onlyDeclined) {
  if (onlyDeclined) return OfferedLevel() + (LevelChoice::IsOfferAnswered() ? 1 : 0);
  // The next level's bonus or boss level waits already.
  return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0) + 2;
}

// Keeps the number of waiting levels when a new configuration schedules more or fewer of a type: renumbers the last
// level that the player took. Waiting levels without a place in the new schedule are added when there is room.
static void FollowSchedule(int level) {
  constexpr const char* countedLevel = PlayerPrefsKeys::EXOTIC_COUNTED_LEVEL;
  const bool wasCounted = Preferences::Has(countedLevel);
  for (const LevelType type : ExoticLevelSchedule::GetActiveTypes()) {
    const std::string counted = "exoticCounted" + NameOf(type), withoutPlace = "exoticWithoutPlace" + NameOf(type);
    const int now = ExoticLevelSchedule::CountBefore(Preferences::GetInt(countedLevel), type);
    const int more = now - Preferences::GetInt(counted, now);
    const auto taken = LevelChoice::LastTaken(type);
    if (!wasCounted || !taken) {
      Preferences::Delete(withoutPlace);
    } else if (more != 0) {
      const int least = LevelChoice::Type() == type ? 0 : -1;  // a level that is not won yet may be given back
      const int wanted = *taken + more - Preferences::GetInt(withoutPlace), last = std::max(wanted, least);
      LevelChoice::SetLastTaken(type, last);
      Preferences::Set(withoutPlace, last - wanted);
    }
    Preferences::Set(counted, ExoticLevelSchedule::CountBefore(level, type));
  }
  Preferences::Set(countedLevel, level);
}

int ExoticLevelManager::CountWaiting(LevelType type, bool onlyDeclined) {
  const int level = LevelThatIsNotDue(onlyDeclined);
  FollowSchedule(level);
  const std::vector<LevelType> active = ExoticLevelSchedule::GetActiveTypes();
  if (std::ranges::find(active, type) == active.end()) return 0;
  const int latest = ExoticLevelSchedule::CountBefore(level, type) - 1;  // -1 before the first level of this type
  const auto last = LevelChoice::LastTaken(type);
  if (!last) LevelChoice::SetLastTaken(type, latest);  // earlier levels do not count
  const int waiting = std::max(latest - last.value_or(latest), 0);
  if (waiting <= mostWaiting) return waiting;
  LevelChoice::SetLastTaken(type, latest - mostWaiting);
  return mostWaiting;
}

// Selects the next waiting level. A level that was left before it was won waits again.
void ExoticLevelManager::SelectWaiting(LevelType type) {
  NoteAccepted();
  const LevelType left = LevelChoice::Type();
  if (left == type) return LevelChoice::Select(type);
  if (LevelChoice::IsExotic()) LevelChoice::SetLastTaken(left, LevelChoice::LastTaken(left).value_or(0) - 1);
  const int next = LevelChoice::LastTaken(type).value_or(-1) + 1;
  LevelChoice::SetLastTaken(type, next);
  LevelChoice::SetNumber(type, next);
  LevelChoice::Select(type);
}

void ExoticLevelManager::ContinueClicked() {
  if (!LevelChoice::IsOfferAnswered()) NoteRefused();
  LevelChoice::AnswerOffer();
  for (const Offer* offer : {&boss, &bonus}) {
    if (!IsShowing(*offer)) continue;
    Hide(*offer);
    return VortelAnalyticsManager::Track(std::string(offer->event) + "Skip",
                                         {{offer->number, LevelChoice::Number(offer->type)}});
  }
}

}  // namespace game
