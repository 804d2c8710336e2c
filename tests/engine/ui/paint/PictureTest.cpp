// Draws off screen. The pictures stay in /tmp, for people to look at.
#include <gtest/gtest.h>

#include "Screen.h"
#include "engine/render/TilePicture.h"
#include "engine/ui/Moulded.h"
#include "engine/ui/SpriteAtlas.h"
#include "engine/ui/TextBlock.h"

using namespace engine;
using base::Color;
using base::Vec2;

namespace {
const Color INK = Color::Hex("2A1B5E"), MUTED = Color::Hex("8B7FB8");
const char* const TITLES = "Fredoka_700Bold";

// Draws with coordinates from the upper left, like the designers' sheets.
class Sheet {
 public:
  explicit Sheet(Brush& brush) : brush_(brush), moulded(brush) {}
  Vec2 From(float x, float y, Vec2 size) const { return {x, 1920 - y - size.y}; }
  Vec2 Around(float x, float y, Vec2 size) const { return From(x - size.x / 2, y - size.y / 2, size); }

  // The style aligns the text to `x`. `middle` is its height.
  void Text(const std::string& words, float x, float middle, TextStyle style, Color color) {
    TextBlock text;
    text.Set(words, style, {0, 0});
    brush_.Text({x, 1920 - middle}, text, color);
  }
  void Note(const std::string& words, float x, float baseline) {
    Text(words, x, baseline - 9, {.size = 26}, Color::Hex("7468A6"));
  }
  void Picture(const char* name, float x, float y, float width, Color color = Color::White) {
    const Vec2 from = Around(x, y, {width, width});
    brush_.Picture(from, from + Vec2{width, width}, *Sprite::Named(name), {.color = color, .tints = true});
  }
  void Button(float x, float y, Vec2 size, const Hue& hue, const std::string& words, float letters) {
    const Vec2 from = Around(x, y, size);
    moulded.Button(from, size, hue, 0, size.y >= 130 && !words.empty());
    const TextStyle style{.font = TITLES,
                          .size = letters,
                          .outline = letters * 0.085f,
                          .outlineColor = hue.outline,
                          .drop = letters * 0.055f,
                          .dropColor = hue.outline.WithAlpha(0.9f)};
    Text(words, x, 1920 - from.y - Moulded::FaceCentre(size).y, style, Color::White);
  }
  void Round(float x, float y, float width, const Hue& hue, const char* picture, float pictureWidth, Color color) {
    moulded.RoundButton(Around(x, y, {width, width}), width, hue);
    Picture(picture, x, y - width * 0.035f, pictureWidth, color);
  }

 private:
  Brush& brush_;

 public:
  Moulded moulded;
};

void ExpectColor(const gl::Pixels& picture, int x, int y, const char* hex) {
  const auto start = static_cast<std::size_t>((y * picture.width + x) * 4);
  const auto part = [&](std::size_t i) {
    return static_cast<float>(static_cast<unsigned char>(picture.bytes[i])) / 255;
  };
  const Color wanted = Color::Hex(hex);
  for (const float off : {part(start) - wanted.r, part(start + 1) - wanted.g, part(start + 2) - wanted.b}) {
    EXPECT_LT(std::abs(off), 0.04f) << "at " << x << " " << y << ", not " << hex;
  }
}

void DrawControls(Sheet& sheet) {
  struct {
    const Hue& hue;
    const char *words, *note;
  } const buttons[] = {{Hue::Mango, "PLAY", "mango: the one main action"}, {Hue::Leaf, "BUY", "leaf: pay, confirm"},
                       {Hue::Grape, "x2", "grape: video, special"},        {Hue::Lagoon, "INFO", "lagoon: information"},
                       {Hue::Coral, "QUIT", "coral: close, alert"},        {Hue::Milk, "", "milk: secondary"}};
  for (int i = 0; i < 6; ++i) {
    const float x = 190 + static_cast<float>(i % 3) * 350, y = 120 + static_cast<float>(i / 3) * 230;
    sheet.Button(x, y, {310, 150}, buttons[i].hue, buttons[i].words, 74);
    sheet.Note(buttons[i].note, x, y + 116);
  }
  sheet.Text("Later", 890, 350 - 6, {.font = TITLES, .size = 62}, Hue::Milk.outline);

  sheet.Round(110, 585, 108, Hue::Milk, "glyphs/gear-six", 64, Color::Hex("6A5BC8"));
  sheet.Round(250, 585, 132, Hue::Mango, "icons/trophy", 92, Color::White);
  sheet.moulded.Badge(sheet.Around(302, 533, {46, 46}), {46, 46});
  sheet.Text("1", 302, 533, {.font = TITLES, .size = 28.5f}, Color::White);
  sheet.Round(400, 585, 112, Hue::Coral, "glyphs/x", 60, Color::White);
  sheet.moulded.Purse(sheet.From(500, 549, {290, 72}), {290, 72});
  sheet.Text("12,450", 653, 586, {.font = TITLES, .size = 44}, Color::White);
  sheet.Picture("icons/coin!", 524, 585, 92);
  sheet.Note("round 108 / 132 / 112, badge 46", 250, 701);
  sheet.moulded.Toggle(sheet.Around(900, 537, {152, 84}), {152, 84}, 1);
  sheet.moulded.Toggle(sheet.Around(900, 637, {152, 84}), {152, 84}, 0);

  sheet.moulded.Ribbon(sheet.Around(280, 790, {440, 110}), {440, 110}, Hue::Grape);
  sheet.Text("TITLE", 280, 787,
             {.font = TITLES,
              .size = 64,
              .outline = 5.8f,
              .outlineColor = Hue::Grape.outline,
              .drop = 3.8f,
              .dropColor = Hue::Grape.outline},
             Color::White);
  sheet.moulded.Bar(sheet.From(560, 748, {460, 84}), {460, 84}, 0.653f);
  sheet.Text("1,240 / 2,000", 790, 790,
             {.font = TITLES, .size = 46, .outline = 6, .outlineColor = Color::Hex("6A3A9A")}, Color::White);
}

void DrawPanel(Sheet& sheet) {
  sheet.moulded.Panel(sheet.From(60, 945, {960, 390}), {960, 390});
  const TextStyle left{.align = {0, 0.5f}};
  TextStyle style = left;
  style.font = TITLES;
  style.size = 92;
  const Color top = Color::Hex("4A37A8");
  style.bottomColor = {INK.r / top.r, INK.g / top.g, INK.b / top.b, 1};
  sheet.Text("Score 2,970", 120, 1033, style, top);
  style = left;
  style.font = TITLES;
  style.size = 58;
  sheet.Text("Heading 58", 120, 1131, style, INK);
  style = left;
  style.size = 38;
  sheet.Text("Body 38: pass rings to charge the fever", 120, 1202, style, Color::Hex("5A4C8A"));
  style.size = 30;
  sheet.Text("Note 30: 760 points to fill", 120, 1259, style, MUTED);
}

TextStyle Title(float size, const char* bottom, const char* outline, float width, const char* drop, float depth) {
  return {.font = TITLES,
          .size = size,
          .outline = width,
          .outlineColor = Color::Hex(outline),
          .drop = depth,
          .dropColor = Color::Hex(drop),
          .bottomColor = Color::Hex(bottom),
          .bevel = 4};
}

void DrawTitles(Sheet& sheet) {
  sheet.Text("PERFECT!", 330, 1485, Title(130, "FFC222", "9A2A00", 11, "5A1400", 11), Color::Hex("FFFBD8"));
  sheet.Text("1,486", 840, 1483, Title(140, "EAF0FF", "2A1B5E", 9, "2A1B5E59", 10), Color::White);
  sheet.Text("AMAZING!", 238, 1642, Title(80, "FFE9F4", "E0287D", 9, "7A0F4C", 9), Color::White);
  sheet.Text("FEVER!", 640, 1644, Title(104, "FF8F21", "8E1038", 11, "4A0730", 11), Color::Hex("FFF7C2"));
  sheet.Text("+12", 930, 1646, Title(104, "FFB926", "8A2A00", 9, "2A1B5E59", 8), Color::Hex("FFF6B8"));
  sheet.Text("outline 7 to 9 % of the size, solid drop 5 to 8 % below", 540, 1779,
             {.size = 32, .outline = 3, .outlineColor = INK.WithAlpha(0.6f)}, Color::White);
}

class KitTest : public testing::TestWithParam<bool> {
 protected:
  KitTest() { gl::assumesCard = GetParam(); }
  ~KitTest() override { gl::assumesCard = false; }
};
INSTANTIATE_TEST_SUITE_P(WithAndWithoutGraphicsCard, KitTest, testing::Bool());

TEST_P(KitTest, ControlsPanelsAndTitlesHaveTheExpectedColors) {
  const Screen screen;
  screen.Clear({0.93f, 0.90f, 1});
  ShapeList list;
  Brush& brush = list.Begin(1);
  Sheet sheet(brush);
  DrawControls(sheet);
  DrawPanel(sheet);
  brush.Box({0, -10}, {1080, 550}, {.top = Color::Hex("4A6BFF"), .bottom = Color::Hex("9CC4FF")});
  DrawTitles(sheet);
  screen.Draw(list, {{.element = 1}});
  screen.Draw(list, {{.element = 1}});  // again, because pictures read by an earlier window appear in the next frame
  const gl::Pixels picture = screen.Save("kit");
  const struct {
    int x, y;
    const char* color;
  } spots[] = {{190, 168, "FE9F1A"},  {190, 188, "C85A00"},   // the face of a button and its lip
               {106, 116, "FFFFFF"},                          // a letter
               {504, 585, "F5BE37"},                          // a coin
               {934, 537, "F5F3FD"},                          // the knob of a toggle
               {62, 790, "FFFFFF"},                           // the edge of a title
               {600, 810, "FFB951"},                          // a stripe of a bar
               {540, 1290, "FFF9F0"}, {540, 1329, "B3A4E0"},  // a panel and its lip
               {46, 1470, "FFE798"}};                         // a letter that fades
  for (const auto& [x, y, color] : spots) ExpectColor(picture, x, y, color);
}

// A silhouette must show neither the side of the tile nor its dots.
TEST(PaintTest, ASilhouetteHasTheGivenColorEverywhere) {
  const TilePicture::Ring land = {{50, 50}, {350, 50}, {350, 350}, {50, 350}};
  TilePicture({&land, 1}, 400).AddSilhouette("land");
  const Screen screen;
  screen.Clear(Color::White);
  ShapeList list;
  Sheet(list.Begin(1)).Picture("land", 540, 960, 400, Color::Hex("3366CC"));
  const ShapeList::Placed all{.element = 1};
  list.AskForPictures(&all, 1);
  SpriteAtlas::Shared().DrawWaiting();
  screen.Draw(list, {all});
  const gl::Pixels picture = screen.Save("silhouette");
  for (int at = -140; at <= 140; at += 7) ExpectColor(picture, 540 + at, 960 + at, "3366CC");
  ExpectColor(picture, 540, 960 + 160, "FFFFFF");
}

TEST(PaintTest, FontsHaveTheCharactersOfAllLanguages) {
  const Screen screen;
  screen.Clear(Color::White);
  ShapeList list;
  Sheet sheet(list.Begin(1));
  const char* const lines[] = {
      "Play! Level 12 completed, 1,240 points",  "Spielen! Über 1.240 Punkte für größere Bälle",
      "Gioca! È già finito? Più livelli, però",  "¡Jugar! ¿Otra vez? Mañana habrá más",
      "Jogar! Não há mais vidas, coração",       "プレイ！レベル１２をクリアしました「最高」",
      "开始游戏！第12关完成，获得奖励",          "Jouer ! Ça y est, où êtes-vous, cœur ?",
      "Играть! Уровень пройден, ещё 1 240 очков"};
  float y = 70;
  for (const char* line : lines) {
    TextBlock::PreferChinese(std::string(line).starts_with("开"));
    sheet.Text(line, 540, y, {.font = TITLES, .size = 46}, INK);
    sheet.Text(line, 540, y + 64, {.size = 38}, MUTED);
    sheet.Text(line, 540, y + 124,
               {.font = TITLES,
                .size = 44,
                .outline = 4,
                .outlineColor = Hue::Grape.outline,
                .drop = 3,
                .dropColor = Hue::Grape.outline},
               Color::White);
    y += 205;
  }
  TextBlock::PreferChinese(false);
  screen.Draw(list, {{.element = 1}});
  screen.Save("languages");
  EXPECT_EQ(TextBlock::MissingGlyphs(), "");
}

TEST(PaintTest, TitlesFollowTheirArch) {
  const Screen screen;
  screen.Clear(Color::Hex("6A62C8"));
  ShapeList list;
  Brush& brush = list.Begin(1);
  Sheet sheet(brush);
  brush.Picture({-210, 740}, {1290, 2240}, *Sprite::Named("sprites/rays"),
                {.color = Color::Hex("FFE9A8").WithAlpha(0.34f), .tints = true, .turn = -7, .glows = true});
  sheet.Picture("icons/crown!", 598, 236, 190);
  TextStyle title = Title(202, "FFC31F", "9A2A00", 17, "5A1400", 17);
  title.arch = 2100;
  title.bevel = 5;
  sheet.Text("PERFECT!", 540, 665, title, Color::Hex("FFFBD8"));
  sheet.moulded.Panel(sheet.From(120, 840, {840, 540}), {840, 540});
  sheet.moulded.Ribbon(sheet.Around(540, 844, {400, 104}), {400, 104}, Hue::Coral);
  sheet.Text("SCORE", 540, 953, {.size = 38}, MUTED);
  sheet.Text("+150 <sprite name=\"coin\"> <size=60%>each</size>", 540, 1230,
             Title(124, "FFB926", "8A3A00", 10, "8A3A00", 8), Color::Hex("FFF7C9"));
  sheet.Button(540, 1488, {720, 184}, Hue::Grape, "x2", 116);
  sheet.Button(540, 1716, {470, 150}, Hue::Mango, "NEXT", 80);
  screen.Draw(list, {{.element = 1}});
  const gl::Pixels picture = screen.Save("win");
  ExpectColor(picture, 80, 700, "FFE38A");   // the first letter of the arch, which leans to the left
  ExpectColor(picture, 600, 640, "FFE89B");  // a letter in the middle, higher up
}
}  // namespace
