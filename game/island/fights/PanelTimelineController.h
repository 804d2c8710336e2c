#pragma once
#include <string>
#include <vector>

#include "base/Time.h"
#include "engine/scene/Template.h"
#include "game/parts/islandcommands/GSUIPanel.h"
#include "game/parts/islanddata/TimelineRaidInfo.h"

namespace engine {
class ScrollArea;
}

namespace game {
class TimelineEntry;

// "PanelTimeline": the raids of rivals, the latest first. For a video, the player can avenge an attack.
class PanelTimelineController : public GSUIPanelController {
 public:
  // ---- set in the scene ----
  Template timelineEntryPrefab;
  Ref<ScrollArea> scrollviewContent;
  Ref<GameObject> emptyLog;
  std::string defaultProfilePicture = "avatars/fox";  // for unknown rivals
  bool waitsForVideo = false;                         // true: shows revenge buttons, disabled, before a video is loaded

  void Init(const std::vector<std::string>&) override;
  void OnRevengeClick(const std::string& attackerID);
  bool IsDuringRV() const { return isDuringRv_; }
  static std::string DateToTime(Date date);  // such as "5h", "2d"

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void ShowTimeLineEntries();
  void OfferRevenge(bool hasVideo);
  void Clear();
  void AddEntry(const TimelineRaidData& raid);
  float RowHeight() const;

  std::vector<Ref<GameObject>> timelineEntries_;
  bool isDuringRv_ = false;
};

}  // namespace game
