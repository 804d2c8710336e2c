// Features of a run that the configuration adds or removes.
#include <algorithm>

#include "Level.h"
#include "engine/audio/Sound.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/hud/CoinView.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/run/hud/UI.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/colorSchemen.h"
#include "game/save/CurrencyManager.h"

namespace game {
namespace {

struct Tuning {  // set before the scene is built
  const ConfigOverride<EndlessModeConfig> endless{{.IsEnabled = true, .WorldChange = true}};
  const ConfigOverride<TrunkStyle> trunk{{.Scale = 0.5f}};
  const ConfigOverride<BonusEndConfig> multipliers{{.IsEnabled = false}};
};
// Tuning stands before LevelTest because C++ constructs bases in the order listed and destroys
// them in reverse. The overrides therefore hold before LevelTest's constructor begins and last
// until its destructor is done. With the bases swapped, that constructor would run under the
// default configuration.
class TunedTest : Tuning, public LevelTest {};

TEST_F(TunedTest, TheEndlessTowerHasItsOwnSky) {
  const std::vector<GameObject*>& all = Scenes::Active().TopObjects();
  const auto sky = std::ranges::find(all, "Endless sky", [](const GameObject* object) { return object->Name(); });
  ASSERT_NE(sky, all.end());
  // The assertion above must stay in front of this line, since dereferencing end() is undefined.
  // The Ref keeps hold of the object itself, so nothing below depends on the iterator once frames
  // run.
  const Ref<GameObject> endless = **sky;
  Run(0.1);
  EXPECT_FALSE(endless->IsActive());
  // The slider call flips the choice: the first one selects the endless mode and shows its sky,
  // the second one returns to the normal mode and hides it.
  for (const bool isChosen : {true, false}) {
    PreStartScreen::Instance()->DoSliderAnim();
    Run(1);
    EXPECT_EQ(endless->IsActive(), isChosen);
  }
}

TEST_F(TunedTest, AThinTrunkIsAlsoThinBelowTheFinishAndInTheEndlessTower) {
  Run(0.1);
  int pieces = 0;
  for (const Ref<Renderer>& look : Base::Instance()->Object().FindAllBelow<Renderer>()) {
    if (look->ShownMesh() != Ref<Mesh>(Mesh::Named("column"))) continue;
    const Transform& place = look->Place();
    // Subtracting the transformed origin cancels the position, so what remains is the world length
    // of one local unit to the right, scaling by parents included. With the Scale of 0.5 from
    // Tuning this must be 4.95 / 2 = 2.475, give or take 0.01.
    EXPECT_NEAR((place.ToWorld(Vec3::Right) - place.ToWorld(Vec3{})).Length(), 4.95f / 2, 0.01f);
    ++pieces;
  }
  // Without this count the test would also pass if no renderer showed the mesh and the loop
  // checked nothing.
  EXPECT_EQ(pieces, 1 + 1 + 3);
}

TEST_F(TunedTest, DisablingTheEndlessModeSelectsTheNormalMode) {
  Run(0.1);
  PreStartScreen::Instance()->DoSliderAnim();
  Run(0.3);
  EXPECT_TRUE(EndlessGenerator::IsSelected());
  const Ref<PreStartScreen> screen = UI::Instance()->preStartScreen;
  // The endless mode is selected when the loop starts. The first pass disables it, and the reset
  // must fall back to the normal mode; the second pass offers it again, and the reset must bring
  // the selection back.
  for (const bool isOffered : {false, true}) {
    const ConfigOverride endless(EndlessModeConfig{.IsEnabled = isOffered});
    screen->ResetForNewLevel();
    EXPECT_EQ(EndlessGenerator::IsSelected(), isOffered);
  }
  screen->ResumeAfterLevelTransition();
  // This second slider call undoes the one at the start of the test, so the normal mode is
  // selected again at the end.
  screen->DoSliderAnim();
  Run(0.3);
}

TEST_F(TunedTest, ChoosingAModePlaysASound) {
  Run(0.1);
  SagaMapSoundManager& sounds = Ball().Object().AddChild("Sounds").Add<SagaMapSoundManager>();
  Sound& select = sounds.Object().Add<Sound>();
  // The pitch of 3 is a marker. Playing the effect is expected to set the pitch to 1, which shows
  // that this sound was handled without listening to any output.
  select.SetPitch(3);
  sounds.soundsList0 = {{.soundEffectType = SagaMapSoundEffectType::Select, .soundAudioSource = select}};
  PreStartScreen::Instance()->DoSliderAnim();
  EXPECT_EQ(select.Pitch(), 1);
}

TEST_F(TunedTest, APlayTapWhileTheModeChoiceIsInactiveDoesNotBlockTheNext) {
  Run(0.1);
  const Ref<PreStartScreen> choice = UI::Instance()->preStartScreen;
  // In the first pass the component is enabled but its object is inactive, and the tap must not
  // start the run. In the second pass the object is active and the component disabled, and the tap
  // must work despite the earlier one.
  for (const bool isThere : {false, true}) {
    choice->SetEnabled(!isThere);  // the screen stays visible without its component
    choice->Object().SetActive(isThere);
    choice->Play_OnClick();
    Run(0.5);
    EXPECT_EQ(PlayerController::Instance()->canRotate, isThere);
  }
}

// The plain LevelTest is used here because Tuning would enable the mode before the scene is built,
// while this case needs it enabled afterwards.
TEST_F(LevelTest, TheModeChoicesLightStartsBesideItWhenTheModeIsEnabledLater) {
  const Ref<Rect> light = UI::Instance()->preStartScreen->shine;
  const Vec2 beside = light->Position();
  const ConfigOverride<EndlessModeConfig> endless{{.IsEnabled = true}};
  UI::Instance()->preStartScreen->ResetForNewLevel();
  EXPECT_EQ(light->Position(), beside);
}

TEST_F(TunedTest, TheSoundButtonIsShownUnlessDisabled) {
  UI& ui = *UI::Instance();
  for (const bool offered : {true, false}) {
    const ConfigOverride sound(SoundConfig{.IsEnabled = offered});
    ui.SettingsClicked();
    EXPECT_EQ(ui.soundButton->Object().IsActive(), offered);
    // This button does not depend on the sound setting, so it proves that the settings did open
    // and that a hidden sound button is due to the configuration.
    EXPECT_TRUE(ui.moreButton->Object().IsActive());
    ui.SettingsClicked();
    Run(0.5);  // the buttons shrink first
    EXPECT_FALSE(ui.moreButton->Object().IsActive());
  }
}

TEST_F(TunedTest, MultipliersStartAtTheirConfiguredLevel) {
  const ConfigOverride later(BonusEndConfig{.FirstTimeAppearLevel = 3});
  // The configured level counts from one and the current level from zero: with a value of 3, index
  // 1 is still too early and index 2 is the first level with multipliers.
  for (const auto& [level, has] : {std::pair(1, false), std::pair(2, true)}) {
    Base::SetCurrentLevel(level);
    EXPECT_EQ(Base::HasMultipliers(), has);
  }
  Base::SetCurrentLevel(0);
}

TEST_F(TunedTest, TheCoinsOfAWinAreFirstShownOnTheWinPanel) {
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  Run(0.5);
  const int before = CurrencyManager::GetCurrency();
  PutBallAt({0, Base::Instance()->finishCoordY + 6, -9});
  // The wait ends as soon as the saved coins rise, while the phase is still GAME. At that moment
  // the coin view must be hidden and still hold the old amount.
  RunUntil(2, [before] { return CurrencyManager::GetCurrency() > before; });
  EXPECT_EQ(Phase(), GamePhase::GAME);
  EXPECT_FALSE(CoinView::Instance()->isVisible());
  EXPECT_EQ(CoinView::Instance()->currencyText->Text(), std::to_string(before));
}

TEST_F(TunedTest, ALevelEndsWhenMultipliersAreEnabledDuringIt) {
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  // The level was built with multipliers disabled by Tuning, so this changes the answer halfway
  // through. The win must still reach SUCCESS.
  const ConfigOverride on(BonusEndConfig{});
  PutBallAt({0, Base::Instance()->finishCoordY + 6, -9});
  RunUntil(5, [] { return Phase() == GamePhase::SUCCESS; });
}

TEST_F(LevelTest, ASkyThatFollowsTheBallDoesNotGoBackBelowTheFinish) {
  const ConfigOverride last(ColorSchemesConfig{.colorSchemeIndex = 8});
  colorSchemen::Instance()->ResetForNewLevel();
  const auto progress = [] { return Material::Named("sky").Number("_LevelProgress"); };
  Run(0.1);
  GameManager::Instance()->OnPlayClicked();
  AutoPlayer::Instance()->autoPlayActive = true;
  // Passing 0.5 first proves that the sky really follows the ball. After that the value must be 1
  // in both phases, although the ball goes on below the finish.
  RunUntil(60, [&] { return progress() > 0.5f; });
  for (const GamePhase phase : {GamePhase::BONUSEND, GamePhase::SUCCESS}) {
    RunUntil(60, [&] { return Phase() == phase; });
    EXPECT_EQ(progress(), 1);
  }
}

}  // namespace
}  // namespace game
