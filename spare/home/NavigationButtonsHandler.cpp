/*
 * Keeps a bar of buttons in step with a paged view and slides a light to the button of the current
 * page. A click goes from the button to the handler and on to the view. The buttons change their
 * look only when PageChanged comes back, so a page change from elsewhere takes the same path.
 * Pages count from 1 and buttons from 0, and the conversion happens in the handler.
 */
#include "spare/home/NavigationButtonsHandler.h"

#include <algorithm>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "spare/home/PagedRect.h"

namespace game {

// ---- one button ----

void NavigationButton::OnCreated() {
  handler_ = FindAbove<NavigationButtonsHandler>();
  Button->Clicked.Add(this, &NavigationButton::OnClick);
}

void NavigationButton::OnClick() {
  if (handler_) handler_->ChangePage(*this);
}

void NavigationButton::OnSelectionChanged(bool isSelected, bool animate) {
  // A quick second page change can arrive while the last tween still runs; both would set the same
  // size and position.
  currentTween_.Stop();
  const float seconds = animate ? 0.5f : 0;
  Sequence steps;
  // Only the width differs between the states; the height comes from the present layout.
  const Vec2 size = {isSelected ? 175.0f : 100.0f, Layout->GetLayout().size.y};
  // Not Size(): the area may fill the height of the bar.
  const auto ownSize = [](const Rect& area) { return area.GetLayout().size; };
  // The dock and the text run beside this resize, so one playback holds the whole change and can
  // be stopped as a whole.
  steps.Then(TweenTo(*Layout, ownSize, &Rect::SetSize, size, seconds));
  if (MovingDock) {
    const Vec3 place = MovingDock->LocalPosition();
    steps.With(MovingDock->MoveTo({place.x, isSelected ? 75.0f : 0.0f, place.z}, seconds));
  }
  if (Text) steps.With(Text->Place().ScaleTo(isSelected ? 1.0f : 0.0f, animate ? 0.2f : 0));
  currentTween_ = steps.Play(this);
  if (!animate) currentTween_.Finish();
  if (EnableDock) EnableDock->SetActive(isSelected);
  // The selected button takes no clicks, so its own page can't be requested again.
  Button->SetInteractable(!isSelected);
}

// ---- the bar ----

void NavigationButtonsHandler::OnCreated() {
  PageRect->PageChanged.Add(this, [this](int current, int previous) { OnPageChanged(current, previous); });
  if (!SelectedLight) return;
  Transform& light = SelectedLight->Place();
  light.SetLocalPosition({0, light.LocalPosition().y, 0});
}

// No event has told the bar about the first page, so it is read here.
void NavigationButtonsHandler::OnStart() { OnPageChanged(PageRect->CurrentPage()); }

void NavigationButtonsHandler::OnPageChanged(int number) {
  currentButton_ = number - 1;
  // Each button is told, not just the two that change, so no record of the previous one is needed.
  for (int i = 0; i < static_cast<int>(Buttons.size()); ++i) {
    Buttons[static_cast<std::size_t>(i)]->OnSelectionChanged(i == currentButton_, true);
  }
}

void NavigationButtonsHandler::OnPageChanged(int current, int) { OnPageChanged(current); }

void NavigationButtonsHandler::ChangePage(const NavigationButton& button) {
  // Compared by address. The position in Buttons gives the page: the third button has index 2 and
  // opens page 3.
  const auto found = std::ranges::find_if(Buttons, [&](const auto& one) { return one.Get() == &button; });
  if (found != Buttons.end()) PageRect->SetCurrentPage(static_cast<int>(found - Buttons.begin()) + 1);
}

// Measured on the screen, so that it works with every layout of the bar.
static float WayFromTo(const Rect& light, const Rect& button) {
  // Both centres are converted into the space of the light's parent, where its local position
  // counts. The parent must have a Rect.
  const Rect& around = *light.Place().Parent()->Get<Rect>();
  return around.FromCanvas(button.Center()).x - around.FromCanvas(light.Center()).x;
}

void NavigationButtonsHandler::OnFrame() {
  if (!SelectedLight) return;
  if (timer >= 0) {
    timer -= Clock::FrameTime();
    return;
  }
  // The index is -1 until the first page is known, and a page may have no button.
  if (currentButton_ < 0 || currentButton_ >= static_cast<int>(Buttons.size())) return;
  const float way = WayFromTo(*SelectedLight, *Buttons[static_cast<std::size_t>(currentButton_)]->Get<Rect>());
  if (way == 0) return;
  Transform& light = SelectedLight->Place();
  const Vec3 place = light.LocalPosition();
  // Covers a share of the remaining way: 0.15 of it in a frame of 0.02 seconds. The clamp to 1
  // keeps a long frame from carrying the light past the button.
  light.SetLocalPosition({place.x + way * std::clamp(Clock::FrameTime() * 7.5f, 0.0f, 1.0f), 0, place.z});
}

}  // namespace game
