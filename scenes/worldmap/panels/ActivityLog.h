#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/ui/ScrollList.h"
#include "game/Game.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

namespace game {
class Confetti;
}
namespace scenes {

class AttackScene;

// What rivals did to the player, the latest first, and the golden shield that keeps them away. WorldV3MapController
// opens it. What is new is played over the whole screen before it is listed.
class WorldV3ActivityLogPanelView : public engine::Component {
 public:
  using Entries = std::vector<game::WorldV3AttackLogEntryModel>;  // the oldest first

  // ---- placed by the author ----
  base::Ref<engine::Rect> panel;
  base::Ref<engine::ScrollList> scroller;
  base::Ref<engine::Label> titleText;
  base::Ref<engine::Button> closeButton, skipButton;
  base::Ref<engine::Button> rvButton;  // a shield for a video, while there are less than three; may be missing
  base::Ref<engine::Button> goldenShieldActivationButton;
  base::Ref<engine::Label> goldenShieldText;
  base::Ref<engine::Rect> goldenShieldPanel, goldenShieldPicture;
  base::Ref<game::Confetti> goldenShieldParticle;  // when the player has switched it on
  base::Ref<AttackScene> scene;
  std::size_t mostPlayed = SIZE_MAX;  // of what is new only the latest; the others are listed at once

  base::Event<> CloseClick, RvClick;
  void SetEnabled(bool isEnabled);
  bool IsShowing() const;
  void SetTitle(const std::string& title);
  void SetEntries(const Entries& entries);
  // One after the other, each on top of the list. While nobody sees it they are only listed.
  void AnimateNewEntries(const Entries& newEntries);
  void CreateEntry(const game::WorldV3AttackLogEntryModel& entry, bool animate);
  void Clear();
  void RefreshView();  // the shields

  void OnGoldenShieldActivationClicked();
  void AnimateActivation();  // the golden shield comes to its place
  void OnCloseClicked();     // while something is played, that ends first
  void OnSkipClicked() { pendingSkip_ = true; }
  void OnRVPressed();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  base::Routine Play(Entries news);
  void StopPlaying();
  void ShowRows();

  Entries entryModels_;  // the rows, from the top
  bool isAnimating_ = false, pendingSkip_ = false, pendingClose_ = false;
};

WorldV3ActivityLogPanelView& AddActivityLog(engine::Rect& screen);

}  // namespace scenes
