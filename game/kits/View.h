#pragma once
#include "base/Event.h"
#include "game/kits/SingletonMB.h"

namespace game {

// A component above a view, such as its popup, that decides whether views open at once.
class ViewOwner {
 public:
  virtual ~ViewOwner() = default;
  virtual bool OpensImmediately() const = 0;
};

// The fade of all full-screen views. Derive views from View<T> below.
class FadingView : public Component {
 public:
  float fadeInDuration = 0.3f;
  float fadeOutDuration = 0.3f;
  Ref<Group> group;  // the group of its own object unless set

  bool isVisible() const { return visible_; }
  virtual void Init();
  virtual void Show();
  virtual void Hide();
  void ResetPresentation();  // hides the view at once, without an event, and restores its own group

 protected:
  void OnCreated() override { Init(); }
  void OnFrame() override;
  void FinishTransition();  // ends the fade at once, with its event

 private:
  virtual bool StaysActive() const { return false; }  // true: the object stays active while the view is hidden
  virtual void RaiseShow() = 0;
  virtual void RaiseHide() = 0;
  virtual void RaiseTransitionFinished() = 0;

  void StartTransition(bool visible);
  void SetGroup(float alpha, bool takesInput);

  bool visible_ = false;
  bool inTransition_ = false;
  double startTime_ = 0;
  float duration_ = 0;
};

// A full-screen view that fades in and out, and takes no input meanwhile. T is the view's class.
template <class T>
class View : public SingletonMB<T, FadingView> {
 public:
  inline static Event<> OnShow;                // Show was called; the fade has begun
  inline static Event<> OnHide;                // Hide was called, even if the view was hidden already
  inline static Event<> OnTransitionFinished;  // the view is fully visible or fully hidden

 private:
  void RaiseShow() final { OnShow.Raise(); }
  void RaiseHide() final { OnHide.Raise(); }
  void RaiseTransitionFinished() final { OnTransitionFinished.Raise(); }
};
}  // namespace game
