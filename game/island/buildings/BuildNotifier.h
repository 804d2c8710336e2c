#pragma once
#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// A badge with the number of repairs and new levels of buildings that the player can pay for together, up to 5.
class BuildNotifier : public Component {
 public:
  Ref<GameObject> buildNotifier;  // may be null, like the label
  Ref<Label> textNotifier;
  Event<int> OnIndicatorChanged;

  static int GetCurrentNotifierCount();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnCashChange(int) { UpdateNotifier(); }
  void UpdateNotifier();
};

}  // namespace game
