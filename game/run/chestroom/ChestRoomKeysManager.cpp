#include "game/run/chestroom/ChestRoomKeysManager.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/flow/LevelBreak.h"

namespace game {

namespace {
constexpr const char* TotalCollectedKey = PlayerPrefsKeys::CHEST_KEYS;
constexpr const char* LasCollectedKeyLevel = PlayerPrefsKeys::CHEST_KEY_LEVEL;

constexpr double longestWait = 3;
constexpr int most = 99;  // limits damaged values
}  // namespace

void ChestRoomKeysManager::OnCreated() { KeepFirst(instance_, *this); }

int ChestRoomKeysManager::KeysCount() { return std::clamp(Preferences::GetInt(TotalCollectedKey), 0, most); }
void ChestRoomKeysManager::SetKeysCount(int keys) {
  LogInfo("Keys: {} to {}", KeysCount(), keys);
  Preferences::Set(TotalCollectedKey, keys);
}
int ChestRoomKeysManager::LastCollectedKey() { return Preferences::GetInt(LasCollectedKeyLevel); }
void ChestRoomKeysManager::SetLastCollectedKey(int level) { Preferences::Set(LasCollectedKeyLevel, level); }

int ChestRoomKeysManager::CurrentKeys() const { return KeysCount() + pendingKeys; }
bool ChestRoomKeysManager::ShouldSpawnKey(int level) const {
  return ChestRoomAdapter::IsInAB() && LastCollectedKey() + levelsWithoutKey < level;
}

void ChestRoomKeysManager::ComputeKeyCollected(int level) {
  ++*pendingKeys;
  pendingKeyLevel = level;
  onKeyCollected.Raise();
}

void ChestRoomKeysManager::CommitPendingKeys() {
  if (pendingKeys == 0) return;
  SetLastCollectedKey(pendingKeyLevel);
  AddKeys(std::exchange(*pendingKeys, 0));
}

void ChestRoomKeysManager::AddKeys(int count) { SetKeysCount(KeysCount() + count); }

void ChestRoomKeysManager::KeyCollected() {
  AddKeys(1);
  onKeyCollected.Raise();
}

// Stores each used key at once, so that no key is lost if the program ends.
void ChestRoomKeysManager::UseKey() {
  if (KeysCount() > 0) SetKeysCount(KeysCount() - 1);
}

void ChestRoomKeysManager::TryOpenChestRoom(std::function<void()> onClose) {
  const auto close = std::make_shared<std::function<void()>>(std::move(onClose));
  const auto leave = [close] {
    if (const auto once = std::exchange(*close, nullptr)) once();
  };
  if (!CanOpenChestRoom() || !LevelBreak::HasRoomFor(LevelBreak::Screen::ChestRoom)) return leave();
  const auto open = [this, leave] {
    FindRoom();
    room->Show([this, leave] {
      ScenePopupBindings::Hide(*this, popup);
      leave();
    });
  };
  if (!ScenePopupBindings::Show(*this, popup, open, {}, GamePopupRequests::WinFlow)) return ShowPanel(leave);
  // The player must be able to continue if the popup never opens or is closed by other code. If the player leaves the
  // level, this manager is suspended, and no callback follows.
  const std::shared_ptr<PopupHandle> request = ScenePopupBindings::HandleFor(*this, popup);
  if (!request || request->IsCompleted()) return leave();
  request->Completed.Add(this, [leave](PopupHandle&) {
    const Ref<PopupManager> popups = PopupManager::Instance();
    if (popups && !popups->IsSuspended()) leave();
  });
  // Cancels the request if another popup stays open for too long. The player keeps the keys for the next time.
  CallAfter(this, RealSeconds(longestWait), [request] {
    if (request->State == PopupState::Queued) request->Cancel();
  });
}

void ChestRoomKeysManager::FindRoom() {
  if (!room) room = First<ChestRoomAdapter>();
}

void ChestRoomKeysManager::ShowPanel(std::function<void()> leave) {
  FindRoom();
  if (!room && chestRoomPanel) {
    panel_ = chestRoomPanel.Copy(Place());
    room = panel_->FindBelow<ChestRoomAdapter>();
  }
  if (!room) return leave();
  if (!panel_) panel_ = room->Object();
  panel_->SetActive(true);
  room->Show([this, leave = std::move(leave)] {
    HidePanel();
    leave();
  });
  VortelAnalyticsManager::Track(Constants::Tracking::ChestRoom::c_CHESTROOMOPEN_ID);
}

void ChestRoomKeysManager::HidePanel() {
  if (panel_) panel_->SetActive(false);
}

}  // namespace game
