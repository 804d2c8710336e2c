#pragma once
#include "base/Event.h"
#include "base/Time.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Protects the player's countries from rivals for some days. Add this component to the object of
// WorldV3SimulationController.
class WorldV3GoldenShieldController : public SingletonMB<WorldV3GoldenShieldController> {
 public:
  Event<bool> OnGoldenShieldBecomeActive;  // false: the shield has ended

  static bool IsOffered();  // true if the player has won enough levels
  bool IsGoldenShieldActive() const { return isGoldenShieldActive_; }
  static int goldenShieldDurationSeconds();
  double MissingTime() const;           // remaining seconds; valid only while the shield is active
  void SetActivated(bool isActivated);  // true: restarts the whole time
  static int Price();                   // in gems, from EconomyConfig; 0 if the shield is free
  static bool CanBuy();                 // true if the player has enough gems
  void Buy();                           // activates the shield and spends its price; does nothing unless CanBuy is true

 private:
  void OnCreated() override;
  void OnFrame() override;
  bool isGoldenShieldActive_ = false;
  Date activatedTime_;  // while active
};

}  // namespace game
