#include "game/accounts/cloud/RestartRequired.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/accounts/cloud/AccountLoadingPopupData.h"
#include "game/accounts/cloud/AccountLoadingPopupView.h"
#include "game/ui/LocalizationManager.h"
#include "game/ui/PopupManager.h"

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
  const Ref<PopupManager> popups = PopupManager::Instance();
  if (!popups || !popups->IsAwake() || popups->IsSuspended()) return;
  const std::string title = _reason == RestartReason::AccountDeleted ? "ACCOUNT_DELETED" : "PROGRESS_READY";
  const AccountLoadingPopupData data{.Message = LocalizationManager::GetString(title + "_TEXT"),
                                     .ShowProgress = false,
                                     .Title = LocalizationManager::GetString(title)};
  const PopupManager::Request top = popups->Top();
  if (top && top->State != PopupState::Closing) {
    _handle = popups->Push(AccountLoadingPopupView::PopupId, data);
  } else {
    _handle = popups->Enqueue(AccountLoadingPopupView::PopupId, data);
    popups->PresentImmediately(_handle);
  }
}

}  // namespace game
