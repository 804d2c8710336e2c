#pragma once
#include <memory>
#include <string>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// A kind of reward. Consumable rewards, like coins, are counted; others are single items.
struct ChestCurrency {
  bool IsConsumable = true;
  std::string ChestSprite = {};    // in an open chest
  std::string CollectSprite = {};  // on the counter, and while flying there
};

struct PanelChest {
  std::shared_ptr<const ChestCurrency> Currency;
  int Value = 0;
  std::string ValueId = {};  // which item it is
  float Weight = 1;          // weight in the draw
};

// A chest of a ChestPanelView.
class ChestItemView : public Component {
 public:
  Ref<Button> button;
  Ref<Picture> rewardIconImage, rewardIconBigImage;  // for counted rewards, and for single items
  Ref<Label> rewardText;
  Ref<GameObject> chestIcon;  // shown while the chest is closed
  bool Opened = false;
  Event<ChestItemView&> OnClick;

  void Init();  // closes the chest
  void Enable();
  void Disable();
  void OnButtonClick() { OnClick.Raise(*this); }
  void Open(const PanelChest& chest);

 private:
  void OnCreated() override;
};

}  // namespace game
