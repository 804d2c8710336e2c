#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/master/panels/PanelOpponentController.h"

namespace game {
class GSUIWorldFollow;

// "PanelAttack": introduces the rival, and has a target on each of his buildings. Opened with a name, it is a revenge.
class PanelAttackController : public PanelOpponentController {
 public:
  std::vector<Ref<GSUIWorldFollow>> targetPrefab;  // by segment; they follow the buildings with the same tag

  bool IsRevenge = false;

  void Init(const std::vector<std::string>& arguments) override;
  void SetData(const std::vector<std::string>& arguments) override;  // "DAMAGED" and a segment: nothing to hit there
  void OnButton(int segmentIndex);                                   // only the first one counts

 private:
  void SetTargets();
  std::array<bool, 5> isDamaged_{};
  bool isButtonClicked_ = true;
  std::string revengeTarget_;
};

}  // namespace game
