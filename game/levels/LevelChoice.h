#pragma once
#include <optional>

#include "game/config/LevelType.h"

namespace game {
struct LevelScriptableObject;

enum class MissionChoice { None, Requested, Chosen };  // requested: the next gameplay scene chooses the mission level

// Which level comes next: the one on the player's path, or a bonus, boss or mission level instead. Such a level stays
// chosen, even over restarts, until it is won or given up. Only this class uses the preferences behind it.
class LevelChoice {
 public:
  // ---- the next or current level ----
  static LevelType Type();  // NORMAL, ASRM, BOSS or MISSION
  static bool IsExotic();   // a bonus or boss level
  static MissionChoice Mission();
  static int Number(LevelType exotic);  // its number among levels of its kind, from 0
  // An ordinary level that was chosen directly, not by its number; or null. Reset on the home screen.
  inline static const LevelScriptableObject* Specific = nullptr;

  // ---- choosing ----
  static void SetNumber(LevelType exotic, int number);
  static void Choose(LevelType type);  // replaces any other; NORMAL: back to the path
  static void RequestMission();
  // For the map: has no effect until the player starts. NORMAL clears the selection.
  static void Select(LevelType type) { selected = type; }
  static LevelType Selected() { return selected; }
  // Call when the player starts. Chooses the selected level, or the one accepted earlier, unless the player goes to an
  // older level.
  static void Confirm(bool isNewestLevel);
  static void DropSwitchedOff();  // drops kinds that the configuration no longer has

  // ---- how it ends ----
  static void Begin();         // call when a level is built
  static void Finish();        // call when it is won
  static LevelType LastWon();  // NORMAL after the next Begin
  static void CountLostTry();  // of a bonus or boss level
  static void GiveUpIfHard();  // gives up after two losses
  static void GiveUp();        // a bonus or boss level: returns to the path; the level will be offered again

  // ---- the offer of a bonus or boss level, once for each level on the path ----
  static bool IsOfferAnswered();
  static void AnswerOffer();

  // ---- the latest one that the player has taken: later ones wait on the map ----
  static std::optional<int> LastTaken(LevelType exotic);  // its number; empty if none was recorded
  static void SetLastTaken(LevelType exotic, int number);

 private:
  inline static LevelType selected = LevelType::NORMAL;
};

}  // namespace game
