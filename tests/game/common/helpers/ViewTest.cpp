#include "KitTest.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/helpers/View.h"
#include "game/common/helpers/Window.h"

namespace game {
namespace {
using testing::ElementsAre;

class Menu : public View<Menu> {};

class Popup : public Component, public ViewOwner {
  bool OpensImmediately() const override { return true; }
};

class Views : public KitTest {
 protected:
  Views() {
    Menu::OnShow.Add(&listener_, [this] { heard_.push_back("show"); });
    Menu::OnHide.Add(&listener_, [this] { heard_.push_back("hide"); });
    Menu::OnTransitionFinished.Add(&listener_, [this] { heard_.push_back("finished"); });
  }
  Menu& AddMenu(GameObject& parent) {
    GameObject& object = parent.AddChild("Menu");
    group_ = object.Add<Group>();
    return object.Add<Menu>();
  }
  std::vector<std::string> TakeHeard() { return std::exchange(heard_, {}); }

  class Listener : public Referable {
  } listener_;
  std::vector<std::string> heard_;
  Ref<Group> group_;
};

TEST_F(Views, FadeInAndOut) {
  Menu& menu = AddMenu(AddObject("Canvas"));
  EXPECT_EQ(group_->Alpha(), 0);
  menu.Show();
  EXPECT_THAT(TakeHeard(), ElementsAre("show"));
  Run(0.15);
  EXPECT_NEAR(group_->Alpha(), 0.5, 0.05);
  Run(0.2);
  EXPECT_EQ(group_->Alpha(), 1);
  EXPECT_THAT(TakeHeard(), ElementsAre("finished"));

  menu.Hide();
  menu.Hide();
  Run(0.35);
  EXPECT_THAT(TakeHeard(), ElementsAre("hide", "hide", "finished"));
  EXPECT_EQ(group_->Alpha(), 0);
  EXPECT_FALSE(menu.Object().IsActive());
}

TEST_F(Views, FadeOutWhenASubscriberHidesThemAfterFadingIn) {
  Menu& menu = AddMenu(AddObject("Canvas"));
  Menu::OnTransitionFinished.Add(&listener_, [&] { menu.Hide(); });
  menu.Show();
  Run(0.32);
  EXPECT_TRUE(menu.Object().IsActive());
  Run(0.32);
  EXPECT_FALSE(menu.Object().IsActive());
  EXPECT_THAT(TakeHeard(), ElementsAre("show", "finished", "hide", "finished", "hide"));
}

TEST_F(Views, ResetHidesThemWithoutEvents) {
  Menu& menu = AddMenu(AddObject("Canvas"));
  menu.group = AddObject("Other").Add<Group>();
  menu.Show();
  TakeHeard();
  menu.ResetPresentation();
  Run(0.4);
  EXPECT_FALSE(menu.isVisible());
  EXPECT_TRUE(menu.Object().IsActive());
  EXPECT_THAT(TakeHeard(), ElementsAre());
  menu.Show();
  Run(0.4);
  EXPECT_EQ(group_->Alpha(), 1) << "the view must use the group of its own object";
}

TEST_F(Views, OpenWithoutAFadeWhenTheirOwnerOpensImmediately) {
  GameObject& popup = AddObject("Popup");
  popup.Add<Popup>();
  Menu& menu = AddMenu(popup);
  menu.Show();
  EXPECT_EQ(group_->Alpha(), 1);
  menu.Hide();
  EXPECT_FALSE(menu.Object().IsActive());
  EXPECT_THAT(TakeHeard(), ElementsAre("finished", "show", "finished", "hide"));
}

TEST_F(Views, AWindowStaysActiveWhenItIsHidden) {
  GameObject& object = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Window", Layout::Fill()).Object();
  object.Add<Group>();
  game::Window& window = object.Add<game::Window>();
  int hidden = 0;
  const Subscription subscription = game::Window::OnHide.Add([&] { ++hidden; });
  window.Hide();
  window.Show();
  Run(0.4);
  EXPECT_TRUE(object.Get<Group>()->IsInteractable());
  window.Hide();
  Run(0.4);
  EXPECT_EQ(object.Get<Group>()->Alpha(), 0);
  EXPECT_TRUE(object.IsActive());
  EXPECT_EQ(hidden, 2) << "Hide must call back, even if the window is already hidden";
  game::Window::OnHide.Remove(subscription);
}

}  // namespace
}  // namespace game
