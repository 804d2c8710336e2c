#pragma once
#include <any>
#include <memory>

#include "game/common/Game.h"

namespace game {
class PopupHandle;
enum class PopupCompletion;

// The state of one popup among the layers of all open popups.
struct PopupPresentationState {
  int sortingOrder = 0;  // one above the popup's canvas, for content above the popup
  bool visible = true;
  bool interactive = true;
  bool blocksTouches = true;
};

// The component on the top object of each popup template. Derive from it for a popup with code of its own.
//
// For each use the manager calls OnPrepare, OnOpen, OnClose, OnRelease. It reports changes of coverage and presentation
// at any time between OnPrepare and OnRelease, also before OnOpen. If a popup is cancelled, OnRelease follows directly.
// The same object is used again later.
class PopupView : public Component {
 public:
  const std::shared_ptr<PopupHandle>& Handle() const { return handle_; }  // null while unused
  void RequestClose();  // for close buttons: close.Clicked.Add(&view, &PopupView::RequestClose)

  // Call these at the end of OnOpen and OnClose. Calls for an earlier use are ignored.
  void CompleteOpen(const std::shared_ptr<PopupHandle>& request);
  void CompleteClose(const std::shared_ptr<PopupHandle>& request);

  virtual void OnInitialize() {}  // called once, before the first use
  virtual void OnPrepare(const std::any&) {}
  virtual void OnOpen(const std::shared_ptr<PopupHandle>& request);   // plays the PopupTransition if there is one
  virtual void OnClose(const std::shared_ptr<PopupHandle>& request);  // plays it backwards
  virtual void OnCoverageChanged(bool) {}                             // true if another popup is above this one
  virtual void OnPresentationChanged(const PopupPresentationState&) {}
  virtual void OnRelease(PopupCompletion) {}
  virtual void OnBackKey() { RequestClose(); }  // called by the back key, and by a tap beside the popup

  // For callers that use a view without a manager.
  void Open(const std::shared_ptr<PopupHandle>& request) { OnOpen(request); }
  void Close(const std::shared_ptr<PopupHandle>& request) { OnClose(request); }
  void SetPresentation(const PopupPresentationState& state) { OnPresentationChanged(state); }

  // For the manager.
  void Initialize();
  void Prepare(const std::shared_ptr<PopupHandle>& request);
  void Release(PopupCompletion completion);

  // ---- for callers outside this game ----
  void SetCoverage(bool covered) { OnCoverageChanged(covered); }

 private:
  void SetGroup(bool blocksTouches);

  std::shared_ptr<PopupHandle> handle_;
  Ref<Group> group_;
  bool initialized_ = false;
};

}  // namespace game
