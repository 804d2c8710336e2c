/*
 * Checks how a navigation bar shows the selected page. The bars are built inactive and activated
 * once their handler has its pages and buttons. A click then passes through the handler, and after
 * the animation the test compares the size, position and state of the buttons.
 */
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "spare/home/NavigationButtonsHandler.h"
#include "spare/home/PagedRect.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// A page source without any visible pages, enough for the handler to read and change the current
// page.
class Pages : public PagedRect {
 public:
  int CurrentPage() const override { return page; }
  void SetCurrentPage(int number) override {
    // The new number is stored before the event is raised, so a subscriber that asks for
    // CurrentPage already gets it. The event is raised even if the number stays the same.
    const int previous = std::exchange(page, number);
    PageChanged.Raise(page, previous);
  }
  int page = 1;
};

TEST_F(KitTest, TheButtonOfTheCurrentPageGrowsAndRises) {
  GameObject& bar = AddObject("Bar");
  Rect& area = bar.Add<Canvas>().Area();
  bar.SetActive(false);
  NavigationButtonsHandler& handler = bar.Add<NavigationButtonsHandler>();
  handler.PageRect = bar.Add<Pages>();
  handler.SelectedLight = area.AddPanel("Light", Layout::Bottom({80, 10}, 0));
  for (int i = 0; i < 5; ++i) {
    const Vec2 position = {static_cast<float>(i) * 120, 0};
    // Anchored over the full height with a height of 0, so the button is as tall as the bar. A
    // selection must keep that height.
    Rect& place = area.AddPanel("Button", {.from = {0, 0}, .to = {0, 1}, .position = position, .size = {100, 0}});
    NavigationButton& button = place.Object().Add<NavigationButton>();
    button.Layout = place;
    button.Text = place.AddChild<Label>("Text", Layout::Fill());
    button.MovingDock = place.AddPanel("Dock", Layout::Fill()).Place();
    button.EnableDock = place.AddPanel("Ground", Layout::Fill()).Object();
    button.Button = place.Object().Add<Button>();
    handler.Buttons.push_back(button);
  }
  bar.SetActive(true);
  Run(0.1);
  handler.Buttons[2]->Button->Clicked.Raise();
  Run(0.1);
  // Checked in the middle of the animation, where a wrong height would show.
  EXPECT_EQ(handler.Buttons[2]->Layout->Size().y, area.Size().y) << "only the width may change";
  Run(3);
  for (std::size_t i = 0; i < 5; ++i) {
    const NavigationButton& button = *handler.Buttons[i];
    const bool selected = i == 2;
    // Compared exactly, so the animations must end on their final values and not just near them.
    EXPECT_EQ(button.Layout->Size().x, selected ? 175 : 100) << i;
    EXPECT_EQ(button.MovingDock->LocalPosition().y, selected ? 75 : 0) << i;
    EXPECT_EQ(button.Text->Place().Scale().x, selected ? 1 : 0) << i;
    EXPECT_EQ(button.EnableDock->IsActive(), selected) << i;
    EXPECT_EQ(button.Button->IsInteractable(), !selected) << i;
  }
  EXPECT_NEAR(handler.SelectedLight->Center().x, handler.Buttons[2]->Layout->Center().x, 1);

  // No time passes before the checks, so with false as the second argument the button must take
  // its final state at once.
  handler.Buttons[2]->OnSelectionChanged(false, false);
  EXPECT_EQ(handler.Buttons[2]->Layout->Size().x, 100);
  EXPECT_EQ(handler.Buttons[2]->MovingDock->LocalPosition().y, 0);
  EXPECT_EQ(handler.Buttons[2]->Text->Place().Scale().x, 0);
}

TEST_F(KitTest, ABarWithPlainButtonsWorksWithoutALight) {
  const LogCapture log;
  Rect& area = AddObject("Bar").Add<Canvas>().Area();
  area.Object().SetActive(false);
  NavigationButtonsHandler& handler = area.Object().Add<NavigationButtonsHandler>();
  handler.PageRect = area.Object().Add<Pages>();
  for (int i = 0; i < 2; ++i) {
    Button& button = area.AddChild<Button>("Button", Layout::Center({100, 100}));
    // These entries have no text, docks or ground, and the handler has no light. Selection must
    // still change the width from 100 to 175 without logging anything.
    NavigationButton& entry = button.Object().Add<NavigationButton>();
    entry.Layout = button.Area();
    entry.Button = button;
    handler.Buttons.push_back(entry);
  }
  area.Object().SetActive(true);
  handler.Buttons[1]->OnClick();
  Run(2);
  EXPECT_EQ(handler.Buttons[0]->Layout->Size().x, 100);
  EXPECT_EQ(handler.Buttons[1]->Layout->Size().x, 175);
  EXPECT_EQ(log.text, "");
}

}  // namespace
}  // namespace game
