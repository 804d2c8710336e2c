#pragma once
#include "game/common/Game.h"

namespace game {

// Shows the player's coins, and counts them up by the coins from a chest.
class TrophyRoadCoinPanel : public Component {
 public:
  Ref<Label> gainCoinCountTxt;  // set in the scene

  void SetGainCountTxt(int gain, bool alreadyAdded);  // `alreadyAdded`: the balance already includes these coins

 private:
  void Show(int coins);
};

}  // namespace game
