/*
 * Drives the bar that counts countries towards the next continent. SetContinent and SetProgress
 * store whether the whole world is meant and whether the bar is full, and ResetCompletedState
 * reads both, so it has to come after them. AnimateProgressTo ends by calling SetProgress with the
 * total kept from the previous call, so a total must have been set before a flag flies. The
 * animated methods return a wait that a routine can await or ignore.
 */
#include "game/world/map/WorldV3ContinentHudView.h"

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3CountryView.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace game {

void WorldV3ContinentHudView::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  // Both scales are read before any animation touches them: a flight sets the flag's scale to 0
  // and the celebration enlarges the check mark tenfold, so a later reading would keep a wrong
  // size for good.
  flagStartScale_ = flagParticle->Place().Scale().x;
  checkmarkStartScale_ = checkmark->Place().Scale().x;
  flagParticle->Object().SetActive(false);
  ResetCompletedState();
}

void WorldV3ContinentHudView::SetEnabled(bool isEnabled) { Object().SetActive(isEnabled); }

void WorldV3ContinentHudView::SetContinent(const WorldV3ContinentModel* next) {
  isWorld_ = !next;
  text->SetText(next ? LocalizationManager::GetString("CONTINENT_NEXT", next->Title())
                     : LocalizationManager::GetString("COMPLETE_THE_WORLD"));
}

Wait WorldV3ContinentHudView::SetProgress(int current, int total, bool isAnimated) {
  totalCount_ = total;
  // A total of 0 never counts as full, and the same test below avoids a division by zero.
  isFull_ = total > 0 && current >= total;
  constexpr float least = 0.1f;  // least visible fraction of the bar above 0
  const float share = total > 0 ? static_cast<float>(current) / static_cast<float>(total) : 0;
  // With 1 of 20 the share is 0.05, but the bar shows 0.1, so the first country is visible. At 0
  // the bar stays empty.
  const float shown = current > 0 ? std::max(share, least) : 0;
  const std::string count = std::to_string(current) + "/" + std::to_string(total);
  // An animation still running would otherwise overwrite the value set below.
  StopTweens(fill);
  if (!isAnimated) {
    fill->SetValue(shown);
    countText->SetText(count);
    return Seconds(0);
  }
  const auto set = [this](double now) { fill->SetValue(static_cast<float>(now)); };
  CallAfter(fill, Seconds(0.1), [this, count] { countText->SetText(count); });
  return Change(fill->Value(), shown, 0.2f, set).Ease(Ease::OutBack).Play(fill).Ended();
}

Wait WorldV3ContinentHudView::ToggleShow(bool isShown, bool isAnimated) {
  // The state changes at once, not when the slide ends, so a repeated call returns immediately,
  // even while the bar is still moving.
  if (std::exchange(isShowing_, isShown) == isShown) return Seconds(0);
  Rect& area = *Get<Rect>();
  StopTweens(area);
  const float x = area.Position().x;
  const Vec2 wanted = {x, isShown ? posYOut : posYIn};
  if (!isAnimated) {
    area.SetPosition(wanted);
    return Seconds(0);
  }
  // Showing starts from the hidden place, even if a slide was cut short halfway.
  if (isShown) area.SetPosition({x, posYIn});
  return area.MoveTo(wanted, 0.3f).Ease(isShown ? Ease::OutBack : Ease::OutQuad).Play(area).Ended();
}

// The flag appears on its country and flies along an arc.
Wait WorldV3ContinentHudView::AnimateProgressTo(int newCount, const WorldV3CountryView& country) {
  Initialize();
  FinishTweens(this);  // lets an earlier flag arrive
  const Camera& eye = *WorldV3CameraController::Instance()->Get<Camera>();
  const Vec2 from = PointOnCanvas(eye, country.GetCenterPosition());
  const Vec2 to = fill->Area().Center(), way = to - from;
  // Control point of the arc: the middle of the way, moved sideways by 0.3 of its length. From (0,
  // 0) to (100, 0) it is (50, -30), and halfway the flag is at (50, -15).
  const Vec2 bow = (from + to) * 0.5f + Vec2{way.y, -way.x} * 0.3f;
  Rect& flag = flagParticle->Area();
  flagParticle->SetSprite(country.CountryModel().Flag());
  flag.Object().SetActive(true);
  flag.SetPosition(PositionAt(flag, from));
  flag.Place().SetScale(0);
  // A quadratic Bézier curve through from, bow and to. The points were converted to the canvas
  // once, so the arc doesn't follow a camera that moves during the flight.
  const auto fly = [=, this, &flag](double at) {
    const float time = static_cast<float>(at), part = flagCurve.At(time), left = 1 - part;
    flag.SetPosition(PositionAt(flag, from * (left * left) + bow * (2 * left * part) + to * (part * part)));
    flag.Place().SetScale(flagStartScale_ * flagScaleCurve.At(time));
  };
  // The flag pops up in 0.2 s and flies for 1 s; then it disappears, the bar jolts, and only after
  // that does the number rise.
  return Sequence()
      .Then(flag.Place().ScaleTo(flagStartScale_, 0.2f).Ease(Ease::OutBack))
      .Then(Change(0, 1, 1, fly).Ease(Ease::Linear))
      .Call([&flag] { flag.Object().SetActive(false); })
      .Then(fill->Place().ScaleTo(0.15f, 0.25f).Relative().Punch())
      .Pause(0.25f)
      .Call([this, newCount] { SetProgress(newCount, totalCount_, true); })
      .Pause(0.2f)
      .Play(this)
      .Ended();
}

Wait WorldV3ContinentHudView::PlayCompletedAnimation() {
  Initialize();
  Transform& mark = checkmark->Place();
  StopTweens(checkmark->Object());
  checkmark->Object().SetActive(true);
  // Alpha is forced to 1 for the target, because an earlier fade may have left the mark partly
  // transparent.
  const Color seen = checkmark->Color().WithAlpha(1);
  checkmark->SetColor(seen.WithAlpha(0));
  // The mark falls from ten times its size and bounces, while it fades in over the same second.
  // The puffs start 0.3 s into the fall.
  mark.SetScale(10 * checkmarkStartScale_);
  checkmark->ColorTo(seen, 1).Play(this);
  CallAfter(this, Seconds(0.3), [this] {
    EmitterMotion puffs;
    puffs.emitDuration = 0.05f;
    puffs.startSpeed = {120, 260};
    puffs.startSize = {40, 80};
    puffs.attractorLerp = {{{0, 0}}};
    puffsParticles->Play(12, puffsParticles->Area().FromCanvas(checkmark->Area().Center()), puffs,
                         {.texture = "sprites/dot"});
  });
  return mark.ScaleTo(checkmarkStartScale_, 1).Ease(Ease::OutBounce).Play(this).Ended();
}
void WorldV3ContinentHudView::ResetCompletedState() { checkmark->Object().SetActive(isWorld_ && isFull_); }

}  // namespace game
