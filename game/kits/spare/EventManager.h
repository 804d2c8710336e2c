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

  static int HeldBonusPoints();  // points that are held back; stored apart from BonusPoints
  static void SetHeldBonusPoints(int points);
  static int BonusPoints();
  static void SetBonusPoints(int points);
};

}  // namespace game
