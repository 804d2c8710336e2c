#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/ui/ScrollList.h"
#include "game/common/Game.h"
#include "game/world/state/WorldV3StateModel.h"

namespace game {
class Confetti;
}
namespace scenes {

class AttackScene;

// A list of the rivals' attacks on the player, the latest first, and the golden shield that prevents them. Opened by
// WorldV3MapController. New attacks are played over the whole screen before they are listed.
class WorldV3ActivityLogPanelView : public engine::Component {
 public:
  using Entries = std::vector<game::WorldV3AttackLogEntryModel>;  // oldest first

  // ---- placed in the scene ----
  base::Ref<engine::Rect> panel;
  base::Ref<engine::ScrollList> scroller;
  base::Ref<engine::Label> titleText;
  base::Ref<engine::Button> closeButton, skipButton;
  base::Ref<engine::Button> rvButton;  // gives a shield for a video, if the player has fewer than three; may be null
  base::Ref<engine::Button> goldenShieldActivationButton;
  base::Ref<engine::Label> goldenShieldText;
  base::Ref<engine::Rect> goldenShieldPanel, goldenShieldPicture;
  base::Ref<game::Confetti> goldenShieldParticle;  // plays when the player buys the shield
  base::Ref<AttackScene> scene;
  std::size_t mostPlayed = SIZE_MAX;  // AnimateNewEntries never plays more entries than this, except for lost countries
  bool showsListBetween = true;       // false: the list stays covered until the last attack was played

  base::Event<> CloseClick, RvClick;
  void SetEnabled(bool isEnabled);
  bool IsShowing() const;
  void SetTitle(const std::string& title);
  void SetEntries(const Entries& entries);
  // Plays entries one after another, and adds each at the top of the list: all lost countries, and the latest of the
  // other entries, up to `most` in total, or `mostPlayed` if that is less. The rest is listed at once. While the panel
  // is hidden, all entries are only listed.
  void AnimateNewEntries(const Entries& newEntries, std::size_t most = SIZE_MAX);
  void CreateEntry(const game::WorldV3AttackLogEntryModel& entry, bool animate);
  void Clear();
  void RefreshView();  // updates the golden shield and the offer of `rvButton`

  void OnGoldenShieldActivationClicked();
  void AnimateActivation();  // the golden shield appears large, and shrinks
  void OnCloseClicked();     // raises CloseClick; if attacks are being played, ends them first
  void OnSkipClicked() { pendingSkip_ = true; }
  void OnRVPressed();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  base::Routine Play(Entries news);
  void StopPlaying();
  void ShowRows();

  Entries entryModels_;       // the rows, from top to bottom
  std::size_t newCount_ = 0;  // the first rows, which the player has not seen before; the others are paler
  bool isAnimating_ = false, pendingSkip_ = false, pendingClose_ = false;
};

WorldV3ActivityLogPanelView& AddActivityLog(engine::Rect& screen);

}  // namespace scenes
