/*
 * Passes requests on to the one PopupManager. Show shares the latest request of each id between
 * callers, while Push and Insist ask for a new popup every time. All of them get null when the
 * manager is missing, not awake or suspended.
 */
#include "game/ui/popups/GamePopupRequests.h"

#include "game/ui/popups/PopupManager.h"

namespace game {
using Request = std::shared_ptr<PopupHandle>;

// None while it takes no requests.
static Ref<PopupManager> OpenManager() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && popups->IsAwake() && !popups->IsSuspended() ? popups : nullptr;
}

bool GamePopupRequests::CanShow(const std::string& id) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && popups->IsRegistered(id);
}

Request GamePopupRequests::Show(const std::string& id, Request parent) {
  static std::map<std::string, Request> requests;  // the latest one of each id
  const Ref<PopupManager> popups = OpenManager();
  if (!popups || id.empty()) return nullptr;
  Request& latest = requests[id];
  // A request that is still under way is handed out again, and `parent` then has no effect. One
  // that has completed, by failure too, makes room for a new one.
  if (!latest || latest->IsCompleted()) latest = parent ? popups->Push(id, {}, parent) : popups->Enqueue(id);
  return latest;
}

Request GamePopupRequests::ShowAbove(const std::string& id) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return Show(id, popups ? popups->Top() : nullptr);
}

Request GamePopupRequests::Push(const std::string& id, std::any data) {
  const Ref<PopupManager> popups = OpenManager();
  return popups ? popups->Push(id, std::move(data)) : nullptr;
}

Request GamePopupRequests::Insist(const std::string& id, std::any data) {
  const Ref<PopupManager> popups = OpenManager();
  if (!popups) return nullptr;
  const Request top = popups->Top();
  // A child goes with its parent, so below a closing popup it would soon vanish; then the request
  // gets no parent and is presented at once.
  if (top && top->State != PopupState::Closing) return popups->Push(id, std::move(data));
  const Request request = popups->Enqueue(id, std::move(data));
  popups->PresentImmediately(request);
  return request;
}

}  // namespace game
