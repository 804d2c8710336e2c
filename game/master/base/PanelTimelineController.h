#pragma once
#include <string>
#include <vector>

#include "base/Time.h"
#include "engine/scene/Template.h"
#include "game/master/data/TimelineRaidInfo.h"
#include "game/master/ui/GSUIPanel.h"

namespace engine {
class ScrollArea;
}

namespace game {
class TimelineEntry;

// "PanelTimeline": what rivals did to the player, the latest first. For a video he may avenge an attack.
class PanelTimelineController : public GSUIPanelController {
 public:
  // ---- placed by the author ----
  Template _timelineEntryPrefab;
  Ref<ScrollArea> _scrollviewContent;
  float entryHeight = 190;
  Ref<GameObject> _emptyLog;

  void Init(const std::vector<std::string>&) override;
  void OnRevengeClick(const std::string& attackerID);
  bool IsDuringRV() const { return _isDuringRV; }
  static std::string DateToTime(Date date);  // "5h", "2d"

 private:
  void OnDisabled() override;
  void ShowTimeLineEntries();
  void Clear();
  void AddEntry(const TimelineRaidData& raid);

  std::vector<Ref<GameObject>> _timelineEntries;
  bool _isDuringRV = false;
};

}  // namespace game
