#pragma once
#include "game/Game.h"

namespace game {

// Counts coins up that a chest has brought.
class TrophyRoadCoinPanel : public Component {
 public:
  Ref<Label> gainCoinCountTxt;  // placed by the author

  void SetGainCountTxt(int gain, bool alreadyAdded);  // whether the purse holds them by now

 private:
  void Show(int coins);
};

}  // namespace game
