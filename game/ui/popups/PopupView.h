#pragma once
#include <any>
#include <memory>

#include "game/Game.h"

namespace game {
class PopupHandle;
enum class PopupCompletion;

// What the layers of all open popups mean for one of them.
struct PopupPresentationState {
  int sortingOrder = 0;  // one above the popup's own canvas, for what has to lie over it
  bool visible = true;
  bool interactive = true;
  bool blocksTouches = true;
};

// The component on the top object of every popup template. Derive from it for a popup with a life of its own.
//
// The manager calls, for each use: OnPrepare, OnOpen, any number of coverage and presentation changes, OnClose,
// OnRelease. A popup that is cancelled goes straight to OnRelease. The same object serves again later.
class PopupView : public Component {
 public:
  const std::shared_ptr<PopupHandle>& Handle() const { return handle_; }  // none while it serves nobody
  void RequestClose();  // for close buttons: close.Clicked.Add(&view, &PopupView::RequestClose)

  // For OnOpen and OnClose, at their end. Late calls for an earlier use do nothing.
  void CompleteOpen(const std::shared_ptr<PopupHandle>& request);
  void CompleteClose(const std::shared_ptr<PopupHandle>& request);

  virtual void OnInitialize() {}  // once, before the first use
  virtual void OnPrepare(const std::any&) {}
  virtual void OnOpen(const std::shared_ptr<PopupHandle>& request);   // plays the PopupTransition when there is one
  virtual void OnClose(const std::shared_ptr<PopupHandle>& request);  // the same, backwards
  virtual void OnCoverageChanged(bool) {}                             // whether another popup stands above it
  virtual void OnPresentationChanged(const PopupPresentationState&) {}
  virtual void OnRelease(PopupCompletion) {}
  virtual void OnBackKey() { RequestClose(); }  // while it is open, with nothing above it

  // For whoever drives a view without a manager.
  void Open(const std::shared_ptr<PopupHandle>& request) { OnOpen(request); }
  void Close(const std::shared_ptr<PopupHandle>& request) { OnClose(request); }
  void SetPresentation(const PopupPresentationState& state) { OnPresentationChanged(state); }
  void SetCoverage(bool covered) { OnCoverageChanged(covered); }

  // For the manager.
  void Initialize();
  void Prepare(const std::shared_ptr<PopupHandle>& request);
  void Release(PopupCompletion completion);

 private:
  void SetGroup(bool blocksTouches);

  std::shared_ptr<PopupHandle> handle_;
  Ref<Group> group_;
  bool initialized_ = false;
};

}  // namespace game
