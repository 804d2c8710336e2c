#pragma once
#include <optional>

#include "game/config/LevelType.h"

namespace game {
struct LevelScriptableObject;

enum class MissionChoice { None, Requested, Chosen };  // requested: the next gameplay scene finds out which one it is

// Which level comes next: the one on the player's path, or a bonus, boss or mission level in its place. That one stays,
// also over restarts, until it is won or given up. Nobody else touches the preferences behind it.
class LevelChoice {
 public:
  // ---- what comes next, or is being played ----
  static LevelType Type();  // NORMAL, ASRM, BOSS or MISSION
  static bool IsExotic();   // a bonus or boss level
  static MissionChoice Mission();
  static int Number(LevelType exotic);  // which one of its kind, from 0
  // An ordinary level that was chosen by itself and not by its number, or null. Forgotten at home.
  inline static const LevelScriptableObject* Specific = nullptr;

  // ---- choosing ----
  static void SetNumber(LevelType exotic, int number);
  static void Choose(LevelType type);  // in place of any other; NORMAL: back to the path
  static void RequestMission();
  // On the map: nothing changes until the player starts. NORMAL takes the selection back.
  static void Select(LevelType type) { selected = type; }
  static LevelType Selected() { return selected; }
  // The player starts. What he selected comes, or what he has accepted before, unless he goes to an older level.
  static void Confirm(bool isNewestLevel);
  static void DropSwitchedOff();  // kinds that the configuration no longer has

  // ---- how it ends ----
  static void Begin();         // a level is built
  static void Finish();        // it is won
  static LevelType LastWon();  // NORMAL from the next Begin on
  static void CountLostTry();  // of a bonus or boss level
  static void GiveUpIfHard();  // lost twice
  static void GiveUp();        // a bonus or boss level: the player is back on the path, and will be asked again

  // ---- the offer of a bonus or boss level, once for each level on the path ----
  static bool IsOfferAnswered();
  static void AnswerOffer();

  // ---- the latest one that he has taken: those after it wait at home ----
  static std::optional<int> LastTaken(LevelType exotic);  // its number; none before anybody has counted
  static void SetLastTaken(LevelType exotic, int number);

 private:
  inline static LevelType selected = LevelType::NORMAL;
};

}  // namespace game
