#pragma once
#include <vector>

#include "game/master/ui/GSUIPanel.h"

namespace game {
class SegmentPanel;

// "PanelBase", below the island: a card for each building, and how much of the island is built.
class PanelBaseController : public GSUIPanelController {
 public:
  // ---- placed by the author ----
  std::vector<Ref<SegmentPanel>> segmentPanels;
  Ref<Label> txtTitle;  // these two may be missing
  Ref<Slider> slider;

  void Init(const std::vector<std::string>&) override;
  void SetData(const std::vector<std::string>& arguments) override;
  void OnBuildClick(int segmentIndex);
  void OnReset();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnTowerInfoChanged();
  void OnCashChange(int cash);
  void FillCard(int segmentIndex);
  void Move(int slot, float seconds);
  void FlyReward(const std::string& kind, const std::string& amount, const std::string& place);

  bool isLeaving_ = false;     // the screen, or it has left it
  int currentTowerLevel_ = 0;  // the island that it shows: a new one comes when the panel does
};

}  // namespace game
