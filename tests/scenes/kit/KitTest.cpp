#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/input/Input.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TextField.h"
#include "scenes/kit/Kit.h"

using namespace engine;
using base::Color;
using base::Vec2;

namespace {
// Sheets of controls to look at. The tests also check that every picture on them exists.
class Kit : public testing::Test {
 protected:
  Kit() {
    Window::Open("Kit", 1080, 1920, true);
    Graphics::Open();
    object_ = Scenes::Active().AddObject("Sheet");
    screen_ = object_->Add<Canvas>().SafeArea();
  }
  ~Kit() override {
    object_->Destroy();
    Loop::Quit();
    Graphics::Close();
    Window::Close();
  }
  void Frames(int count) {
    Graphics::SetDrawing(false);
    for (int i = 0; i < count; ++i) {
      base::StepTasks(0.05);
      Loop::RunFrame(1.0 / 60);
    }
    Graphics::SetDrawing(true);
  }
  void Save(const std::string& name) {
    Loop::RunFrame(1.0 / 60);  // drawing requests the pictures again that an earlier window had loaded
    Frames(10);
    const std::string path = testing::TempDir() + name + ".png";
    Graphics::SavePicture(path);
    EXPECT_GT(std::filesystem::file_size(path), 50'000u);
    EXPECT_EQ(log_.text, "");
  }
  void Ground(const char* color) { screen_->AddChild<Picture>("Ground", Layout::Fill()).SetColor(Color::Hex(color)); }

  const base::LogCapture log_;
  base::Ref<GameObject> object_;
  base::Ref<Rect> screen_;
};

// The layout for a place on the sheet: `middle` is measured from the upper left corner.
Layout At(Vec2 middle, Vec2 size) { return {{0, 1}, {0, 1}, {0.5f, 0.5f}, {middle.x, -middle.y}, size}; }
}  // namespace

TEST_F(Kit, ControlsSheet) {
  Ground("EDE6FF");
  const auto note = [&](Vec2 middle, const std::string& text) {
    kit::AddText(*screen_, "Note", At(middle, {400, 40}), kit::Note(26), text, Color::Hex("7468A6"));
  };
  const struct {
    const Hue& hue;
    const char *text, *use;
  } hues[] = {{Hue::Mango, "PLAY", "mango: the one main action"}, {Hue::Leaf, "BUY", "leaf: pay, confirm"},
              {Hue::Grape, "x2", "grape: video, special"},        {Hue::Lagoon, "INFO", "lagoon: information"},
              {Hue::Coral, "QUIT", "coral: close, alert"},        {Hue::Milk, "Later", "milk: secondary"}};
  Vec2 at{190, 120};
  for (const auto& [hue, text, use] : hues) {
    kit::AddButton(*screen_, text, At(at, {310, 150}), hue, text);
    note(at + Vec2{0, 107}, use);
    at = at.x > 800 ? Vec2{190, at.y + 230} : at + Vec2{350, 0};
  }
  kit::AddRoundButton(*screen_, "Settings", At({110, 585}, {108, 108}), Hue::Milk, "glyphs/gear-six");
  Label& events =
      kit::AddEventButton(*screen_, "Events", At({250, 585}, {132, 132}), Hue::Mango, "icons/trophy", "2d 4h");
  kit::AddBadge(events.FindAbove<Button>()->Area(), "Badge", {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-14, -14}, {46, 46}});
  kit::AddAvatar(*screen_, "You", At({530, 690}, {116, 116}), "avatars/fox");
  kit::AddRoundButton(*screen_, "Close", At({400, 585}, {112, 112}), Hue::Coral, "glyphs/x");
  kit::AddPurse(*screen_, "Coins", At({645, 585}, {290, 72}), "icons/coin").SetText("12,450");
  screen_->AddChild<Toggle>("On", At({900, 537}, {152, 84})).SetOn(true);
  screen_->AddChild<Toggle>("Off", At({900, 637}, {152, 84}));

  Slider& bar = kit::AddBar(*screen_, "Bar", At({790, 790}, {460, 84}));
  bar.SetValue(0.65f);
  kit::AddText(bar.Area(), "Text", Layout::Fill(), kit::Title(46), "1,240 / 2,000");
  kit::AddButton(*screen_, "Off button", At({170, 790}, {260, 118}), Hue::Mango, "SOON").SetInteractable(false);
  kit::AddPriceButton(*screen_, "Price", At({425, 790}, {200, 68}), "icons/coin", "1,200");

  Rect& panel = kit::AddPanel(*screen_, "Panel", At({540, 1140}, {960, 420}), "");
  kit::AddText(panel, "Score", Layout::TopLeft({800, 100}, {60, 40}), kit::Left(kit::Number(92)), "Score 2,970",
               kit::NumberTop);
  kit::AddText(panel, "Heading", Layout::TopLeft({800, 70}, {60, 146}), kit::Left(kit::Plain(58)), "Heading 58",
               kit::Ink);
  kit::AddText(panel, "Text", Layout::TopLeft({800, 50}, {60, 230}), kit::Left(kit::Note(38)),
               "Body 38: pass rings to charge the fever", kit::Soft);
  TextField& field = panel.AddChild<TextField>("Field", Layout::TopLeft({800, 60}, {60, 300}));
  field.SetHint("Your name");

  const char* glyph = "icons/coin";
  int number = 0;
  for (const float fill : {0.15f, 0.4f, 0.65f, 0.9f}) {
    Picture& clock =
        kit::AddPicture(*screen_, "Clock", At({120.0f + 150 * static_cast<float>(number++), 1450}, {120, 120}), glyph);
    clock.SetFilling(Picture::Filling::Clockwise);
    clock.SetFill(fill);
  }
  kit::AddText(*screen_, "Perfect", At({330, 1620}, {640, 200}), kit::Gold(130), "PERFECT!", kit::GoldTop);
  Frames(30);
  Save("kit");

  std::string taps;
  for (const Interface::Seen& seen : Interface::WhatIsSeen()) taps += seen.takesTaps ? seen.name + " " : "";
  EXPECT_EQ(taps, "Field Price Off On Close Events Settings Later QUIT INFO x2 BUY PLAY ");
}

TEST_F(Kit, PopupSheet) {
  Ground("5A4AA0");
  Rect& panel = kit::AddPanel(*screen_, "Panel", At({540, 985}, {900, 1130}), "SETTINGS");
  kit::AddCloseButton(panel);
  kit::AddSwitch(panel, "Sound", Layout::Top({792, 144}, 118), Hue::Lagoon, "glyphs/speaker-high", "Sound").SetOn(true);
  kit::AddSwitch(panel, "Music", Layout::Top({792, 144}, 286), Hue::Coral, "glyphs/music-note", "Music").SetOn(true);
  kit::AddSwitch(panel, "Vibration", Layout::Top({792, 144}, 454), Hue::Mango, "glyphs/vibrate", "Vibration");
  Rect& save = kit::AddRow(panel, "Save", Layout::Top({792, 190}, 622), Hue::Leaf);
  kit::AddText(save, "Text", Layout::TopLeft({400, 60}, {150, 40}), kit::Left(kit::Plain(41)), "Save your progress",
               Color::Hex("17623A"));
  kit::AddButton(save, "Link", Layout::At({1, 0.5f}, {216, 104}, {28, 0}), Hue::Leaf, "LINK");
  kit::AddButton(panel, "Support", Layout::Center({376, 118}, {-204, -360}), Hue::Milk, "Support", "glyphs/question");
  kit::AddButton(panel, "Privacy", Layout::Center({376, 118}, {204, -360}), Hue::Milk, "Privacy", "glyphs/shield");
  kit::AddText(panel, "Version", Layout::Bottom({700, 50}, 64), kit::Note(28), "Version 1.0.0   ID 48213", kit::Muted);
  const Playback opening = kit::PopIn(panel, 0.1f);
  Frames(3);
  EXPECT_LT(panel.Place().Scale().x, 0.9f);
  Frames(30);
  EXPECT_FALSE(opening.IsPlaying());
  EXPECT_EQ(panel.Place().Scale().x, 1);
  Save("popup");
}

TEST_F(Kit, ASwitchReturnsToItsSizeAfterQuickTaps) {
  Toggle& toggle = kit::AddSwitch(*screen_, "Sound", Layout::Top({792, 144}, 118), Hue::Lagoon, "glyphs/vibrate", "");
  for (int tap = 0; tap < 3; ++tap) {
    toggle.OnRelease({}, true);
    Frames(4);
    EXPECT_LT(toggle.Place().Scale().x, 0.95f);
  }
  Frames(15);
  EXPECT_EQ(toggle.Place().Scale().x, 1);
  toggle.OnRelease({}, true);
  Frames(4);
  toggle.Object().SetActive(false);
  EXPECT_EQ(toggle.Place().Scale().x, 1) << "a switch that is hidden during its movement must have its full size";
}

TEST_F(Kit, AReopenedPopupHasItsButtonsReleased) {
  Rect& popup = screen_->AddPanel("Popup", Layout::Fill());
  Button& close = kit::AddButton(popup, "Close", Layout::Center({400, 150}), Hue::Mango, "CLOSE");
  const auto end = [&popup] {  // as popups end that stay in the cache
    popup.Object().SetActive(false);
    for (const base::Ref<Component>& part : popup.Object().FindAllBelow<Component>()) StopTweens(part);
  };
  close.Clicked.Add(end);
  const Transform& look = close.Object().FindBelow<Label>()->Place().Parent()->Parent()->Get<Rect>()->Place();
  for (const bool endsUnderTheFinger : {false, true}) {
    popup.Object().SetActive(true);
    Frames(2);
    Input::Report(Input::Touch::Press, {540, 960});
    Frames(10);
    EXPECT_LT(look.Scale().x, 0.97f);
    if (endsUnderTheFinger) end();
    Input::Report(Input::Touch::Release, {540, 960});
    Frames(10);
    EXPECT_FALSE(popup.Object().IsActive());
    EXPECT_EQ(look.Scale().x, 1);
  }
}
