#pragma once
#include <limits>
#include <set>
#include <vector>

#include "game/common/helpers/OfPlayer.h"

namespace game {

// The break between two runs. After a win, the player sees two screens at most: the win panel, and one of the screens
// below. The others wait for a later break.
//
// Each screen belongs to a manager, which knows when the screen is due, and opens it if TakeRoomFor returns true.
// `scenes/run/LevelBreaks.cpp` lists which screens come first, and how long each may wait. A screen that is not in
// these lists never waits. After a restart of the game, no screen was seen yet.
class LevelBreak {
 public:
  enum class Screen {
    ChestRoom,
    Promotion,   // to the next league, with its chest
    League,      // the climb in the leaderboard
    Country,     // the player's country grows
    WorldNews,   // announces the world map
    Chest,       // of the map, or the prize of a word hunt
    SecondMode,  // introduces the second mode
    Greeting,    // a SagaMapStartupEventBase
    Rating,
    RaceResult,  // never waits
    BallShop,    // opens by itself, once
    LevelOffer,  // of a bonus or boss level
    Race,
    Missions,  // introduces the missions
  };

  static constexpr int Ever = std::numeric_limits<int>::max();
  struct Rule {
    Screen screen;
    int longestWait = 0;        // after so many levels, the screen opens even if the player has seen another one
    bool (*isDue)() = nullptr;  // while it returns true, the screens after this one in the list wait
    // For an offer that becomes rare if the player always refuses it: the preference that counts the refusals in a row.
    const char* refusals = nullptr;
  };
  // The screens that open after a run or at home, and those that open in a level before the run. The first ones come
  // first.
  inline static std::vector<Rule> atHome, beforeRun;

  // Returns true if the screen may open now, and counts it as seen: the caller opens it at once.
  static bool TakeRoomFor(Screen screen);
  // The two halves of TakeRoomFor, for a screen that opens later than its manager asks, or perhaps not at all.
  // `waited`: for how many levels the screen has waited already.
  static bool HasRoomFor(Screen screen, int waited = 0);
  static void Note(Screen screen) { seen->insert(screen); }  // call it when the screen opens
  static int LongestWait(Screen screen);
  static bool HasSeen(Screen screen) { return seen->contains(screen); }
  // Call when the player refuses an offer. Returns after how many levels the offer may come again: `usual`, or up to
  // four times as many after several refusals in a row.
  static int Refuse(Screen offer, int usual);
  static void Accept(Screen offer);     // call when the player accepts it: the next refusal is the first one again
  static void End() { seen->clear(); }  // the GameManager calls it when the next run starts

 private:
  static const Rule* RuleOf(Screen screen);
  inline static OfPlayer<std::set<Screen>> seen;
};

}  // namespace game
