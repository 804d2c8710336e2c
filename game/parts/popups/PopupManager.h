#pragma once
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/popups/PopupCatalog.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupInstances.h"

namespace game {

// Shows all popups. Callers request a popup by its id; the manager opens the requests one after another, and completes
// each handle exactly once. Requests without a parent wait until no popup is open. A child opens above its parent, and
// closes with it.
//
// Scene code uses ScenePopupBindings, all other code uses GamePopupRequests.
class PopupManager : public SingletonMB<PopupManager> {
 public:
  using Request = std::shared_ptr<PopupHandle>;
  using Priority = std::optional<int>;  // empty: the priority in the catalog

  // Throws if the catalog is invalid; no popup can open then.
  void Initialize(PopupCatalog popups, std::unique_ptr<IPopupPrefabLoader> loader = nullptr);

  Request Enqueue(const std::string& id, std::any data = {}, Priority priority = {});
  // Opens a child of `parent`. If `parent` is null, opens a child of the topmost popup.
  Request Push(const std::string& id, std::any data = {}, Request parent = nullptr, Priority priority = {});
  Request Replace(const Request& target, const std::string& id, std::any data = {}, Priority priority = {});
  void PresentImmediately(const Request& request);  // opens it in this frame, if no other request is before it
  bool SetPriority(const Request& request, int priority);
  void Close(Request request, std::any result = {});  // cancels the request if its popup has not begun to open
  void Cancel(Request request);

  static Request FailedHandle(const std::string& id, const std::string& error);  // a request that has already failed

  void Suspend();  // cancels all popups, and refuses requests until Resume
  void Resume();
  void ClearAll(bool keepCache);
  void Prewarm(const std::string& id, int count);
  void ClearCache() { instances_.ClearCache(!suspended_); }

  bool IsRegistered(const std::string& id) const;  // true if the catalog has the popup
  bool IsSuspended() const { return suspended_; }
  bool IsBlocking() const { return blocking_; }  // true while a modal popup is open
  Request Top() const { return stack_.empty() ? nullptr : stack_.back(); }
  const std::vector<Request>& ActivePopups() const { return stack_; }  // lowest first
  int PendingCount() const { return static_cast<int>(pending_.size()) + (loading_ ? 1 : 0); }
  float Timeout() const { return catalog_.operationTimeout; }  // seconds for each step of a popup
  int CachedCount() const { return instances_.CountCached(); }
  static bool LeavesBackKey();               // true if the back key was pressed in this frame and no popup is open
  Event<PopupManager&> PresentationChanged;  // raised when popups open, close or change their order

  // Called by PopupView when its animation has ended.
  void NotifyOpened(Request request);
  void NotifyClosed(const Request& request);

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  Request Ask(const std::string& id, std::any data, Priority priority, Request parent);
  bool Accepts() const { return !clearing_ && !suspended_ && IsAwake(); }
  bool IsOurs(const Request& request) const;  // false also if the request is about to end
  Request ChooseNext();
  bool ProcessNextRequest(bool immediateOnly);
  void Load(Request request);
  void Open(const Request& request, PopupInstance instance);
  void ClearGround(const PopupHandle& popup);
  void CancelDescendants(const Request& parent);
  void End(const Request& request, PopupCompletion completion, const std::string& error = "");
  void Fail(const Request& request, const std::string& error);  // also ends its children
  void FinishActive(Request request, PopupCompletion completion, std::string error = "", bool retainInstance = true);
  std::optional<std::string> PutAway(PopupInstance instance, PopupCompletion completion, bool retain);
  void FinishPending(Request request, PopupCompletion completion, const std::string& error);
  void WatchActive();
  void WatchTaps();
  void RefreshLayers();
  void RefreshLayersOnce();

  PopupCatalog catalog_;
  PopupInstances instances_;
  std::vector<Request> pending_;  // in the order of the requests
  std::vector<Request> stack_;    // on the screen, lowest first
  Request loading_;
  double resumedAt_ = -1;  // in Clock::ForegroundTime
  bool initialized_ = false, suspended_ = false, clearing_ = false, blocking_ = false;
  bool refreshingLayers_ = false, refreshRequested_ = false;
};

}  // namespace game
