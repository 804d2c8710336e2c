#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/ScrollArea.h"
#include "game/Game.h"

namespace game {

// Pages beside or below each other, one child of the content each. When the finger has gone it settles on one. As with
// every ScrollArea, drags across belong to what lies around it.
class TuftSnapScrollRect : public ScrollArea {
 public:
  Event<int, int> SnapStart;  // from page, to page; -1 for the first time
  Event<int> SnapEnd;         // rests on that page; follows every SnapStart unless another one comes before

  bool animate = true;
  float snapAnimationTime = 0.5f;
  Ease snapAnimationEaseType = Ease::OutQuad;
  float snapThreshold = 0;  // the part of a page that turns it; 0: it settles on the nearest one

  int ItemIndex() const { return itemIndex_; }    // the page where it rests, or from which it is on its way
  void SetItemIndex(int page);                    // beyond an end: the last one there
  int NextItemIndex() const { return heading_; }  // the page where it rests, or to which it is on its way
  bool IsTurning() const { return isTurning_; }   // from a SnapStart to its SnapEnd
  int InitialItemIndex() const { return itemIndex_; }
  void SetInitialItemIndex(int page);  // at once

  void OnPress(Vec2 point) override;
  void OnRelease(Vec2 point, bool inside) override;
  void OnTouchCancelled() override;

 private:
  void OnStart() override;
  int ItemCount() const;
  float OffsetOf(int page) const;
  int Existing(int page) const;    // or the nearest one
  int PageAt(float offset) const;  // the nearest one
  bool Head(int page);             // false when a subscriber has chosen another one
  void Settle(int page);
  bool WasTapOnTheWay() const;

  int itemIndex_ = -1, heading_ = -1;
  bool isTurning_ = false;
  float dragStart_ = 0;
  Playback settling_;
};

}  // namespace game
