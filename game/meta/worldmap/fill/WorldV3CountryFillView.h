#pragma once
#include <optional>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Rect.h"
#include "game/Game.h"

namespace game {
class Confetti;
class CountryMilestonesPrizeBubbleView;
struct CountryMilestonesContentModel;
struct CountryMilestonesGiftPrizeModel;

// The country of the CountryShapesController, with colour in it from the left, and gifts on its coast. Make its area
// square.
class WorldV3CountryFillView : public Element {
 public:
  // ---- placed by the author inside it; any may be missing ----
  std::vector<Ref<CountryMilestonesPrizeBubbleView>> prizeViews;
  Ref<Rect> milestoneLineContainer;  // behind them, for their lines
  Ref<Picture> giftImage;            // for TriggerGiftAnimation
  Ref<Confetti> giftHitParticle;     // when it has landed
  Vec2 giftImageFinalPosition = {0, -180};
  float visualFillOffset = -0.05f;  // of the colour, as a part of the area, until the country is full

  void SetValue(float share, bool canClaim = false);  // 0 to 1; also pays the gifts that it passes
  float Value() const { return value_; }
  // The wave at the end of the colour runs on.
  void AnimateHandles(float duration, float delay, Ease ease = Ease::InOutCubic);
  void AnimateHandleIn();                          // that end comes in from the left
  void SetSlidersActive(bool isVisible);           // the colour
  void SetGlow(float alpha);                       // of a light around its coast; 0 at first
  void SetColors(std::pair<Color, Color> colors);  // of the full and the empty part, in place of its own

  // From the lower left corner of its area.
  Vec2 PlaceAt(float share) const;  // on the upper coast
  Vec2 CenterAt(float share) const;
  Vec2 LowerPlaceAt(float share) const;  // on the lower coast
  float LandWidth() const;
  float ClampFractionToVisible(float share) const;  // where that is, as a part of the area's width
  Vec2 NumberPlace() const;                         // where a large number can stand: beside gifts and narrow countries

  // ---- its gifts ----
  void SetPrizes(const CountryMilestonesContentModel& content);  // what is in each of them
  void SetMilestonePositions();                                  // for the present country, all closed
  void SetMilestonesClaimedUntil(float progress);
  // Pays those that the country passes on its way there. They open when the colour reaches them.
  void TryClaimAnyMilestones(float progress);
  Event<const CountryMilestonesGiftPrizeModel&, int> GiftClaim;  // the prize, and which gift it was in
  void SetMilestonesEnabled(bool isEnabled);
  bool IsAnyMilestoneAnimating() const;
  bool TouchesGift(Vec2 middle, Vec2 reach) const;  // something that reaches so far to each side
  void TriggerGiftAnimation(const CountryMilestonesPrizeBubbleView& milestone);  // a large gift jumps out of it

 private:
  void OnStart() override;
  void OnEnabled() override;
  bool Paints() const override { return true; }
  void Paint(Brush& brush, Vec2 size) override;
  void PaintFront(Brush& brush, Vec2 size) const;

  float value_ = 0, glow_ = 0;
  float wave_ = 0, handle_ = 1;  // how far the wave has run; how much of its crest is there
  bool isListening_ = false, isColorVisible_ = true;
  std::optional<std::pair<Color, Color>> colors_;
};

}  // namespace game
