/*
 * Shows a burst of icons that spread around a start point and then fly to an end point. Play
 * starts the routine Burst, which adds the icons over several frames and waits until the callback
 * of each icon has lowered a shared count. The controller passes calls on to the screen and
 * listens to its events.
 */
#include "spare/common/ScreenspaceCurrency.h"

#include "base/Random.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"

namespace game {

void ScreenspaceCurrencyScreen::Initialize() { prototypeImage->Object().SetActive(false); }

Promise ScreenspaceCurrencyScreen::Play(int amount, const std::string& sprite, Vec2 start, Vec2 end) {
  Initialize();
  Object().SetActive(true);
  const Promise landed;
  // Like the icons, the routine continues while the screen is inactive.
  Routines::Start(Burst(amount, sprite, start, end, landed), this);
  return landed;
}

// `sprite` is taken by value because the routine outlives the call of Play. `alive` counts the
// icons of this burst, while `bursts_` counts overlapping bursts, so that only the last one hides
// the area.
Routine ScreenspaceCurrencyScreen::Burst(int amount, std::string sprite, Vec2 start, Vec2 end, Promise landed) {
  const auto alive = std::make_shared<int>(0);
  ++bursts_;
  float pace = 0;
  for (int i = 0; i < amount; ++i) {
    AddIcon(sprite, start, end, alive);
    pace += spawnInterval;
    // With an interval of 0.01 and a frame of 0.035 seconds, four icons appear before the routine
    // waits, since 0.04 is the first sum that reaches the frame time.
    if (pace < Clock::FrameTime()) continue;
    pace = 0;
    co_await NextFrame();
  }
  while (*alive > 0) co_await NextFrame();
  // Comes before Resolve, so code that waits for the promise finds the area already hidden unless
  // another burst is running.
  if (--bursts_ == 0) Object().SetActive(false);
  landed.Resolve();
}

void ScreenspaceCurrencyScreen::AddIcon(const std::string& sprite, Vec2 start, Vec2 end, std::shared_ptr<int> alive) {
  const Picture& prototype = *prototypeImage;
  const Layout place{.pivot = prototype.Area().GetLayout().pivot, .position = start, .size = prototype.Area().Size()};
  // Null if the scene has created the picture without a template; in this case only the picture is copied.
  const Template made = prototype.Object().MadeFrom();
  Picture& icon = made ? *made.Copy(Place()).Get<Picture>() : Get<Rect>()->AddChild<Picture>("Icon", place);
  icon.Area().SetLayout(place);
  icon.SetLook(prototype);
  icon.SetSprite(sprite);
  icon.Place().SetLocalRotation(prototype.Place().LocalRotation());
  icon.Place().SetScale(0);
  icon.Object().SetActive(true);
  // Counted before the animation starts, so that Burst waits for this icon too.
  ++*alive;
  Spawn.Raise();

  const Vec2 out = start + Random::OfDecoration().InUnitDisc() * explodeDistance;
  Sequence steps;
  steps.Then(StretchTo(icon.Place(), prototype.Place().Scale(), explodeDuration));
  steps.With(icon.Area().MoveTo(out, explodeDuration));
  steps.Then(icon.Area().MoveTo(end, moveDuration).Ease(Ease::InOutQuad));
  // The count falls even if the icon is gone; otherwise Burst would wait forever.
  steps.Call([this, alive, icon = Ref<GameObject>(icon.Object())] {
    Remove.Raise();
    if (icon) icon->Destroy();  // other code may already have destroyed the icon, or the whole screen
    --*alive;
  });
  steps.Play(this);
}

void ScreenspaceCurrencyController::OnStart() {
  KnownFromStart::OnStart();
  if (!screenspaceCurrencyScreen) return;
  screenspaceCurrencyScreen->Spawn.Add(this, &ScreenspaceCurrencyController::OnPlayHaptic);
  screenspaceCurrencyScreen->Remove.Add(this, &ScreenspaceCurrencyController::OnPlayHaptic);
}
// Undoes the registrations of OnStart, so that a screen that lives on no longer calls this
// controller.
void ScreenspaceCurrencyController::OnDestroyed() {
  if (!screenspaceCurrencyScreen) return;
  screenspaceCurrencyScreen->Spawn.Remove(this, &ScreenspaceCurrencyController::OnPlayHaptic);
  screenspaceCurrencyScreen->Remove.Remove(this, &ScreenspaceCurrencyController::OnPlayHaptic);
}

}  // namespace game
