#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/master/panels/PanelOpponentController.h"

namespace game {
class GSUIWorldFollow;

// "PanelAttack": introduces the rival and marks each of the rival's buildings. If it is opened with a name, it is a
// revenge.
class PanelAttackController : public PanelOpponentController {
 public:
  std::vector<Ref<GSUIWorldFollow>> targetPrefab;  // by segment; each follows the building with the same tag

  bool IsRevenge = false;

  void Init(const std::vector<std::string>& arguments) override;
  void SetData(const std::vector<std::string>& arguments) override;  // "DAMAGED" and a segment: removes the mark
  void OnButton(int segmentIndex);                                   // only the first call counts

 private:
  void SetTargets();
  std::array<bool, 5> isDamaged_{};
  bool isButtonClicked_ = true;
  std::string revengeTarget_;
};

}  // namespace game
