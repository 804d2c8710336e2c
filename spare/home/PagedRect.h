#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// A view of several pages side by side, as its navigation bar needs it. Page numbers begin at 1.
class PagedRect : public Component {
 public:
  Event<int, int> PageChanged;  // the current page, the previous one

  virtual int CurrentPage() const = 0;
  virtual void SetCurrentPage(int number) = 0;
};

}  // namespace game
