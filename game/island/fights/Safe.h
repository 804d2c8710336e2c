#pragma once
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"

namespace engine {
class Animator;
}

namespace game {

// One of the rival's safes in PanelStealController: closed, or open with its content.
class Safe : public Component {
 public:
  enum class RewardType { Bomb, CashLow, CashMid, CashHigh, Jackpot };

  // ---- set in the scene; all but the button may be null ----
  Ref<Button> button;
  Ref<engine::Animator> animator;  // shakes the opening safe
  Ref<Picture> image, bombInit;    // the safe, and the bomb in it
  Ref<Picture> glow;               // behind an open safe
  Ref<Label> amount;               // of the cash
  int index = 0;
  // Pictures of the open safe, by content.
  std::string spriteCashLow = "sprites/moulded/safe-open1", spriteCashMid = "sprites/moulded/safe-open2";
  std::string spriteCashHigh = "sprites/moulded/safe-open3", spriteTreasure = spriteCashHigh;

  Event<int> OnTrySafeOpen;  // a closed safe was tapped
  bool IsSafeOpen = false;

  void Init(float delay);                                           // closes the safe; it appears after `delay` seconds
  void OpenSafe(RewardType content, float wait = 0, int cash = 0);  // shows the content after `wait` seconds
  void SetImage(RewardType content, int cash = 0);                  // shows the open safe
  void HideBomb();
  void OnClick(int safeIndex);  // called by the button

  // ---- for callers outside this game ----
  GameObject& GetCash() const;
  GameObject& GetBombInit() const;

 private:
  void OnCreated() override;
};

}  // namespace game
