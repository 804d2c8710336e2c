#pragma once
#include "base/Event.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// A component on a parent object of a view, such as the view's popup. It decides whether the view appears at once or
// fades in.
class ViewOwner {
 public:
  virtual ~ViewOwner() = default;
  virtual bool OpensImmediately() const = 0;
};

// The fade of all full-screen views. Derive a view from View<T>, not from this class.
class FadingView : public Component {
 public:
  float fadeInDuration = 0.3f;
  float fadeOutDuration = 0.3f;
  Ref<Group> group;  // by default the group on the same object

  bool isVisible() const { return visible_; }
  virtual void Init();
  virtual void Show();
  virtual void Hide();
  // Hides the view at once, without raising an event or deactivating its object. If the object has a group, `group` is
  // that group again.
  void ResetPresentation();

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

// A full-screen view that fades in and out. It takes no input during the fade. T is the class of the view.
template <class T>
class View : public SingletonMB<T, FadingView> {
 public:
  inline static Event<> OnShow;                // raised by Show, when the fade has begun
  inline static Event<> OnHide;                // raised by Hide, even if the view was already hidden
  inline static Event<> OnTransitionFinished;  // the view is fully visible or fully hidden

 private:
  void RaiseShow() final { OnShow.Raise(); }
  void RaiseHide() final { OnHide.Raise(); }
  void RaiseTransitionFinished() final { OnTransitionFinished.Raise(); }
};
}  // namespace game
