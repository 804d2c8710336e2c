// The commands of the channel "SOUND".
#include <thread>

#include "engine/audio/Clip.h"
#include "engine/audio/Sound.h"
#include "engine/platform/SoundDevice.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/GamePause.h"
#include "game/island/panels/GSSound.h"
#include "game/island/panels/GSSoundHandler.h"
#include "game/parts/vibration/HapticController.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Drives the sound component and its event handler through the Tower event channel "SOUND" and
// through direct calls, then checks the haptic pulses raised, the source that GetSFXAudioSource
// offers next, or the samples the device produces. Where fields must be set before the component
// wakes, the object is deactivated first and activated afterwards. Six sources are shared: effects
// take the first free one from index 0, while music asked for by a string number lands three
// places higher.
TEST_F(KitTest, HapticPulsesDoNotDependOnTheFrameRate) {
  AddObject("Haptics").Add<HapticController>();
  const ConfigOverride atOnce(HapticsV1Config{.AndroidHapticCooldown = 0});
  RemoteConfigsLoader::OnInitialized.Raise();
  TapticManager::SetHapticsEnabled(true);
  GameObject& object = AddObject("Sound");
  object.SetActive(false);
  object.Add<GSSoundHandler>().sound = object.Add<GSSound>();
  object.SetActive(true);
  int pulses = 0;
  const Subscription played = HapticController::Played.Add([&](HapticPreset) { ++pulses; });
  // Fields are split by "|". With 0.6 and 0.2 the pulses fall at 0, 0.2, 0.4 and 0.6, so both ends
  // count and four are expected; without the last field there is a single pulse.
  const struct {
    const char* parameter;
    int pulses;
  } cases[] = {{"2|0.6|0.2", 4}, {"2|0.4|0.2", 3}, {"1|0|0", 1}, {"2|0.6", 1}, {"0|0.6|0.2", 0}};
  for (const double rate : {30, 60, 120}) {
    for (const auto& [parameter, expected] : cases) {
      pulses = 0;
      GSEvents::Tower().TriggerEvent("SOUND", "PLAY_HAPTIC", parameter);
      // Simulates about one second, longer than the longest pattern, so a surplus pulse would be
      // counted too.
      for (double time = 0; time < 1; time += 1 / rate) Loop::RunFrame(1 / rate);
      EXPECT_EQ(pulses, expected) << parameter << " at " << rate;
    }
  }
  // The callback holds a reference to a local of this test, so it must be gone before the test
  // returns.
  HapticController::Played.Remove(played);
}

TEST_F(KitTest, ASilentSoundEffectStillPlaysItsHaptic) {
  AddObject("Haptics").Add<HapticController>();
  const ConfigOverride atOnce(HapticsV1Config{.AndroidHapticCooldown = 0});
  RemoteConfigsLoader::OnInitialized.Raise();
  TapticManager::SetHapticsEnabled(true);
  const GSSoundDatas sounds = {{{.key = "QUIET",
                                 .audioClip = "DISK_PASS",
                                 .volume = 0,
                                 .hapticData = {.hapticType = GSSoundData::HapticType::Heavy}}}};
  GameObject& object = AddObject("Sound");
  object.SetActive(false);
  const Ref<GSSound> sound = object.Add<GSSound>();
  sound->soundDatas = &sounds;
  object.SetActive(true);
  std::vector<HapticPreset> felt;
  const Subscription played = HapticController::Played.Add([&](HapticPreset preset) { felt.push_back(preset); });
  // Only QUIET has an entry in the list, so PASS must add no pulse.
  for (const char* key : {"QUIET", "PASS"}) sound->PlaySFX(key);  // without a haptic of their own
  EXPECT_THAT(felt, testing::ElementsAre(HapticPreset::Heavy));
  // Index 0 is still on offer, which shows that neither call occupied a source.
  EXPECT_EQ(sound->GetSFXAudioSource(), sound->audioSources[0]);
  HapticController::Played.Remove(played);
}

TEST_F(KitTest, SoundEffectsTakeASourceAndReleaseItWhenStopped) {
  GameObject& object = AddObject("Sound");
  object.SetActive(false);
  const Ref<GSSound> sound = object.Add<GSSound>();
  object.Add<GSSoundHandler>().sound = sound;
  object.SetActive(true);
  // Both ways must free source 0; StopBGM takes a plain source index here, so it also stops an
  // effect playing there.
  const std::function<void()> stops[] = {[] { GSEvents::Tower().TriggerEvent("SOUND", "STOP_ALL"); },
                                         [&] { sound->StopBGM(0); }};
  for (const auto& stop : stops) {
    GSEvents::Tower().TriggerEvent("SOUND", "PLAY_SFX", "PASS|1.5");
    EXPECT_EQ(sound->GetSFXAudioSource(), sound->audioSources[1]);
    stop();
    EXPECT_EQ(sound->GetSFXAudioSource(), sound->audioSources[0]);
  }
}

TEST_F(KitTest, DisabledSoundsAreSilentUntilEnabledAgain) {
  const Ref<GSSound> sound = AddObject("Sound").Add<GSSound>();
  // Clips load in the background, and an unloaded one would be silent for the wrong reason.
  for (const char* file : {"JACKPOT", "music_master"}) {
    while (engine::Clip::Named(file).IsLoading()) std::this_thread::yield();
  }
  // Runs the game briefly so that changes reach the device, skips half a second to let fades end,
  // and only then looks for a nonzero sample. Each call therefore uses up 0.6 seconds of sound.
  const auto isHeard = [] {
    Run(0.01);
    engine::SoundDevice::Step(0.5);  // fades out
    return std::ranges::any_of(engine::SoundDevice::Step(0.1), [](float sample) { return sample != 0; });
  };
  EXPECT_FALSE(isHeard());
  sound->PlaySFX("JACKPOT");
  EXPECT_TRUE(isHeard());
  sound->SetSFX("0");
  EXPECT_FALSE(isHeard());
  sound->SetSFX("1");
  EXPECT_TRUE(isHeard()) << "the sound must continue when sounds are on again";
  sound->StopAll();
  EXPECT_FALSE(isHeard());
  for (const int source : {0, 3}) {
    GamePause::Hold(GamePause::Reason::Advert);
    // Called for its effect alone: the pause settles before the music is started under it.
    isHeard();
    sound->PlayBGM("MUSIC", true, source);
    EXPECT_FALSE(isHeard()) << source;
    GamePause::Release(GamePause::Reason::Advert);
    EXPECT_TRUE(isHeard()) << source;
    sound->StopBGM(source);
    EXPECT_FALSE(isHeard()) << source;
  }
}

TEST_F(KitTest, SoundSettingsWorkBeforeTheComponentWakesUp) {
  GameObject& object = AddObject("Sound");
  object.SetActive(false);
  const Ref<GSSound> sound = object.Add<GSSound>();
  sound->SetSFX("0");
  sound->PlaySFX("PASS");
  object.SetActive(true);
  // The effect requested while sounds were off must not have claimed a source.
  EXPECT_EQ(sound->GetSFXAudioSource(), sound->audioSources[0]);
  EXPECT_EQ(sound->audioSources.size(), 6u);
}

TEST_F(KitTest, ASceneMayProvideItsOwnSoundSources) {
  GameObject& object = AddObject("Sound");
  object.SetActive(false);
  const Ref<GSSound> sound = object.Add<GSSound>();
  const Ref<Sound> radio = AddObject("Radio").Add<Sound>();
  // Only index 3 is supplied; the empty slots before it must not break the effect played below.
  sound->audioSources = {nullptr, nullptr, nullptr, radio};
  sound->SetBGM("1");
  object.SetActive(true);
  sound->PlaySFX("PASS");
  sound->PlayBGM("MUSIC", true, "0");
  EXPECT_TRUE(radio->IsPlaying());
  radio->Object().Destroy();
  // Lets the destruction take effect, so that the next PlayBGM finds its source gone and has to
  // provide another.
  Run(0.01);
  sound->PlayBGM("MUSIC", true, "0");
  EXPECT_TRUE(sound->audioSources[3]->IsPlaying());
}

TEST_F(KitTest, MusicThatAlreadyPlaysIsNotRestarted) {
  const Ref<GSSound> sound = AddObject("Sound").Add<GSSound>();
  while (engine::Clip::Named("music_master").IsLoading()) std::this_thread::yield();
  sound->audioSources[4]->SetClip("music_master");
  sound->audioSources[4]->Play();
  // "1" means index 3 + 1 = 4, where the same clip is already playing, so the result is 0; "2"
  // means the idle index 5 and gives a positive result.
  EXPECT_EQ(sound->PlayBGM("MUSIC", true, "1"), 0);
  EXPECT_GT(sound->PlayBGM("MUSIC", true, "2"), 0);
}

}  // namespace
}  // namespace game
