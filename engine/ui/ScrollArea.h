#pragma once
#include <cmath>

#include "base/Event.h"
#include "engine/ui/Rect.h"

namespace engine {
class Tween;

// A view of longer content, which the finger scrolls up and down, or sideways. It glides on after a flick, stretches at
// its ends, and leaves drags in the other direction to the elements around it.
class ScrollArea : public Element {
 public:
  void SetSideways(bool sideways);  // true: scrolls from left to right instead of from the top down
  bool IsSideways() const { return sideways_; }
  Rect& Content() const;         // the parent for the content; cut off outside the view
  void SetLength(float length);  // of the content
  float Length() const { return length_; }

  float Offset() const { return offset_; }  // how far it has scrolled; 0 shows the beginning
  void SetOffset(float offset);             // limited to the ends
  float Farthest() const;
  Tween OffsetTo(float offset, float seconds);
  void Halt() { speed_ = 0; }   // stops gliding
  bool IsGliding() const;       // fast enough that a tap is meant to stop it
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
  void OnDisabled() override { Halt(); }  // stops the gliding, which would continue at the next opening
  float Window() const;                   // the visible length
  virtual void ShowMoved() {}             // called when the content has moved or changed its length
  void Move(float offset);                // may go beyond the ends

 private:
  mutable base::Ref<Rect> content_;
  float length_ = 0, offset_ = 0;
  float window_ = 0;
  float speed_ = 0;
  float pulled_ = 0;  // movement by the finger in this frame
  bool sideways_ = false;
  bool held_ = false;
  bool interactable_ = true;
};

}  // namespace engine
