#pragma once
#include <string>

#include "game/Game.h"

namespace game {

// Decides which screen of the second mode is shown: the lobby, a round, the shop, the island or a rival's.
// CoreEventHandler hands the commands of the channel "CORE" to it.
class VortelMaster : public Component {
 public:
  std::string currentSubMenu;  // "lobby", "ingame", "shop", "build", "attack" or "steal"

  void SetMode(const std::string& key, float time);
  void Play();
  void Pause(bool val);
  void Resume();
  void Reset();
  void ResetLost();
  void ResetPosition();
  void ToggleAutoPlay(bool val);
  void CheckStartPopups();
  void SetValue(const std::string& from, int value, int valueMultiplier);  // "steal": what it has brought
  void Revenge(const std::string& userID);
  void AfterIS(bool isAvailable, const std::string& key);
};

}  // namespace game
