#pragma once
#include <string>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Counts what a round has won up in the middle of the screen, and goes.
class RewardCounter : public Component {
 public:
  Ref<Label> text;
  std::string picture;           // of what is counted, before the number
  double secondsWithoutBet = 3;  // see SecondsFor
  float widest = 0;              // also while it swells; 0: as wide as it gets

  void Show(int amount);
  void ShowWithMultiplier(int amount, int multiplier);  // the amount first, then the product
  void GiveWay();                                       // goes at once: a popup comes to its place
  // Until a reward was counted and has landed, and the game may go on.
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
