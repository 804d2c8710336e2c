#pragma once
#include <memory>
#include <string>

#include "base/Event.h"
#include "game/Game.h"

namespace game {

// What chests hold. A consumable one is counted, like coins; of any other, a chest holds one thing.
struct ChestCurrency {
  bool IsConsumable = true;
  std::string ChestSprite = {};    // inside an opened chest
  std::string CollectSprite = {};  // on its counter, and as it flies there
};

struct PanelChest {
  std::shared_ptr<const ChestCurrency> Currency;
  int Value = 0;
  std::string ValueId = {};  // which thing it is
  float Weight = 1;          // how often it is drawn, beside the others
};

// One chest of a ChestPanelView.
class ChestItemView : public Component {
 public:
  Ref<Button> button;
  Ref<Picture> rewardIconImage, rewardIconBigImage;  // of what is counted, and of a single thing
  Ref<Label> rewardText;
  Ref<GameObject> chestIcon;  // while it is closed
  bool Opened = false;
  Event<ChestItemView&> OnClick;

  void Init();  // closed
  void Enable();
  void Disable();
  void OnButtonClick() { OnClick.Raise(*this); }
  void Open(const PanelChest& chest);

 private:
  void OnCreated() override;
};

}  // namespace game
