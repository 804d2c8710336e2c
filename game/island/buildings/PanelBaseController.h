#pragma once
#include <vector>

#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class SegmentPanel;

// "PanelBase", below the island: a card for each building, and the island's progress.
class PanelBaseController : public GSUIPanelController {
 public:
  // ---- set in the scene ----
  std::vector<Ref<SegmentPanel>> segmentPanels;
  Ref<Label> txtTitle;  // may be null, like the slider
  Ref<Slider> slider;

  void Init(const std::vector<std::string>&) override;
  void SetData(const std::vector<std::string>& arguments) override;
  void OnBuildClick(int segmentIndex);

  // ---- for callers outside this game ----
  void OnReset();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnTowerInfoChanged();
  void OnCashChange(int cash);
  void FillCard(int segmentIndex);
  void Move(int slot, float seconds);
  void FlyReward(const std::string& kind, const std::string& amount, const std::string& place);

  bool isLeaving_ = false;     // the panel leaves or has left the screen
  int currentTowerLevel_ = 0;  // the displayed island; updated when the panel returns
};

}  // namespace game
