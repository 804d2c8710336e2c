#pragma once
#include <vector>

#include "engine/ui/ScrollArea.h"
#include "game/Game.h"
#include "game/meta/worldmap/WorldV3StateModel.h"

namespace scenes {

class AttackScene;

// What rivals did to the player, the latest first, and the golden shield that keeps them away. Opens by itself when
// something has happened; that is played over the whole screen before it is listed.
class WorldV3ActivityLogPanelView : public engine::Component {
 public:
  base::Ref<engine::Rect> panel;
  base::Ref<engine::ScrollArea> rows;
  base::Ref<engine::Button> closeButton, skipButton, shieldButton;
  base::Ref<engine::Label> shieldText;
  base::Ref<engine::Rect> shieldRow, shieldPicture;
  base::Ref<AttackScene> scene;

  void ShowNews();  // nothing happens without any

 private:
  using Entry = game::WorldV3AttackLogEntryModel;
  void OnCreated() override;
  void OnFrame() override;
  base::Routine Play(std::vector<Entry> news);
  void AddRow(const Entry& entry, bool isAnimated);
  void Close();
  void ShowShield();

  std::vector<base::Ref<engine::Rect>> shown_;  // the oldest first
  bool isAnimating_ = false, skips_ = false, closes_ = false;
};

WorldV3ActivityLogPanelView& AddActivityLog(engine::Rect& screen);

}  // namespace scenes
