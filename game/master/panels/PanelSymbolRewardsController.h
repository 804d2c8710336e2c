#pragma once
#include <utility>

#include "engine/tween/Tween.h"
#include "game/master/data/Economy.h"
#include "game/master/ui/GSUIPanel.h"

namespace game {

// One reward: its picture and its amount.
class SymbolRewardElement : public Component {
 public:
  Ref<Picture> icon;
  Ref<Label> text;
  void SetData(const std::string& sprite, const std::string& text);
};

// "PanelSymbolRewards": what full steps of the symbol event have paid, up to three kinds. Collecting lets it fly into
// its counters, and the run goes on.
class PanelSymbolRewardsController : public GSUIPanelController {
 public:
  std::vector<Ref<SymbolRewardElement>> elements;  // three
  Ref<Button> collectButton;

  using Reward = std::pair<DiskLuckReward::RewardType, int>;
  void SetData(const std::vector<std::string>& arguments) override;  // "CASH", 100, "ENERGY", 5
  void SetRewards(const std::vector<Reward>& rewards);               // one to three kinds
  void OnCollectClick();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  std::vector<Reward> rewards_;
  Playback byItself_;  // automatic play collects them
};

}  // namespace game
