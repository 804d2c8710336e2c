#pragma once
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class Confetti;

// A closed chest on a panel. It wiggles from time to time, in real time.
class TrophyChest : public Component {
 public:
  Ref<Picture> chestObject;  // set in the scene; on a child object
  Ref<Transform> rays;       // rotate behind the chest
  Ref<Confetti> coinsParticles, smokeParticles;

  void Close(const std::string& look);  // `look`: such as "sprites/large/chest"; the open chest has "-open" at the end
  void ActivateChest(bool shown);       // shows or hides the chest, but not its rays
  float LaunchClaimBehaviour();         // shakes the chest, then opens it; returns the seconds until it opens
  void ActivateRays(bool shown);
  void LaunchSmokeParticles();
  void LaunchCoinsParticles();

  // ---- for callers outside this game ----
  void LaunchDeniedBehaviour();  // the chest disappears in smoke
  void ResetClaimBehaviour() { ActivateRays(false); }

 private:
  void OnFrame() override;
  void OnDisabled() override;
  void Wiggle(int times);
  void Open();

  std::string look_;
  Playback moves_;
  bool isClosed_ = false;
  double nextWiggle_ = 0;
};

}  // namespace game
