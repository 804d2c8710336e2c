#pragma once
#include <optional>
#include <string>

#include "base/Curve.h"
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/world/country/CountryMilestonesController.h"

namespace game {
class Confetti;
class PrizeReel;

// A gift on the coast of the country that is being filled. When it opens, a reel shows its prize.
class CountryMilestonesPrizeBubbleView : public Component {
 public:
  // ---- set in the scene ----
  Ref<GameObject> closed, opened;  // backgrounds of the reel: for a closed and for a claimed gift
  Ref<Group> checkmark;            // of a claimed gift
  Ref<Rect> line;                  // from the coast into the land; see TransferLineTo
  Ref<PrizeReel> reel;
  Ref<Label> amount;
  std::string amountFormat = "{0}";
  float scrollDuration = 2;                // of the reel
  int scrollCycles = 4;                    // twice the number of times that each prize passes
  Ease tweenType = Ease::OutQuart;         // of the reel
  Curve smear = Curve::Linear(0, 1.5f);    // how much the pictures are stretched, over the reel's way
  float amountBeforeEnd = 0.6f;            // seconds before the reel stops at which the amount appears
  float prizeLeavesAfter = 0.5f;           // seconds from the amount until the prize flies away
  float checkmarkAfter = 1.5f;             // seconds from the prize's flight to the check mark
  Ref<Confetti> hitParticles;              // may be null
  static constexpr float overCoast = 104;  // height of the gift's middle over its position on the coast

  CountryMilestonesGiftContentModel Content;
  float Fraction = 0;  // progress of the country at which the gift opens
  // Raised when the prize is visible and should fly to the player's other prizes. The second value is its position on
  // the canvas.
  Event<const CountryMilestonesGiftPrizeModel&, Vec2> OnCollectingPrize;

  void ResetToDefault();  // closes the gift
  // Returns twice the number of pictures that pass on the reel.
  int ItemCount() const { return static_cast<int>(Content.prizes.size()) * scrollCycles; }
  void SetHiddenAndClaimed();                    // shows a gift that was opened earlier: a check mark without the prize
  CountryMilestonesGiftPrizeModel ClaimAhead();  // draws and pays a prize; the gift opens with TryOpen
  bool IsClaimed() const { return isClaimed_; }
  void TryOpen(float progress);  // opens an already claimed gift if `progress` has reached it
  bool IsAnimating() const { return opening_.IsPlaying(); }
  void SetEnabled(bool isEnabled);
  void SetPosition(Vec2 coast);  // `coast`: within the parent's area
  // Moves the line into `container`, which lies behind all gifts. The line then stays at the gift's current position.
  void TransferLineTo(Rect& container);
  Vec2 GetParticleSpawnPos() const;  // the middle of the reel, on the canvas

  // ---- for callers outside this game ----
  CountryMilestonesGiftPrizeModel DoClaim();  // draws and pays a prize, then opens

 private:
  void ShowClosed();
  void ShowAmount(const CountryMilestonesGiftPrizeModel& prize);
  void ShowCheckmark();
  void Open();
  bool isClaimed_ = false;
  float usualScale_ = 1;                                  // the scale while the gift is not opening
  std::optional<CountryMilestonesGiftPrizeModel> prize_;  // set until the gift opens
  Playback opening_, spinning_;
};

}  // namespace game
