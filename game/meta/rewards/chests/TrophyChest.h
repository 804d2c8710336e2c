#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class Confetti;

// A chest on a panel that waits to be opened: now and then it wiggles. Real time.
class TrophyChest : public Component {
 public:
  Ref<Picture> m_ChestObject;  // placed by the author, on an object below
  Ref<Transform> m_Rays;       // behind it; they turn
  Ref<Confetti> m_CoinsParticles;

  void ActivateChest(const std::string& look);  // "sprites/large/chest"; with "-open" at its end it is the open one
  float LaunchClaimBehaviour();                 // shakes and bursts open; gives the seconds until it is open

 private:
  void OnFrame() override;
  void OnDisabled() override;
  void Wiggle(int times);
  void Open();

  std::string look;
  Playback moves;
  bool isClosed = false;
  double nextWiggle = 0;
};

}  // namespace game
