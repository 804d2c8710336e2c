// Where the law asks for consent, nothing is allowed before the player has answered.
#include <filesystem>

#include "engine/platform/Files.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "game/home/settings/ConsentScreen.h"
#include "game/home/settings/PlayerConsent.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

class ConsentTest : public KitTest {
 protected:
  ConsentTest() {
    GameObject& object = AddObject("Consent");
    Rect& area = object.Add<Canvas>().Area();
    screen_ = area.AddPanel("Screen", Layout::Fill()).Object();
    object.SetActive(false);
    ConsentScreen& question = object.Add<ConsentScreen>();
    question.screen = screen_;
    ads_ = question.ads = area.AddChild<Toggle>("Ads", {});
    question.analytics = area.AddChild<Toggle>("Analytics", {});
    all_ = question.allowAll = area.AddChild<Button>("All", {});
    next_ = question.next = area.AddChild<Button>("Next", {});
    question.policy = area.AddChild<Button>("Policy", {});
    object.SetActive(true);
  }
  ~ConsentTest() override { PlayerConsent::Debug::country = ""; }

  // Returns true if the question appears.
  bool Ask() {
    screen_->SetActive(false);
    answers_ = "";
    PlayerConsent().Ask([this](const sdk::Consent& consent) {
      answers_ += consent.ads ? "ads " : "no ads ";
      answers_ += consent.analytics ? "usage" : "no usage";
    });
    Run(0.02);
    return screen_->IsActive();
  }

  Ref<GameObject> screen_;
  Ref<Toggle> ads_;
  Ref<Button> all_, next_;
  std::string answers_;
};

TEST_F(ConsentTest, IsAskedForWhereTheLawWantsItOrTheCountryIsUnknown) {
  const std::pair<const char*, bool> cases[] = {{"DE", true}, {"gb", true},  {"CH", true},  {"NO", true}, {"RE", true},
                                                {"ZZ", true}, {"419", true}, {"US", false}, {"JP", false}};
  for (const auto& [country, isAsked] : cases) {
    PlayerConsent::Debug::country = country;
    EXPECT_EQ(Ask(), isAsked) << country;
    EXPECT_EQ(answers_, isAsked ? "" : "ads usage") << country;
    EXPECT_EQ(PlayerConsent().Current().ads || PlayerConsent().Current().analytics, !isAsked) << country;
  }
}

TEST_F(ConsentTest, IsAskedForOnceAndKept) {
  PlayerConsent::Debug::country = "FR";
  ASSERT_TRUE(Ask());
  ads_->SetOn(true);
  next_->Clicked.Raise();
  all_->Clicked.Raise();  // a second finger on the other button
  EXPECT_EQ(answers_, "ads no usage");
  EXPECT_FALSE(Ask());
  EXPECT_EQ(answers_, "ads no usage");

  PlayerConsent::AllowAnalytics(true);
  PlayerConsent::Debug::country = "US";
  EXPECT_FALSE(Ask());
  EXPECT_EQ(answers_, "ads usage");
}

TEST_F(ConsentTest, SwitchingUsageDataOffDeletesTheEventsThatWait) {
  PlayerConsent::Debug::country = "US";
  sdk::Vendors vendors = sdk::Vendors::Simulated();
  vendors.consent = std::make_unique<PlayerConsent>();
  sdk::MorvikTevlaBehaviour::Start(std::move(vendors));
  Run(0.05);
  const auto hasEvents = [] { return !std::filesystem::is_empty(Files::PlayerFolder() + "/MorvikAnalyticsSDK"); };
  EXPECT_TRUE(hasEvents());
  PlayerConsent::AllowAnalytics(false);
  sdk::MorvikTevla::TrackCustomEventWithContext("Private");
  EXPECT_FALSE(hasEvents());
  PlayerConsent::AllowAnalytics(true);
  sdk::MorvikTevla::TrackCustomEventWithContext("Shared");
  EXPECT_TRUE(hasEvents());
  sdk::MorvikTevlaBehaviour::Stop();
}

}  // namespace
}  // namespace game
