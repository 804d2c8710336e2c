#pragma once
#include <cmath>

#include "base/Event.h"
#include "engine/ui/Rect.h"

namespace engine {
class Tween;

// A window onto something longer, which the finger moves: up and down, or to the sides. It glides on after a flick,
// gives way at its ends, and leaves drags across to the elements around it.
class ScrollArea : public Element {
 public:
  void SetSideways(bool sideways);  // from left to right instead of from the top down
  bool IsSideways() const { return sideways_; }
  Rect& Content() const;         // put things into it; they are cut off at the window
  void SetLength(float length);  // of the content
  float Length() const { return length_; }

  float Offset() const { return offset_; }  // how far the content has moved; 0 shows its beginning
  void SetOffset(float offset);             // as far as the ends allow
  float Farthest() const;
  Tween OffsetTo(float offset, float seconds);
  void Halt() { speed_ = 0; }   // glides no further
  bool IsGliding() const;       // so fast that a tap is meant to stop it
  base::Event<float> Scrolled;  // the new offset

  void SetInteractable(bool interactable) { interactable_ = interactable; }

  bool TakesTouches() const override { return interactable_; }
  bool TakesDrag(base::Vec2 moved) const override;
  void OnPress(base::Vec2 point) override;
  void OnDrag(base::Vec2 point, base::Vec2 moved) override;
  void OnRelease(base::Vec2 point, bool inside) override;
  void OnTouchCancelled() override { held_ = false; }

 protected:
  void OnFrame() override;
  void OnDisabled() override { Halt(); }  // or it would roll on when it is opened again
  float Window() const;                   // the part that is seen
  virtual void ShowMoved() {}             // the content, or the size of the window
  void Move(float offset);                // also beyond the ends

 private:
  mutable base::Ref<Rect> content_;
  float length_ = 0, offset_ = 0;
  float window_ = 0;
  float speed_ = 0;
  float pulled_ = 0;  // by the finger in this frame
  bool sideways_ = false;
  bool held_ = false;
  bool interactable_ = true;
};

}  // namespace engine
