#pragma once
#include <optional>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Ease.h"
#include "engine/ui/Rect.h"
#include "game/common/Game.h"

namespace game {
class Confetti;
class CountryMilestonesPrizeBubbleView;
struct CountryMilestonesContentModel;
struct CountryMilestonesGiftPrizeModel;

// Shows the shape from CountryShapesController, filled from the left, with gifts on its coast. Its area must be square.
class WorldV3CountryFillView : public Element {
 public:
  // ---- children, set in the scene; `prizeViews` may be empty, the others null ----
  std::vector<Ref<CountryMilestonesPrizeBubbleView>> prizeViews;
  Ref<Rect> milestoneLineContainer;  // lies behind the gifts, for their lines
  Ref<Picture> giftImage;            // used by TriggerGiftAnimation
  Ref<Confetti> giftHitParticle;     // plays after `giftImage` has landed
  Vec2 giftImageFinalPosition = {0, -180};
  float visualFillOffset = -0.05f;  // shifts the colour by this fraction of the area until the country is full

  void SetValue(float share, bool canClaim = false);  // 0 to 1; `canClaim`: pays passed gifts
  float Value() const { return value_; }
  // The edge of the colour is a wave. Lets the wave run along the edge for `duration` seconds. Only SetValue moves the
  // edge itself.
  void AnimateHandles(float duration, float delay, Ease ease = Ease::InOutCubic);
  void AnimateHandleIn();                          // the crest of the wave grows to its full width
  void SetSlidersActive(bool isVisible);           // shows or hides the colour
  void SetGlow(float alpha);                       // alpha of the glow around the coast; 0 at first
  void SetColors(std::pair<Color, Color> colors);  // of the full and the empty part

  // Positions from the lower left corner of the area.
  Vec2 PlaceAt(float share) const;  // on the upper coast
  Vec2 CenterAt(float share) const;
  Vec2 LowerPlaceAt(float share) const;  // on the lower coast
  float LandWidth() const;
  float ClampFractionToVisible(float share) const;  // X of this progress, as a fraction of the area's width
  // For a large number: a place on the country without gifts, or a place beside the country if it is narrow.
  Vec2 NumberPlace() const;

  // ---- gifts ----
  void SetPrizes(const CountryMilestonesContentModel& content);  // content of each gift
  void SetMilestonePositions();                                  // places the gifts for the current country, all closed
  void SetMilestonesClaimedUntil(float progress);
  // Pays the gifts up to this progress. They open when the colour reaches them.
  void TryClaimAnyMilestones(float progress);
  Event<const CountryMilestonesGiftPrizeModel&, int> GiftClaim;  // the prize, and the index of its gift
  void SetMilestonesEnabled(bool isEnabled);
  bool IsAnyMilestoneAnimating() const;
  bool TouchesGift(Vec2 middle, Vec2 reach) const;  // `reach`: half of the size of the tested area

  // ---- for callers outside this game ----
  void TriggerGiftAnimation(const CountryMilestonesPrizeBubbleView& milestone);  // a large gift jumps out of the bubble

 private:
  void OnStart() override;
  void OnEnabled() override;
  bool Paints() const override { return true; }
  void Paint(Brush& brush, Vec2 size) override;
  void PaintFront(Brush& brush, Vec2 size) const;

  float value_ = 0, glow_ = 0;
  float wave_ = 0, handle_ = 1;  // phase of the wave; visible fraction of its crest
  bool isListening_ = false, isColorVisible_ = true;
  std::optional<std::pair<Color, Color>> colors_;
};

}  // namespace game
