#pragma once
#include <string>

namespace game {

// Which live events are on, by their names in any spelling, and the points that the player has in the present one.
class EventManager {
 public:
  static void AddEvent(const std::string& name);
  static void RemoveEvent(const std::string& name);
  static bool HasEvent(const std::string& name);

  static int HeldBonusPoints();  // not yet paid in
  static void SetHeldBonusPoints(int points);
  static int BonusPoints();
  static void SetBonusPoints(int points);
};

}  // namespace game
