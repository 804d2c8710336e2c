#pragma once
#include "base/Event.h"
#include "game/kits/SingletonMB.h"

namespace game {

// A component above a view, such as the popup that it lies in, which decides whether views open at once.
class ViewOwner {
 public:
  virtual ~ViewOwner() = default;
  virtual bool OpensImmediately() const = 0;
};

// The fade that every full-screen view shares. Views derive from View<T> below.
class FadingView : public Component {
 public:
  float fadeInDuration = 0.3f;
  float fadeOutDuration = 0.3f;
  Ref<Group> group;  // that of its own object, unless another one is placed

  bool isVisible() const { return visible_; }
  virtual void Init();
  virtual void Show();
  virtual void Hide();
  void ResetPresentation();  // hidden at once, without an event, and with the group of its own object again

 protected:
  void OnCreated() override { Init(); }
  void OnFrame() override;
  void FinishTransition();  // at once, with its event

 private:
  virtual bool StaysActive() const { return false; }  // when it is hidden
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

// A full-screen view that fades in and out and takes no input while it does. T is the view itself.
template <class T>
class View : public SingletonMB<T, FadingView> {
 public:
  inline static Event<> OnShow;                // asked to show; the fade has begun
  inline static Event<> OnHide;                // asked to hide, also when it was hidden already
  inline static Event<> OnTransitionFinished;  // fully visible or fully hidden

 private:
  void RaiseShow() final { OnShow.Raise(); }
  void RaiseHide() final { OnHide.Raise(); }
  void RaiseTransitionFinished() final { OnTransitionFinished.Raise(); }
};
}  // namespace game
