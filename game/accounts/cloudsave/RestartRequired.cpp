#include "game/accounts/cloudsave/RestartRequired.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/accounts/cloudsave/AccountLoadingPopupData.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {

bool RestartRequired::IsRequired() { return static_cast<bool>(First<RestartRequired>()); }

void RestartRequired::Show(RestartReason reason) {
  Ref<RestartRequired> watcher = First<RestartRequired>();
  if (!watcher) {
    GameObject& object = Scenes::Active().AddObject("RestartRequiredWatcher");
    object.KeepBetweenScenes();
    watcher = object.Add<RestartRequired>();
    watcher->reason_ = reason;
  } else if (watcher->reason_ != RestartReason::AccountDeleted) {
    watcher->reason_ = reason;
  }
  watcher->TryOpen();
}

void RestartRequired::OnFrame() {
  if (Clock::ForegroundTime() < next_) return;
  next_ = Clock::ForegroundTime() + RetrySeconds;
  TryOpen();
}

std::string RestartRequired::Title(RestartReason reason) {
  return LocalizationManager::GetString(reason == RestartReason::AccountDeleted ? "ACCOUNT_DELETED" : "PROGRESS_READY");
}
std::string RestartRequired::Message(RestartReason reason) {
  return LocalizationManager::GetString(reason == RestartReason::ProgressRestored ? "PROGRESS_READY_TEXT"
                                                                                  : "ACCOUNT_DELETED_TEXT");
}

void RestartRequired::ResetStatics() {
  if (const Ref<RestartRequired> watcher = First<RestartRequired>()) watcher->Object().Destroy();
}

void RestartRequired::TryOpen() {
  if (handle_ && !handle_->IsCompleted()) return;
  handle_ = GamePopupRequests::Insist(
      AccountLoadingPopupView::PopupId,
      AccountLoadingPopupData{.Message = Message(reason_), .ShowProgress = false, .Title = Title(reason_)});
}

}  // namespace game
