#pragma once
#include <string>

namespace game {

// Knows which live events are on. This list is empty after each start of the program. The case of event names does not
// matter. Also stores the player's event points in the save; all events share them.
class EventManager {
 public:
  static void AddEvent(const std::string& name);
  static void RemoveEvent(const std::string& name);
  static bool HasEvent(const std::string& name);

  // Two separate balances. The caller decides when held points become bonus points, and changes both.
  static int HeldBonusPoints();
  static void SetHeldBonusPoints(int points);
  static int BonusPoints();
  static void SetBonusPoints(int points);
};

}  // namespace game
