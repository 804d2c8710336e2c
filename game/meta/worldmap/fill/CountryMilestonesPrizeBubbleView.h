#pragma once
#include <optional>
#include <string>

#include "base/Curve.h"
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/worldmap/fill/CountryMilestonesController.h"

namespace game {
class Confetti;
class PrizeReel;

// A gift on the coast of the country that is being filled. When it opens, its prize comes up on a reel.
class CountryMilestonesPrizeBubbleView : public Component {
 public:
  // ---- placed by the author ----
  Ref<GameObject> closed, opened;  // behind the reel: the gift's bubble, and that of a claimed one with its tick
  Ref<Group> checkmark;            // of the claimed one
  Ref<Rect> line;                  // from the coast down into the land; see TransferLineTo
  Ref<PrizeReel> reel;
  Ref<Label> amount;
  std::string amountFormat = "{0}";
  float scrollDuration = 2;                // of the reel, in seconds
  int scrollCycles = 4;                    // how often it has all prizes
  Ease tweenType = Ease::OutQuart;         // of its way
  Curve smear = Curve::Linear(0, 1.5f);    // how much longer the pictures look, by the part of its way
  float amountBeforeEnd = 0.6f;            // seconds: the number is there before the reel stands
  float prizeLeavesAfter = 0.5f;           // and flies so long after that
  float checkmarkAfter = 1.5f;             // the gift is done so long after that
  Ref<Confetti> hitParticles;              // may be missing
  static constexpr float overCoast = 104;  // of its middle; its position is on the coast

  CountryMilestonesGiftContentModel Content;
  float Fraction = 0;  // how full the country is when it opens
  // The prize is there, and flies to where the others are: from this place on the canvas.
  Event<const CountryMilestonesGiftPrizeModel&, Vec2> OnCollectingPrize;

  void ResetToDefault();                                                                    // closed
  int ItemCount() const { return static_cast<int>(Content.prizes.size()) * scrollCycles; }  // of the reel
  void SetHiddenAndClaimed();                    // it was opened earlier, so nobody knows any more what was in it
  CountryMilestonesGiftPrizeModel DoClaim();     // draws its prize, pays it and opens
  CountryMilestonesGiftPrizeModel ClaimAhead();  // the same, but it stays closed until TryOpen
  bool IsClaimed() const { return isClaimed_; }
  void TryOpen(float progress);  // spins and shows the prize that was claimed ahead, when the country is so full
  bool IsAnimating() const { return opening_.IsPlaying(); }
  void SetEnabled(bool isEnabled);
  void SetPosition(Vec2 coast);  // in the area that it lies in
  // The line goes under all gifts, into an area that lies behind them, and stays where the gift is now.
  void TransferLineTo(Rect& container);
  Vec2 GetParticleSpawnPos() const;  // on the canvas

 private:
  void ShowClosed();
  void ShowAmount(const CountryMilestonesGiftPrizeModel& prize);
  void ShowCheckmark();
  void Open();
  bool isClaimed_ = false;
  float usualScale_ = 1;                                  // while it opens, it is larger
  std::optional<CountryMilestonesGiftPrizeModel> prize_;  // until it opens
  Playback opening_, spinning_;
};

}  // namespace game
