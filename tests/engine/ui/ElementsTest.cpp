#include <gtest/gtest.h>

#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScrollList.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Stack.h"
#include "engine/ui/TextField.h"

using namespace engine;
using base::Vec2;

namespace {
void Frames(int count = 1) {
  for (int i = 0; i < count; ++i) Loop::RunFrame(1.0 / 60);
}

// The screen is 1080 x 1920, so that pixels equal canvas units.
class Elements : public testing::Test {
 protected:
  Elements() : object(Scenes::Active().AddObject("Canvas")), canvas(object.Add<Canvas>()) {}
  ~Elements() override {
    object.Destroy();
    Frames();
  }
  Button& AddButton(Rect& parent, const char* name, Vec2 size, Vec2 offset = {}) {
    Button& button = parent.AddChild<Button>(name, Layout::Center(size, offset));
    button.Clicked.Add([this, name] { clicks += name; });
    return button;
  }
  void Touch(Input::Touch touch, Vec2 at, int finger = 0) {
    Input::Report(touch, at, finger);
    Frames();
  }
  void Tap(Vec2 at) {
    Touch(Input::Touch::Press, at);
    Touch(Input::Touch::Release, at);
  }
  std::string Clicked() { return std::exchange(clicks, ""); }

  GameObject& object;
  Canvas& canvas;
  std::string clicks;
  const Vec2 middle{540, 960};
};
}  // namespace

TEST_F(Elements, AreWhereTheirLayoutPlacesThem) {
  Rect& panel = canvas.Area().AddPanel("Panel", Layout::Center({400, 200}));
  const struct {
    Layout layout;
    Vec2 center, size;
  } cases[] = {
      {Layout::Fill(10), {540, 960}, {380, 180}},
      {Layout::Top({100, 40}, 20), {540, 1020}, {100, 40}},
      {Layout::Bottom({100, 40}, 20), {540, 900}, {100, 40}},
      {Layout::TopRight({50, 50}, {10, 10}), {705, 1025}, {50, 50}},
      {Layout::TopLeft({50, 50}, {10, 10}), {375, 1025}, {50, 50}},
  };
  for (const auto& one : cases) {
    Rect& area = panel.AddPanel("Area", one.layout);
    EXPECT_EQ(area.Size(), one.size);  // even before the first frame
    Frames();
    EXPECT_LT((area.Center() - one.center).Length(), 0.01f) << area.Center().x << " " << area.Center().y;
  }

  canvas.SetLeastHeight(3840);  // twice the height of the screen: everything is half as large
  EXPECT_EQ(canvas.SafeArea().Size(), Vec2(2160, 3840));
  EXPECT_EQ(canvas.SafeArea().AddPanel("Corner", Layout::TopRight({100, 100}, {0, 0})).Center(), Vec2(1055, 1895));
  Frames();
  EXPECT_EQ(panel.Center(), middle);
  canvas.SetLeastHeight(1000);  // no effect: the screen is higher
  EXPECT_EQ(canvas.SafeArea().Size(), Vec2(1080, 1920));

  Rect& corner = panel.AddPanel("Corner", Layout::TopRight({50, 50}, {0, 0}));
  panel.Place().SetScale(2);
  panel.Place().SetLocalRotation(base::Rotation::Euler(0, 0, 90));
  Frames();
  EXPECT_LT((corner.Center() - Vec2{540 - 150, 960 + 350}).Length(), 0.1f);
  EXPECT_LT((corner.FromCanvas(corner.Center()) - Vec2{25, 25}).Length(), 0.01f);
}

TEST_F(Elements, LayoutChangesApplyAtOnce) {
  Rect& panel = canvas.SafeArea().AddPanel("Panel", Layout::Fill());
  Rect& icon = panel.AddPanel("Icon", Layout::Top({50, 50}, 0));
  Frames();
  Device::PretendInsets({.bottom = 60, .top = 100});
  Frames();
  EXPECT_EQ(icon.Center(), (Vec2{540, 1795}));
  Device::PretendInsets({});
  Frames();
  panel.SetLayout(Layout::Center({400, 200}));
  EXPECT_EQ(panel.Size(), (Vec2{400, 200}));
  EXPECT_EQ(icon.Center(), (Vec2{540, 1035}));
  canvas.Place().SetLocalPosition({0, 10, 0});
  EXPECT_EQ(icon.Center(), (Vec2{540, 1045}));
}

TEST_F(Elements, NestedCanvasesMayHaveTheirOwnOrder) {
  const auto seen = [] {
    std::string all;
    for (const auto& one : Interface::WhatIsSeen()) all += one.name;
    return all;
  };
  const auto add = [&](const char* name, float height) {
    Rect& area = canvas.Area().AddPanel(name, Layout::Center({50, 50}, {0, height}));
    area.Object().Add<Label>().SetText("text");
    return &area.Object();
  };
  GameObject& a = *add("a", 0);
  add("b", 100);
  GameObject& c = *add("c", 200);
  EXPECT_EQ(seen(), "cba");
  Canvas& inner = a.Add<Canvas>();
  EXPECT_EQ(seen(), "cba");
  inner.SetOrder(1);
  EXPECT_EQ(seen(), "acb");
  inner.SetEnabled(false);
  EXPECT_EQ(seen(), "cb");
  c.Place().SetChildIndex(0);
  EXPECT_EQ(seen(), "bc");

  GameObject& guest = Scenes::Active().AddObject("d");
  guest.Add<Label>().SetText("text");
  guest.Add<Rect>().SetLayout(Layout::Center({50, 50}, {0, 300}));
  EXPECT_EQ(seen(), "bc");
  guest.Place().SetParent(canvas.Place(), Transform::Keep::Local);
  EXPECT_EQ(seen(), "dbc");
}

TEST_F(Elements, TapsSlightlyBesideAButtonPressIt) {
  Rect& panel = canvas.Area().AddPanel("Panel", Layout::Center({800, 800}));
  panel.Object().Add<Picture>().SetTakesTouches(true);
  AddButton(panel, "small", {80, 80});
  AddButton(panel, "large", {300, 150}, {0, 200});
  Button& grey = AddButton(panel, "grey", {300, 150}, {0, -130});
  grey.SetInteractable(false);
  const struct {
    const char* what;
    Vec2 from, to;
    const char* clicked;
  } cases[] = {{"beside a small one", {55, 0}, {55, 0}, "small"},
               {"too far beside it", {65, 0}, {65, 0}, ""},
               {"beside a large one", {160, 200}, {160, 200}, ""},
               {"slides off a little", {140, 200}, {185, 200}, "large"},
               {"slides off far, which takes it back", {140, 200}, {200, 200}, ""},
               {"on a grey one, next to the small one", {0, -57}, {0, -57}, ""}};
  Frames();
  for (const auto& [what, from, to, clicked] : cases) {
    Touch(Input::Touch::Press, middle + from);
    Touch(Input::Touch::Move, middle + to);
    Touch(Input::Touch::Release, middle + to);
    EXPECT_EQ(Clicked(), clicked) << what;
  }

  Touch(Input::Touch::Press, middle + Vec2{55, 0});
  canvas.Area().AddPanel("Popup", Layout::Fill()).Object().Add<Picture>().SetTakesTouches(true);
  Touch(Input::Touch::Release, middle + Vec2{55, 0});
  EXPECT_EQ(Clicked(), "") << "a popup has covered the button before the release";
}

TEST_F(Elements, SystemGesturesPressNoButton) {
  AddButton(canvas.Area(), "o", {1080, 1920});
  const struct {
    const char* what;
    Vec2 from, to;
    bool clicks;
  } swipes[] = {
      {"home", {300, 30}, {300, 70}, false},          {"back", {1070, 900}, {1030, 900}, false},
      {"notices", {300, 1900}, {300, 1800}, false},   {"a trembling finger at the edge", {300, 30}, {300, 50}, true},
      {"along the edge", {300, 30}, {330, 30}, true}, {"far from the edges", {300, 300}, {300, 340}, true},
  };
  for (const auto& [what, from, to, clicks] : swipes) {
    Touch(Input::Touch::Press, from);
    Touch(Input::Touch::Move, to);
    Touch(Input::Touch::Release, to);
    EXPECT_EQ(Clicked(), clicks ? "o" : "") << what;
  }

  for (const int fingers : {2, 3}) {  // three fingers take a screenshot on many phones
    for (int i = 0; i < fingers; ++i) Touch(Input::Touch::Press, middle, i);
    for (int i = 0; i < fingers; ++i) Input::Report(Input::Touch::Release, middle, i);
    Frames(fingers);
    EXPECT_EQ(Clicked(), fingers == 2 ? "o" : "") << fingers;
  }
}

TEST_F(Elements, TheTopmostElementGetsTheTouch) {
  AddButton(canvas.Area(), "a", {300, 300});
  Button& top = AddButton(canvas.Area(), "b", {100, 100});
  Frames();
  Tap(middle);
  EXPECT_EQ(Clicked(), "b");
  Tap(middle + Vec2{120, 0});
  EXPECT_EQ(Clicked(), "a");
  EXPECT_TRUE(Pointer::IsOverUi());

  Touch(Input::Touch::Press, middle);  // leaves the button before the release
  Touch(Input::Touch::Move, middle + Vec2{120, 0});
  Touch(Input::Touch::Release, middle + Vec2{120, 0});
  EXPECT_EQ(Clicked(), "");

  top.SetInteractable(false);  // still covers what is below
  Tap(middle);
  EXPECT_EQ(Clicked(), "");
  top.Object().SetActive(false);
  Frames();
  Tap(middle);
  EXPECT_EQ(Clicked(), "a");

  GameObject& above = Scenes::Active().AddObject("Above");
  above.Add<Canvas>().SetOrder(5);
  above.Get<Canvas>()->Area().AddChild<Picture>("Backdrop", Layout::Fill()).SetTakesTouches(true);
  Frames();
  Tap(middle);
  EXPECT_EQ(Clicked(), "");
  above.Destroy();
}

TEST_F(Elements, OneFingerCanTapWhileAnotherPlays) {
  AddButton(canvas.Area(), "a", {100, 100});
  const Vec2 beside = middle + Vec2{0, 300};
  Frames();
  Touch(Input::Touch::Press, beside, 1);
  Touch(Input::Touch::Press, middle, 2);
  Touch(Input::Touch::Move, beside + Vec2{50, 0}, 1);
  EXPECT_EQ(Pointer::Position(), (beside + Vec2{50, 0}));
  Touch(Input::Touch::Release, middle, 2);
  EXPECT_EQ(Clicked(), "a");
  EXPECT_TRUE(Pointer::IsHeld());
  Touch(Input::Touch::Release, beside, 1);
  EXPECT_TRUE(Pointer::WasReleased());

  Touch(Input::Touch::Press, middle, 1);  // in the other order
  Touch(Input::Touch::Press, beside, 2);
  EXPECT_TRUE(Pointer::WasPressed());
  EXPECT_EQ(Pointer::Position(), beside);
  Touch(Input::Touch::Release, beside, 2);
  EXPECT_TRUE(Pointer::WasReleased());
  EXPECT_EQ(Clicked(), "");
  Touch(Input::Touch::Release, middle, 1);
  EXPECT_EQ(Clicked(), "a");
}

TEST_F(Elements, OfTwoButtonsHeldAtOnceOnlyTheLastIsClicked) {
  const Vec2 up{0, 300};
  std::string held;
  for (const auto& [name, place] : {std::pair("a", Vec2{}), std::pair("b", up)}) {
    AddButton(canvas.Area(), name, {100, 100}, place).HeldChanged.Add([&held, name](bool isHeld) {
      held += std::string(name) + (isHeld ? "+" : "-");
    });
  }
  Frames();
  Input::Report(Input::Touch::Press, middle, 1);  // all at the same moment
  Input::Report(Input::Touch::Press, middle + up, 2);
  Input::Report(Input::Touch::Release, middle, 1);
  Input::Report(Input::Touch::Release, middle + up, 2);
  Frames(4);
  EXPECT_EQ(Clicked(), "b");
  EXPECT_EQ(held, "a+a-b+b-");

  held.clear();
  Touch(Input::Touch::Press, middle, 1);  // its release is never reported
  Touch(Input::Touch::Press, middle, 1);
  Touch(Input::Touch::Release, middle, 1);
  EXPECT_EQ(Clicked(), "a");
  EXPECT_EQ(held, "a+a-a+a-");

  held.clear();
  Touch(Input::Touch::Press, middle, 1);
  GameObject& popup = canvas.Area().AddPanel("Popup", Layout::Fill()).Object();
  popup.Add<Picture>().SetTakesTouches(true);
  Touch(Input::Touch::Press, middle + up, 2);
  Touch(Input::Touch::Release, middle, 1);
  Touch(Input::Touch::Release, middle + up, 2);
  EXPECT_EQ(Clicked(), "");
  EXPECT_EQ(held, "a+a-");
}

TEST_F(Elements, AGroupCanBlockTouchesOrLetThemThrough) {
  AddButton(canvas.Area(), "below", {300, 300});
  Rect& panel = canvas.Area().AddPanel("Panel", Layout::Fill());
  Group& group = panel.Object().Add<Group>();
  AddButton(panel, "above", {300, 300});
  Frames();
  Touch(Input::Touch::Press, middle, 1);
  group.SetInteractable(false);
  Touch(Input::Touch::Release, middle, 1);
  EXPECT_EQ(Clicked(), "") << "the group was disabled before the release";
  Tap(middle);
  EXPECT_EQ(Clicked(), "");
  group.SetBlocksTouches(false);
  Frames();
  Tap(middle);
  EXPECT_EQ(Clicked(), "below");

  for (const auto allow : {Interface::SetTakesTouches, Interface::SetShown}) {
    allow(false);
    Tap(middle);
    allow(true);
    EXPECT_EQ(Clicked(), "");
  }
}

TEST_F(Elements, WhatIsSeenListsOnlyWhatThePlayerSees) {
  Label& title = canvas.Area().AddChild<Label>("Title", Layout::Top({500, 100}, 100));
  title.SetText("HELLO");
  AddButton(canvas.Area(), "Play", {300, 100});
  Frames();
  const auto names = [] {
    std::string all;
    for (const auto& seen : Interface::WhatIsSeen()) all += seen.name + ":" + seen.text + (seen.takesTaps ? "! " : " ");
    return all;
  };
  EXPECT_EQ(names(), "Play:! Title:HELLO ");

  Rect& popup = canvas.Area().AddPanel("Popup", Layout::Fill());
  popup.AddChild<Picture>("Backdrop", Layout::Fill()).SetTakesTouches(true);
  popup.AddChild<Label>("Text", Layout::Center({300, 100})).SetText("NEW");
  Frames();
  EXPECT_EQ(names(), "Text:NEW ");
  popup.Object().Add<Group>().SetAlpha(0);
  popup.Object().Get<Group>()->SetBlocksTouches(false);
  Frames();
  EXPECT_EQ(names(), "Play:! Title:HELLO ");
}

TEST_F(Elements, AListScrollsAndReusesAFewRows) {
  Templates().Add("list row", [](GameObject& row) { row.Add<Rect>(); });
  ScrollList& list = canvas.Area().AddChild<ScrollList>("List", Layout::Center({500, 500}));
  std::vector<int> filled;
  list.SetRow(Template::Named("list row"), 90, 10);
  list.Show(100, [&](int index, GameObject& row) {
    filled.push_back(index);
    if (!row.Get<Button>()) row.Add<Button>().Clicked.Add([this] { clicks += "row"; });
  });
  Frames(2);
  EXPECT_EQ(filled.size(), 5u);
  Tap(middle);
  EXPECT_EQ(Clicked(), "row");

  Touch(Input::Touch::Press, middle);  // a drag scrolls and does not click
  Touch(Input::Touch::Move, middle + Vec2{0, 60});
  Touch(Input::Touch::Move, middle + Vec2{0, 200});
  Touch(Input::Touch::Release, middle + Vec2{0, 200});
  EXPECT_EQ(Clicked(), "");
  EXPECT_GT(filled.back(), 4);
  list.ScrollTo(99);
  Frames(120);
  EXPECT_EQ(*std::max_element(filled.begin(), filled.end()), 99);
  EXPECT_LE(list.Content().Place().Children().size(), 8u);
}

// Touches are reported 120 times a second, whatever the frame rate. A finger that rests before its release stops it.
TEST_F(Elements, AListRollsEquallyFarOnASlowPhone) {
  const auto swipe = [&](int touchesInAFrame, int restingTouches) {
    constexpr int moving = 24;
    ScrollArea& list = canvas.Area().AddChild<ScrollArea>("List", Layout::Center({500, 1500}));
    list.SetLength(20000);
    Frames();
    const Vec2 start{540, 500};
    Input::Report(Input::Touch::Press, start);
    for (int touch = 1; touch <= moving + restingTouches; ++touch) {
      if (touch <= moving) Input::Report(Input::Touch::Move, start + Vec2{0, 30} * static_cast<float>(touch));
      if (touch % touchesInAFrame == 0) Loop::RunFrame(touchesInAFrame / 120.0);
    }
    Input::Report(Input::Touch::Release, start + Vec2{0, 30 * moving});
    for (int left = 360; left > 0; left -= touchesInAFrame) Loop::RunFrame(touchesInAFrame / 120.0);
    const float offset = list.Offset();
    list.Object().Destroy();
    return offset;
  };
  const float usual = swipe(2, 0);
  for (int touchesInAFrame = 1; touchesInAFrame <= 8; ++touchesInAFrame) {
    SCOPED_TRACE(touchesInAFrame);
    EXPECT_NEAR(swipe(touchesInAFrame, 0), usual, usual * 0.04f);
    EXPECT_NEAR(swipe(touchesInAFrame, 60), 720, 1);
  }
}

TEST_F(Elements, ATouchStopsARollingListWithoutClicking) {
  ScrollArea& list = canvas.Area().AddChild<ScrollArea>("List", Layout::Center({500, 1500}));
  list.SetLength(20000);
  AddButton(list.Content(), "row", {500, 20000});
  Frames();
  const auto flick = [&] {
    Touch(Input::Touch::Press, middle);
    for (int step = 1; step <= 8; ++step) Touch(Input::Touch::Move, middle + Vec2{0, 40} * static_cast<float>(step));
    Touch(Input::Touch::Release, middle + Vec2{0, 320});
  };
  const auto rolled = [&list] {  // distance in a frame
    const float before = list.Offset();
    Frames();
    return list.Offset() - before;
  };
  flick();
  ASSERT_GT(rolled(), 3);
  Touch(Input::Touch::Press, middle);
  EXPECT_EQ(rolled(), 0) << "a touch on a row must also stop the list";
  Touch(Input::Touch::Release, middle);
  EXPECT_EQ(Clicked(), "");
  Tap(middle);
  EXPECT_EQ(Clicked(), "row");

  flick();
  while (rolled() > 1.5f) continue;
  ASSERT_GT(rolled(), 0);
  Tap(middle);
  EXPECT_EQ(Clicked(), "row") << "a tap counts when the list has nearly stopped";

  flick();
  list.Object().SetActive(false);
  Frames();
  list.Object().SetActive(true);
  EXPECT_EQ(rolled(), 0) << "a list that was hidden must not scroll on";
  Tap(middle);
  EXPECT_EQ(Clicked(), "row");
}

TEST_F(Elements, ASliderFollowsTheFingerAndATapSwitchesAToggle) {
  Slider& slider = canvas.Area().AddChild<Slider>("Slider", Layout::Center({416, 84}));
  slider.SetMaximum(10);
  slider.SetInteractable(true);
  Toggle& toggle = canvas.Area().AddChild<Toggle>("Toggle", Layout::Center({152, 84}, {0, 300}));
  std::string told;
  toggle.Changed.Add([&](bool on) { told += on ? "on " : "off "; });
  Frames();
  Touch(Input::Touch::Press, middle + Vec2{100, 0});
  EXPECT_NEAR(slider.Value(), 7.5f, 0.01f);
  Touch(Input::Touch::Move, middle + Vec2{900, 0});
  Touch(Input::Touch::Release, middle + Vec2{900, 0});
  EXPECT_EQ(slider.Value(), 10);
  Tap(middle + Vec2{0, 300});
  Tap(middle + Vec2{0, 300});
  EXPECT_EQ(told, "on off ");
}

TEST_F(Elements, ADragGoesToTheElementThatCanMoveInItsDirection) {
  Templates().Add("volume", [](GameObject& row) { row.Add<Slider>().SetInteractable(true); });
  ScrollList& list = canvas.Area().AddChild<ScrollList>("List", Layout::Center({516, 400}));
  list.SetRow(Template::Named("volume"), 400);
  list.Show(5, [](int, GameObject&) {});
  Frames();
  const base::Ref<Slider> first = list.FindBelow<Slider>();
  const base::Ref<Rect> row = first->Area();
  const auto drag = [&](Vec2 to) {
    Touch(Input::Touch::Press, middle);
    Touch(Input::Touch::Move, middle + to);
    Touch(Input::Touch::Release, middle + to);
  };
  drag({125, 20});
  EXPECT_NEAR(first->Value(), 0.75f, 0.01f);
  EXPECT_EQ(row->Center(), middle);
  drag({20, 125});
  EXPECT_EQ(first->Value(), 0.75f);
  EXPECT_GT(row->Center().y, middle.y + 100);
}

TEST_F(Elements, ADragThatMovesSomethingElsePressesNoButton) {
  AddButton(canvas.Area(), "alone ", {600, 200}, {0, 600});
  Rect& popup = canvas.Area().AddPanel("Popup", Layout::Center({800, 300}));
  popup.Object().Add<Picture>().SetTakesTouches(true);
  AddButton(popup, "popup ", {600, 200});
  Rect& map = canvas.Area().AddPanel("Map", Layout::Center({800, 300}, {0, -500}));
  map.AddChild<TouchArea>("Swipes", Layout::Fill()).Released.Add([this](Vec2 at) {
    clicks += at.x > 200 ? "right " : "left ";
  });
  AddButton(map, "map ", {600, 200});
  const struct {
    Vec2 from;
    float way;
    bool turnsTower;
    const char* expected;
  } cases[] = {{{540, 1560}, 200, false, "alone "}, {{540, 1560}, 200, true, ""},   {{540, 1560}, 35, true, "alone "},
               {{540, 960}, 200, false, "popup "},  {{540, 960}, 200, true, ""},    {{540, 460}, 200, false, "right "},
               {{540, 460}, -250, false, "left "},  {{540, 460}, 35, false, "map "}};
  for (const auto& one : cases) {
    const Vec2 to = one.from + Vec2{one.way, 0};
    for (const auto& [touch, at] :
         {std::pair{Input::Touch::Press, one.from}, {Input::Touch::Move, to}, {Input::Touch::Release, to}}) {
      if (one.turnsTower) Pointer::AwaitDrag();
      Touch(touch, at);
    }
    EXPECT_EQ(Clicked(), one.expected) << one.from.y << " by " << one.way << (one.turnsTower ? " over the tower" : "");
  }
}

TEST_F(Elements, OnlyADragSidewaysTurnsTheTowerInsteadOfPressingAButton) {
  AddButton(canvas.Area(), "button", {600, 200});
  const struct {
    std::vector<Vec2> way;
    const char* expected;
  } cases[] = {{{{0, 45}}, "button"}, {{{0, 45}, {30, 45}}, "button"}, {{{0, 45}, {100, 45}}, ""}};
  for (const auto& one : cases) {
    Touch(Input::Touch::Press, middle);
    for (const Vec2 moved : one.way) {
      Pointer::AwaitDrag();
      Touch(Input::Touch::Move, middle + moved);
    }
    Pointer::AwaitDrag();
    Touch(Input::Touch::Release, middle + one.way.back());
    EXPECT_EQ(Clicked(), one.expected) << one.way.size() << " moves to " << one.way.back().x;
  }
}

TEST_F(Elements, ATouchReachesAllElementsOfAnObject) {
  Button& button = AddButton(canvas.Area(), "a", {300, 300});
  TouchArea& touches = button.Object().Add<TouchArea>();
  touches.Pressed.Add([this](Vec2 at) { clicks += at == Vec2{150, 150} ? "down " : "wrong "; });
  touches.Released.Add([this](Vec2) { clicks += "up "; });
  Frames();
  Tap(middle);
  EXPECT_EQ(Clicked(), "down aup ");
  button.SetInteractable(false);  // affects only the button, not the TouchArea
  Tap(middle);
  EXPECT_EQ(Clicked(), "down up ");
}

TEST_F(Elements, ATextFieldTakesTypedTextUpToItsLimit) {
  TextField& field = canvas.Area().AddChild<TextField>("Name", Layout::Center({600, 80}));
  std::string told;
  field.Ended.Add([&](const std::string& text) { told += text + "|"; });
  field.SetLongest(5);
  Input::ReportText("nobody asked");
  Frames();
  EXPECT_EQ(field.Text(), "");
  const struct {
    const char *typed, *text;
  } cases[] = {{"Zoë", "Zoë"}, {"\b\b", "Z"}, {"\b\b\b漢字", "漢字"}, {"abcdef", "漢字abc"}};
  Tap(middle);
  for (const auto& one : cases) {
    Input::ReportText(one.typed);
    Frames();
    EXPECT_EQ(field.Text(), one.text);
  }
  Tap(middle + Vec2{10, 10});
  EXPECT_TRUE(field.IsWriting());
  Input::ReportText("\n");
  Frames();
  EXPECT_FALSE(field.IsWriting());
  Tap(middle);
  Tap(middle + Vec2{0, 300});
  EXPECT_EQ(told, "漢字abc|漢字abc|");
}

TEST_F(Elements, AStackPlacesItsChildrenBelowEachOther) {
  Stack& stack = canvas.Area().AddChild<Stack>("Stack", Layout::Center({500, 1000}));
  Rect& first = stack.Area().AddPanel("First", {.size = {400, 100}});
  Rect& hidden = stack.Area().AddPanel("Hidden", {.size = {400, 100}});
  Rect& last = stack.Area().AddPanel("Last", {.size = {400, 200}});
  hidden.Object().SetActive(false);
  Frames(2);
  EXPECT_EQ(first.Center(), (Vec2{540, 1410}));
  EXPECT_EQ(last.Center(), (Vec2{540, 1236}));
  EXPECT_EQ(stack.Length(), 324);
}
