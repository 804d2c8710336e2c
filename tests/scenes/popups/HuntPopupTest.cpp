#include "base/Time.h"
#include "engine/audio/Sound.h"
#include "game/common/config/Config.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "scenes/PopupTemplates.h"
#include "tests/game/parts/popups/PopupTest.h"

namespace game {
namespace {

TEST_F(PopupTest, TheHuntPopupPlaysItsWordSoundOnlyWhileItIsOpen) {
  static const bool known = [] {
    Templates templates;
    scenes::AddHuntPopups(templates);
    return true;
  }();
  EXPECT_TRUE(known);
  const ConfigOverride<VTL_SeasonalSkinEvents> on{{.isEnabled = true, .unlockLevel = 0}};
  Date::Pretend(Date::Parse("2026-11-01 10:00:00"));
  AddManager({.popups = {{.id = "hunt", .resourcesPath = GamePopupRequests::SeasonalWordHunt}}});
  SagaMapSoundManager& sounds = AddObject("Sounds").Add<SagaMapSoundManager>();
  Sound& cheer = sounds.Object().AddChild("Cheer").Add<Sound>();
  sounds.soundsList0 = {{.soundEffectType = SagaMapSoundEffectType::BigStar, .soundAudioSource = cheer}};
  const auto popup = manager->Enqueue("hunt");
  Run(1);
  for (const bool isSeen : {true, false}) {
    const auto word = SeasonalWordHunt::TryGetCurrentWord();
    ASSERT_TRUE(word);
    cheer.SetPitch(2);
    SeasonalWordHunt::AdvanceWord(word->eventKey, word->index, false);
    EXPECT_EQ(cheer.Pitch(), isSeen ? 1 : 2);
    manager->Close(popup);
    Run(1);
  }
  Date::Pretend(Date::UtcNow());
}

}  // namespace
}  // namespace game
