#pragma once
#include <vector>

#include "engine/ui/ScrollArea.h"
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3StateModel.h"

namespace scenes {

// What rivals did to the player, the latest first, and the golden shield that keeps them away. Opens by itself when
// something has happened.
class WorldV3ActivityLogPanelView : public engine::Component {
 public:
  base::Ref<engine::Rect> panel;
  base::Ref<engine::ScrollArea> rows;
  base::Ref<engine::Button> closeButton, shieldButton;
  base::Ref<engine::Label> shieldText;
  base::Ref<engine::Rect> shieldRow;

  void ShowNews();  // nothing happens without any

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Fill(const std::vector<game::WorldV3AttackLogEntryModel>& entries, int news);
  void AddRow(const game::WorldV3AttackLogEntryModel& entry, int index, bool isNew);
  void ShowShield();
};

WorldV3ActivityLogPanelView& AddActivityLog(engine::Rect& screen);

}  // namespace scenes
