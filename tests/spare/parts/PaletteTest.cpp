// Widgets update with their shared palette.
#include "engine/ui/Canvas.h"
#include "spare/parts/GSUIImage.h"
#include "spare/parts/GSUIText.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, WidgetsFollowTheirPalette) {
  GSUIPaletteObject palette;
  palette.colors = {{"ink", Color::Hex("2A1B5E")}, {"gold", Color::Hex("FFC21F")}};
  palette.fonts = {{"title", "Fredoka_700Bold", 60, 30, 72}, {"plain", "Fredoka_700Bold", 40}};
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  GSUIText& text = screen.AddChild<GSUIText>("Text", Layout::Center({400, 80}));
  text.selectedColorPaletteIndex = 1;
  text.SetPalette(palette);
  EXPECT_EQ(text.Color(), Color::White) << "the text must keep its own colour until the palette changes";
  palette.OnChanged.Raise();
  EXPECT_EQ(text.Color(), palette.colors[1].color);
  EXPECT_EQ(text.Style().size, 60);
  TextStyle fitting = text.Style();
  fitting.smallestSize = 10;
  text.SetStyle(fitting);
  text.OnFontChanged();
  EXPECT_EQ(text.Style().size, 72);
  EXPECT_EQ(text.Style().smallestSize, 30);
  text.selectedFontPaletteIndex = 1;  // without limits of its own; the text still shrinks to fit
  text.OnFontChanged();
  EXPECT_EQ(text.Style().size, 40);
  EXPECT_EQ(text.Style().smallestSize, 30);
  text.selectedFontPaletteIndex = 7;  // does not exist: no change
  text.OnFontChanged();
  EXPECT_EQ(text.Style().font, "Fredoka_700Bold");
  palette.fonts.push_back({"small", "", 24});
  palette.fonts.push_back({"own size", "Nunito_900Black"});
  for (text.selectedFontPaletteIndex = 2; text.selectedFontPaletteIndex < 4; ++text.selectedFontPaletteIndex) {
    text.OnFontChanged();
    EXPECT_EQ(text.Style().size, 24);
  }
  EXPECT_EQ(text.Style().font, "Nunito_900Black");

  GSUIImage& image = screen.AddChild<GSUIImage>("Image", Layout::Center({80, 80}));
  GSUIImage& other = screen.AddChild<GSUIImage>("Other", Layout::Center({80, 80}));
  other.IsUseColorPalette = false;
  image.SetPalette(palette);
  other.SetPalette(palette);
  palette.colors[0].color = Color::Hex("F8436F");
  palette.fonts[0].size = 48;
  text.Destroy();
  palette.OnChanged.Raise();
  EXPECT_EQ(image.Color(), palette.colors[0].color);
  EXPECT_EQ(other.Color(), Color::White);
}

TEST_F(KitTest, ATextStoresItsKeyOnlyIfConfigured) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  GSUIText& text = screen.AddChild<GSUIText>("Text", Layout::Center({400, 80}));
  text.SetTextWithKey("PLAY");
  text.SetData("SHOP");
  EXPECT_EQ(text.key, "PLAY");
  text.useKey = true;
  text.SetData("BASE");
  EXPECT_EQ(text.key, "BASE");
  EXPECT_EQ(text.Text(), "BASE");
}

}  // namespace
}  // namespace game
