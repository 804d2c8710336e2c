#pragma once
#include "base/Curve.h"
#include "base/Routine.h"
#include "game/common/Game.h"

namespace game {

// Animates the button on its object: its size follows a curve when pressed and another when released, its content
// sinks, and a glare sweeps over it from time to time.
class VortelKitButton : public Component {
 public:
  Ref<Picture> buttonFront, buttonIcon, glare;  // each may be null
  Ref<Label> buttonText;
  Ref<Rect> content;
  bool glareEnabled = false, animateScale = true;
  Curve pressCurve, releaseCurve;  // size during the animation, whose time is 0 to 1; without keys the size is constant
  float offsetWhenPressed = 0;     // how far the content sinks

  bool interactable() const;
  void SetInteractable(bool interactable);
  bool HasContentToOffset() const { return content != nullptr; }
  void SetDefaultState();  // stores the present look as the look at rest

  void Pressed();
  void Released();
  void ShowGlare();
  void HideGlare();
  void Enable();
  void Disable(bool dim);
  void SetAlpha(float alpha);

 protected:
  virtual void OffsetContent(bool pressed);

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  Routine Follow(Curve curve, int frames);
  Routine Sweep();

  Vec2 size_;
  Vec3 startingScale_ = {1, 1, 1};
  Vec2 startingContentAnchor_;
  bool glareShowing_ = false;
  RoutineHandle pressing_, releasing_, sweeping_;
};

}  // namespace game
