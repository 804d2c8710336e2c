#pragma once
#include <string>
#include <vector>

namespace game {

// The player's island and countries, which no section of the save has. They stay on this device, and wait for him while
// somebody else plays there with an account of his own.
struct DeviceProgress {
  static const std::vector<std::string>& Keys();       // of the preferences
  static void SetAside(const std::string& accountId);  // does nothing for a guest, who has none to come back with
  static void BringBack(const std::string& accountId);
};

}  // namespace game
