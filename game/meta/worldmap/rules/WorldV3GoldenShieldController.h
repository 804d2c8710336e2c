#pragma once
#include "base/Event.h"
#include "base/Time.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// Keeps rivals away from the player's countries for some days. Lies beside the WorldV3SimulationController.
class WorldV3GoldenShieldController : public SingletonMB<WorldV3GoldenShieldController> {
 public:
  Event<bool> OnGoldenShieldBecomeActive;  // false: its time is over

  static bool IsOffered();  // to players who have won enough levels
  bool IsGoldenShieldActive() const { return isGoldenShieldActive_; }
  static int goldenShieldDurationSeconds();
  double MissingTime() const;           // of an active one, in seconds; negative when it is over
  void SetActivated(bool isActivated);  // true: the whole time begins again

 private:
  void OnCreated() override;
  void OnFrame() override;
  bool isGoldenShieldActive_ = false;
  Date activatedTime_;  // while it is active
};

}  // namespace game
