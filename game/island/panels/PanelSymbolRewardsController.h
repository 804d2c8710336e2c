#pragma once
#include <utility>

#include "engine/tween/Tween.h"
#include "game/parts/islandcommands/GSUIPanel.h"
#include "game/parts/islanddata/Economy.h"

namespace game {

// A reward with picture and amount.
class SymbolRewardElement : public Component {
 public:
  Ref<Picture> icon;
  Ref<Label> text;
  void SetData(const std::string& sprite, const std::string& text);
};

// "PanelSymbolRewards": the rewards of completed steps of the symbol event (SymbolCollectionEvent), up to three types.
// Collecting them flies them to their counters and continues the run.
class PanelSymbolRewardsController : public GSUIPanelController {
 public:
  std::vector<Ref<SymbolRewardElement>> elements;  // three
  Ref<Button> collectButton;

  using Reward = std::pair<DiskLuckReward::RewardType, int>;
  void SetData(const std::vector<std::string>& arguments) override;  // such as "CASH", 100, "ENERGY", 5
  void SetRewards(const std::vector<Reward>& rewards);               // one to three types
  void OnCollectClick();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  std::vector<Reward> rewards_;
  Playback byItself_;  // collects the rewards during automatic play
};

}  // namespace game
