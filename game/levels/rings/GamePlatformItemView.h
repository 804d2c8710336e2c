#pragma once
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

enum class GamePlatformItemType {
  Breakable = 0,
  Coin = 1,
  BoostPowerup = 2,
  ShieldPowerup = 3,
  FeverPowerup = 4,
  Boxer = 5,
  Rotator = 6,
  Wall = 7,
  BigWall = 8,
  Sticky = 9,
  SwitchPlatform = 10,
  Key = 11,
};

// A pick-up or obstacle, on a ring or between rings.
class GamePlatformItemView : public Component {
 public:
  GamePlatformItemType Type = GamePlatformItemType::Breakable;
  std::vector<Ref<GameObject>> Versus;  // parts of the ring that are shown while this item is hidden
  Ref<GameObject> oldModel, newModel;
  Event<GamePlatformItemView&> OnItemHitted;

  void SetVersus(bool toggle);
  void TrySwitchBoostPowerUpModel();

 protected:
  void OnStart() override { TrySwitchBoostPowerUpModel(); }
  void OnContactBegin(const Contact&) override { OnItemHitted.Raise(*this); }
  void OnTriggerEnter(Collider&) override { OnItemHitted.Raise(*this); }
};

}  // namespace game
