/*
 * Decides in each late frame whether a place on the map is outside the visible part of the screen,
 * and if so puts a button near the edge with its arrow turned to the place. Derived classes supply
 * the place, may add conditions, and may refresh content while the button is shown. Target is
 * asked before CanBeShown, and UpdateInternal runs only after both have agreed; derived classes
 * rely on this order. Show and Hide may be called in every frame, since they act only on a change.
 */
#include "game/world/map/WorldV3BubbleIndicatorViews.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Orders.h"
#include "game/parts/texts/ClockText.h"
#include "game/world/map/WorldV3CameraController.h"
#include "game/world/map/WorldV3MapIndicators.h"
#include "game/world/map/WorldV3PlayerSkinView.h"
#include "game/world/quests/WorldV3QuestController.h"

namespace game {

void WorldV3AbstractBubbleIndicatorView::OnStart() {
  playerIndicator->Clicked.Add(this, &WorldV3AbstractBubbleIndicatorView::OnClick);
}
void WorldV3AbstractBubbleIndicatorView::OnClick() {
  // Checks again because the button stays active while it shrinks, when the place may already be
  // gone.
  if (const auto place = Target(); place && CanBeShown()) Click.Raise(*place);
}
int WorldV3AbstractBubbleIndicatorView::LateOrder() const { return LateMove::AfterCamera; }

void WorldV3AbstractBubbleIndicatorView::OnEnabled() {
  StopTweens(playerIndicator->Place());
  // Sets the flag and the object together, so that the next late frame can show the bubble with
  // its animation.
  playerIndicator->Object().SetActive(isVisible_ = false);
}

// Returns a position outside the screen, on the opposite side. For places behind the camera, which are projected upside
// down.
static Vec2 MirroredToEdge(Vec2 part) {
  constexpr Vec2 middle{0.5f, 0.5f};
  constexpr float outside = 0.6f;
  const Vec2 way = middle - part;
  // Stretches the way until its longer side is 0.6, which ends just outside the screen: (0.75,
  // 0.5) becomes (-0.1, 0.5). The 0.001 prevents a division by zero in the middle.
  return middle + way * (outside / std::max({std::abs(way.x), std::abs(way.y), 0.001f}));
}

void WorldV3AbstractBubbleIndicatorView::OnLateFrame() {
  const auto eye = WorldV3CameraController::Instance();
  const std::optional<Vec2> place = eye ? Target() : std::nullopt;
  if (!place || !CanBeShown()) return Hide();
  const Vec3 seen = eye->Get<Camera>()->ToScreen({place->x, place->y, 0});
  const Vec2 screen = Window::Size();
  Vec2 part{seen.x / screen.x, seen.y / screen.y};
  if (seen.z < 0) part = MirroredToEdge(part);
  const bool isOnScreen = part.x >= 0 && part.x <= 1 && part.y >= coveredBelow && part.y <= 1;
  if (isOnScreen) return Hide();
  const Vec2 canvas = Canvas::ScreenSize();
  constexpr float room = 170, title = 480;  // space for `other`, and for the content at the top of the screen
  // The inset is in pixels of the screen, so it is converted to canvas units by the ratio of the
  // widths.
  const float notch = Device::SafeInsets().top * canvas.x / screen.x;
  // On a canvas 1920 high without a notch, this is the smaller of 1536 and 1440, so the content at
  // the top decides.
  const float highest = std::min(canvas.y * 0.8f, canvas.y - notch - title);
  Vec2 here = {std::clamp(part.x, 0.17f, 0.83f) * canvas.x, std::clamp(part.y * canvas.y, canvas.y * 0.25f, highest)};
  if (other && other->isVisible_ && (other->playerIndicator->Area().Center() - here).Length() < room) {
    // Moves up unless that would pass the upper limit. With a limit of 1440, a bubble at 1200 goes
    // to 1370, but one at 1300 goes down to 1130.
    here.y += here.y + room > highest ? -room : room;
  }
  // Measured from the final position of the bubble to the unclamped place, so the arrow stays
  // right after the bubble has moved aside.
  const Vec2 way = Vec2{part.x * canvas.x, part.y * canvas.y} - here;
  Rect& area = playerIndicator->Area();
  area.SetPosition(PositionAt(area, here));
  // A rotation of 0 belongs to a place straight above. A place to the right gives -90 degrees, one
  // to the left 90.
  playerIndicatorToRotate->SetLocalRotation(
      Rotation::Euler(0, 0, std::atan2(-way.x, way.y) * 180 / std::numbers::pi_v<float>));
  Show();
  UpdateInternal();
}

void WorldV3AbstractBubbleIndicatorView::Show() {
  if (std::exchange(isVisible_, true)) return;
  Transform& place = playerIndicator->Place();
  StopTweens(place);
  playerIndicator->Object().SetActive(true);
  SpringUp(place, 0.25f).Play(this);
}
void WorldV3AbstractBubbleIndicatorView::Hide() {
  if (!std::exchange(isVisible_, false)) return;
  Transform& place = playerIndicator->Place();
  StopTweens(place);
  Sequence()
      .Then(place.ScaleTo(0, 0.25f).Ease(Ease::InBack))
      .Call([this] { playerIndicator->Object().SetActive(isVisible_); })
      .Play(this);
}

// ---- derived classes ----

std::optional<Vec2> WorldV3PlayerBubbleIndicatorView::Target() const {
  return skin ? std::optional(skin->PlaceOnMap()) : std::nullopt;
}

std::optional<Vec2> WorldV3QuestBubbleIndicatorView::Target() const {
  return target_ ? std::optional(target_->place) : std::nullopt;
}
bool WorldV3QuestBubbleIndicatorView::CanBeShown() const {
  const auto quests = WorldV3QuestController::Instance();
  // target_ is used without a check, so this may be called only after Target has returned a place.
  return WorldV3AbstractBubbleIndicatorView::CanBeShown() && quests &&
         quests->PlayableCountry() == target_->CountryModel;
}
void WorldV3QuestBubbleIndicatorView::UpdateInternal() {
  const int left = static_cast<int>(WorldV3QuestController::Instance()->GetCurrentQuest()->RemainingSeconds());
  // Sets the text only when the whole second changes. The initial -1 lets the first time through.
  if (std::exchange(shownSeconds_, left) == left) return;
  duration->SetText(ClockText(left));
}

}  // namespace game
