#include <gtest/gtest.h>

#include <filesystem>

#include "base/Log.h"
#include "base/Task.h"
#include "engine/Loop.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "scenes/kit/Kit.h"

using namespace engine;

// Everything that the kit offers on one sheet: nothing may be missing, and texts stay inside. The picture is for
// people.
TEST(Kit, ShowsEveryPart) {
  Window::Open("Kit", 1080, 1920, true);
  Graphics::Open();
  const base::LogCapture log;
  GameObject& object = Scenes::Active().AddObject("Kit");
  Rect& screen = object.Add<Canvas>().SafeArea();
  screen.AddChild<Picture>("Sky", Layout::Fill()).SetColor(base::Color::Hex("8FB8FF"));

  kit::AddPurse(screen, "Coins", Layout::TopRight({290, 72}, {40, 80}), "icons/coin").SetText("12,450");
  kit::AddRoundButton(screen, "Settings", Layout::TopLeft({108, 108}, {40, 62}), Hue::Milk, "glyphs/gear-six");
  kit::AddText(screen, "Perfect", Layout::Top({1000, 240}, 190), kit::Gold(190), "PERFECT!", kit::GoldTop);
  Rect& panel = kit::AddPanel(screen, "Panel", Layout::Center({900, 900}, {0, 20}), "SETTINGS");
  kit::AddRoundButton(panel, "Close", {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-26, -26}, {112, 112}}, Hue::Coral, "glyphs/x");
  Rect& row = kit::AddRow(panel, "Sound", Layout::Top({792, 144}, 110));
  kit::AddText(row, "Text", Layout::Fill(30), kit::Plain(58), "Sound", kit::Ink);
  row.AddChild<Toggle>("Toggle", Layout::At({1, 0.5f}, {152, 84}, {40, 0})).SetOn(true);
  kit::AddBar(panel, "Bar", Layout::Top({792, 84}, 290)).SetValue(0.6f);
  kit::AddButton(panel, "Buy", Layout::Top({376, 118}, 420), Hue::Leaf, "BUY", "icons/coin");
  kit::AddButton(panel, "Later", Layout::Top({376, 118}, 570), Hue::Milk, "Support");
  kit::AddText(panel, "Note", Layout::Bottom({700, 60}, 60), kit::Note(), "Version 1.0.0", kit::Muted);
  Button& play = kit::AddButton(screen, "Play", Layout::Bottom({560, 184}, 120), Hue::Mango, "PLAY");
  kit::AddBadge(play.Area(), "Badge", {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-20, -20}, {50, 50}});
  kit::Breathe(play);

  for (int i = 0; i < 40; ++i) {
    base::StepTasks(0.05);
    Loop::RunFrame(1.0 / 60);
  }
  Graphics::SavePicture("/tmp/kit.png");
  EXPECT_EQ(log.text, "");
  EXPECT_GT(std::filesystem::file_size("/tmp/kit.png"), 50'000u);
  int taps = 0;
  for (const Interface::Seen& seen : Interface::WhatIsSeen()) taps += seen.takesTaps;
  EXPECT_EQ(taps, 6);  // five buttons and the toggle; the panel only covers
  object.Destroy();
  Loop::Quit();
  Graphics::Close();
  Window::Close();
}
