#pragma once
#include "game/kits/SingletonMB.h"
#include "game/ui/popups/PopupCatalog.h"
#include "game/ui/popups/PopupHandle.h"
#include "game/ui/popups/PopupInstances.h"

namespace game {

// The one host of all popups. Callers ask for one by its id; the manager opens the requests one after another and tells
// each handle once how it ended. Of the requests without a parent the next one opens when the screen is free of popups;
// a child opens over its parent, and goes with it.
//
// Scene code asks through ScenePopupBindings, everybody else through GamePopupRequests.
class PopupManager : public SingletonMB<PopupManager> {
 public:
  using Request = std::shared_ptr<PopupHandle>;
  using Priority = std::optional<int>;  // none: the catalog's

  // Throws when the catalog is wrong; nothing opens then.
  void Initialize(PopupCatalog popups, std::unique_ptr<IPopupPrefabLoader> loader = nullptr);

  Request Enqueue(const std::string& id, std::any data = {}, Priority priority = {});
  // As a child of `parent`, or else of the topmost popup.
  Request Push(const std::string& id, std::any data = {}, Request parent = nullptr, Priority priority = {});
  Request Replace(const Request& target, const std::string& id, std::any data = {}, Priority priority = {});
  void PresentImmediately(const Request& request);  // in this frame, when it is its turn
  bool SetPriority(const Request& request, int priority);
  void Close(Request request, std::any result = {});  // one that is not yet open is cancelled
  void Cancel(Request request);

  static Request FailedHandle(const std::string& id, const std::string& error);  // completed already, without an owner

  void Suspend();  // cancels everything, and refuses requests until Resume
  void Resume();
  void ClearAll(bool keepCache);
  void Prewarm(const std::string& id, int count);
  void ClearCache() { instances_.ClearCache(!suspended_); }

  bool IsRegistered(const std::string& id) const;  // in the catalog
  bool IsSuspended() const { return suspended_; }
  bool IsBlocking() const { return blocking_; }  // a modal popup is there
  Request Top() const { return stack_.empty() ? nullptr : stack_.back(); }
  const std::vector<Request>& ActivePopups() const { return stack_; }  // the lowest first
  int PendingCount() const { return static_cast<int>(pending_.size()) + (loading_ ? 1 : 0); }
  float Timeout() const { return catalog_.operationTimeout; }  // seconds for each step of a popup
  int CachedCount() const { return instances_.CountCached(); }
  static bool LeavesBackKey();               // it was pressed in this frame, and there is no popup that takes it
  Event<PopupManager&> PresentationChanged;  // popups came, went or changed places

  // For PopupView, when its movement is over.
  void NotifyOpened(Request request);
  void NotifyClosed(const Request& request);

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  Request Ask(const std::string& id, std::any data, Priority priority, Request parent);
  bool Accepts() const { return !clearing_ && !suspended_ && IsAwake(); }
  bool IsOurs(const Request& request) const;  // and not about to end
  Request ChooseNext();
  bool ProcessNextRequest(bool immediateOnly);
  void Load(Request request);
  void Open(const Request& request, PopupInstance instance);
  void ClearGround(const PopupHandle& popup);
  void CancelDescendants(const Request& parent);
  void End(const Request& request, PopupCompletion completion, const std::string& error = "");
  void Fail(const Request& request, const std::string& error);  // with its children
  void FinishActive(Request request, PopupCompletion completion, std::string error = "", bool retainInstance = true);
  std::optional<std::string> PutAway(PopupInstance instance, PopupCompletion completion, bool retain);
  void FinishPending(Request request, PopupCompletion completion, const std::string& error);
  void WatchActive();
  void WatchTaps();
  void RefreshLayers();
  void RefreshLayersOnce();

  PopupCatalog catalog_;
  PopupInstances instances_;
  std::vector<Request> pending_;  // in the order of asking
  std::vector<Request> stack_;    // on the screen, the lowest first
  Request loading_;
  double resumedAt_ = -1;  // by Clock::ForegroundTime
  bool initialized_ = false, suspended_ = false, clearing_ = false, blocking_ = false;
  bool refreshingLayers_ = false, refreshRequested_ = false;
};

}  // namespace game
