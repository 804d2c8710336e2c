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
  if (!paused) return;
  SaveData::FlushLocal(true);
  CloudSaveSync::Tick(true);
}

}  // namespace game
