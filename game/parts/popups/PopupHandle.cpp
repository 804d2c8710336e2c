/*
 * Passes calls on to the owning manager, and records how the request ended. Without an owner,
 * Close and Cancel do nothing and SetPriority returns false.
 */
#include "game/parts/popups/PopupHandle.h"

#include "game/parts/popups/PopupManager.h"

namespace game {
ENUM_NAMES(PopupCompletion, Closed, Cancelled, Failed)

Wait PopupHandle::Ended() const {
  return Until([self = shared_from_this()] { return self->IsCompleted(); });
}

void PopupHandle::Close(std::any result) {
  if (Owner) Owner->Close(shared_from_this(), std::move(result));
}
void PopupHandle::Cancel() {
  if (Owner) Owner->Cancel(shared_from_this());
}
bool PopupHandle::SetPriority(int priority) { return Owner && Owner->SetPriority(shared_from_this(), priority); }

void PopupHandle::NotifyOpened() {
  WasShown = true;
  // Emptied before it is raised, so that a second call finds no subscribers.
  std::exchange(Opened, {}).Raise(*this);
}

void PopupHandle::Finish(PopupCompletion completion, const std::string& error) {
  if (IsCompleted()) return;
  if (completion == PopupCompletion::Failed) LogError("[Popups] {} failed: {}", Id, error);
  // Keeps this object alive while subscribers let go of theirs, as GamePopupRequests does when it
  // erases its entry.
  const std::shared_ptr<PopupHandle> self = shared_from_this();
  State = PopupState::Completed;
  Completion = completion;
  if (completion != PopupCompletion::Closed) Result.reset();
  Error = error;
  // The working fields are emptied before Completed is raised. Subscribers can still read Result
  // and Error.
  Data.reset();
  Instance.reset();
  Owner = nullptr;
  Definition = nullptr;
  Parent = nullptr;
  Completed.Raise(*this);
  Opened = Completed = {};  // also removes later subscribers, which may keep the handle alive
}

}  // namespace game
