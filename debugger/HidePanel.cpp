/*
 * Builds a strip with a logo and shows or hides it whenever HideChangeState is raised. Hiding only
 * makes the group transparent and not interactable; the object itself is not switched off.
 */
#include "debugger/HidePanel.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "scenes/kit/Kit.h"

namespace debugger {

namespace {
constexpr Vec2 hidden{0, -150}, seen{0, 60};  // positions of the logo
}

HidePanel& HidePanel::AddTo(Rect& screen) {
  return screen.AddPanel("Hide panel", {{0, 0}, {1, 0}, {0.5f, 0}, {}, {0, 260}}).Object().Add<HidePanel>();
}

void HidePanel::OnCreated() {
  group_ = Object().Add<Group>();
  group_->SetBlocksTouches(false);
  Rect& area = group_->Area();
  area.AddChild<Drawing>("Ground", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = kit::Ink.WithAlpha(0), .bottom = kit::Ink.WithAlpha(0.85f)});
  });
  logo_ = kit::AddRoundButton(area, "Hide", Layout::Bottom({132, 132}, 0), Hue::Coral, "glyphs/trash").Area();
  Show(false);
  HideChangeState.Add(this, &HidePanel::Show);
}

void HidePanel::Show(bool appears) {
  // A tween still running from an earlier call would go on moving the logo after its position is
  // reset below.
  StopTweens(*logo_);
  group_->SetAlpha(appears ? 1 : 0);
  group_->SetInteractable(appears);
  logo_->SetPosition(hidden);
  if (appears) logo_->MoveTo(seen, 0.25f).Ease(Ease::OutBack).InRealTime().Play(this);
}

// Edges count as inside, and a hidden panel covers the same points as a visible one.
bool HidePanel::Covers(Vec2 point) const {
  const Vec2 inside = group_->Area().FromCanvas(point), size = group_->Area().Size();
  return inside.x >= 0 && inside.y >= 0 && inside.x <= size.x && inside.y <= size.y;
}

}  // namespace debugger
