#include "game/ui/kits/TuftNavigationButtonBar.h"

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
  flexibleWidth = activeIconScale;
  if (!icon) return;
  StopTweens(icon->Place());
  if (!animated) return icon->Place().SetScale(activeIconScale);
  icon->Place().ScaleTo(activeIconScale, scaleDuration).Play(this);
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
  targetScrollRect->SnapStart.Add(this, &TuftNavigationButtonBar::OnSnapStart);
  targetScrollRect->SnapEnd.Add(this, [this](int) { snapping_ = false; });
}

// The pages may have been there before it.
void TuftNavigationButtonBar::OnStart() {
  if (hasHeard_ || !targetScrollRect) return;
  if (const Ref<TuftNavigationButton> present = ButtonOf(targetScrollRect->ItemIndex())) present->ShowActive(false);
  if (sharesWidth) ShareWidth();
}

Ref<TuftNavigationButton> TuftNavigationButtonBar::ButtonOf(int page) const {
  return page >= 0 && page < std::ssize(buttons_) ? buttons_[static_cast<std::size_t>(page)] : nullptr;
}

void TuftNavigationButtonBar::OnSnapStart(int from, int to) {
  snapping_ = hasHeard_ = true;
  if (const Ref<TuftNavigationButton> before = ButtonOf(from)) before->ShowInactive();
  if (const Ref<TuftNavigationButton> next = ButtonOf(to)) next->ShowActive(true);
  if (sharesWidth) ShareWidth();
}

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
