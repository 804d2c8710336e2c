#pragma once
#include <string>
#include <vector>

#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class SagaItem;

// "PanelSaga": all islands, the first one at the bottom. Opens when an island is complete, and unlocks the next one.
class PanelSagaController : public GSUIPanelController {
 public:
  Ref<ScrollList> scroll;    // each row has a SagaItem
  float unlockScale = 1.5f;  // scale to which a new island grows when it is unlocked

  void SetData(const std::vector<std::string>& arguments) override;
  static int GetCellCount();
  void SetCell(GameObject& cell, int position) const;
  Ref<SagaItem> GetItem(int island) const;  // null while its row is invisible; -1: the top row, above all islands
  void FocusItem(int island);               // scrolls to the island after `island`

 private:
  void Show();
  void Unlock();
  void Present(int island);
  int currentProgress_ = 4;  // first locked island
};

}  // namespace game
