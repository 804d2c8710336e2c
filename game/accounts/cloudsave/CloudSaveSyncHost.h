#pragma once
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// Calls CloudSaveSync::Tick every few seconds, right after a restart by GameReboot, and when the game goes to the
// background or comes back. Created by CloudSaveSync; lives as long as the game.
class CloudSaveSyncHost : public SingletonMB<CloudSaveSyncHost> {
 public:
  static constexpr double TickSeconds = 5;

 private:
  void OnFrame() override;
  void OnCreated() override;
  void SetPaused(bool paused);

  OfPlayer<double> nextTick_;  // by base::Uptime
};

}  // namespace game
