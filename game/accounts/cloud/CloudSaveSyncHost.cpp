#include "game/accounts/cloud/CloudSaveSyncHost.h"

#include "base/Time.h"
#include "game/accounts/cloud/CloudSaveSync.h"
#include "game/save/SaveData.h"

namespace game {

void CloudSaveSyncHost::OnFrame() {
  if (base::Uptime() < nextTick_) return;
  nextTick_ = base::Uptime() + TickSeconds;
  CloudSaveSync::Tick(false);
}

void CloudSaveSyncHost::OnPause(bool paused) {
  if (paused) SaveData::FlushLocal(true);
  CloudSaveSync::Tick(true);  // also on the way back: the device may have been let into the network of a café meanwhile
}

}  // namespace game
