#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/world/country/CountryShapesController.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, TheCountryShapeIsDrawnOnEachFloorInItsColour) {
  Rect& area = AddObject("Canvas").Add<Canvas>().Area();
  Picture &floor = area.AddChild<Picture>("Floor", Layout::Center({9, 9})),
          &shadow = area.AddChild<Picture>("Shadow", Layout::Center({9, 9}));
  GameObject &comes = area.AddPanel("Comes", Layout::Fill()).Object(), &goes = area.AddPanel("Goes", {}).Object();
  comes.SetActive(false);
  CountryShapesController& shapes = AddObject("Shapes").Add<CountryShapesController>();
  shapes.countryFloor = {nullptr, floor, shadow};  // destroyed with its screen
  shapes.countryFloorColor = {nullptr, floor};
  shapes.countryFloorShadow = {nullptr, shadow};
  shapes.cubeCountryColors = {{1, 0.5f, 0, 0.4f}};
  shapes.elementsToEnable = {comes};
  shapes.elementsToDisable = {goes};
  shapes.elementsToReposition = {{}, {.target = shapes.Place(), .offset = {1, 2, 3}}};
  int rebuilt = 0;
  shapes.Rebuild.Add([&] { ++rebuilt; });
  EXPECT_EQ(shapes.CountryShapeTexture(), "");
  for (int time = 0; time < 2; ++time) shapes.RebuildCountryShape();
  EXPECT_EQ(rebuilt, 2);
  EXPECT_EQ(floor.SpriteSize().x, static_cast<float>(shapes.CountryTextureModelTop()->Width()));
  EXPECT_EQ(floor.Color(), (Color{1, 0.5f, 0, 0.4f}));
  EXPECT_EQ(shadow.Color(), (Color{0.7f, 0.35f, 0, 1}));
  EXPECT_TRUE(comes.IsActive());
  EXPECT_FALSE(goes.IsActive());
  EXPECT_EQ(shapes.Place().LocalPosition(), (Vec3{1, 2, 3}));
}

}  // namespace
}  // namespace game
