/*
 * Keeps a row of buttons in step with the pages of a scrolling list. A click only asks the list
 * for a page; the buttons change when the list raises SnapStart or SnapEnd and Follow reads its
 * page. Follow compares that page with shown_, so repeated events for the same page change
 * nothing.
 */
#include "spare/parts/TuftNavigationButtonBar.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"

namespace game {

void TuftNavigationButton::SetInteractable(bool interactable) {
  if (const Ref<Button> button = Get<Button>()) button->SetInteractable(interactable);
}

void TuftNavigationButton::ShowParts(bool active) {
  // Remembered because OnCreated applies it again: a button activated before its creation stays
  // active.
  isActive_ = active;
  for (const Ref<Picture>& part : {icon, activeState}) {
    if (part) part->Object().SetActive(active);
  }
}

void TuftNavigationButton::ShowActive(bool animated) {
  ShowParts(true);
  flexibleWidth = activeIconScale;
  if (!icon) return;
  // A growing tween that is still running would overwrite the scale set here.
  StopTweens(icon->Place());
  if (!animated) return icon->Place().SetScale({activeIconScale, activeIconScale, 1});
  icon->Place().ScaleTo(activeIconScale, scaleDuration).InRealTime().Play(this);
}

void TuftNavigationButton::ShowInactive() {
  ShowParts(false);
  if (!icon) return;
  StopTweens(icon->Place());
  icon->Place().SetScale({inactiveIconScale, inactiveIconScale, 1});
}

// ---- the bar ----

void TuftNavigationButtonBar::OnCreated() {
  for (const Ref<TuftNavigationButton>& button : Object().FindAllBelow<TuftNavigationButton>()) {
    // The position in buttons_ is also the page number, so each handler captures its own copy
    // before the button is added.
    const int index = static_cast<int>(buttons_.size());
    if (const Ref<Button> tap = button->Get<Button>()) tap->Clicked.Add(this, [this, index] { ButtonClick(index); });
    buttons_.push_back(button);
  }
  if (!targetScrollRect) return;
  targetScrollRect->SnapStart.Add(this, [this](int, int) { Follow(true); });
  // Usually changes nothing after SnapStart, but the list can settle on another page if pages were
  // added or removed meanwhile.
  targetScrollRect->SnapEnd.Add(this, [this](int) { Follow(true); });
}

// Shows the present page, which may have been chosen before the bar existed.
void TuftNavigationButtonBar::OnStart() {
  if (targetScrollRect) Follow(false);
}

void TuftNavigationButtonBar::OnFrame() {
  if (sharesWidth) ShareWidth();  // buttons may appear and disappear
}

Ref<TuftNavigationButton> TuftNavigationButtonBar::ButtonOf(int page) const {
  // The signed size keeps the comparison valid for -1, the value of shown_ before the first page.
  return page >= 0 && page < std::ssize(buttons_) ? buttons_[static_cast<std::size_t>(page)] : nullptr;
}

// Asks for the present page: an earlier subscriber may have turned to another one.
void TuftNavigationButtonBar::Follow(bool animated) {
  const int page = targetScrollRect->NextItemIndex();
  const int before = std::exchange(shown_, page);
  if (before == page) return;
  if (const Ref<TuftNavigationButton> last = ButtonOf(before)) last->ShowInactive();
  if (const Ref<TuftNavigationButton> next = ButtonOf(page)) next->ShowActive(animated);
  if (sharesWidth) ShareWidth();
}

// Gives each visible button a slice of the range from 0 to 1, in proportion to its flexibleWidth.
// Widths of 1, 1 and 2 give 0 to 0.25, 0.25 to 0.5 and 0.5 to 1. The lower limit for the sum
// avoids a division by zero.
void TuftNavigationButtonBar::ShareWidth() {
  const auto isThere = [](const Ref<TuftNavigationButton>& button) { return button && button->Object().IsActive(); };
  float all = 0, from = 0;
  for (const auto& button : buttons_ | std::views::filter(isThere)) all += button->flexibleWidth;
  for (const auto& button : buttons_ | std::views::filter(isThere)) {
    const float to = from + button->flexibleWidth / std::max(all, 0.001f);
    button->Get<Rect>()->SetLayout({{from, 0}, {to, 1}});
    from = to;
  }
}

void TuftNavigationButtonBar::ButtonClick(int index) {
  if (targetScrollRect && !targetScrollRect->IsTurning()) targetScrollRect->SetItemIndex(index);
}

}  // namespace game
