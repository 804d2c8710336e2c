#include "engine/audio/Sound.h"
#include "game/common/config/Config.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/sound/SoundController.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {
using Cue = SagaMapSoundEffectType;

class SoundLists : public KitTest {
 protected:
  Sound& Add() { return sounds_.Object().AddChild("Sound").Add<Sound>(); }

  SagaMapSoundManager& sounds_ = AddObject("Sounds").Add<SagaMapSoundManager>();
};

TEST_F(SoundLists, TheSettingChoosesTheSoundListForEachSound) {
  Sound* lists[] = {&Add(), &Add(), &Add(), &Add()};
  std::vector<SagaMapSoundEffectData>* const all[] = {&sounds_.soundsList0, &sounds_.soundsList1, &sounds_.soundsList2,
                                                      &sounds_.soundsList3};
  for (int i = 0; i < 4; ++i) *all[i] = {{.soundEffectType = Cue::Play, .soundAudioSource = *lists[i]}};
  float pitch = 1;
  for (const auto& [number, expected] : {std::pair(0, 0), {1, 1}, {2, 2}, {3, 3}, {5, 0}, {-1, 0}}) {
    const ConfigOverride list(SoundsList{.ListNumber = number});
    sounds_.PlaySoundEffect(Cue::Play, pitch += 0.5f);
    EXPECT_EQ(lists[expected]->Pitch(), pitch) << number;
  }
}

TEST_F(SoundLists, ADisabledSoundIsReplacedByTheNextOfItsType) {
  Sound &off = Add(), &on = Add();
  sounds_.soundsList0 = {{.soundIsEnabled = false, .soundEffectType = Cue::Pass, .soundAudioSource = off},
                         {.soundEffectType = Cue::Pass, .soundAudioSource = on},
                         {.soundIsEnabled = false, .soundEffectType = Cue::Death, .soundAudioSource = off},
                         {.soundEffectType = Cue::Combo, .soundAudioSource = nullptr}};
  sounds_.PlaySoundEffect(Cue::Pass, 2);
  EXPECT_EQ(std::pair(off.Pitch(), on.Pitch()), std::pair(1.0f, 2.0f));
  EXPECT_EQ(sounds_.GetAudioSouceForType(Cue::Pass), Ref<Sound>(off));
  EXPECT_TRUE(sounds_.IsSoundEffectEnabled(Cue::Pass));
  EXPECT_FALSE(sounds_.IsSoundEffectEnabled(Cue::Death));
  EXPECT_TRUE(sounds_.IsSoundEffectEnabled(Cue::Combo))
      << "a skin may bring the missing sound, so the sound counts as enabled";

  SoundController::SetSoundEnabled(false);
  sounds_.PlaySoundEffect(Cue::Pass, 3);
  EXPECT_EQ(on.Pitch(), 2);
  EXPECT_FALSE(sounds_.IsSoundEffectEnabled(Cue::Pass));
}

TEST_F(SoundLists, AllSoundsCanBeStoppedWhileSoundsAreOff) {
  Sound& sound = Add();
  sound.SetClip("Finish");
  Run(0.01);
  SoundController::SetSoundEnabled(true);
  sounds_.soundsList0 = {{.soundEffectType = Cue::Finish, .soundAudioSource = sound}};
  sounds_.PlaySoundEffect(Cue::Finish, 1);
  SoundController::SetSoundEnabled(false);
  sounds_.StopSoundEffect(Cue::Finish);
  EXPECT_TRUE(sound.IsPlaying());
  sounds_.LazyPlayAudioClip("", true);
  EXPECT_FALSE(sound.IsPlaying());
}

TEST_F(SoundLists, TheSoundSwitchFollowsTheConfigurationUntilThePlayerChooses) {
  PlayerPrefsKeys::VORTEL_SOUNDS_ON.Invalidate();
  AddObject("Switch").Add<SoundController>();
  EXPECT_TRUE(SoundController::IsSoundEnabled());
  const ConfigOverride off(SoundConfig{.IsOn = false});
  RemoteConfigsLoader::OnInitialized.Raise();
  EXPECT_FALSE(SoundController::IsSoundEnabled());
  SoundController::SetSoundEnabled(true);
  RemoteConfigsLoader::OnInitialized.Raise();
  EXPECT_TRUE(SoundController::IsSoundEnabled()) << "the player's choice must count, not the configuration";
}

}  // namespace
}  // namespace game
