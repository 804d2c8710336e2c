#pragma once
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/worldmap/CountryMilestonesController.h"

namespace game {

// A gift on the coast of the country that is being filled.
class CountryMilestonesPrizeBubbleView : public Component {
 public:
  // ---- placed by the author ----
  Ref<GameObject> closed, opened;  // the gift; what was in it
  Ref<Picture> icon;
  Ref<Label> amount;

  float Fraction = 0;  // how full the country is when it opens

  void ResetToDefault();                           // closed
  void SetHiddenAndClaimed();                      // it was opened earlier, so nobody knows any more what was in it
  void Open(const CountryMilestonesPrize& prize);  // jumps, and shows it
  bool IsClaimed() const { return isClaimed; }
  bool IsAnimating() const { return opening.IsPlaying(); }

 private:
  void ShowOpened(bool isOpened);
  bool isClaimed = false;
  Playback opening;
};

}  // namespace game
