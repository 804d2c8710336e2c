// The texts of the HUD during a run.
#include <set>

#include "Level.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/finish/ScoreStreakView.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/hud/FeedbackUIManager.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/GameplayProgressBar.h"
#include "game/run/hud/GameplayScoreWidget.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/save/CurrencyManager.h"
#include "scenes/run/hud/Purse.h"

namespace game {
namespace {

class Hud : public LevelTest {
 protected:
  Hud() {
    Run(0.1);
    Ball().StopBall();
  }
  static std::string Shown() {  // the shown text; empty if there is none
    std::string text;
    for (const Ref<FeedbackUI>& feedback : All<FeedbackUI>()) text += feedback->newText->Text();
    return text;
  }
};

TEST_F(Hud, PraiseIsReplacedOnlyByStrongerPraise) {
  const ConfigOverride tiers(ComboTextRaritiesConfig{.Enabled = true});
  Ball().ComboAwarded.Raise(2, false);
  EXPECT_EQ(Shown(), "");
  Ball().ComboAwarded.Raise(3, false);
  const std::string good = Shown();
  EXPECT_NE(good, "");
  Ball().ComboAwarded.Raise(3, false);
  EXPECT_EQ(Shown(), good);
  Ball().ComboAwarded.Raise(10, false);
  const std::string legendary = Shown();
  EXPECT_NE(legendary, good);
  Ball().ComboAwarded.Raise(5, false);
  EXPECT_EQ(Shown(), legendary);

  std::set<std::string> strong;
  for (int i = 0; i < 4; ++i) {
    Run(1.5);
    EXPECT_EQ(Shown(), "");
    Ball().ComboAwarded.Raise(5, false);
    strong.insert(Shown());
  }
  EXPECT_EQ(strong.size(), 4u) << "each word of praise must appear once before a word repeats";
}

TEST_F(Hud, NoPraiseForAHitThatCostsALife) {
  for (const bool hasTiers : {false, true}) {
    const ConfigOverride tiers(ComboTextRaritiesConfig{.Enabled = hasTiers});
    LifeSystemManager::OnLifeUsed.Raise(2);
    Ball().ComboAwarded.Raise(5, false);
    EXPECT_EQ(Shown(), "");
    Run(0.1);
    Ball().ComboAwarded.Raise(5, false);
    EXPECT_NE(Shown(), "");
    Run(1.5);
  }
}

TEST_F(Hud, PlainPraiseWaitsForThePreviousOneUnlessForced) {
  const ConfigOverride plain(ComboTextRaritiesConfig{.Enabled = false});
  Ball().ComboAwarded.Raise(4, false);
  EXPECT_EQ(Shown(), "");
  Ball().ComboAwarded.Raise(4, true);
  EXPECT_NE(Shown(), "");
  std::set<std::string> texts;
  for (int i = 0; i < 10; ++i) {
    Ball().ComboAwarded.Raise(5, false);
    texts.insert(Shown());
  }
  EXPECT_EQ(texts.size(), 1u);
  for (int i = 0; i < 10; ++i) {
    Ball().ComboAwarded.Raise(5, true);
    texts.insert(Shown());
  }
  EXPECT_GT(texts.size(), 1u);
}

TEST_F(Hud, PraiseWaitsOnlyForAVisibleLevelText) {
  const ConfigOverride tiers(ComboTextRaritiesConfig{.Enabled = true});
  First<FeedbackUIManager>()->SpawnLevelUpFeedbackUI("Level up!");
  Ball().ComboAwarded.Raise(5, false);
  EXPECT_EQ(Shown(), "Level up!");
  GameObject& screen = UI::Instance()->safeArea->Object();
  screen.SetActive(false);
  screen.SetActive(true);
  Ball().ComboAwarded.Raise(5, false);
  EXPECT_NE(Shown(), "Level up!");
}

TEST_F(Hud, TheScoreFollowsItsSettingInTheNextFrame) {
  const Ref<Label> score = First<GameplayScoreWidget>()->currentScoreLabel;
  PlayerScoreSystem::SetTotal(12345678);
  const ConfigOverride whole(VTL_NumberAbbreviationConfig{.abbreviateScore = false});
  Run(frame);
  EXPECT_EQ(score->Text(), "12345678");
  const ConfigOverride abbreviated(VTL_NumberAbbreviationConfig{.abbreviateScore = true});
  Run(frame);
  EXPECT_LT(score->Text().size(), 8u);
}

TEST_F(Hud, TheBestScoreIsShownInOnlyOnePlace) {
  PlayerPrefsLong::Set(PlayerPrefsKeys::VORTEL_BEST_SCORE, 250);
  for (const bool inPlaceOfScore : {false, true}) {
    const ConfigOverride shown(VTL_SimplerUIConfig_Extensions{.ShowHighScore = inPlaceOfScore});
    const Ref<UI> ui = UI::Instance();
    ui->Hud()->ResetForNewLevel();
    EXPECT_EQ(ui->bestText->Text().empty(), inPlaceOfScore);
    EXPECT_EQ(ui->Hud()->scoreWidget->topScoreLabel->Object().IsActive(), inPlaceOfScore);
    ui->Hud()->HideTopScore();
    EXPECT_EQ(ui->bestText->Text(), "");
    EXPECT_FALSE(ui->Hud()->scoreWidget->topScoreLabel->Object().IsActive());
  }
}

TEST_F(Hud, TheProgressBarIsHiddenAtAFinishWithoutMultiplier) {
  const auto showsBar = [] { return Ref<GameObject>(UI::Instance()->Hud()->progressBar->Object())->IsActive(); };
  {
    const ConfigOverride multiplier(VTL_ScoreStreak{.multiplierScore = true});
    Ball().BonusEndStarted.Raise();
    EXPECT_TRUE(showsBar());
  }
  const ConfigOverride none(VTL_ScoreStreak{.multiplierScore = false});
  Ball().BonusEndStarted.Raise();
  EXPECT_FALSE(showsBar());
  UI::Instance()->Hud()->ResetForNewLevel();
  EXPECT_TRUE(showsBar());
}

struct WithStreaks {  // set before the scene is built
  const ConfigOverride<VTL_ScoreStreak> streak{{.levelScore = true}};
};
class StreakHud : WithStreaks, public Hud {};

TEST_F(StreakHud, NoStreakIsShownWhileTheScoreIsHidden) {
  const auto isSeen = [] {
    ScoreStreak::Clear();
    ScoreStreak::Add(5);
    const auto views = All<ScoreStreakView>();
    return !views.empty() && views.front()->streakRoot->Object().IsActive();
  };
  EXPECT_TRUE(isSeen());
  UI::Instance()->Hud()->HideScore();
  EXPECT_FALSE(isSeen());
  ScoreStreak::Bank();
  EXPECT_EQ(ScoreStreak::Unshown, 0) << "no points may wait, since nothing would show them";
  UI::Instance()->Hud()->ResetForNewLevel();
  EXPECT_TRUE(isSeen());
}

TEST_F(Hud, ACoinCounterShowsAllDigitsIfNotAbbreviated) {
  const ConfigOverride whole(VTL_NumberAbbreviationConfig{.abbreviateCoins = false});
  CurrencyManager::SetCurrency(12345678);
  GameObject& screen = Scenes::Active().AddObject("Screen");
  screen.SetActive(false);
  scenes::AddCoinPurse(screen.Add<Canvas>().Area(), Layout::Fill());
  screen.SetActive(true);
  EXPECT_EQ(screen.FindBelow<Label>()->Text(), "12345678");
}

}  // namespace
}  // namespace game
