// Objects that change their state by name.
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, AStateIsReachedAfterItsActivatorIsDestroyed) {
  Rect& screen = AddObject("Canvas").Add<Canvas>().Area();
  Picture& face = screen.AddChild<Picture>("Face", Layout::Center({100, 100}));
  Button& button = screen.AddChild<Button>("Button", Layout::Center({100, 100}));
  auto& looks = AddObject("Looks").Add<ObjectActivator>();
  looks.states = {
      {.name = "done", .target = face.Object(), .duration = 1, .color = Color::Black, .scale = 2.0f},
      {.name = "done", .target = button.Object(), .duration = 1, .position = Vec2{50, 0}, .isEnabled = false},
      {.name = "Done", .target = button.Object(), .isVisible = false}};
  looks.SetState("done");
  EXPECT_FALSE(button.IsInteractable());
  Run(0.5);
  EXPECT_FLOAT_EQ(face.Color().r, 0.5f);
  looks.Object().Destroy();
  Run(0.6);
  EXPECT_EQ(face.Color(), Color::Black);
  EXPECT_EQ(face.Place().Scale().x, 2);
  EXPECT_EQ(button.Area().Position().x, 50);
  EXPECT_TRUE(button.Object().IsActive());
}

}  // namespace
}  // namespace game
