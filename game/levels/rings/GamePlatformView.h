#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/levels/rings/PlatformType.h"

namespace game {
class GamePlatformItemView;
class PlatformGap;
enum class GamePlatformItemType;

// A ring of the tower. Place it on the ring's top object, and set its fields when you build the ring.
class GamePlatformView : public Component {
 public:
  Event<GamePlatformView&> OnHitted;
  Event<GamePlatformItemType> OnItemHitted;
  // Raised by OnPlatformItemHitted if the item is breakable. The ball subscribes and breaks the item.
  inline static Event<GamePlatformView&, GamePlatformItemView&> OnItemBreaks;

  bool IsDestructible = true;  // the ring breaks when the ball passes or smashes it
  bool isBroken = false;       // the ball has broken it; a ring breaks once
  std::vector<Ref<GamePlatformItemView>> platformItems;
  std::vector<Ref<PlatformGap>> gaps;
  std::vector<Ref<GamePlatformItemView>> platformItemList;
  PlatformType platformType = PlatformType::Begin;
  std::string ringId;
  int ringIndex = -1;

  void OnPlatformItemHitted(GamePlatformItemView& source);

 protected:
  void OnCreated() override;
  void OnDestroyed() override;
};

}  // namespace game
