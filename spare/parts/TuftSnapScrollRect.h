#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/ScrollArea.h"
#include "game/common/Game.h"

namespace game {

// A scrolling list of pages; each child of the content is a page. Settles on a page when the finger is released. Like
// every ScrollArea, it leaves drags across its direction to its parents.
class TuftSnapScrollRect : public ScrollArea {
 public:
  Event<int, int> SnapStart;  // from page, to page; from is -1 the first time
  Event<int> SnapEnd;         // the page; follows each SnapStart unless another SnapStart comes first

  bool animate = true;
  float snapAnimationTime = 0.5f;
  Ease snapAnimationEaseType = Ease::OutQuad;
  float snapThreshold = 0;  // how far to drag to turn the page, as a part of a page; 0: settles on the nearest page

  int ItemIndex() const { return itemIndex_; }    // the page on which the list settled last
  void SetItemIndex(int page);                    // clamped to the existing pages
  int NextItemIndex() const { return heading_; }  // the page to which the list turns, or on which it rests
  bool IsTurning() const { return isTurning_; }   // from SnapStart to SnapEnd
  int InitialItemIndex() const { return itemIndex_; }
  void SetInitialItemIndex(int page);  // without animation

  void OnPress(Vec2 point) override;
  void OnRelease(Vec2 point, bool inside) override;
  void OnTouchCancelled() override;

 private:
  void OnStart() override;
  int ItemCount() const;
  float OffsetOf(int page) const;
  int Existing(int page) const;    // clamps to the existing pages
  int PageAt(float offset) const;  // the nearest page
  bool Head(int page);             // returns false if a subscriber has chosen another page
  void Settle(int page);
  bool WasTapOnTheWay() const;

  int itemIndex_ = -1, heading_ = -1;
  bool isTurning_ = false;
  float dragStart_ = 0;
  Playback settling_;
};

}  // namespace game
