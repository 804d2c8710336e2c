#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Carries out what the map asked for when a level is entered: a video first, the shop, the settings.
class LegacyUIOpener : public Component {
 public:
  void CompleteGameplayEntry(bool coldLoad);
  void SuspendForLevelTransition();

 protected:
  void OnStart() override { CompleteGameplayEntry(true); }
  void OnDestroyed() override { SuspendForLevelTransition(); }

 private:
  void PlayVideo(int generation);
  void RVPlayed(bool success);
  bool IsEntryCurrent(int generation) const { return !entrySuspended && generation == entryGeneration; }

  int entryGeneration = 0;
  bool entrySuspended = false;
  Playback entryDelay;
};

}  // namespace game
