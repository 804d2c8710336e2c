/*
 * Keeps a row of buttons in step with the pages of a scroll list. A tap only asks the list for a
 * page; the list answers with SnapStart and SnapEnd, and Show then moves the active look from the
 * old button to the new one. A button's place in buttons_ is its page number, so the order in
 * which they are found matters.
 */
#include "game/ui/kits/TuftNavigationButtonBar.h"

#include <algorithm>
#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Picture.h"

namespace game {

void TuftNavigationButton::OnCreated() { ShowParts(false); }
void TuftNavigationButton::SetInteractable(bool interactable) {
  if (const Ref<Button> button = Get<Button>()) button->SetInteractable(interactable);
}

void TuftNavigationButton::ShowParts(bool active) {
  for (const Ref<Picture>& part : {icon, activeState}) {
    if (part) part->Object().SetActive(active);
  }
}

void TuftNavigationButton::ShowActive(bool animated) {
  ShowParts(true);
  // Set before the icon is looked at: Show shares the width out afterwards and needs this weight
  // even without an icon.
  flexibleWidth = activeIconScale;
  if (!icon) return;
  StopTweens(icon->Place());
  if (!animated) return icon->Place().SetScale(activeIconScale);
  icon->Place().ScaleTo(activeIconScale, scaleDuration).InRealTime().Play(this);
}

void TuftNavigationButton::ShowInactive() {
  ShowParts(false);
  if (!icon) return;
  StopTweens(icon->Place());
  icon->Place().SetScale(inactiveIconScale);
}

// ---- the bar ----

void TuftNavigationButtonBar::OnCreated() {
  for (const Ref<TuftNavigationButton>& button : Object().FindAllBelow<TuftNavigationButton>()) {
    const int index = static_cast<int>(buttons_.size());
    if (const Ref<Button> tap = button->Get<Button>()) tap->Clicked.Add(this, [this, index] { ButtonClick(index); });
    buttons_.push_back(button);
  }
  if (sharesWidth) ShareWidth();
  if (!targetScrollRect) return;
  targetScrollRect->SnapStart.Add(this, [this](int, int to) {
    snapping_ = true;
    Show(to, true);
  });
  targetScrollRect->SnapEnd.Add(this, [this](int page) {
    snapping_ = false;
    Show(page, true);  // they may have set off before the bar was there, or been sent elsewhere on the way
  });
}

// The pages may have been there before it.
void TuftNavigationButtonBar::OnStart() {
  // A shown_ of 0 or more means that a snap event came first. An ItemIndex of -1 equals shown_, so
  // Show returns at once.
  if (shown_ < 0 && targetScrollRect) Show(targetScrollRect->ItemIndex(), false);
}

Ref<TuftNavigationButton> TuftNavigationButtonBar::ButtonOf(int page) const {
  return page >= 0 && page < std::ssize(buttons_) ? buttons_[static_cast<std::size_t>(page)] : nullptr;
}

void TuftNavigationButtonBar::Show(int page, bool animated) {
  const int before = std::exchange(shown_, page);
  if (before == page) return;
  if (const Ref<TuftNavigationButton> last = ButtonOf(before)) last->ShowInactive();
  if (const Ref<TuftNavigationButton> next = ButtonOf(page)) next->ShowActive(animated);
  if (sharesWidth) ShareWidth();
}

// Lays the buttons edge to edge, each as wide as its part of the sum: weights 1, 1 and 2 give 0 to
// 0.25, 0.25 to 0.5 and 0.5 to 1. The bound of 0.001 avoids a division by zero when the weights
// are all 0.
void TuftNavigationButtonBar::ShareWidth() {
  float all = 0, from = 0;
  for (const Ref<TuftNavigationButton>& button : buttons_) all += button->flexibleWidth;
  for (const Ref<TuftNavigationButton>& button : buttons_) {
    const float to = from + button->flexibleWidth / std::max(all, 0.001f);
    button->Get<Rect>()->SetLayout({{from, 0}, {to, 1}});
    from = to;
  }
}

void TuftNavigationButtonBar::ButtonClick(int index) {
  if (!snapping_ && targetScrollRect) targetScrollRect->SetItemIndex(index);
}

}  // namespace game
