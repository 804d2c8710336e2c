#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class Confetti;

// A chest on a panel that waits to be opened: now and then it wiggles. Real time.
class TrophyChest : public Component {
 public:
  Ref<Picture> chestObject;  // placed by the author, on an object below
  Ref<Transform> rays;       // behind it; they turn
  Ref<Confetti> coinsParticles, smokeParticles;

  void Close(const std::string& look);  // "sprites/large/chest"; with "-open" at its end it is the open one
  void ActivateChest(bool shown);       // without its rays
  float LaunchClaimBehaviour();         // shakes and bursts open; gives the seconds until it is open
  void LaunchDeniedBehaviour();         // it is gone in a puff
  void ResetClaimBehaviour() { ActivateRays(false); }
  void ActivateRays(bool shown);
  void LaunchSmokeParticles();
  void LaunchCoinsParticles();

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
