#pragma once
#include "base/Event.h"
#include "game/Game.h"

namespace game {

// A badge with how much the player could build and repair with his cash, up to 5.
class BuildNotifier : public Component {
 public:
  Ref<GameObject> buildNotifier;  // these two may be missing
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
