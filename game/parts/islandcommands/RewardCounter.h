#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Counts up the reward of a round, then disappears.
class RewardCounter : public Component {
 public:
  Ref<Label> text;
  std::string picture;           // name of the sprite before the number; may be empty
  double secondsWithoutBet = 3;  // what SecondsFor(1) returns
  float widest = 0;              // greatest width, including the animation; 0: no limit

  void Show(int amount);
  void ShowWithMultiplier(int amount, int multiplier);  // first the amount, then the product
  void GiveWay();                                       // hides at once to make room for a popup
  // Returns the seconds to wait after a reward, until the player has seen it. `multiplier`: of the player's bet.
  static double SecondsFor(int multiplier);

 private:
  void OnStart() override;
  void Appear(int most);
  Tween CountTo(int from, int to, float seconds);
  void Leave(float after);
  void Write(int amount);
  Playback tweenAmount_;
  bool isShown_ = false;
  float swollen_ = 3;
};

}  // namespace game
