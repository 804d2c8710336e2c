#include "game/flow/MainMenuView.h"

#include "base/Text.h"
#include "engine/ui/Label.h"

namespace game {

void MainMenuView::Show(int level) {
  View::Show();
  if (m_Level) m_Level->SetText(Format("{}", level));
}

}  // namespace game
