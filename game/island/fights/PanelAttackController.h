#pragma once
#include <array>
#include <string>
#include <vector>

#include "game/island/panels/PanelOpponentController.h"

namespace game {
class GSUIWorldFollow;

// "PanelAttack": introduces the rival and marks the buildings that can be attacked. If the panel is opened with the
// name of a rival, the attack is a revenge on this rival.
class PanelAttackController : public PanelOpponentController {
 public:
  // The marks of the buildings, by building number. Each follows the building whose GSUIWorldTag has the same `tag` as
  // the mark.
  std::vector<Ref<GSUIWorldFollow>> targetPrefab;

  bool IsRevenge = false;

  void Init(const std::vector<std::string>& arguments) override;
  void SetData(const std::vector<std::string>& arguments) override;  // "DAMAGED" and a number: removes this mark
  void OnButton(int segmentIndex);                                   // attacks once; ignored until the marks appear

 private:
  void SetTargets();
  std::array<bool, 5> isDamaged_{};
  bool isButtonClicked_ = true;
  std::string revengeTarget_;
};

}  // namespace game
