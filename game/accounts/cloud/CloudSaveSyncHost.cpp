#include "game/accounts/cloud/CloudSaveSyncHost.h"

#include "engine/platform/Clock.h"
#include "game/accounts/cloud/CloudSaveSync.h"
#include "game/save/SaveData.h"

namespace game {

void CloudSaveSyncHost::OnFrame() {
  if (Clock::RealTime() < nextTick_) return;
  nextTick_ = Clock::RealTime() + TickSeconds;
  CloudSaveSync::Tick(false);
}

void CloudSaveSyncHost::OnPause(bool paused) {
  if (!paused) return;
  SaveData::FlushLocal(true);
  CloudSaveSync::Tick(true);
}

}  // namespace game
