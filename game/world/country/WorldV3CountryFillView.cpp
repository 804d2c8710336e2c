/*
 * Draws a country whose colour advances from left to right with the share of its land, and places
 * gifts and the number on it. Setters store a value and request a repaint; Paint then layers glow,
 * empty land and colour, with a wavy front while the country is partly full. The geometry comes
 * from the texture models of CountryShapesController; without them, places fall back to the
 * middle. A share of the land differs from a fraction of the picture, which has margins, so Across
 * converts it before drawing.
 */
#include "game/world/country/WorldV3CountryFillView.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "base/Log.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Picture.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/country/CountryMilestonesPrizeBubbleView.h"
#include "game/world/country/CountryShapesController.h"

namespace game {

namespace {
using Model = WorldV3CountryTextureModel;

const Model* TopModel() {
  // The result points into what the controller holds, so callers look it up for each use and don't
  // store it.
  const Ref<CountryShapesController> shapes = CountryShapesController::Instance();
  return shapes && shapes->CountryTextureModelTop() ? &*shapes->CountryTextureModelTop() : nullptr;
}
const Model* BottomModel() {
  const Ref<CountryShapesController> shapes = CountryShapesController::Instance();
  return shapes && shapes->CountryTextureModelBottom() ? &*shapes->CountryTextureModelBottom() : nullptr;
}

// Converts a fraction of the land to a fraction of the picture.
float Across(const Model& model, float share) { return Mix(model.VisualOffsets().x, model.VisualOffsets().y, share); }

struct Look {
  const char* sprite;
  std::optional<Color> color = {};
};
void PaintPart(Brush& brush, Vec2 size, const Look& look, Vec2 from, Vec2 to) {
  const Sprite* const picture = Sprite::Named(look.sprite);
  // Empty parts are normal: PaintFront passes them where its edges meet or are clamped to the
  // border.
  if (!picture || to.x <= from.x) return;
  const auto place = [size](Vec2 part) { return Vec2{part.x * size.x, part.y * size.y}; };
  // The same fractions select the place and the part of the picture, so strips join without a
  // shift.
  brush.Picture(place(from), place(to), *picture,
                {.color = look.color.value_or(Color::White), .from = from, .to = to, .tints = look.color.has_value()});
}

// The empty land is nearly white, so that it can be tinted in any colour.
Look Full(const std::optional<std::pair<Color, Color>>& colors) {
  return colors ? Look{CountryShapesController::emptySprite, colors->first} : Look{CountryShapesController::fullSprite};
}
}  // namespace

void WorldV3CountryFillView::OnStart() {
  if (giftImage) giftImage->Place().SetScale(0);  // hidden until TriggerGiftAnimation
}
void WorldV3CountryFillView::OnEnabled() {
  const Ref<CountryShapesController> shapes = CountryShapesController::Instance();
  // The component may be enabled repeatedly, but must listen once. If the controller doesn't exist
  // yet, the next enabling tries again.
  if (!shapes || isListening_) return;
  isListening_ = true;
  shapes->Rebuild.Add(this, &WorldV3CountryFillView::Repaint);
}

void WorldV3CountryFillView::SetValue(float share, bool canClaim) {
  share = std::clamp(share, 0.0f, 1.0f);
  // Repaints just for a new value, whereas the gifts below are asked in each call.
  if (std::exchange(value_, share) != share) Repaint();
  // Raises GiftClaim before the same call lets the gift open.
  if (canClaim) TryClaimAnyMilestones(share);
  for (const auto& gift : prizeViews) gift->TryOpen(share);
}

static Vec2 OnCoast(const Model* model, Vec2 size, float share) {
  if (!model) return size * 0.5f;
  const Vec2 edge = model->EdgeAt(share);
  return {size.x * edge.x, size.y * edge.y};
}
Vec2 WorldV3CountryFillView::PlaceAt(float share) const { return OnCoast(TopModel(), Area().Size(), share); }
Vec2 WorldV3CountryFillView::LowerPlaceAt(float share) const { return OnCoast(BottomModel(), Area().Size(), share); }

Vec2 WorldV3CountryFillView::CenterAt(float share) const {
  const Vec2 size = Area().Size();
  const Model* const model = TopModel();
  if (!model) return size * 0.5f;
  // If the land spans 0.1 to 0.9 of the picture, a share of 0.25 lies at 0.3, which is column 30
  // of 101. `share` must be within 0 and 1, as it isn't clamped here and selects the column.
  const float across = Across(*model, share);
  const int column = RoundToInt(across * static_cast<float>(model->Width() - 1));
  return {size.x * across, size.y * model->CalculateCenterPositions()[static_cast<std::size_t>(column)] /
                               static_cast<float>(model->Height())};
}

float WorldV3CountryFillView::LandWidth() const {
  const Model* const model = TopModel();
  return model ? Area().Size().x * (model->VisualOffsets().y - model->VisualOffsets().x) : 0;
}

float WorldV3CountryFillView::ClampFractionToVisible(float share) const {
  const Model* const model = TopModel();
  // Gives a fraction of the picture, so a share of 0 yields the left end of the land rather than
  // 0. Without a model, the share is returned unclamped.
  return model ? Across(*model, std::clamp(share, 0.0f, 1.0f)) : share;
}

Vec2 WorldV3CountryFillView::NumberPlace() const {
  constexpr float narrow = 330;
  constexpr Vec2 number = {200, 85};  // half of the number's size
  const Vec2 size = Area().Size(), middle = size * 0.5f;
  const Model* const model = TopModel();
  if (!model) return middle;
  // On narrow land the number stands beside it: half its width is added, so that its left edge
  // begins where the land ends.
  if (LandWidth() < narrow) return {size.x * model->VisualOffsets().y + number.x, middle.y};
  const Vec2 usual = middle + Vec2{0, 30};
  constexpr float lowest = 230;
  // Moves down in steps of 10 until no gift is touched. A height of 800 tries 430, 420 and so on
  // to 240; at 400 or less nothing is tried. If no place is free, the number overlaps a gift at
  // the usual one.
  for (Vec2 place = usual; place.y > lowest; place.y -= 10) {
    if (!TouchesGift(place, number)) return place;
  }
  return usual;
}

bool WorldV3CountryFillView::TouchesGift(Vec2 middle, Vec2 reach) const {
  return std::ranges::any_of(prizeViews, [&](const auto& gift) {
    const Rect& bubble = *gift->template Get<Rect>();
    const float radius = bubble.Size().x / 2;
    // The bubble floats above its position on the coast, so its centre is higher by overCoast.
    const Vec2 way = bubble.Position() + Vec2{0, CountryMilestonesPrizeBubbleView::overCoast} - middle;
    // Compares boxes, which treats the round bubble as a square. Hidden gifts don't count.
    return gift->Object().IsActive() && std::abs(way.x) < reach.x + radius && std::abs(way.y) < reach.y + radius;
  });
}

void WorldV3CountryFillView::AnimateHandles(float duration, float delay, Ease ease) {
  const auto run = [this, last = 0.0](double now) mutable {  // concurrent animations add up
    wave_ += static_cast<float>(now - std::exchange(last, now));
    Repaint();
  };
  // Adds half a turn to the wave in total. It goes on from the old phase, so the front doesn't
  // jump when an animation starts.
  Change(0, 0.5, duration, run).Delay(delay).Ease(ease).Play(this);
}
// handle_ scales the band that PaintFront draws between colour and empty land, so the band widens
// from nothing.
void WorldV3CountryFillView::AnimateHandleIn() {
  Change(0, 1, 0.4f, [this](double now) {
    handle_ = static_cast<float>(now);
    Repaint();
  }).Play(this);
}
void WorldV3CountryFillView::SetSlidersActive(bool isVisible) {
  LogInfo("@@ Country Fill View {}", isVisible ? "True" : "False");
  isColorVisible_ = isVisible;
  Repaint();
}
void WorldV3CountryFillView::SetGlow(float alpha) {
  glow_ = alpha;
  Repaint();
}
void WorldV3CountryFillView::SetColors(std::pair<Color, Color> colors) {
  colors_ = colors;
  Repaint();
}

// ---- gifts ----

void WorldV3CountryFillView::SetPrizes(const CountryMilestonesContentModel& content) {
  // If the lists differ in length, surplus views keep their content and surplus gifts are ignored.
  for (std::size_t i = 0; i < std::min(prizeViews.size(), content.gifts.size()); ++i) {
    prizeViews[i]->Content = content.gifts[i];
  }
}
// Moves gifts apart on narrow countries.
static void KeepApart(CountryMilestonesPrizeBubbleView& left, CountryMilestonesPrizeBubbleView& right) {
  constexpr float room = 150;
  const Vec2 first = left.Get<Rect>()->Position(), second = right.Get<Rect>()->Position(), way = second - first;
  if (way.Length() >= room) return;
  // Each gift takes half of the missing distance. If they are 90 apart in X and 40 in Y, each
  // moves 30 outwards, which makes 150 in X. A `right` that lies 20 to the left moves past the
  // other: 85 each, again 150.
  const Vec2 lack = {std::max(room - way.x, 0.0f) * 0.5f, 0};
  left.SetPosition(first - lack);
  right.SetPosition(second + lack);
}
// Moves a gift above islands that the flag passes on its way along the lower coast.
static void KeepAboveFlag(CountryMilestonesPrizeBubbleView& gift, Vec2 country) {
  const Model* const model = BottomModel();
  if (!model) return;
  constexpr float halfFlag = 113, step = 8;
  const Rect& bubble = *gift.Get<Rect>();
  const float radius = bubble.Size().x / 2, reach = radius + halfFlag;
  Vec2 place = bubble.Position();
  // Samples the lower coast wherever flag and bubble could meet, cut off at the picture's borders
  // so that the fraction stays within 0 and 1.
  for (float x = std::max(place.x - reach, 0.0f); x < std::min(place.x + reach, country.x); x += step) {
    const float flag = country.y * model->GetPointAtFraction(x / country.x) / static_cast<float>(model->Height());
    // Only raises the gift, until the bubble's lower edge is no lower than the coast at this
    // point. overCoast is subtracted because the bubble already floats that much higher.
    place.y = std::max(place.y, flag + radius - CountryMilestonesPrizeBubbleView::overCoast);
  }
  gift.SetPosition(place);
}
void WorldV3CountryFillView::SetMilestonePositions() {
  const std::vector<float> fractions = CountryMilestonesController::Fractions();
  for (std::size_t i = 0; i < prizeViews.size(); ++i) {
    CountryMilestonesPrizeBubbleView& gift = *prizeViews[i];
    // 0 marks a view without a gift; SetMilestonesEnabled relies on it to keep such views hidden.
    gift.Fraction = i < fractions.size() ? fractions[i] : 0;
    gift.SetEnabled(gift.Fraction > 0);
    if (gift.Fraction <= 0) continue;
    gift.SetPosition(PlaceAt(gift.Fraction));
    gift.ResetToDefault();
  }
  const auto keepApart = [&] {
    // Treats view 0 as the left gift, so the fractions should ascend.
    if (fractions.size() >= 2 && prizeViews.size() >= 2) KeepApart(*prizeViews[0], *prizeViews[1]);
  };
  // Comes first as well, because KeepAboveFlag samples the coast around the X of each gift.
  keepApart();
  for (const auto& gift : prizeViews) KeepAboveFlag(*gift, Area().Size());
  keepApart();  // on tall countries, KeepAboveFlag may move one gift below the other
  if (!milestoneLineContainer) return;
  // Hands over the lines last, when the gifts have their final places.
  for (const auto& gift : prizeViews) gift->TransferLineTo(*milestoneLineContainer);
}
void WorldV3CountryFillView::SetMilestonesClaimedUntil(float progress) {
  for (const auto& gift : prizeViews) {
    if (gift->Fraction <= progress) gift->SetHiddenAndClaimed();
  }
}
void WorldV3CountryFillView::TryClaimAnyMilestones(float progress) {
  for (std::size_t i = 0; i < prizeViews.size(); ++i) {
    CountryMilestonesPrizeBubbleView& gift = *prizeViews[i];
    if (!gift.Object().IsActive() || gift.IsClaimed() || gift.Fraction > progress) continue;
    // IsClaimed has to be true after ClaimAhead, or each further step of the growth would raise
    // the event again. The index tells listeners which view it was.
    GiftClaim.Raise(gift.ClaimAhead(), static_cast<int>(i));
  }
}
void WorldV3CountryFillView::SetMilestonesEnabled(bool isEnabled) {
  for (const auto& gift : prizeViews) gift->SetEnabled(isEnabled && gift->Fraction > 0);
}
bool WorldV3CountryFillView::IsAnyMilestoneAnimating() const {
  return std::ranges::any_of(prizeViews, [](const auto& gift) { return gift->IsAnimating(); });
}

void WorldV3CountryFillView::TriggerGiftAnimation(const CountryMilestonesPrizeBubbleView& milestone) {
  if (!giftImage) return;
  constexpr float flight = 1, rest = 0.5f;
  Rect& gift = giftImage->Area();
  const Rect& parent = *gift.Place().Parent()->Get<Rect>();
  StopTweens(gift.Place());
  gift.Object().SetActive(true);
  // Moves by the difference of two points in the parent's space, so that the gift's centre,
  // wherever its pivot is, starts at the bubble.
  gift.SetPosition(gift.Position() + parent.FromCanvas(milestone.GetParticleSpawnPos()) -
                   parent.FromCanvas(gift.Center()));
  gift.Place().SetScale(0);
  // Grows and falls into place together for 1 second, then rests for 0.5 before the particles. The
  // gift's own transform owns the sequence, so StopTweens above ends an earlier flight.
  Sequence()
      .Then(gift.Place().ScaleTo(1.4f, flight).Ease(Ease::Linear))
      .With(gift.MoveTo(giftImageFinalPosition, flight).Ease(Ease::OutBounce))
      .Pause(rest)
      .Call([this] {
        if (giftHitParticle) giftHitParticle->Play();
      })
      .Play(gift.Place());
}

// ---- drawing ----

void WorldV3CountryFillView::Paint(Brush& brush, Vec2 size) {
  if (!TopModel()) return;
  if (glow_ > 0) {
    const Sprite* const light = Sprite::Named(CountryShapesController::glowSprite);
    if (light) brush.Picture({}, size, *light, {.color = Color::White.WithAlpha(glow_)});
  }
  const Look empty = {CountryShapesController::emptySprite, colors_ ? std::optional(colors_->second) : std::nullopt};
  PaintPart(brush, size, empty, {0, 0}, {1, 1});
  if (!isColorVisible_) return;
  // A full country is drawn whole, without a front. At 0 neither branch runs, and the empty land
  // remains.
  if (value_ >= 1) {
    PaintPart(brush, size, Full(colors_), {0, 0}, {1, 1});
  } else if (value_ > 0) {
    PaintFront(brush, size);
  }
}

// Draws a wave as thin strips.
void WorldV3CountryFillView::PaintFront(Brush& brush, Vec2 size) const {
  constexpr int strips = 160;
  constexpr float turn = 2 * std::numbers::pi_v<float>;
  const float cream = 0.011f * handle_;  // amplitude, as a fraction of the width
  // Paint has already returned if there is no model, so the pointer is valid here.
  const float front = Across(*TopModel(), value_) + visualFillOffset;
  for (int strip = 0; strip < strips; ++strip) {
    const float low = static_cast<float>(strip) / strips, high = static_cast<float>(strip + 1) / strips;
    // Two waves along the height move the front by at most 0.014 of the width. The first runs with
    // wave_ and the value; the second stands still and makes the edge irregular.
    const float wave = 0.009f * std::sin(low * 26 + value_ * 40 + wave_ * turn) + 0.005f * std::sin(low * 61 + 2);
    const float left = std::clamp(front + wave - cream, 0.0f, 1.0f),
                right = std::clamp(front + wave + cream, 0.0f, 1.0f);
    PaintPart(brush, size, Full(colors_), {0, low}, {left, high});
    // With handle_ at 0, `left` equals `right`, and PaintPart draws no band.
    PaintPart(brush, size, {CountryShapesController::frontSprite}, {left, low}, {right, high});
  }
}

}  // namespace game
