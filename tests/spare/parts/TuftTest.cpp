#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/widgets/ButtonTween.h"
#include "spare/parts/TuftButton.h"
#include "spare/parts/TuftFlash.h"
#include "spare/parts/TuftHealthBar.h"
#include "spare/parts/TuftLoadingPanel.h"
#include "spare/parts/TuftNavigationButtonBar.h"
#include "spare/parts/TuftPanel.h"
#include "spare/parts/TuftPopup.h"
#include "spare/parts/TuftPulse.h"
#include "spare/parts/TuftSlider.h"
#include "spare/parts/TuftTimer.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using testing::ElementsAre;
using testing::Pair;

class Tuft : public KitTest {
 protected:
  Tuft() : screen_(AddObject("Canvas").Add<Canvas>().Area()) {}
  Rect& Add(const char* name, Vec2 size = {100, 100}) { return screen_.AddPanel(name, Layout::Center(size, {10, 20})); }
  Rect& screen_;
};

// ---- pressed objects ----

TEST_F(Tuft, AButtonShrinksOnlyWhileItIsInteractable) {
  Rect& area = Add("Button", {101.5f, 99});
  area.Object().Add<Picture>();
  Button& button = area.Object().Add<Button>();
  TuftSelectable& tuft = area.Object().Add<TuftSelectable>();
  tuft.AlphaTarget = 0.5f;
  area.SetPosition({10.6f, 20});
  area.Place().SetLocalPosition({10.7f, -3.2f, 5});
  Run(0.02);
  EXPECT_EQ(area.Size(), Vec2(102, 100));
  EXPECT_EQ(area.Position(), Vec2(11, 20)) << "the button must be at whole pixels";
  EXPECT_EQ(area.Place().LocalPosition(), Vec3(10, -4, 0));
  tuft.OnPress({});
  Run(0.1);
  EXPECT_FLOAT_EQ(area.Place().Scale().x, 0.95f);
  tuft.OnRelease({}, true);
  Run(0.2);
  EXPECT_EQ(area.Place().Scale().x, 1);
  EXPECT_NEAR(screen_.FindBelow<TuftSelectable>()->FindBelow<Picture>()->Color().a, 1, 0.01);
  EXPECT_GT(area.Place().Children().front()->Get<Group>()->Alpha(), 0.4f);
  Run(1);
  EXPECT_TRUE(area.Place().Children().empty());

  button.SetInteractable(false);
  tuft.OnPress({});
  Run(0.1);
  EXPECT_EQ(area.Place().Scale().x, 1);
  EXPECT_EQ(area.Place().Children().size(), 1u);
  tuft.Destroy();
  Run(0.02);
  EXPECT_TRUE(area.Place().Children().empty()) << "the highlight must be destroyed with the component";
}

TEST_F(Tuft, AButtonDisabledByItsClickReturnsToItsSize) {
  Rect& area = Add("Button");
  Button& button = area.Object().Add<Button>();
  button.Clicked.Add([&] { button.SetInteractable(false); });
  area.Object().Add<TuftButton>();
  Run(0.02);
  Input::Report(Input::Touch::Press, area.Center());
  Run(0.1);
  EXPECT_FLOAT_EQ(area.Place().Scale().x, 0.95f);
  Input::Report(Input::Touch::Release, area.Center());
  Run(0.2);
  EXPECT_FALSE(button.IsInteractable());
  EXPECT_EQ(area.Place().Scale().x, 1);

  button.SetInteractable(true);
  Input::Report(Input::Touch::Press, area.Center());
  Run(0.1);
  button.SetInteractable(false);
  Input::Report(Input::Touch::Release, area.Center());
  Run(0.2);
  EXPECT_EQ(area.Place().Scale().x, 1) << "disabled while the finger was down";
}

TEST_F(Tuft, AButtonsHighlightHasItsCurrentColour) {
  Rect& area = Add("Switch");
  Picture& picture = area.Object().Add<Picture>();
  TuftSelectable& tuft = area.Object().Add<TuftSelectable>();
  tuft.AlphaTarget = 1;
  Run(0.02);
  picture.SetColor(Color::Black.WithAlpha(0.5f));
  tuft.OnPress({});
  tuft.OnRelease({}, true);
  Run(0.2);
  EXPECT_EQ(area.Place().Children().front()->Get<Picture>()->Color(), picture.Color());
}

TEST_F(Tuft, AButtonHasTheSizeOfItsSprite) {
  Rect& area = Add("Button", {10, 10});
  TuftButton& tuft = area.Object().Add<TuftButton>();
  tuft.buttonImage = area.AddChild<Picture>("Face", Layout::Fill());
  tuft.buttonImage->SetSprite("sprites/disc");
  Run(0.02);
  EXPECT_EQ(area.Size(), tuft.buttonImage->SpriteSize());
}

TEST_F(Tuft, AReleasedButtonReturnsToItsOriginalScale) {
  Rect& area = Add("Arrow");
  area.Place().SetScale(0);
  ButtonTween& press = area.Object().Add<ButtonTween>();
  area.Place().SetScale({1.2f, 0.8f, 1});  // while it pops up
  press.OnPress({});
  Run(0.2);
  press.OnRelease({}, true);
  Run(0.2);
  EXPECT_EQ(area.Place().Scale(), Vec3(1.2f, 0.8f, 1));

  Rect& prize = Add("Prize");
  ButtonTween& early = prize.Object().Add<ButtonTween>();
  Run(0.02);
  prize.Place().SetScale(1.3f);  // during a celebration
  early.OnPress({});
  Run(0.2);
  early.OnRelease({}, true);
  Run(0.2);
  EXPECT_EQ(prize.Place().Scale(), Vec3(1, 1, 1));
}

// ---- pages ----

class TuftPages : public Tuft {
 protected:
  TuftPages() {
    pages_ = screen_.AddChild<TuftSnapScrollRect>("Pages", Layout::Center({100, 100}));
    pages_->SetSideways(true);
    for (int page = 0; page < 5; ++page) pages_->Content().AddPanel("Page", {});
    pages_->SetLength(500);
    pages_->SnapStart.Add([this](int from, int to) { starts_.emplace_back(from, to); });
    pages_->SnapEnd.Add([this](int page) { ends_.push_back(page); });
    bar_ = AddBar();
  }
  Ref<TuftNavigationButtonBar> AddBar() {
    Rect& row = Add("Bar");
    row.Object().SetActive(false);
    for (int page = 0; page < 5; ++page) {
      GameObject& button = row.AddChild<Button>("Button", {}).Object();
      button.Add<TuftNavigationButton>().icon = button.Get<Rect>()->AddChild<Picture>("Icon", {});
    }
    TuftNavigationButtonBar& bar = row.Object().Add<TuftNavigationButtonBar>();
    bar.targetScrollRect = pages_;
    row.Object().SetActive(true);
    return bar;
  }
  int Lit() const { return LitOf(*bar_); }
  static int LitOf(TuftNavigationButtonBar& bar) {  // the active button, or -1 if there is not exactly one
    int lit = -1, count = 0;
    const auto buttons = bar.Object().FindAllBelow<TuftNavigationButton>();
    for (std::size_t i = 0; i < buttons.size(); ++i) {
      if (!buttons[i]->icon->Object().IsActive()) continue;
      lit = static_cast<int>(i);
      ++count;
    }
    return count == 1 ? lit : -1;
  }
  void Drag(float by) {
    pages_->OnPress({});
    for (int step = 0; step < 10; ++step) {
      pages_->OnDrag({}, {-by / 10, 0});
      Run(0.01);
    }
    pages_->OnRelease({}, true);
  }
  Ref<TuftSnapScrollRect> pages_;
  Ref<TuftNavigationButtonBar> bar_;
  std::vector<std::pair<int, int>> starts_;
  std::vector<int> ends_;
};

TEST_F(TuftPages, SnapToThePageNearestToTheRelease) {
  Run(0.02);
  EXPECT_THAT(starts_, ElementsAre(Pair(-1, 0)));
  struct Case {
    float threshold, drag;
    int page;
  };
  for (const Case& one : {Case{0, 40, 0}, Case{0, 60, 1}, Case{0, 240, 3}, Case{0.2f, 30, 4}, Case{0.2f, 90, 4},
                          Case{0.2f, -30, 3}, Case{0.2f, -10, 3}}) {
    pages_->snapThreshold = one.threshold;
    Drag(one.drag);
    Run(0.6);
    EXPECT_EQ(pages_->ItemIndex(), one.page) << one.drag;
    EXPECT_NEAR(pages_->Offset(), static_cast<float>(one.page) * 100, 0.01) << one.drag;
  }
  EXPECT_THAT(ends_, ElementsAre(0, 1, 3, 4, 3));
  pages_->animate = false;
  Drag(-60);
  Run(0.6);
  EXPECT_EQ(pages_->Offset(), 200) << "without animation, the pages must stop at once";
}

TEST_F(TuftPages, PageIndexesAreClamped) {
  Run(0.02);
  pages_->SetItemIndex(7);
  Run(0.6);
  EXPECT_EQ(Lit(), 4);
  pages_->SetInitialItemIndex(-3);
  EXPECT_EQ(Lit(), 0);
  pages_->SetInitialItemIndex(9);
  EXPECT_THAT(starts_, ElementsAre(Pair(-1, 0), Pair(0, 4), Pair(4, 0), Pair(0, 4)));
  EXPECT_THAT(ends_, ElementsAre(0, 4, 0, 4));
}

TEST_F(TuftPages, CanBeSelectedWhenAllPagesFitIntoTheView) {
  pages_->SetLength(90);
  Run(0.02);
  bar_->ButtonClick(2);
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 2);
  Drag(30);
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 2);
  EXPECT_EQ(Lit(), 2);
}

TEST_F(TuftPages, KeepTurningAfterATap) {
  Run(0.02);
  pages_->SetItemIndex(1);
  Run(0.05);
  pages_->OnPress({});
  Run(0.05);
  pages_->OnDrag({}, {2, 0});  // fingers always move a little
  pages_->OnRelease({}, true);
  Run(0.05);
  pages_->OnPress({});
  pages_->OnTouchCancelled();
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 1);

  pages_->OnPress({});
  pages_->SetInteractable(false);
  pages_->OnDrag({}, {-80, 0});
  EXPECT_EQ(pages_->Offset(), 100);
}

TEST_F(TuftPages, ASubscriberMayRedirectThem) {
  Run(0.02);
  pages_->SnapStart.Add([this](int, int to) {
    if (to == 3) pages_->SetItemIndex(1);
  });
  pages_->SetItemIndex(3);
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 1);
  EXPECT_EQ(Lit(), 1);
  EXPECT_THAT(ends_, ElementsAre(0, 1));
}

TEST_F(TuftPages, TheBarAcceptsTapsAfterAnInterruptedTurn) {
  Run(0.02);
  bar_->ButtonClick(3);
  bar_->ButtonClick(1);
  Run(0.1);
  EXPECT_EQ(Lit(), 3) << "a tap while the pages turn must be ignored";
  Drag(-500);
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 0);
  EXPECT_EQ(Lit(), 0);
  EXPECT_THAT(starts_, ElementsAre(Pair(-1, 0), Pair(0, 3), Pair(3, 0)));
  bar_->ButtonClick(1);
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 1);

  const auto buttons = bar_->Object().FindAllBelow<TuftNavigationButton>();
  bar_->sharesWidth = true;
  buttons[2]->activeIconScale = 2;
  bar_->ButtonClick(2);
  EXPECT_FLOAT_EQ(buttons[2]->Get<Rect>()->Size().x, 2 * buttons[3]->Get<Rect>()->Size().x);
}

TEST_F(TuftPages, ABarAddedLaterShowsTheCurrentPage) {
  pages_->SetInitialItemIndex(2);
  Run(0.02);
  TuftNavigationButtonBar& late = *AddBar();
  Run(0.02);
  EXPECT_EQ(LitOf(late), 2);
  late.ButtonClick(3);
  EXPECT_EQ(LitOf(late), 3);
  TuftNavigationButtonBar& later = *AddBar();  // created while pages turn
  Run(0.6);
  EXPECT_EQ(LitOf(later), 3);
  later.ButtonClick(0);
  EXPECT_EQ(LitOf(later), 0);
}

TEST_F(TuftPages, TurnWhileTheGameIsPaused) {
  Run(0.02);
  Clock::SetPaused(true);
  Drag(160);
  Run(0.6);
  Clock::SetPaused(false);
  EXPECT_EQ(pages_->Offset(), 200);
  EXPECT_EQ(pages_->ItemIndex(), 2);
}

TEST_F(TuftPages, TheBarShowsTheFinalPageWhateverTheOrderOfSubscribers) {
  pages_->SnapStart.Add([this](int, int to) {
    if (to == 3) pages_->SetItemIndex(1);
  });
  pages_->SnapEnd.Add([this](int page) {
    if (page == 2) pages_->SetInitialItemIndex(4);
  });
  TuftNavigationButtonBar& last = *AddBar();
  Run(0.02);
  pages_->SetItemIndex(3);
  Run(0.6);
  EXPECT_EQ(LitOf(last), 1);
  pages_->SetItemIndex(2);
  Run(0.6);
  EXPECT_EQ(LitOf(last), 4);
}

TEST_F(TuftPages, TheBarSharesItsWidthAmongItsActiveButtons) {
  Run(0.02);
  bar_->sharesWidth = true;
  const auto buttons = bar_->Object().FindAllBelow<TuftNavigationButton>();
  buttons[1]->Object().SetActive(false);
  buttons[3]->Object().Destroy();
  Run(0.02);
  EXPECT_NEAR(buttons[4]->Get<Rect>()->Size().x, 100 / 3.0, 0.01);
  buttons[1]->Object().SetActive(true);
  Run(0.02);
  EXPECT_FLOAT_EQ(buttons[4]->Get<Rect>()->Size().x, 25);
}

TEST_F(TuftPages, AButtonActivatedLaterShowsThatItIsSelected) {
  GameObject& row = Add("Row").Object();
  row.SetActive(false);
  GameObject& button = row.Get<Rect>()->AddPanel("Button", {}).Object();
  button.SetActive(false);
  const Ref<Picture> icon = button.Get<Rect>()->AddChild<Picture>("Icon", {});
  button.Add<TuftNavigationButton>().icon = icon;
  row.Add<TuftNavigationButtonBar>().targetScrollRect = pages_;
  row.SetActive(true);
  Run(0.02);
  button.SetActive(true);
  EXPECT_TRUE(icon->Object().IsActive());
}

TEST_F(TuftPages, AFlickStartsFromTheVisiblePage) {
  Run(0.02);
  pages_->snapThreshold = 0.2f;
  pages_->SetItemIndex(4);
  Run(0.2);
  ASSERT_NEAR(pages_->Offset(), 256, 1);
  Drag(30);
  Run(0.6);
  EXPECT_EQ(pages_->ItemIndex(), 4);
}

// ---- values ----

TEST_F(Tuft, ASliderFillsFromOneSide) {
  for (const bool leftToRight : {true, false}) {
    Rect& area = screen_.AddPanel("Slider", Layout::Bottom({200, 10}, 30));
    const auto [left, bottom] = area.ToCanvas({});
    TuftSlider& slider = area.Object().Add<TuftSlider>();
    slider.leftToRight = leftToRight;
    slider.initOnAwake = true;
    slider.Init();
    slider.SetFill(0.25f);
    Run(0.02);
    EXPECT_EQ(area.Size(), Vec2(50, 10));
    EXPECT_EQ(area.ToCanvas({}), Vec2(leftToRight ? left : left + 150, bottom));
    slider.SetFill(0.255f);
    EXPECT_EQ(slider.CurrentFill(), 0.25f);
    slider.SetFill(1.3f);
    EXPECT_EQ(slider.CurrentFill(), 1);
    slider.SetAnimatedFill(0.5f);
    Run(0.3);
    EXPECT_GT(slider.CurrentFill(), 0.5f);
    Run(0.5);
    EXPECT_EQ(slider.CurrentFill(), 0.5f);
    slider.SetAnimatedFill(1);
    Run(0.1);
    slider.ClearTween();
    EXPECT_LT(slider.CurrentFill(), 1);
    slider.SetAnimatedFill(1);
    Run(0.8);
    EXPECT_EQ(slider.CurrentFill(), 1) << "a stopped animation must be able to start again";
    slider.SetAnimatedFill(0);
    slider.SetCurrentFill(0.2f);
    Run(0.8);
    EXPECT_EQ(slider.CurrentFill(), 0.2f);
  }
}

TEST_F(Tuft, AHealthBarAnimatesHits) {
  TuftHealthBar& bar = Add("Bar").Object().Add<TuftHealthBar>();
  const auto slider = [&](const char* name) -> Ref<TuftSlider> {
    Rect& area = Add(name);
    area.Object().Add<Picture>();
    area.Object().Add<TuftSlider>().Init();
    return area.Get<TuftSlider>();
  };
  bar.inner = Add("Inner");
  bar.health = slider("Health");
  bar.damage = slider("Damage");
  bar.highlightYellow = slider("Yellow");
  bar.highlightWhite = slider("White");
  bar.label = screen_.AddChild<Label>("Label", {});
  bar.labelFormat = "{0}/{1}";
  Run(0.02);
  bar.Animate(100, 40);
  Run(0.02);
  EXPECT_GT(bar.inner->Place().Scale().x, 1.4f);
  EXPECT_GT(bar.highlightWhite->Get<Picture>()->Color().a, 0.9f);
  bar.Stop();
  bar.Animate(100, 40);
  Run(0.6);
  EXPECT_EQ(bar.inner->Place().Scale().x, 1);
  EXPECT_EQ(bar.health->CurrentFill(), 0.4f);
  EXPECT_EQ(bar.label->Text(), "40/100");

  bar.damageSettings.Delay = 0.3f;
  bar.Animate(100, 20);
  Run(0.25);
  const float reached = bar.health->CurrentFill();
  bar.Animate(100, 10);
  EXPECT_EQ(bar.health->CurrentFill(), reached) << "a second hit must continue from the visible value";
  EXPECT_EQ(bar.damage->CurrentFill(), 0.4f);
  Run(0.9);
  EXPECT_EQ(bar.inner->Place().Scale().x, 1);
  EXPECT_EQ(bar.damage->CurrentFill(), 0.1f);
  bar.Animate(100, 5);
  bar.Set(100, 100);
  EXPECT_EQ(bar.damage->CurrentFill(), 1);
  bar.Animate(100, 40);
  Run(0.25);
  EXPECT_EQ(bar.label->Text(), "70/100") << "the label must count down from the visible value";
  bar.Set(0, 0);
  EXPECT_EQ(bar.health->CurrentFill(), 0);
}

TEST_F(Tuft, ATimerCallsBackAtIntervals) {
  TuftTimer& timer = AddObject("Timer").Add<TuftTimer>();
  int calls = 0;
  timer.StartTimerTween(1, 3, [&] { ++calls; }, true);
  EXPECT_EQ(calls, 1);
  Run(1.5);
  EXPECT_EQ(calls, 2);
  Run(5);
  EXPECT_EQ(calls, 4);
}

// ---- appearing and disappearing ----

TEST_F(Tuft, APulseRestoresScaleAndPosition) {
  Rect& area = Add("Star");
  TuftPulse& pulse = area.Object().Add<TuftPulse>();
  const RoutineHandle others = pulse.StartRoutine([]() -> Routine { co_await Seconds(9); }());
  Run(0.25);
  EXPECT_GT(area.Place().Scale().y, 1.1f);
  EXPECT_GT(area.Place().LocalPosition().y, 4);
  EXPECT_TRUE(others.IsRunning());
  pulse.SetEnabled(false);
  EXPECT_FALSE(others.IsRunning());
  EXPECT_EQ(area.Place().Scale(), Vec3(1, 1, 1));
  EXPECT_EQ(area.Place().LocalPosition(), Vec3());
  pulse.totalScales = 1;
  pulse.moveEnabled = false;
  area.Place().SetScale(0);  // hidden meanwhile
  pulse.SetEnabled(true);
  Run(1.2);
  EXPECT_EQ(area.Place().Scale(), Vec3(1, 1, 1));
  pulse.SetEnabled(false);
  area.Place().SetScale(2);
  pulse.Destroy();
  EXPECT_EQ(area.Place().Scale(), Vec3(1, 1, 1));
}

TEST_F(Tuft, APulseSetsTheScaleAlsoWhileItRests) {
  Rect& area = Add("Star");
  TuftPulse& pulse = area.Object().Add<TuftPulse>();
  Run(1.3);
  area.Place().SetScale(3);
  Run(0.01);
  EXPECT_EQ(area.Place().Scale(), Vec3(1, 1, 3));
  pulse.ScaleXTemp = 2;
  Run(0.01);
  EXPECT_EQ(area.Place().Scale().x, 2);
}

TEST_F(Tuft, AWiggleSwingsToOneSideOnly) {
  Rect& area = Add("Star");
  TuftPulse& pulse = area.Object().Add<TuftPulse>();
  pulse.SetEnabled(false);
  pulse.rotateEnabled = true;
  pulse.zRot = 10;
  pulse.SetEnabled(true);
  float most = 0, least = 0;
  for (int frame = 0; frame < 60; ++frame) {
    Run(1.0 / 60);
    most = std::max(most, pulse.RotTemp);
    least = std::min(least, pulse.RotTemp);
  }
  EXPECT_NEAR(most, 10, 0.5);
  EXPECT_EQ(least, 0);
}

TEST_F(Tuft, AFlashCallsBackAtItsBrightest) {
  Rect& area = Add("Star");
  area.Object().Add<Picture>();
  TuftFlash& flash = area.Object().Add<TuftFlash>();
  Run(0.02);
  const Group& light = *area.Place().Children().front()->Get<Group>();
  std::vector<float> seen;
  flash.Highlight([&] { seen.push_back(light.Alpha()); });
  Run(0.15);
  EXPECT_TRUE(seen.empty());
  Run(1);
  EXPECT_THAT(seen, ElementsAre(flash.maxAlpha));
  EXPECT_EQ(light.Alpha(), 0);
  flash.Destroy();
  Run(0.02);
  EXPECT_TRUE(area.Place().Children().empty());
}

TEST_F(Tuft, ButtonsAndFlashesWorkWhileTheGameIsPaused) {
  Rect& area = Add("Button");
  area.Object().Add<Picture>();
  TuftPressable& button = area.Object().Add<TuftPressable>();
  TuftPulse& pulse = Add("Star").Object().Add<TuftPulse>();
  int flashes = 0;
  Run(0.02);
  Clock::SetPaused(true);
  button.OnPress({});
  area.Object().Add<TuftFlash>().Highlight([&] { ++flashes; });
  Add("Bare").Object().Add<TuftFlash>().Highlight([&] { ++flashes; });
  Run(0.25);
  Clock::SetPaused(false);
  EXPECT_FLOAT_EQ(area.Place().Scale().x, 0.95f);
  EXPECT_GT(pulse.Place().Scale().y, 1.1f);
  EXPECT_EQ(flashes, 2);
}

TEST_F(Tuft, ATextFadesInAndOut) {
  const auto alphas = [this](float first, bool comes) {
    Label& text = screen_.AddChild<Label>("Text", {});
    text.Object().SetActive(false);
    TuftTextFlash& flash = text.Object().Add<TuftTextFlash>();
    flash.alphaChangePerFrame = 0.25f;
    flash.startAlpha = first;
    flash.startFadingIn = comes;
    text.Object().SetActive(true);
    std::vector<float> seen;
    for (int frame = 0; frame < 4; ++frame) {
      Loop::RunFrame(1.0 / 60);
      seen.push_back(text.Color().a);
    }
    return seen;
  };
  EXPECT_THAT(alphas(0.5f, true), ElementsAre(0.75f, 1, 1, 0.75f));
  EXPECT_THAT(alphas(0.5f, false), ElementsAre(0.25f, 0, 0, 0.25f));
  EXPECT_THAT(alphas(-0.5f, true), ElementsAre(-0.25f, 0, 0.25f, 0.5f));  // the others wait for it
}

TEST_F(Tuft, APanelBouncesToItsSize) {
  Rect& area = Add("Panel");
  TuftPanel& panel = area.Object().Add<TuftPanel>();
  Clock::SetPaused(true);
  Run(0.1);
  Clock::SetPaused(false);
  EXPECT_NEAR(area.Place().Scale().x, 1.02f, 0.01);
  panel.SetEnabled(false);
  panel.SetEnabled(true);
  EXPECT_EQ(area.Place().Scale().x, 0.8f);
  panel.SetEnabled(false);
  Run(0.1);
  EXPECT_NEAR(area.Place().Scale().x, 1.02f, 0.01) << "the animation must continue while the component is disabled";
  panel.Destroy();
  EXPECT_EQ(area.Place().Scale().x, 1);
}

TEST_F(Tuft, ALoadingPanelShowsItsContentAfterFadingIn) {
  TuftLoadingPanel& panel = Add("Cover").Object().Add<TuftLoadingPanel>();
  panel.fadeContent = panel.Object().Add<Group>();
  panel.content = Add("Content").Object();
  int done = 0;
  panel.FadeInComplete.Add([&](TuftLoadingPanel&) { ++done; });
  Run(0.02);
  EXPECT_FALSE(panel.content->IsActive());
  panel.FadeIn();
  Run(0.2);
  EXPECT_FALSE(panel.content->IsActive());
  panel.FadeIn();
  EXPECT_EQ(done, 1) << "the second FadeIn must complete the first one";
  EXPECT_FALSE(panel.content->IsActive());
  Run(0.4);
  EXPECT_TRUE(panel.content->IsActive());
  panel.FadeOut();
  EXPECT_FALSE(panel.content->IsActive());
  Clock::SetPaused(true);
  panel.StartRoutine(panel.FadeInAsync());
  Run(0.4);
  Clock::SetPaused(false);
  EXPECT_EQ(done, 3);
  const float before = panel.fadeContent->Alpha();
  panel.fadeOutSettings.duration = 0;
  int left = 0;
  panel.FadeOutComplete.Add([&](TuftLoadingPanel&) { ++left; });
  panel.StartRoutine(panel.FadeOutAsync());
  EXPECT_EQ(left, 1) << "a fade-out without duration must end at once";
  EXPECT_EQ(panel.fadeContent->Alpha(), before);
  const RoutineHandle waiting = screen_.StartRoutine(panel.FadeInAsync());
  Routine late = panel.FadeInAsync();
  Run(0.1);
  panel.Destroy();
  Run(0.1);
  EXPECT_FALSE(waiting.IsRunning()) << "a routine that waits for a destroyed panel must end";
  EXPECT_FALSE(screen_.StartRoutine(std::move(late)).IsRunning())
      << "a routine that starts to wait for a destroyed panel must end";
  EXPECT_EQ(done, 3);

  TuftLoadingPanel& hurried = Add("Hurried cover").Object().Add<TuftLoadingPanel>();
  hurried.fadeContent = hurried.Object().Add<Group>();
  hurried.content = Add("Its content").Object();
  hurried.FadeIn();  // before its first frame
  EXPECT_FALSE(hurried.content->IsActive());
  Run(0.4);
  EXPECT_TRUE(hurried.content->IsActive());
  EXPECT_EQ(hurried.fadeContent->Alpha(), 1);

  hurried.FadeOut();
  hurried.FadeOutComplete.Add([](TuftLoadingPanel& it) { it.FadeIn(); });
  hurried.TurnOff();
  Run(0.4);
  EXPECT_EQ(hurried.fadeContent->Alpha(), 0);

  TuftLoadingPanel& quick = Add("Quick cover").Object().Add<TuftLoadingPanel>();
  quick.fadeContent = quick.Object().Add<Group>();
  quick.fadeInSettings.duration = 0.005f;  // shorter than a frame, or with a slow first frame
  quick.StartRoutine(quick.FadeInAsync());
  Run(0.1);
  EXPECT_EQ(quick.fadeContent->Alpha(), 1);

  CallAfter(hurried, Seconds(1), [&] { hurried.TurnOff(); });
  hurried.TurnOn();
  Run(0.5);
  EXPECT_EQ(hurried.fadeContent->Alpha(), 1) << "the panel must stay visible until TurnOff is called";
  Run(0.6);
  EXPECT_EQ(hurried.fadeContent->Alpha(), 0);
}

TEST_F(Tuft, ALoadingPanelDismissedWhileFadingInStaysHidden) {
  using Ask = std::function<void(TuftLoadingPanel&)>;
  const Ask comes = [](TuftLoadingPanel& it) { it.FadeIn(); };
  const Ask comesAsync = [](TuftLoadingPanel& it) { it.StartRoutine(it.FadeInAsync()); };
  const Ask goes = [](TuftLoadingPanel& it) { it.FadeOut(); };
  const Ask goesAsync = [](TuftLoadingPanel& it) { it.StartRoutine(it.FadeOutAsync()); };
  const Ask isOff = [](TuftLoadingPanel& it) { it.TurnOff(); };
  for (const auto& [in, out] :
       {std::pair(comesAsync, isOff), {comesAsync, goes}, {comesAsync, goesAsync}, {comes, goesAsync}}) {
    TuftLoadingPanel& panel = Add("Cover").Object().Add<TuftLoadingPanel>();
    panel.fadeContent = panel.Object().Add<Group>();
    panel.fadeInSettings.duration = 1;
    int there = 0;
    panel.FadeInComplete.Add([&](TuftLoadingPanel&) { ++there; });
    in(panel);
    Run(0.2);
    out(panel);
    Run(1.5);
    EXPECT_EQ(panel.fadeContent->Alpha(), 0);
    EXPECT_EQ(there, 1) << "FadeInComplete must be raised once, even if the panel is dismissed before";
  }
}

TEST_F(Tuft, MissingPartsAreSkipped) {
  TuftLoadingPanel& panel = Add("Cover").Object().Add<TuftLoadingPanel>();
  int done = 0;
  panel.FadeInComplete.Add([&](TuftLoadingPanel&) { ++done; });
  panel.FadeIn();
  panel.StartRoutine(panel.FadeInAsync());
  Run(0.4);
  EXPECT_EQ(done, 2);

  TuftHealthBar& bar = Add("Bar").Object().Add<TuftHealthBar>();
  bar.label = screen_.AddChild<Label>("Label", {});
  bar.Animate(100, 40);
  Run(0.6);
  EXPECT_EQ(bar.label->Text(), "40");
  bar.Set(100, 70);
  EXPECT_EQ(bar.label->Text(), "70");

  Add("Bare").Object().Add<TuftFlash>().Highlight([&] { ++done; });
  Run(0.3);
  EXPECT_EQ(done, 3) << "the callback must also be called without a picture";
}

struct Prize : TuftPopupData {
  int coins = 0;
};
class PrizePopup : public TuftPopupWith<Prize> {
 public:
  int coins = 0;
  void Open(const std::any& data) override {
    OnPopupOpening();
    if (const Prize* prize = std::any_cast<Prize>(&data)) coins = prize->coins;
    OnPopupOpened();
  }
  void Close() override {
    OnPopupClosing();
    CloseInstant();
  }
  void CloseInstant() override { OnPopupClosed(); }
};

TEST_F(Tuft, APopupReportsItsDataTypeAndItsStates) {
  PrizePopup& popup = Add("Popup").Object().Add<PrizePopup>();
  std::string heard;
  popup.PopupOpening.Add([&](TuftPopup&) { heard += "opening "; });
  popup.PopupOpened.Add([&](TuftPopup&) { heard += Format("opened with {} ", popup.coins); });
  popup.PopupClosing.Add([&](TuftPopup&) { heard += "closing "; });
  popup.PopupClosed.Add([&](TuftPopup&) { heard += "closed"; });
  Prize prize;
  prize.coins = 5;
  const std::any data = prize;
  EXPECT_TRUE(popup.DataType() == data.type());
  popup.Open(data);
  popup.Close();
  EXPECT_EQ(heard, "opening opened with 5 closing closed");
}

}  // namespace
}  // namespace game
