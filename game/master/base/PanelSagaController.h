#pragma once
#include <string>
#include <vector>

#include "game/master/ui/GSUIPanel.h"

namespace game {

// "PanelSaga": all islands, the first one below. A completed one leads here, and the next one is unlocked.
class PanelSagaController : public GSUIPanelController {
 public:
  Ref<ScrollList> scroll;  // its rows are each a SagaItem

  void SetData(const std::vector<std::string>& arguments) override;
  static int GetCellCount();
  void SetCell(GameObject& cell, int position) const;

 private:
  void Show();
  void FocusItem(int island);
  void Unlock();
  void Present(int island);
  int currentProgress_ = 4;  // islands from here on are locked
};

}  // namespace game
