#pragma once
#include <string>
#include <vector>

#include "game/master/ui/GSUIPanel.h"

namespace game {
class SagaItem;

// "PanelSaga": all islands, the first one below. A completed one leads here, and the next one is unlocked.
class PanelSagaController : public GSUIPanelController {
 public:
  Ref<ScrollList> scroll;    // its rows are each a SagaItem
  float unlockScale = 1.5f;  // of a new island, until its row is filled again

  void SetData(const std::vector<std::string>& arguments) override;
  static int GetCellCount();
  void SetCell(GameObject& cell, int position) const;
  Ref<SagaItem> GetItem(int island) const;  // none while its row is out of sight; -1: what is still to come
  void FocusItem(int island);               // to the island after it

 private:
  void Show();
  void Unlock();
  void Present(int island);
  int currentProgress_ = 4;  // islands from here on are locked
};

}  // namespace game
