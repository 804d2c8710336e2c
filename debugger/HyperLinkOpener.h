#pragma once
#include "engine/ui/Rect.h"

namespace debugger {

// Add it to an object with a Label whose text has links, such as <link=https://example.org>. A tap opens the address.
class HyperLinkOpener : public engine::Element {
 public:
  bool TakesTouches() const override { return true; }
  void OnPress(base::Vec2 point) override { pressed_ = LinkAt(point); }
  void OnRelease(base::Vec2 point, bool inside) override;
  void OnTouchCancelled() override { pressed_.clear(); }

 private:
  std::string LinkAt(base::Vec2 point) const;
  std::string pressed_;
};

}  // namespace debugger
