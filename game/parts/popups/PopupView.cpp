/*
 * Carries a view through one use, from Prepare to Release, and reports the end of its opening and
 * closing to the handle's Owner. handle_ marks the current use: a report with another request is
 * dropped, so a late callback does nothing. Without a PopupTransition, the default OnOpen and
 * OnClose report at once.
 */
#include "game/parts/popups/PopupView.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Group.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupTransition.h"

namespace game {
using Request = std::shared_ptr<PopupHandle>;

void PopupView::RequestClose() {
  // The local copy keeps the handle alive if closing leads to Release, which clears handle_.
  if (const Request request = handle_) request->Close();
}
void PopupView::CompleteOpen(const Request& request) {
  if (request && request == handle_ && request->Owner) request->Owner->NotifyOpened(request);
}
void PopupView::CompleteClose(const Request& request) {
  if (request && request == handle_ && request->Owner) request->Owner->NotifyClosed(request);
}

void PopupView::OnOpen(const Request& request) {
  const Ref<PopupTransition> transition = Get<PopupTransition>();
  if (!transition) return CompleteOpen(request);
  transition->Play(true, [this, request] { CompleteOpen(request); });
}
void PopupView::OnClose(const Request& request) {
  const Ref<PopupTransition> transition = Get<PopupTransition>();
  if (!transition) return CompleteClose(request);
  transition->Play(false, [this, request] { CompleteClose(request); });
}

void PopupView::Initialize() {
  if (initialized_) return;
  group_ = Get<Group>();
  OnInitialize();
  // Set last: if OnInitialize throws, the next Prepare tries again.
  initialized_ = true;
}

void PopupView::Prepare(const Request& request) {
  Initialize();
  handle_ = request;
  SetGroup(true);
  OnPrepare(request->Data);
}

void PopupView::Release(PopupCompletion completion) {
  // Cleared first, so that RequestClose or CompleteClose called from OnRelease does nothing.
  handle_ = nullptr;
  StopRoutines();
  try {
    OnRelease(completion);
  } catch (...) {
    SetGroup(false);
    throw;
  }
  SetGroup(false);
}

void PopupView::SetGroup(bool blocksTouches) {
  if (!group_) return;
  group_->SetAlpha(1);
  group_->SetInteractable(false);
  group_->SetBlocksTouches(blocksTouches);
}

}  // namespace game
