#include <gtest/gtest.h>

#include "base/Log.h"
#include "debugger/AccessProcess.h"
#include "debugger/DebugAccessButton.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/FrameRateCounter.h"
#include "debugger/Pages.h"
#include "debugger/Screen.h"
#include "debugger/pages/EventsPage.h"
#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/ScrollArea.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/MorvikAnalyticsManager.h"

using namespace engine;
using base::Vec2;

namespace {
// A page whose lines the test taps where they are visible.
class DebugScreen : public testing::Test {
 protected:
  DebugScreen()
      : object_(Scenes::Active().AddObject("Canvas")),
        screen_(object_.Add<Canvas>()
                    .Area()
                    .AddChild<ScrollArea>("Page", Layout::Fill())
                    .Object()
                    .Add<debugger::Screen>()) {}
  ~DebugScreen() override {
    object_.Destroy();
    Frames(1);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) Loop::RunFrame(1.0 / 60);
  }
  const Interface::Seen* Find(const std::string& name) {
    Frames(3);
    seen_ = Interface::WhatIsSeen();
    const auto found = std::ranges::find_if(seen_, [&](const auto& it) { return it.name == name || it.text == name; });
    return found == seen_.end() ? nullptr : &*found;
  }
  void Tap(const std::string& name, Input::Touch end = Input::Touch::Release) {
    const Interface::Seen* const line = Find(name);
    ASSERT_TRUE(line) << name;
    for (const Input::Touch touch : {Input::Touch::Press, end}) {
      Input::Report(touch, (line->from + line->to) * 0.5f);
      Frames(1);
    }
  }

  GameObject& object_;
  debugger::Screen& screen_;
  std::vector<Interface::Seen> seen_;
  std::string heard_;
};

struct Page : debugger::CustomDebugger {
  Page(int index, const char* name) : order(index), title(name) {}
  std::string GetTitle() const override { return title; }
  int GetOrderIndex() const override { return order; }
  void SetupScreen(debugger::Screen&) override {}
  int order;
  const char* title;
};
}  // namespace

TEST_F(DebugScreen, NumberFieldsPassOnWholeNumbersOnly) {
  int number = 7;
  auto& field = screen_.ButtonWithInput("Set", "number...", debugger::WithNumber([&](int typed) { number = typed; }),
                                        [&] { return std::to_string(number); });
  for (const auto& [typed, expected] : {std::pair{"12", 12}, {"x", 12}, {"", 12}, {"99999999999", 12}, {" -3 ", -3}}) {
    Tap("number...");
    Input::ReportText(std::string(20, '\b') + typed);
    Frames(30);  // longer than the time between refreshes, which must keep typed text
    Tap("Set");
    EXPECT_EQ(number, expected) << typed;
    EXPECT_TRUE(Find(std::to_string(expected)));
  }

  Tap("number...");
  Input::ReportText("5");
  Tap("Set", Input::Touch::Cancel);
  Frames(30);
  EXPECT_TRUE(Find("-35")) << "a number that was not sent must not change the value";
  screen_.RefreshWidgets();
  EXPECT_TRUE(Find("-3")) << "a refresh shows the current value, not the typed number";

  field.SetInputText("64");  // as the callback of another line may do
  Frames(30);
  Tap("Set");
  EXPECT_EQ(number, 64);
}

TEST_F(DebugScreen, AValueThatThrowsDoesNotStopTheRefreshOfOtherLines) {
  bool isGone = true;
  int timesRead = 0;
  const auto player = [&]() -> std::string {
    return isGone ? throw std::runtime_error("nobody is signed in") : "anna";
  };
  screen_.Label("Player", player);
  screen_.CopyToClipboard("Name", player);
  screen_.Stepper(player, nullptr);
  screen_.InputField("Friend", "who...", nullptr, player);
  screen_.Label("Value", [&] { return std::to_string(++timesRead); });
  isGone = false;
  screen_.RefreshWidgets();
  EXPECT_TRUE(Find("anna"));
  isGone = true;
  timesRead = 0;
  const base::LogCapture log;
  screen_.RefreshWidgets();
  EXPECT_EQ(timesRead, 1);
  EXPECT_TRUE(log.Has("(DebugTextPair): nobody is signed in")) << log.text;
}

TEST_F(DebugScreen, ValuesAreRefreshedWithoutATouch) {
  const char* video = "none";
  screen_.Label("Rewarded video", [&] { return video; });
  EXPECT_TRUE(Find("none"));
  video = "loaded";
  Clock::StandStill(2);  // like a calm screen between two frames
  EXPECT_TRUE(Find("loaded"));
}

TEST_F(DebugScreen, TogglesCallTheirCallbackOnlyForTaps) {
  debugger::DebugToggleButton& line =
      screen_.Toggle("Sound", false, [this](bool on) { heard_ += on ? "on " : "off "; });
  line.SetValueWithoutNotify(true);
  EXPECT_EQ(heard_, "");
  Tap("Sound");
  EXPECT_EQ(heard_, "off ");

  const base::LogCapture log;
  const debugger::DebugToggleButton& silent = screen_.Toggle("Music", false, nullptr);
  Tap("Music");
  EXPECT_TRUE(silent.IsOn() && log.text.empty()) << log.text;
}

TEST_F(DebugScreen, ATapOnALinkOpensIt) {
  const base::LogCapture log;
  Device::Pretend("en", true);
  screen_.Label("<link=\"https://example.org/a/\">What is new in this release, and what is not</link>");
  screen_.Label("Nothing");
  Tap("Nothing");
  EXPECT_FALSE(log.Has("Simulated phone: opens"));
  Tap("<link=\"https://example.org/a/\">What is new in this release, and what is not</link>");
  EXPECT_TRUE(log.Has("Simulated phone: opens https://example.org/a/\n"));
}

TEST_F(DebugScreen, ATapOnACopyLineCopiesItsValue) {
  const base::LogCapture log;
  Device::Pretend("en", true);
  screen_.CopyToClipboard("Player", "anna");
  screen_.CopyToClipboard("Key", [] { return "1234..."; }, [] { return "123456"; }, true);
  EXPECT_TRUE(Find("anna") && Find("1234..."));
  Tap("Player");
  Tap("Key");
  EXPECT_TRUE(log.Has("Simulated phone: copies to the clipboard: anna\n") &&
              log.Has("Simulated phone: copies to the clipboard: 123456\n"));
}

TEST_F(DebugScreen, OneRadioButtonOfAGroupIsOn) {
  EXPECT_THROW(screen_.RadioButton("Lost", nullptr), std::logic_error);
  screen_.CreateRadioGroup();
  auto& easy = screen_.RadioButton("Easy", [this](bool on) { heard_ += on ? "easy " : "not easy "; });
  auto& hard = screen_.RadioButton("Hard", [this](bool on) { heard_ += on ? "hard " : "not hard "; });
  screen_.CloseRadioGroup();
  easy.SetValueWithoutCallingCallback(true);
  Tap("Hard");
  EXPECT_FALSE(easy.IsOn());
  Tap("Hard");  // a second tap leaves it on
  EXPECT_TRUE(hard.IsOn());
  EXPECT_EQ(heard_, "hard hard ");
  screen_.ResetRadioGroups(true);
  EXPECT_FALSE(hard.IsOn());
  EXPECT_EQ(heard_, "hard hard not hard ");
  easy.SetValueWithoutCallingCallback(true);
  hard.SetValueWithoutCallingCallback(true);
  EXPECT_TRUE(hard.IsOn() && !easy.IsOn());
  screen_.CreateRadioGroup();
  screen_.RadioButton("Anew", [this](bool) { screen_.ClearDisplay(); }).SetValueWithoutCallingCallback(true);
  screen_.ResetRadioGroups(true);
  EXPECT_THROW(screen_.RadioButton("Lost", nullptr), std::logic_error);
}

TEST_F(DebugScreen, FoldoutsHideTheirLines) {
  screen_.OpenFoldout("More", false);
  screen_.Label("Inside");
  int timesRead = 0;
  screen_.Label("Value", [&] { return std::to_string(++timesRead); });
  screen_.MenuItem("Entry", "glyphs/hammer", Hue::Grape, nullptr);
  screen_.CloseFoldout();
  screen_.Label("After");
  EXPECT_FALSE(Find("Inside") || Find("Entry"));
  const float height = Find("After")->from.y;
  timesRead = 0;
  screen_.RefreshWidgets();
  EXPECT_EQ(timesRead, 1) << "a hidden label is also read by a refresh";
  Tap("More");
  EXPECT_TRUE(Find("Inside") && Find("Entry"));
  EXPECT_LT(Find("After")->from.y, height);
  Tap("More");
  EXPECT_FALSE(Find("Inside"));
  screen_.ClearDisplay();
  EXPECT_FALSE(Find("After"));

  screen_.OpenFoldout("Outer", false);
  screen_.OpenFoldout("Inner", true);  // belongs to the open foldout
  screen_.Label("Deep");
  screen_.CloseFoldout();
  screen_.Label("After");
  EXPECT_TRUE(Find("After") && !Find("Inner") && !Find("Deep"));
  Tap("Outer");
  EXPECT_TRUE(Find("Inner") && Find("Deep"));
  Tap("Inner");
  Tap("Outer");
  Tap("Outer");
  EXPECT_TRUE(Find("Inner") && !Find("Deep")) << "an inner foldout must stay closed or open, as the tester left it";
}

TEST_F(DebugScreen, TheEventsPageShowsWhyEventsWereNotSent) {
  debugger::EventsPage page;
  sdk::MorvikAnalyticsManager::Written.Raise("win", "{}");
  sdk::AnalyticsEventLogger::LogEventsSentError({"{}"}, "502 Bad Gateway\n\nThe server that has all events is away.\n");
  page.SetupScreen(screen_);
  EXPECT_TRUE(Find("502 Bad Gateway  The server that has all events is away. "))
      << "line breaks of the error must be replaced by spaces";
}

TEST_F(DebugScreen, OpensWhenItsButtonIsTapped) {
  debugger::AccessProcess::SetTrustedUser(true);
  const auto& debug = object_.Add<debugger::DebuggerCanvas>();
  debugger::DebugAccessButton::AddTo(object_.Get<Canvas>()->Area());
  Tap("Open debug", Input::Touch::Cancel);  // the phone rings
  EXPECT_FALSE(debug.IsOpen());
  Tap("Open debug");
  EXPECT_TRUE(debug.IsOpen());
}

TEST_F(DebugScreen, TheFirstFrameRateShownIsRight) {
  debugger::FrameRateCounter::AddTo(object_.Get<Canvas>()->Area());
  for (int i = 0; i < 2; ++i) {
    Frames(200);  // while it is hidden
    debugger::FrameRateCounter::Show(true);
    Frames(5);
    EXPECT_FALSE(Find("0 fps") || Find("1 fps"));
    Frames(30);
    EXPECT_TRUE(Find("60 fps"));
    debugger::FrameRateCounter::Show(false);
  }
}

TEST(DebugPages, AreSortedByOrderAndTitle) {
  std::vector<std::unique_ptr<debugger::CustomDebugger>> pages;
  for (const auto& [order, title] : {std::pair{0, "b"}, {1, "A"}, {0, "B"}, {-1, "z"}}) {
    pages.push_back(std::make_unique<Page>(order, title));
  }
  debugger::SortByIndex(pages);
  std::string titles;
  for (const auto& page : pages) titles += page->GetTitle();
  EXPECT_EQ(titles, "zBbA");
}
