#include "engine/physics/Body.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/PoolManager.h"
#include "game/run/ball/mc.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/hud/GameplayHudController.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST(ComboTier, FollowsTheStrength) {
  using enum ComboFeedbackTier;
  const ComboFeedbackTier tiers[] = {None,      None,      None,    Good,    Strong,   Strong,
                                     Excellent, Excellent, Perfect, Perfect, Legendary};
  for (int strength = 0; strength < 11; ++strength) {
    EXPECT_EQ(GameplayHudController::GetComboTier(strength), tiers[strength]) << strength;
  }
}

class Feedback : public KitTest {
 protected:
  Feedback() {
    static const bool known = [] {
      Templates().Add("Test feedback", [](GameObject& object) {
        FeedbackUI& feedback = object.Add<FeedbackUI>();
        object.Add<Group>();
        Group& panel = object.Get<Group>()->Area().AddChild<Group>("Panel", Layout::Fill());
        feedback.newPanel = panel;
        feedback.newText = panel.Area().AddChild<Label>("Text", Layout::Fill());
      });
      return true;
    }();
    EXPECT_TRUE(known);
    root_ = AddObject("Canvas").Add<Canvas>().Area();
    pool_ = AddObject("Pools").Add<PoolManager>();
    pool_->CreatePool("Test", Template::Named("Test feedback"), 1, false);
    object_ = pool_->GetInstance("Test");
    text_ = object_->Get<FeedbackUI>();
  }
  void Show(const ComboFeedbackData::TierStyle* style) {
    text_->Show({}, "WOW!", *root_, ComboFeedbackTier::Good, style, [this] { ++ended_; });
  }

  Ref<Rect> root_;
  Ref<PoolManager> pool_;
  Ref<GameObject> object_;
  Ref<FeedbackUI> text_;
  int ended_ = 0;
};

TEST_F(Feedback, CallsBackOnceUnlessItReturnsToItsPool) {
  Show(nullptr);
  Run(1.5);
  EXPECT_EQ(ended_, 1);
  Show(nullptr);
  pool_->FreeInstance("Test", *object_);
  Run(1.5);
  EXPECT_EQ(ended_, 1);
}

TEST_F(Feedback, AHiddenTextDoesNotReappearUnfinished) {
  Show(nullptr);
  Run(0.1);
  root_->Object().SetActive(false);
  root_->Object().SetActive(true);
  EXPECT_FALSE(text_->newPanel->IsAwake());
  Show(nullptr);
  EXPECT_TRUE(text_->newPanel->IsAwake());
}

TEST_F(Feedback, AppearsAtTheSameOffsetEachTime) {
  Rect& panel = text_->newPanel->Area();
  panel.SetLayout(Layout::Center({10, 10}, {70, 20}));
  for (int time = 0; time < 2; ++time) {
    Show(nullptr);
    EXPECT_EQ(panel.Center(), object_->Get<Rect>()->Center() + Vec2(70, 20));
    Run(0.8);
    EXPECT_GT(panel.Center().y, object_->Get<Rect>()->Center().y + 20) << "the text must rise at the end";
  }
}

TEST_F(Feedback, MayBeMovedByAnAnimatorAlone) {
  AnimatorStates states;
  const auto grow = [this](Animator& text) {
    return Sequence().Then(text.Place().ScaleTo(2, 0.3f)).Call([this] { text_->OnAnimationFinished(); });
  };
  states.Add("Base Layer.plusUpNew", grow);
  text_->animator = object_->Add<Animator>();
  text_->animator->SetStates(states);
  text_->newPanel = nullptr;
  Show(nullptr);
  Run(0.2);
  EXPECT_EQ(ended_, 0);
  Run(0.2);
  EXPECT_EQ(ended_, 1);
}

TEST_F(Feedback, HasItsOriginalSizeEachTime) {
  root_->Place().SetScale(0.5f);
  for (int time = 0; time < 2; ++time) {
    Show(nullptr);
    EXPECT_EQ(object_->Place().Scale(), Vec3(1, 1, 1)) << time;
    pool_->FreeInstance("Test", *object_);
    pool_->GetInstance("Test");
  }
}

TEST_F(Feedback, RestoresItsOwnStyleWithoutATierStyle) {
  const TextStyle authored = text_->newText->Style();
  text_->newText->SetColor(Color::Black);
  const ComboFeedbackData::TierStyle red{Color::Hex("FF0000"), Color::Black}, blue{Color::Hex("0000FF"), Color::Black};
  Show(&red);
  Show(&blue);
  EXPECT_EQ(text_->newText->Style().outlineColor, blue.outlineColor);
  EXPECT_EQ(text_->newText->Color(), Color::White);
  EXPECT_GT(text_->newText->Style().outline, 0) << "the style of a tier must add an outline to letters without one";
  Show(nullptr);
  EXPECT_EQ(text_->newText->Style(), authored);
  EXPECT_EQ(text_->newText->Color(), Color::Black);
}

class HudFeedback : public Feedback {
 protected:
  HudFeedback() {
    for (const char* id : {"Plus", "PlusAwesome"}) {
      pool_->CreatePool(id, Template::Named("Test feedback"), 1, false);
    }
    pool_->FreeInstance("Test", *object_);
    GameObject& ball = AddObject("Ball");
    ball.Add<Body>().SetUsesGravity(false);
    ball_ = ball.Add<mc>();
    hud_ = AddObject("HUD").Add<GameplayHudController>();
    hud_->feedbackRoot = root_;
    Run(0.01);
  }
  static std::string Shown() {
    std::string texts;
    for (const Ref<FeedbackUI>& feedback : All<FeedbackUI>()) texts += feedback->newText->Text();
    return texts;
  }

  Ref<mc> ball_;
  Ref<GameplayHudController> hud_;
};

TEST_F(HudFeedback, ATextHiddenByTheShopDoesNotReappear) {
  hud_->hideDuringSkinShop = {root_->Object()};
  ball_->ScoreAwarded.Raise(7);
  EXPECT_EQ(Shown(), "+7");
  hud_->SetSkinShopOpen(true);
  hud_->SetSkinShopOpen(false);
  EXPECT_EQ(Shown(), "");
}

TEST_F(HudFeedback, PraiseAppearsAgainAfterTheLastOneWasHidden) {
  const ComboFeedbackData praise{{{ComboFeedbackTier::Strong, {"Strong"}, {}}}};
  hud_->comboFeedbackData = &praise;
  for (const bool tiers : {false, true}) {
    const ConfigOverride rarities(ComboTextRaritiesConfig{.Enabled = tiers});
    ball_->ComboAwarded.Raise(5, false);
    root_->Object().SetActive(false);
    root_->Object().SetActive(true);
    ball_->ComboAwarded.Raise(5, false);
    const auto texts = All<FeedbackUI>();
    EXPECT_TRUE(std::ranges::any_of(texts, [](const auto& text) { return text->newPanel->IsAwake(); })) << tiers;
    Run(1.5);
  }
}

TEST_F(HudFeedback, PraiseTextsCanChangeDuringALevel) {
  const ConfigOverride tiers(ComboTextRaritiesConfig{.Enabled = true});
  const ComboFeedbackData many{{{ComboFeedbackTier::Good, {"one", "two", "three"}, {}}}};
  const ComboFeedbackData single{{{ComboFeedbackTier::Good, {"only"}, {}}}};
  hud_->comboFeedbackData = &many;
  ball_->ComboAwarded.Raise(3, false);
  hud_->comboFeedbackData = &single;
  for (int i = 0; i < 3; ++i) {
    Run(1.5);
    ball_->ComboAwarded.Raise(3, false);
    EXPECT_EQ(Shown(), "only");
  }
}

}  // namespace
}  // namespace game
