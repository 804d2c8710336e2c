/*
 * Places the player's ball on a country and lets it hop to another. A hop runs several tweens side
 * by side: the path, a spin, a stretch and the clock progress_, which guides the shadow and is
 * negative at rest. After the tweens, OnLateFrame fits the size to the camera and moves crown and
 * shadow along.
 */
#include "game/world/map/WorldV3PlayerSkinView.h"

#include <algorithm>

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/world/map/WorldV3AbstractIndicatorView.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3CountryView.h"

namespace game {

void WorldV3PlayerSkinView::SetEnabled(bool isEnabled) {
  if (skinInstance) skinInstance->EnableAnimation(isEnabled);
}

Vec2 WorldV3PlayerSkinView::PlaceOnMap() const { return {Place().Position().x, Place().Position().y}; }
Vec3 WorldV3PlayerSkinView::PlaceAt(const WorldV3CountryView& country) const {
  const Vec2 middle = WorldV3Outlines::OnMap(country.CountryModel().position);
  return {middle.x, middle.y, 0};
}
void WorldV3PlayerSkinView::SetCountry(const WorldV3CountryView& country) {
  // A stopped hop leaves its clock, stretch and spin halfway, so all three are reset here.
  StopTweens(this);
  progress_ = -1;
  skinContainer->SetScale(1);
  skinContainer->SetLocalRotation({});
  Place().SetLocalPosition(PlaceAt(country));
  SetEnabled(true);
}

void WorldV3PlayerSkinView::SetCrownEnabled(bool isEnabled) {
  if (crown) crown->Object().SetActive(isEnabled);
}

// Keeps the ball at about the same size on the screen.
void WorldV3PlayerSkinView::OnLateFrame() {
  const auto camera = WorldV3CameraController::Instance();
  const float distance = camera ? -camera->Place().Position().z : 260;
  // At distance 260 the scale is 7, at 130 it is 3.5. The limits hold it between 1.61 and 11.2.
  Place().SetScale(7 * std::clamp(distance / 260, 0.23f, 1.6f));
  if (crown) MoveCrown();
  if (shadow) MoveShadow();
}

void WorldV3PlayerSkinView::MoveCrown() {
  const Vec3 ball = skinInstance ? skinInstance->ballVisual->Position() : Place().Position();
  crown->place = {ball.x, ball.y};
  // Up is towards negative z, where the camera is.
  crown->height = -ball.z;
}

void WorldV3PlayerSkinView::MoveShadow() {
  const Vec3 ball = skinContainer->Position();
  const float part = std::clamp(shadowCurve.At(progress_), 0.0f, 1.0f);
  // During a hop the shadow follows the straight way between the countries, timed by its own
  // curve, and not the ball.
  const Vec3 below = progress_ < 0 ? ball : startPosition_ + (endPosition_ - startPosition_) * part;
  shadow->SetPosition({below.x, below.y, shadow->Position().z});
  constexpr float low = 4, high = 11, large = 2, small = 1.5f;  // a higher ball has a smaller shadow
  const float away = (ball - shadow->Position()).Length();
  // Distance 4 gives scale 2 and 11 gives 1.5. Values outside this range are not clamped: 18 gives
  // 1.
  shadow->SetScale(large + (small - large) * (away - low) / (high - low));
}

Wait WorldV3PlayerSkinView::AnimateHopSkinTo(const WorldV3CountryView& next) {
  // Without an active skin nothing moves, and the wait ends at once.
  if (!skinInstance || !skinInstance->Object().IsActive()) return Seconds(0);
  const Vec3 from = Place().LocalPosition(), to = PlaceAt(next);
  // `begin` and `end` are fractions of the way. The height is zero at both ends and reaches `rise`
  // halfway: 4 * 20 * 0.5 * 0.5 = 20.
  const auto jump = [this, from, to](float begin, float end, float rise) {
    return [=, this](double at) {
      const float part = static_cast<float>(at), up = 4 * rise * part * (1 - part);
      Place().SetLocalPosition(from + (to - from) * (begin + (end - begin) * part) + Vec3{0, 0, -up});
    };
  };
  StopTweens(this);          // stops another hop
  StopTweens(skinInstance);  // stops the bounce
  // The stopped bounce may have left the ball off its centre, so it returns there first.
  skinInstance->ballVisual->MoveTo({}, 0.1f).Play(skinInstance);
  startPosition_ = Place().Position();
  endPosition_ = startPosition_ + to - from;
  // Equals the pause and the three jumps below, 0.2 + 0.5 + 0.3 + 0.2; change them together, or
  // the shadow loses step with the ball.
  constexpr float seconds = 1.2f;
  Sequence()
      .Then(Change(0, seconds, seconds, [this](double now) { progress_ = static_cast<float>(now); }).Ease(Ease::Linear))
      .Call([this] { progress_ = -1; })
      .Play(this);
  Change(0, 360, 1,
         [this](double turn) { skinContainer->SetLocalRotation(Rotation::Euler(0, static_cast<float>(turn), 0)); })
      .Ease(Ease::InOutCubic)
      .Play(this);
  constexpr Vec3 flat = {1.2f, 0.5f, 1.2f}, long_ = {0.9f, 1.2f, 0.9f}, round = {1, 1, 1};
  Sequence()
      .Then(StretchTo(*skinContainer, flat, 0.1f).Ease(Ease::OutCubic))
      .Then(StretchTo(*skinContainer, long_, 0.15f).Ease(Ease::InCubic))
      .Then(StretchTo(*skinContainer, round, 0.4f).Ease(Ease::InCubic))
      .Then(StretchTo(*skinContainer, long_, 0.2f).Ease(Ease::InCubic))
      .Then(StretchTo(*skinContainer, round, 0.1f).Ease(Ease::OutCubic))
      .Play(this);
  // The pause leaves time to crouch before the jump. The caller waits for this sequence alone; the
  // spin and the stretch are shorter.
  return Sequence()
      .Pause(0.2f)
      .Call([this] { sound->PlayOnce("Swoosh"); })
      .Then(Change(0, 1, 0.5f, jump(0, 0.92f, 20)).Ease(Ease::Linear))
      .Call([this] { sound->PlayOnce("Bounce"); })
      .Then(Change(0, 1, 0.3f, jump(0.92f, 0.98f, 5)).Ease(Ease::Linear))
      .Then(Change(0, 1, 0.2f, jump(0.98f, 1, 1)).Ease(Ease::Linear))
      .Play(this)
      .Ended();
}

}  // namespace game
