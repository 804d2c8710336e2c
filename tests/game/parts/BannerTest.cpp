#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/widgets/NotificationBanner.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

using Banner = KitTest;

TEST_F(Banner, SlidesFromItsOriginalPlaceEachTime) {
  Rect& area = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Banner", Layout::Center({100, 10}, {0, -50}));
  NotificationBanner& banner = area.Object().Add<NotificationBanner>();
  banner.notificationText = area.AddChild<Label>("Text", Layout::Fill());
  banner.notificationImage = area.AddChild<Picture>("Picture", Layout::Fill());
  banner.notificationData = {"Something new", {.offset = 80, .duration = 0.2f, .dissapearDelay = 1}};
  area.Place().SetLocalPosition({0, -15, 0});  // a scene may scale it, too
  const float hidden = area.Center().y;
  area.Object().SetActive(false);
  banner.HideNotificationBanner(true);  // as another screen does when it opens
  area.Object().SetActive(true);
  banner.ShowNotificationBanner("", "Hello", false);
  Run(0.1);
  banner.ShowNotificationBanner("", "", false);  // again, while the banner moves
  EXPECT_EQ(banner.notificationText->Text(), "Something new");
  Run(0.5);
  EXPECT_EQ(area.Center().y, hidden + 80);
  Run(1);
  EXPECT_EQ(area.Center().y, hidden);

  banner.ShowNotificationBanner("", "", false);
  Run(0.1);
  banner.Object().SetActive(false);  // another screen covers it
  Run(2);
  banner.Object().SetActive(true);
  EXPECT_EQ(area.Center().y, hidden) << "the banner must be hidden when the screen is visible again";
}

}  // namespace
}  // namespace game
