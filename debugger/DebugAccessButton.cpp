#include "debugger/DebugAccessButton.h"

#include "debugger/AccessProcess.h"
#include "debugger/AdsDebugManager.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/HidePanel.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Button.h"
#include "scenes/kit/Kit.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace debugger {

namespace {
constexpr float width = 108, gap = 16;  // distance to the edge
constexpr float longestTap = 30;        // how far the finger may move during a tap
}  // namespace

DebugAccessButton& DebugAccessButton::AddTo(Rect& screen) {
  return screen.AddPanel("Access", Layout::Fill()).Object().Add<DebugAccessButton>();
}

void DebugAccessButton::OnCreated() {
  Rect& screen = *Get<Rect>();
  hidePanel_ = HidePanel::AddTo(screen);
  button_ = screen.AddPanel("Debug", {{0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {width / 2 + gap, 0}, {width, width}});
  kit::AddRoundButton(*button_, "Face", Layout::Center({width, width}), Hue::Grape, "glyphs/hammer").SetEnabled(false);
  const auto addDot = [&](const char* name, float x) -> Picture& {
    Picture& dot = button_->AddChild<Picture>(name, Layout::Center({30, 30}, {x, -44}));
    dot.SetRounding(15);
    return dot;
  };
  interstitial_ = addDot("Interstitial", -20);
  video_ = addDot("Video", 20);
  TouchArea& touches = button_->AddChild<TouchArea>("Open debug", Layout::Fill());
  touches.Pressed.Add(this, &DebugAccessButton::Press);
  touches.Dragged.Add(this, &DebugAccessButton::Drag);
  touches.Released.Add(this, &DebugAccessButton::Release);
  AccessProcess::Changed.Add(this, &DebugAccessButton::FollowAccess);
  const auto lookAgain = [this](bool) { nextLook_ = 0; };
  AdsDebugManager::InterstitialAdStateBadgeChanged.Add(this, lookAgain);
  AdsDebugManager::RewardedVideoAdStateBadgeChanged.Add(this, lookAgain);
  FollowAccess();
}

void DebugAccessButton::FollowAccess() {
  button_->Object().SetActive(AccessProcess::ShowsEntries());
  if (AccessProcess::ShowsEntries()) sdk::MorvikAnalyticsManager::AddGlobalContext("is_debugger_user", 1);
}

void DebugAccessButton::OnFrame() {
  if (!button_->Object().IsActive() || Clock::ForegroundTime() < nextLook_) return;
  nextLook_ = Clock::ForegroundTime() + 0.5;
  const auto show = [](const Ref<Picture>& dot, bool isEnabled, bool isLoaded) {
    dot->Object().SetActive(isEnabled);
    dot->SetColor(isLoaded ? Hue::Leaf.bottom : Hue::Coral.bottom);
  };
  show(interstitial_, AdsDebugManager::IsInterstitialAdStateBadgeEnabled(),
       sdk::MorvikTevla::IsInterstitialAvailable());
  show(video_, AdsDebugManager::IsRewardedVideoAdStateBadgeEnabled(), sdk::MorvikTevla::IsRewardedVideoAvailable());
}

void DebugAccessButton::Press(Vec2) {
  way_ = 0;
  HidePanel::HideChangeState.Raise(true);
}
void DebugAccessButton::Drag(Vec2, Vec2 moved) {
  way_ += moved.Length();
  if (way_ > longestTap) button_->SetPosition(button_->Position() + moved);
}

void DebugAccessButton::Release(Vec2) {
  const bool isDropped = way_ > longestTap && hidePanel_->Covers(button_->Center());
  HidePanel::HideChangeState.Raise(false);
  const Fingers::Finger* const finger = Input::OnUi();
  const bool isUp = finger && finger->wasReleased && !finger->wasCancelled;
  if (!isUp) return SnapToEdge();  // the phone took over the touch, or another finger came down
  if (way_ <= longestTap) return DebuggerCanvas::Instance()->Open();
  if (isDropped) button_->Object().SetActive(false);
  SnapToEdge();
}

void DebugAccessButton::SnapToEdge() {
  const Vec2 screen = Get<Rect>()->Size();
  const float near = width / 2 + gap, highest = screen.y / 2 - near;
  const Vec2 place = button_->Position();
  button_->SetPosition({place.x < screen.x / 2 ? near : screen.x - near, std::clamp(place.y, -highest, highest)});
}

}  // namespace debugger
