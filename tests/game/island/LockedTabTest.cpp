#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/island/LockObject.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, ALockedTabTellsAtWhichLevelItOpens) {
  const ConfigOverride master(VortelMasterConfig{.IsMasterEnabled = true, .masterUnlockLevel = 15});
  GameObject& tab = AddObject("Canvas").Add<Canvas>().Area().AddPanel("Tab", {}).Object();
  tab.Add<NavBarLegacyGenericButton>();
  tab.SetActive(false);
  LockObject& lock = tab.Add<LockObject>();
  lock.lockObject = tab.AddChild("Lock");
  lock.lockToolTip = tab.AddChild("Tip").Add<Group>();
  lock.lockToolTipText = lock.lockToolTip->Object().Add<Label>();
  lock.lockToolTip->Object().SetActive(false);
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 14);
  tab.SetActive(true);
  EXPECT_TRUE(lock.lockObject->IsActive());
  lock.OnLock();
  Run(0.4);
  EXPECT_TRUE(lock.lockToolTip->Object().IsActive() && lock.lockToolTip->Alpha() == 1);
  EXPECT_NE(lock.lockToolTipText->Text().find("16"), std::string::npos) << lock.lockToolTipText->Text();
  Run(1.2);
  EXPECT_EQ(lock.lockToolTip->Alpha(), 0);

  lock.OnLock();
  lock.SetEnabled(false);
  Run(1.6);
  EXPECT_EQ(lock.lockToolTip->Alpha(), 0) << "the tool tip must also disappear when the lock is disabled";

  lock.OnLock();
  Preferences::Set(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 15);
  lock.OnLock();
  EXPECT_FALSE(lock.lockObject->IsActive());
  EXPECT_EQ(lock.lockToolTip->Alpha(), 0);
}

}  // namespace
}  // namespace game
