/*
 * Shows which continent opens next and how far the player has come, as a bar with a count at the
 * top of the map. SetContinent and SetProgress set the contents, ToggleShow slides the whole bar
 * in and out, and AnimateProgressTo flies a flag from a country to the bar before it raises the
 * count. SetProgress has to run before the first flight, since the flight reuses the total stored
 * there. The two long animations return a Wait, so the caller can go on when they end.
 */
#include "scenes/worldmap/map/ContinentHud.h"

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/kits/CanvasPlace.h"
#include "game/meta/worldmap/WorldV3CameraController.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"
#include "game/meta/worldmap/WorldV3Outlines.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// Measured from the top of the safe area, upwards. The bar is 118 high, so when hidden its lower
// edge is still 142 above that line.
constexpr float shownY = -196, hiddenY = 260;  // of its upper edge
constexpr float least = 0.1f;                  // of the bar, as soon as there is anything
}  // namespace

void WorldV3ContinentHudView::SetContinent(const WorldV3ContinentModel* next) {
  text->SetText(next ? Say("CONTINENT_NEXT", next->Title()) : Say("COMPLETE_THE_WORLD"));
}

void WorldV3ContinentHudView::SetProgress(int current, int total, bool isAnimated) {
  totalCount_ = total;
  // A total of 0 gives an empty bar instead of a division by zero. With 1 of 20 the share is 0.05
  // but the bar shows 0.1, with 4 of 8 it shows 0.5, and only a count of 0 leaves it empty.
  const float share = total > 0 ? static_cast<float>(current) / static_cast<float>(total) : 0;
  const float shown = current > 0 ? std::max(share, least) : 0;
  const std::string count = std::to_string(current) + "/" + std::to_string(total);
  // Otherwise a change still under way would go on writing its own values over the new one.
  StopTweens(fill);
  if (!isAnimated) {
    fill->SetValue(shown);
    return countText->SetText(count);
  }
  const auto set = [this](double now) { fill->SetValue(static_cast<float>(now)); };
  Change(fill->Value(), shown, 0.2f, set).Ease(Ease::OutBack).Play(fill);
  // The number changes halfway through the bar's 0.2 seconds. The text is captured by value
  // because the call comes after this function has returned.
  CallAfter(fill, Seconds(0.1), [this, count] { countText->SetText(count); });
}

void WorldV3ContinentHudView::ToggleShow(bool isShown, bool isAnimated) {
  // A repeated request leaves a running slide alone. The state starts as true, which fits the
  // layout in AddContinentHud, where the bar is placed at `shownY`.
  if (std::exchange(isShowing_, isShown) == isShown) return;
  Rect& area = *Get<Rect>();
  StopTweens(area);
  const Vec2 wanted{0, isShown ? shownY : hiddenY};
  if (!isAnimated) return area.SetPosition(wanted);
  area.MoveTo(wanted, 0.3f).Ease(isShown ? Ease::OutBack : Ease::OutQuad).Play(area);
}

// The flag pops up on its country, and flies along an arc.
Wait WorldV3ContinentHudView::AnimateProgressTo(int newCount, const WorldV3CountryModel& country) {
  const Vec2 place = WorldV3Outlines::OnMap(country.position);
  const Vec2 from = PointOnCanvas(*WorldV3CameraController::Instance()->Get<Camera>(), {place.x, place.y, 0});
  const Vec2 to = fill->Area().Center(), way = to - from;
  // The middle of the way, moved aside at a right angle by 0.3 of its length. From (0, 0) to (0,
  // 100) this gives (30, 50), and the curve, which is drawn only halfway to this point, passes
  // through (15, 50).
  const Vec2 bow = (from + to) * 0.5f + Vec2{way.y, -way.x} * 0.3f;
  Rect& flag = flagParticle->Area();
  flagParticle->SetSprite(country.Flag());
  flag.Object().SetActive(true);
  flag.SetPosition(PositionAt(flag, from));
  flag.Place().SetScale(0);
  // The points are copied because they are read after the function has returned; the flag is a
  // reference, so that the real one moves. The weights are those of a quadratic curve: all on
  // `from` at 0, all on `to` at 1. Meanwhile the flag shrinks to 0.45.
  const auto fly = [=, &flag](double at) {
    const float part = static_cast<float>(at), left = 1 - part;
    flag.SetPosition(PositionAt(flag, from * (left * left) + bow * (2 * left * part) + to * (part * part)));
    flag.Place().SetScale(1 - 0.55f * part * part);
  };
  return Sequence()
      .Then(flag.Place().ScaleTo(1, 0.2f).Ease(Ease::OutBack))
      .Then(Change(0, 1, 1, fly).Ease(Ease::InOutQuad))
      .Call([&flag] { flag.Object().SetActive(false); })
      .Then(Place().ScaleTo(1.15f, 0.25f).Punch())
      .Pause(0.25f)
      .Call([this, newCount] { SetProgress(newCount, totalCount_, true); })
      .Pause(0.2f)
      .Play(this)
      .Ended();
}

Wait WorldV3ContinentHudView::PlayCompletedAnimation() {
  Transform& mark = checkmark->Place();
  checkmark->Object().SetActive(true);
  // The mark drops from six times its size while it fades in. The caller waits for the bounce,
  // which at 1 second outlasts the fade of 0.4.
  checkmark->SetColor(Color::White.WithAlpha(0));
  mark.SetScale(6);
  checkmark->ColorTo(Color::White, 0.4f).Play(this);
  return mark.ScaleTo(1, 1).Ease(Ease::OutBounce).Play(this).Ended();
}
void WorldV3ContinentHudView::ResetCompletedState() { checkmark->Object().SetActive(false); }

WorldV3ContinentHudView& AddContinentHud(Rect& screen) {
  Layout place = Layout::Top({680, 118}, -shownY);
  WorldV3ContinentHudView& hud = screen.AddChild<WorldV3ContinentHudView>("Continent", place);
  Rect& area = *hud.Get<Rect>();
  kit::AddPicture(area, "Ground", Layout::Fill(), "").SetRounding(44);
  TextStyle name = kit::Plain(34);
  name.smallestSize = 20;
  name.wraps = false;
  hud.text = kit::AddText(area, "Name", Layout::TopLeft({520, 46}, {34, 10}), name, "", Color::Hex("5B4BC4"));
  hud.fill = kit::AddBar(area, "Countries", Layout::At({0, 0}, {520, 48}, {34, 14}), 6);
  hud.countText = kit::AddText(hud.fill->Area(), "Count", Layout::Fill(), kit::Title(34));
  const Layout end = Layout::Center({116, 116}, {276, 6});
  kit::AddPicture(area, "Prize", end, "icons/treasure-chest!");
  hud.checkmark = kit::AddPicture(area, "Done", Layout::Center({92, 92}, {300, -20}), "icons/check-mark-button!");
  hud.checkmark->Object().SetActive(false);
  // A child of the screen and not of the bar, so it can cross the whole map and isn't moved when
  // the bar slides or punches.
  hud.flagParticle = kit::AddPicture(screen, "Flying flag", {.from = {0, 0}, .to = {0, 0}, .size = {132, 95}}, "");
  hud.flagParticle->SetRounding(20);
  hud.flagParticle->Object().SetActive(false);
  return hud;
}

}  // namespace scenes
