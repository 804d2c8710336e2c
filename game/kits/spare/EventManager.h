#pragma once
#include <string>

namespace game {

// Knows which live events are on, until the program ends. Stores the player's points in the current event. The case of
// event names does not matter.
class EventManager {
 public:
  static void AddEvent(const std::string& name);
  static void RemoveEvent(const std::string& name);
  static bool HasEvent(const std::string& name);

  static int HeldBonusPoints();  // points that are not paid out yet
  static void SetHeldBonusPoints(int points);
  static int BonusPoints();
  static void SetBonusPoints(int points);
};

}  // namespace game
