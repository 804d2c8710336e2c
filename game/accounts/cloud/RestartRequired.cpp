#include "game/accounts/cloud/RestartRequired.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/accounts/cloud/AccountLoadingPopupData.h"
#include "game/accounts/cloud/AccountLoadingPopupView.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/popups/GamePopupRequests.h"
#include "game/ui/popups/PopupHandle.h"

namespace game {

bool RestartRequired::IsRequired() { return static_cast<bool>(First<RestartRequired>()); }

void RestartRequired::Show(RestartReason reason) {
  Ref<RestartRequired> watcher = First<RestartRequired>();
  if (!watcher) {
    GameObject& object = Scenes::Active().AddObject("RestartRequiredWatcher");
    object.KeepBetweenScenes();
    watcher = object.Add<RestartRequired>();
    watcher->_reason = reason;
  } else if (watcher->_reason != RestartReason::AccountDeleted) {
    watcher->_reason = reason;
  }
  watcher->TryOpen();
}

void RestartRequired::OnFrame() {
  if (Clock::RealTime() < _next) return;
  _next = Clock::RealTime() + RetrySeconds;
  TryOpen();
}

void RestartRequired::TryOpen() {
  if (_handle && !_handle->IsCompleted()) return;
  const std::string title = _reason == RestartReason::AccountDeleted ? "ACCOUNT_DELETED" : "PROGRESS_READY";
  _handle =
      GamePopupRequests::Insist(AccountLoadingPopupView::PopupId,
                                AccountLoadingPopupData{.Message = LocalizationManager::GetString(title + "_TEXT"),
                                                        .ShowProgress = false,
                                                        .Title = LocalizationManager::GetString(title)});
}

}  // namespace game
