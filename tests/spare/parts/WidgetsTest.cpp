#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/Template.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ShapeBrush.h"
#include "engine/ui/Slider.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/parts/texts/LocalizedText.h"
#include "game/parts/vibration/HapticController.h"
#include "spare/parts/AnimationSequenceController.h"
#include "spare/parts/CurvedText.h"
#include "spare/parts/GlareMotion.h"
#include "spare/parts/MenuWidgets.h"
#include "spare/parts/UIKitShowcase.h"
#include "spare/parts/VortelKitButton.h"
#include "spare/parts/Widgets.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class Widgets : public KitTest {
 protected:
  Widgets() : screen_(AddObject("Canvas").Add<Canvas>().Area()) {}
  Rect& Add(const char* name) { return screen_.AddPanel(name, Layout::Center({100, 100}, {10, 20})); }
  Rect& screen_;
};

// ---- animations ----

TEST_F(Widgets, AnAnimationResolvesBeforeItsTweenEnds) {
  Rect& area = Add("Title");
  UiScaleAnimationView& view = area.Object().Add<UiScaleAnimationView>();
  view.Rewind(false);
  EXPECT_FALSE(area.Object().IsActive());
  const Promise shown = view.Play();
  Run(0.07);
  EXPECT_FALSE(shown.IsResolved());
  Run(0.02);
  EXPECT_TRUE(shown.IsResolved());
  EXPECT_NE(area.Place().Scale().x, 1);
  Run(0.03);
  EXPECT_EQ(area.Place().Scale().x, 1);
  EXPECT_TRUE(area.Object().IsActive());

  Clock::SetPaused(true);
  const Promise paused = view.Play(true, false);
  Run(1);
  EXPECT_FALSE(paused.IsResolved());
  Clock::SetPaused(false);
  Run(0.1);
  EXPECT_TRUE(paused.IsResolved());
  EXPECT_FALSE(area.Object().IsActive());
}

class GrowingView : public AbstractAnimationView {
  void RewindInternal() override {}
  Tween PlayInternal(bool) override {
    Place().ScaleTo(2, 1).Play(this);
    return RectTransform()->MoveTo({}, duration);
  }
};

TEST_F(Widgets, RestartingAnAnimationCompletesItsTweens) {
  GrowingView& view = Add("Title").Object().Add<GrowingView>();
  view.Play();
  Run(0.05);
  view.Play();
  EXPECT_EQ(view.Place().Scale().x, 2);
}

TEST_F(Widgets, AFadeUsesThePicturesAlphaForItsText) {
  Rect& area = Add("Note");
  area.Object().Add<Picture>().SetColor(Color::White.WithAlpha(0.5f));
  Label& text = area.Object().Add<Label>();
  area.Object().Add<FadeAnimationView>().Play();
  Run(0.05);
  text.SetColor(Color::Black);  // changed by other code
  Run(0.15);
  EXPECT_EQ(text.Color(), Color::Black.WithAlpha(0.5f));
}

TEST_F(Widgets, AFadeIgnoresPartsAddedLater) {
  FadeAnimationView& view = Add("Photo").Object().Add<FadeAnimationView>();
  view.Rewind(true);
  Picture& photo = view.Object().Add<Picture>();  // the photo arrives later
  view.Play();
  Run(0.15);
  EXPECT_EQ(photo.Color().a, 1);
}

TEST_F(Widgets, AnAnimationThatFailedToStartWorksLater) {
  MoveAnimationView& view = AddObject("Loose").Add<Rect>().Object().Add<MoveAnimationView>();
  EXPECT_ANY_THROW(view.Rewind(true)) << "without a canvas, there is no edge to start from";
  view.Place().SetParent(screen_.Place(), Transform::Keep::Local);
  view.Rewind(true);
  EXPECT_EQ(view.RectTransform()->Position().x, -screen_.Size().x);
}

TEST_F(Widgets, ASequencePlaysForwardsAndBackwards) {
  Rect &first = Add("First"), &second = Add("Second");
  MoveAnimationView& left = first.Object().Add<MoveAnimationView>();
  MoveAnimationView& below = second.Object().Add<MoveAnimationView>();
  below.inPosition = Directions::Bottom;
  AnimationSequenceController& all = screen_.Object().Add<AnimationSequenceController>();
  const Promise in = all.Play({left, below});
  EXPECT_EQ(first.Position().x, 10 - screen_.Size().x);
  Run(0.05);
  EXPECT_FALSE(second.Object().IsActive());
  Run(0.15);
  EXPECT_TRUE(in.IsResolved());
  EXPECT_EQ(second.Position(), Vec2(10, 20));
  const Promise out = all.Play(false);
  Run(0.05);
  EXPECT_NE(second.Position().x, 10);
  EXPECT_EQ(first.Position().x, 10);
  Run(0.2);
  EXPECT_TRUE(out.IsResolved());
  EXPECT_TRUE(all.Play(std::vector<Ref<AbstractAnimationView>>()).IsResolved());
  const Promise rest = all.Play({left, below, left});
  below.Destroy();  // the others work without it
  Run(0.3);
  EXPECT_TRUE(rest.IsResolved());
}

TEST_F(Widgets, ASequenceCanTurnBackBeforeItsEnd) {
  Rect &first = Add("First"), &second = Add("Second");
  MoveAnimationView& one = first.Object().Add<MoveAnimationView>();
  MoveAnimationView& other = second.Object().Add<MoveAnimationView>();
  AnimationSequenceController& all = screen_.Object().Add<AnimationSequenceController>();
  const Promise in = all.Play({one, other});
  Run(0.05);
  const Promise out = all.Play(false);
  Run(0.4);
  EXPECT_TRUE(out.IsResolved());
  EXPECT_FALSE(in.IsResolved());
  EXPECT_EQ(first.Position().x, 10 + screen_.Size().x);
  EXPECT_EQ(second.Position().x, 10 + screen_.Size().x);
}

TEST_F(Widgets, ASequenceMayGrowWhileItPlaysBackwards) {
  AnimationSequenceController& all = screen_.Object().Add<AnimationSequenceController>();
  std::string order;
  for (const char* name : {"A", "B", "C"}) {
    AbstractAnimationView& view = Add(name).Object().Add<UiScaleAnimationView>();
    view.StartPlay.Add([&order](AbstractAnimationView& one) { order += one.Object().Name(); });
    all.sequence.push_back(view);
  }
  all.Play(false);
  all.sequence.push_back(Add("Late").Object().Add<UiScaleAnimationView>());
  Run(0.4);
  EXPECT_EQ(order, "CBA");
}

TEST_F(Widgets, ASequenceReplayedAtItsEndStartsFromTheBeginning) {
  Rect &first = Add("First"), &second = Add("Second");
  AnimationSequenceController& all = screen_.Object().Add<AnimationSequenceController>();
  const Promise once = all.Play({first.Object().Add<MoveAnimationView>(), second.Object().Add<MoveAnimationView>()});
  while (!once.IsResolved()) Run(0.01);  // the second view still moves a little
  all.Play();
  for (const Rect* area : {&first, &second}) {
    Run(0.03);
    EXPECT_LT(area->Position().x, 0);
    Run(0.06);
  }
}

// ---- small widgets ----

TEST_F(Widgets, PressedButtonsReturnToTheirSize) {
  Rect &one = Add("One"), &other = Add("Other");
  one.Place().SetScale(2);
  SquishyButtonV2& squishy = one.Object().Add<SquishyButtonV2>();
  ButtonScaleAnim& button = other.Object().Add<ButtonScaleAnim>();
  squishy.OnPress({});
  button.OnPress({});
  Run(0.12);
  EXPECT_FLOAT_EQ(one.Place().Scale().x, 1.8f);
  EXPECT_FLOAT_EQ(other.Place().Scale().x, 0.9f);
  squishy.OnPress({});
  squishy.OnRelease({}, true);
  other.Object().SetActive(false);
  EXPECT_EQ(other.Place().Scale().x, 1) << "a hidden button must have its usual size at once";
  other.Object().SetActive(true);
  other.Place().SetScale(0.2f);
  other.Place().ScaleTo(1, 0.1f).Play(&other);
  button.OnPress({});
  Run(0.2);
  button.OnRelease({}, true);
  Run(0.2);
  EXPECT_EQ(other.Place().Scale().x, 1) << "a press during the entry must not keep a wrong size";
  Rect& third = Add("Third");
  third.Place().SetScale(2);
  third.Object().Add<ButtonScaleAnim>();
  third.Object().SetActive(false);
  EXPECT_EQ(third.Place().Scale().x, 2) << "a button that was not pressed must keep its size";
  Rect& fourth = Add("Fourth");
  fourth.Place().SetScale(0);
  fourth.Object().Add<ButtonScaleAnim>();
  fourth.Place().ScaleTo(1, 0.1f).Play(&fourth);
  fourth.Object().SetActive(false);
  EXPECT_EQ(fourth.Place().Scale().x, 1) << "a button that was hidden during its entry must have its full size";
  Run(0.2);
  EXPECT_FLOAT_EQ(one.Place().Scale().x, 2);
}

TEST_F(Widgets, ASliderSnapsToOneOfTwoValues) {
  Slider& slider = screen_.AddChild<Slider>("Slider", Layout::Center({100, 20}));
  SliderSnap& snap = slider.Object().Add<SliderSnap>();
  snap.slider = slider;
  for (const auto& [from, to] : {std::pair(0.49f, 0.0f), std::pair(0.5f, 1.0f), std::pair(0.9f, 1.0f)}) {
    slider.SetValue(from);
    snap.SnapToClosest();
    Run(0.15);
    EXPECT_EQ(slider.Value(), to) << from;
  }
}

TEST_F(Widgets, ATextListShowsItsTextsInTurn) {
  Label& text = screen_.AddChild<Label>("Text", Layout::Fill());
  TextChangeList& list = text.Object().Add<TextChangeList>();
  list.text = text;
  list.texts = {"one", "two"};
  Run(0.84);
  EXPECT_EQ(text.Text(), "");
  Run(0.33);
  EXPECT_EQ(text.Text(), "two");
  list.ChangeText();
  EXPECT_EQ(text.Text(), "one");
  list.texts.clear();
  list.ChangeText();
  EXPECT_EQ(text.Text(), "one");
}

TEST_F(Widgets, RepeatingAnAnimatorParameterDoesNotRestartTheAnimation) {
  GameObject& object = Add("Wheel").Object();
  AnimatorPlay& play = object.Add<AnimatorPlay>();
  AnimatorStates states;
  states.Add("Rest", [](Animator& wheel) { return wheel.Place().ScaleTo(1, 0); });
  states.Add("Grow", [](Animator& wheel) { return wheel.Place().ScaleTo(2, 0.2f); });
  play.anim = object.Add<Animator>();
  play.anim->SetStates(states);
  play.boolParameter = "Grow";
  for (int i = 0; i < 30; ++i) {
    play.SetBoolParameterValue(true);
    Run(0.01);
  }
  EXPECT_EQ(object.Place().Scale().x, 2);
  play.SetBoolParameterValue(false);
  EXPECT_EQ(object.Place().Scale().x, 1);
}

TEST_F(Widgets, WorkWithMissingParts) {
  GameObject& object = screen_.AddPanel("Bare", Layout::Fill()).Object();
  object.Add<SliderSnap>().SnapToClosest();
  TextChangeList& list = object.Add<TextChangeList>();
  list.texts = {"one"};
  list.ChangeText();
  MultiTMProText& several = object.Add<MultiTMProText>();
  several.texts = {nullptr};
  several.SetText("one");
  several.SetColor(0, Color::White);
  object.Add<SoftCurrencyHolder>().UpdateSoftCurrencyText("1");
  object.SetActive(false);
  ButtonScaleAnim& button = object.AddChild("Button").Add<ButtonScaleAnim>();
  button.customTarget = object.AddChild("Target").Place();
  object.SetActive(true);
  Run(0.05);
  const LogCapture log;
  button.customTarget->Object().Destroy();
  button.OnPress({});
  button.OnRelease({}, true);
  object.SetActive(false);
  EXPECT_FALSE(log.Has("missing object"));
}

TEST_F(Widgets, ABarFillsByItsWidth) {
  Rect& bar = screen_.AddPanel("Bar", {{0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0.5f}, {-200, 0}, {400, 30}});
  RectSizeFill& fill = bar.Object().Add<RectSizeFill>();
  fill.SetAmount(0.25f, 0.1f);
  Run(0.2);
  EXPECT_EQ(bar.Size(), Vec2(100, 30));
  EXPECT_EQ(fill.GetAmount(), 0.25f);
}

TEST_F(Widgets, AKitButtonSinksWhenPressedAndHasAGlare) {
  Button& button = screen_.AddChild<Button>("Button", Layout::Center({100, 50}));
  GameObject& object = button.Object();
  object.SetActive(false);
  VortelKitButton& kit = object.Add<VortelKitButton>();
  kit.buttonFront = object.Add<Picture>();
  kit.glare = button.Area().AddChild<Picture>("Glare", Layout::Fill());
  kit.content = button.Area().AddPanel("Content", Layout::Center({50, 50}));
  kit.glareEnabled = true;
  kit.offsetWhenPressed = 7;
  kit.pressCurve = Curve::Linear(0, 1, 1, 0.5f);
  kit.releaseCurve = Curve::Linear(0, 0.5f, 1, 1);
  object.SetActive(true);
  button.OnPress({});
  Run(0.1);
  EXPECT_EQ(object.Place().Scale().x, 0.5f);
  EXPECT_EQ(kit.content->Position().y, -7);
  button.OnRelease({}, true);
  Run(0.12);
  EXPECT_EQ(object.Place().Scale().x, 1);
  EXPECT_EQ(kit.content->Position().y, 0);

  Transform& glare = kit.glare->Place();
  Run(0.3);
  EXPECT_EQ(glare.LocalPosition().x, 100) << "the glare must wait beside the button";
  kit.Disable(true);
  EXPECT_EQ(kit.buttonFront->Color().a, 0.7f);
  EXPECT_FALSE(kit.glare->Object().IsActive());
  kit.Enable();
  EXPECT_EQ(glare.LocalPosition().x, -100);
  EXPECT_EQ(kit.buttonFront->Color().a, 1);

  const LogCapture log;
  button.OnPress({});
  Run(0.05);
  object.SetActive(false);  // while pressed
  EXPECT_EQ(object.Place().Scale().x, 1);
  kit.Disable(false);
  kit.Enable();  // before its screen is active
  kit.Pressed();
  EXPECT_EQ(log.text, "");
  object.SetActive(true);
  Run(0.1);
  EXPECT_TRUE(kit.glare->Object().IsActive());
}

TEST_F(Widgets, AKitButtonWithoutAButtonLogsNothing) {
  const LogCapture log;
  VortelKitButton& kit = Add("Badge").Object().Add<VortelKitButton>();
  kit.Released();
  kit.Disable(true);
  EXPECT_FALSE(kit.interactable());
  EXPECT_EQ(log.text, "");
}

TEST_F(Widgets, ADisabledKitButtonStaysAtRest) {
  Button& button = screen_.AddChild<Button>("Button", Layout::Center({100, 50}));
  VortelKitButton& kit = button.Object().Add<VortelKitButton>();
  kit.content = button.Area().AddPanel("Content", Layout::Center({50, 50}));
  kit.offsetWhenPressed = 7;
  kit.pressCurve = Curve::Linear(0, 1, 1, 0.5f);
  for (const bool isPressedBefore : {true, false}) {
    kit.SetEnabled(isPressedBefore);
    button.OnPress({});
    Run(0.03);
    kit.SetEnabled(false);
    Run(0.1);
    EXPECT_EQ(button.Place().Scale().x, 1) << isPressedBefore;
    EXPECT_EQ(kit.content->Position().y, isPressedBefore ? -7 : 0)
        << "the button must stay pressed until the finger is released";
    button.OnRelease({}, true);
    EXPECT_EQ(kit.content->Position().y, 0);
  }
}

TEST_F(Widgets, AGlareRepeatsItsMovement) {
  Rect& area = Add("Glare");
  GlareMotion& glare = area.Object().Add<GlareMotion>();
  glare.fromAnchoredPosition = {-50, 0};
  glare.toAnchoredPosition = {50, 0};
  Run(0.1);
  EXPECT_EQ(area.Position(), Vec2(10, 20)) << "the glare must not move before it is started";
  glare.Glare();
  for (int pass = 0; pass < 2; ++pass) {
    Run(0.9);
    EXPECT_EQ(area.Position().x, -50);
    Run(0.6);
    EXPECT_NEAR(area.Position().x, 0, 3);
    Run(0.5);
  }
}

// Gives access to the painted letters.
struct Title : CurvedText {
  std::vector<Shape> Letters() {
    ShapeBrush brush;
    Paint(brush, Area().Size());
    return brush.shapes;
  }
  float SizeOf(std::size_t letter) {
    return Letters().at(letter).softness / GlyphAtlas::MARGIN * Font::SIZE / Style().size;
  }
  void ExpectWhole() {
    for (std::size_t i = 0; i < Letters().size(); ++i) EXPECT_FLOAT_EQ(SizeOf(i), 1) << Text() << " " << i;
  }
};

TEST_F(Widgets, LettersPopUpOneAfterAnother) {
  Title& text = Add("Title").Object().Add<Title>();
  text.SetText("fünf!");
  EXPECT_EQ(text.warplength(), 100);
  ASSERT_EQ(text.Letters().size(), 5u);
  Run(0.3);
  EXPECT_GT(text.SizeOf(0), 0);
  EXPECT_EQ(text.SizeOf(4), 0);
  Run(0.8);
  EXPECT_TRUE(text.IsAnimationCompleted());
  text.ExpectWhole();
  text.SetText("another");
  text.ExpectWhole();

  text.StartAnimation();
  Run(0.1);
  text.Object().SetActive(false);
  EXPECT_TRUE(text.IsAnimationCompleted()) << "a hidden text must not delay its callers";

  text.animDurationInSeconds = text.offsetDelayInSeconds = 0;
  text.Object().SetActive(true);
  text.ExpectWhole();
}

TEST_F(Widgets, WordsOfACurvedTextAreSeparated) {
  Title& text = Add("Title").Object().Add<Title>();
  text.isAnimated = false;
  text.vertexCurve = {};
  text.SetText("oo oo");
  const std::vector<Shape> letters = text.Letters();
  ASSERT_EQ(letters.size(), 4u);
  EXPECT_NEAR(letters[3].centre.x - letters[2].centre.x, letters[1].centre.x - letters[0].centre.x, 0.01f)
      << "letters must have the same distance in each word";
}

TEST_F(Widgets, ACurvedTextSupportsTagsStylesAndTranslations) {
  Rect& area = Add("Title");
  area.SetSize({400, 100});
  Title& text = area.Object().Add<Title>();
  text.isAnimated = false;
  text.vertexCurve = Curve::Linear(0, 0, 1, 10);
  area.Object().SetActive(false);
  area.Object().Add<LocalizedText>().textID = "LEVEL";
  area.Object().SetActive(true);
  EXPECT_TRUE(text.Text().starts_with("LEVEL")) << text.Text();

  text.SetText("o<color=#FF0000>o</color>");
  const std::vector<Shape> letters = text.Letters();
  ASSERT_EQ(letters.size(), 2u) << "tags must not count as letters";
  EXPECT_NE(letters[0].top, letters[1].top);
  EXPECT_GT(letters[1].centre.y, letters[0].centre.y);
  area.SetSize({1000, 100});
  EXPECT_LT(text.Letters()[0].turn, letters[0].turn) << "the curve must be as wide as the area";
  text.SetStyle({.align = {0, 0.5f}});
  EXPECT_LT(text.Letters()[0].centre.x, 50);
}

TEST_F(Widgets, APanelAvoidsTheNotch) {
  Rect& panel = screen_.AddPanel("Panel", Layout::Fill());
  Rect& ground = panel.AddPanel("Ground", Layout::Fill());
  ground.Object().Add<SafeAreaIgnorer>();
  SafeArea& area = panel.Object().Add<SafeArea>();
  area.fullScreenReference = screen_.AddPanel("Reference", Layout::Fill(-30));
  Run(0.01);
  EXPECT_EQ(panel.Size(), screen_.Size());
  EXPECT_EQ(ground.Size(), screen_.Size() + Vec2(60, 60));
  Device::PretendInsets({.top = Device::ScreenSize().y / 4});
  Run(0.01);
  EXPECT_FLOAT_EQ(panel.Size().y, screen_.Size().y * 0.75f);
  Device::PretendInsets({});
}

TEST_F(Widgets, APanelMovesInAlongOneAxis) {
  Rect& panel = Add("Panel");
  TransitionView& view = panel.Object().Add<TransitionView>();
  view.transitionType = ETransitionType::VERTICAL;
  view.transitionData = {.delay = 0.1f, .duration = 0.2f};
  panel.Object().SetActive(false);
  view.TransitionShow();  // called before the object is activated
  panel.Object().SetActive(true);
  Run(0.05);
  EXPECT_EQ(panel.Position(), Vec2(10, 0));
  panel.SetPosition({30, 0});
  Run(0.3);
  EXPECT_EQ(panel.Position(), Vec2(30, 20));
  view.TransitionHide();
  Run(0.3);
  EXPECT_EQ(panel.Position(), Vec2(30, 0));
}

TEST_F(Widgets, TheShowcaseWrapsAroundItsPages) {
  GameObject& object = AddObject("Showcase");
  object.SetActive(false);
  UIKitShowcase& showcase = object.Add<UIKitShowcase>();
  showcase.contentRoot = Add("Page");
  showcase.pageLabel = screen_.AddChild<Label>("Name", Layout::Fill());
  showcase.prevButton = screen_.AddChild<Button>("Back", Layout::Fill());
  showcase.nextButton = screen_.AddChild<Button>("On", Layout::Fill());
  showcase.fontMaterials = {{}, {}};
  showcase.pages = {
      {.title = "Fonts", .fontPage = true}, {.title = "None"}, {.title = "Last", .sprites = {"flags/de"}}};
  object.SetActive(true);
  Run(0.01);
  EXPECT_EQ(showcase.pageLabel->Text(), "1/3  ·  Fonts");
  EXPECT_EQ(showcase.contentRoot->Object().FindAllBelow<Label>().size(), 2u);
  showcase.prevButton->Clicked.Raise();
  EXPECT_EQ(showcase.pageLabel->Text(), "3/3  ·  Last");
  const Vec2 flag = showcase.contentRoot->Object().FindAllBelow<Picture>().back()->Area().Size();
  EXPECT_FLOAT_EQ(flag.x / flag.y, 96.0f / 72) << "pictures must keep their proportions";
  showcase.Next();
  EXPECT_EQ(showcase.pageLabel->Text(), "1/3  ·  Fonts");
  Input::ReportAxes({1, 0});
  Run(0.1);
  EXPECT_EQ(showcase.pageLabel->Text(), "2/3  ·  None") << "one press must turn one page";
  Input::ReportAxes({});
}

TEST_F(Widgets, EachActivationTriggersOneDelayedAction) {
  GameObject& object = AddObject("Delayed");
  object.SetActive(false);
  int count = 0;
  DelayedActionOnEnable& delayed = object.Add<DelayedActionOnEnable>();
  delayed.delay = 0.1f;
  delayed.action = [&count] { ++count; };
  for (const bool active : {true, false, true, false}) object.SetActive(active);
  EXPECT_EQ(count, 0);
  Run(0.2);
  EXPECT_EQ(count, 2);

  delayed.delay = 30;
  object.SetActive(true);
  Clock::StandStill(30);  // an idle screen without touches
  Run(0.02);
  EXPECT_EQ(count, 3);
}

TEST_F(Widgets, AHapticUsesTheTypeSetAfterAddingIt) {
  AddObject("Haptics").Add<HapticController>();
  RemoteConfigsLoader::OnInitialized.Raise();
  TapticManager::SetHapticsEnabled(true);
  std::vector<HapticPreset> felt;
  const Subscription played = HapticController::Played.Add([&](HapticPreset preset) { felt.push_back(preset); });
  AddObject("Heavy").Add<HapticOnEnable>().hapticType = 2;
  Run(0.1);
  EXPECT_EQ(felt, std::vector{HapticPreset::Heavy});
  HapticController::Played.Remove(played);
}

TEST_F(Widgets, AnOfferCanBeDeclinedWhileTheGameIsPaused) {
  Group& group = screen_.AddChild<Group>("No thanks", {});
  NoThanksButton& button = group.Object().Add<NoThanksButton>();
  button.delayTime = 0.5f;
  Run(0.02);
  EXPECT_EQ(group.Alpha(), 0);
  Clock::SetPaused(true);
  button.DelayActivate();
  Run(0.6);
  Clock::SetPaused(false);
  EXPECT_EQ(group.Alpha(), 1);
}

}  // namespace
}  // namespace game
