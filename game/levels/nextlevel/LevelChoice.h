#pragma once
#include <optional>

#include "game/common/config/LevelType.h"
#include "game/common/helpers/OfPlayer.h"

namespace game {
struct LevelScriptableObject;

enum class MissionChoice { None, Requested, Chosen };  // Requested: the next gameplay scene chooses the mission level.

// Remembers which level comes next: the next level of the path, or a bonus, boss or mission level in its place. Such a
// level stays chosen, even after a restart of the game, until the player wins it or gives it up. Besides the save, only
// this class writes the preferences that choose such a level. The place on the path is also stored when the player
// starts a level (SceneLoader::LoadGameScene), and after a win (PlayerRunFlow::AdvanceLevel).
class LevelChoice {
 public:
  // ---- the next level ----
  static int Index();       // on the path; the first level is 0. Stays the same if Type is not NORMAL
  static LevelType Type();  // NORMAL, ASRM, BOSS or MISSION
  static bool IsExotic();   // a bonus or boss level
  static MissionChoice Mission();
  static int Number(LevelType exotic);  // number among the levels of this type, from 0
  // A level that was chosen directly instead of by its number, or null. Reset on the home screen.
  inline static OfPlayer<const LevelScriptableObject*> Specific;

  // ---- choosing ----
  static void SetNumber(LevelType exotic, int number);
  static void Choose(LevelType type);  // replaces an earlier choice; NORMAL returns to the path
  static void RequestMission();
  // Selects a type on the map. Has no effect until the player starts. NORMAL clears the selection.
  static void Select(LevelType type) { selected = type; }
  static LevelType Selected() { return selected; }
  // Call when the player starts a level. Chooses the selected type. If no type is selected, a chosen mission is
  // dropped, and a chosen bonus or boss level stays only if the player starts the newest level of the path.
  static void Confirm(bool isNewestLevel);
  static void DropSwitchedOff();  // ends the choice of types that the configuration has switched off

  // ---- the end of a level ----
  static void Begin();         // call when a level is built
  static void Finish();        // call when it is won, or when a mission is over
  static LevelType LastWon();  // NORMAL after the next Begin; MISSION also if the mission was not won
  static void CountLostTry();  // counts a loss of a bonus or boss level
  static void GiveUpIfHard();  // calls GiveUp after two losses
  // Leaves a bonus or boss level and returns to the path. The level waits on the map. The newest one is offered again.
  static void GiveUp();
  // Call when the player tries a lost level again. If a bonus or boss level was offered at the player's present level
  // of the path, it is left, and offered again at once. Another one, which the player has chosen on the map, stays
  // chosen.
  static void TryAgain();

  // ---- the offer of a bonus or boss level, once for each level on the path ----
  static bool IsOfferAnswered();
  static void AnswerOffer();

  // ---- bonus and boss levels that wait on the map: all that are due and come after the last one that was started ----
  // The number of the last level of this type that the player has started. Empty if none was recorded.
  static std::optional<int> LastTaken(LevelType exotic);
  static void SetLastTaken(LevelType exotic, int number);

 private:
  inline static OfPlayer<LevelType> selected;
};

}  // namespace game
