#include "debugger/DebuggerCanvas.h"

#include <algorithm>

#include "debugger/AccessProcess.h"
#include "debugger/HidePanel.h"
#include "debugger/Pages.h"
#include "debugger/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollArea.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/Orders.h"
#include "scenes/kit/Kit.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

namespace debugger {

void DebuggerCanvas::OnCreated() {
  instance_ = *this;
  pages_ = GetAllCustomDebugger();
  canvas_ = Object().AddChild("Debug screen");
  Canvas& canvas = canvas_->Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Tester);
  Picture& cover = canvas.Area().AddChild<Picture>("Cover", Layout::Fill());
  cover.SetColor(Color::Hex("2E1C7A").WithAlpha(0.8f));
  cover.SetTakesTouches(true);
  const Layout upright{{0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}, {0, -30}, {1000, -140}};
  sheet_ = kit::AddPanel(canvas.SafeArea(), "Sheet", upright, "");
  back_ = kit::AddRoundButton(*sheet_, "Back", {{0, 1}, {0, 1}, {0.5f, 0.5f}, {26, -26}, {112, 112}}, Hue::Milk,
                              "glyphs/arrow-left");
  back_->Clicked.Add(this, &DebuggerCanvas::GoBack);
  kit::AddCloseButton(*sheet_).Clicked.Add(this, &DebuggerCanvas::Close);
  canvas_->SetActive(false);
  AppEvents::Frame.Add(this, &DebuggerCanvas::HearBackKey);
}

void DebuggerCanvas::OnDestroyed() { GamePause::Release(GamePause::Reason::Tester); }

bool DebuggerCanvas::IsOpen() const { return canvas_->IsActive(); }

void DebuggerCanvas::Open() {
  Close();  // clears an earlier refusal
  GamePause::Hold(GamePause::Reason::Tester);
  canvas_->SetActive(true);
  const AccessProcess::Answer answer = AccessProcess::Ask(AccessProcess::Present());
  if (answer == AccessProcess::Answer::Offline) return Refuse("Connect to the internet and try again.");
  if (answer == AccessProcess::Answer::Unregistered) {
    return Refuse("This device has to be registered as a test device.");
  }
  AccessProcess::SetTrustedUser(true);
  sdk::MorvikAnalyticsManager::TrackEvent(sdk::KelEventName::open_mt_debugger);
  HidePanel::HideChangeState.Raise(false);
  ShowHome();
}

void DebuggerCanvas::Close() {
  if (refusal_) refusal_->Destroy();
  canvas_->SetActive(false);
  GamePause::Release(GamePause::Reason::Tester);
}

void DebuggerCanvas::Refuse(const std::string& reason) {
  sheet_->Object().SetActive(false);
  Rect& panel =
      kit::AddPanel(*sheet_->Place().Parent()->Get<Rect>(), "Refusal", Layout::Center({860, 560}), "DEBUG", Hue::Coral);
  refusal_ = panel.Object();
  kit::AddText(panel, "Reason", Layout::Top({740, 220}, 120), kit::Note(46), reason, kit::Soft);
  kit::AddButton(panel, "Close", Layout::Bottom({460, 150}, 60), Hue::Mango, "Close")
      .Clicked.Add(this, &DebuggerCanvas::Close);
}

void DebuggerCanvas::HearBackKey() {
  if (IsOpen() && Input::TakeBackPress()) GoBack();
}
void DebuggerCanvas::GoBack() {
  if (refusal_ || shown_ == home_) return Close();
  ShowHome();
}

// ---- pages ----

Screen& DebuggerCanvas::AddScreen(const std::string& title) {
  const Layout inside{{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, -24}, {-112, -136}};
  Screen& screen = sheet_->AddChild<ScrollArea>(title, inside).Object().Add<Screen>();
  screen.title = title;
  screen.Object().SetActive(false);
  return screen;
}
Screen& DebuggerCanvas::ScreenOf(const CustomDebugger& page) {
  Ref<Screen>& screen = screens_[&page];
  if (!screen) {
    screen = AddScreen(page.GetTitle());
    screen->orderIndex = page.GetOrderIndex();
  }
  return *screen;
}

void DebuggerCanvas::ShowHome() {
  sheet_->Object().SetActive(true);
  if (!home_) home_ = AddScreen("DEBUG");
  ShowScreen(home_);
  home_->ClearDisplay();
  for (const auto& add : atTop) add(*home_);
  std::ranges::sort(pages_, {}, [this](const auto& page) {  // pages may have changed their order and title
    const Screen& screen = ScreenOf(*page);
    return std::pair(screen.orderIndex, screen.title);
  });
  for (const auto& page : pages_) {
    if (!page->CanDisplay()) continue;
    const Screen& screen = ScreenOf(*page);
    home_->MenuItem(screen.title, screen.image, screen.imageColor, [this, &page = *page] { Show(page); });
  }
}

void DebuggerCanvas::Show(CustomDebugger& page) {
  Screen& screen = ScreenOf(page);
  ShowScreen(screen);
  if (!filled_.contains(&page) || page.ReSetupScreenOnShown()) {
    screen.ClearDisplay();
    page.SetupScreen(screen);
    filled_.insert(&page);  // a page that has failed is filled again next time
  }
  ShowScreen(screen.mainSubScreen ? screen.mainSubScreen : shown_);  // the page may have set its own title
}

void DebuggerCanvas::ShowScreen(Ref<Screen> screen) {
  if (shown_) shown_->Object().SetActive(false);
  shown_ = screen;
  shown_->Object().SetActive(true);
  if (title_) title_->Object().Destroy();
  title_ =
      kit::AddRibbon(*sheet_, "Ribbon", {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {}, {}}, shown_->title, Hue::Grape, 770);
  back_->Object().SetActive(shown_ != home_);
}

}  // namespace debugger
