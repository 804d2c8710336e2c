/*
 * Forwards popup requests to the PopupManager singleton, and hands out null where OpenManager
 * finds no manager that is awake and accepting. Show keeps its running request by id, so repeated
 * calls share one popup. Push and Insist bypass that map and make a new request at each call.
 */
#include "game/parts/popups/GamePopupRequests.h"

#include "base/Letters.h"
#include "game/parts/popups/PopupManager.h"

namespace game {
using Request = std::shared_ptr<PopupHandle>;

// Null while popups are suspended.
static Ref<PopupManager> OpenManager() {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && popups->IsAwake() && !popups->IsSuspended() ? popups : nullptr;
}

bool GamePopupRequests::CanShow(const std::string& id) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && popups->IsRegistered(id);
}

bool GamePopupRequests::IsOpen(const std::string& id) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  return popups && std::ranges::any_of(popups->ActivePopups(), [&](const Request& popup) {
           return popup->Id == id && popup->State != PopupState::Closing;
         });
}

Request GamePopupRequests::Show(const std::string& id, Request parent) {
  const Ref<PopupManager> popups = OpenManager();
  if (!popups || IsBlank(id)) return nullptr;
  if (const auto known = requests.find(id); known != requests.end() && !known->second->IsCompleted()) {
    return known->second;
  }
  const Request request = parent ? popups->Push(id, {}, parent) : popups->Enqueue(id);
  // A request that was refused at once has already raised Completed, so the handler below could
  // not remove it from the map.
  if (request->IsCompleted()) return request;
  requests[id] = request;
  request->Completed.Add([id](PopupHandle& ended) {
    const auto known = requests.find(id);
    // After ResetRequests the id may belong to a newer request. Comparing the handles keeps the
    // end of the older one from erasing it.
    if (known != requests.end() && known->second.get() == &ended) requests.erase(known);
  });
  return request;
}

Request GamePopupRequests::ShowAbove(const std::string& id) {
  const Ref<PopupManager> popups = PopupManager::Instance();
  const Request top = popups ? popups->Top() : nullptr;
  return Show(id, top && top->State != PopupState::Closing ? top : nullptr);
}

Request GamePopupRequests::Push(const std::string& id, std::any data) {
  const Ref<PopupManager> popups = OpenManager();
  return popups ? popups->Push(id, std::move(data)) : nullptr;
}

Request GamePopupRequests::Insist(const std::string& id, std::any data) {
  const Ref<PopupManager> popups = OpenManager();
  if (!popups) return nullptr;
  const Request top = popups->Top();
  if (top && top->State != PopupState::Closing) return popups->Push(id, std::move(data));
  const Request request = popups->Enqueue(id, std::move(data));
  // With nothing open, loading starts in this call. While a popup is still closing, the request
  // stays queued but marked as immediate, and the manager tries it again when that popup has
  // closed.
  popups->PresentImmediately(request);
  return request;
}

}  // namespace game
