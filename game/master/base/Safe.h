#pragma once
#include <string>

#include "base/Event.h"
#include "game/Game.h"

namespace engine {
class Animator;
}

namespace game {

// A safe of a steal: closed, or open with what was in it.
class Safe : public Component {
 public:
  enum class RewardType { Bomb, CashLow, CashMid, CashHigh, Jackpot };

  // ---- placed by the author; all but the button may be missing ----
  Ref<Button> button;
  Ref<engine::Animator> animator;  // shakes it when it opens
  Ref<Picture> image, bombInit;    // the safe itself; the bomb in it
  Ref<Picture> glow;               // behind it, when it is open
  Ref<Label> amount;               // of the cash in it
  int index = 0;
  // The open safe, by what is in it.
  std::string spriteCashLow = "sprites/moulded/safe-open1", spriteCashMid = "sprites/moulded/safe-open2";
  std::string spriteCashHigh = "sprites/moulded/safe-open3", spriteTreasure = spriteCashHigh;

  Event<int> OnTrySafeOpen;  // it is closed, and was tapped
  bool IsSafeOpen = false;

  void Init(float delay);                                           // closed; it comes after so many seconds
  void OpenSafe(RewardType content, float wait = 0, int cash = 0);  // what is in it is seen after so many seconds
  void SetImage(RewardType content, int cash = 0);                  // open, with that in it
  void HideBomb();
  void OnClick(int safeIndex);  // its button does it
  GameObject& GetCash() const;
  GameObject& GetBombInit() const;

 private:
  void OnCreated() override;
};

}  // namespace game
