#include <gtest/gtest.h>

#include <filesystem>
#include <numeric>
#include <set>
#include <thread>

#include "base/Log.h"
#include "base/SharedTask.h"
#include "engine/Loop.h"
#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

using namespace engine;

namespace {

class SoundTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { base::StepTasks(0); }  // from then on, files are read only when the test says so
  ~SoundTest() override {
    Loop::Quit();
    Sound::SetMasterVolume(1);
    Hear(60);
  }
  static Sound& AddSound() { return Scenes::Active().AddObject("Speaker").Add<Sound>(); }

  // The left channel of the loudspeaker.
  static std::vector<float> Hear(float seconds) {
    base::StepTasks(0);  // finishes reading files
    std::vector<float> heard;
    for (float time = 0; time < seconds; time += 0.01f) {
      float samples[960] = {};
      Mixer::Fill(samples, 480);
      for (int i = 0; i < 480; ++i) heard.push_back(samples[2 * i]);
    }
    return heard;
  }
  static float Loudest(const std::vector<float>& heard) {
    return std::abs(*std::ranges::max_element(heard, {}, [](float sample) { return std::abs(sample); }));
  }
  static float SecondsUntilEnd(const Sound& sound) {
    float seconds = 0;
    for (; sound.IsPlaying() && seconds < 100; seconds += 0.01f) Hear(0.01f);
    return seconds;
  }
};

TEST_F(SoundTest, PitchChangesSpeedAndLength) {
  Sound& sound = AddSound();
  sound.SetClip("Finish");
  sound.Play();
  const std::vector<float> plain = Hear(0.5f);
  EXPECT_GT(Loudest(plain), 0.1f);
  const float length = 0.5f + SecondsUntilEnd(sound);
  EXPECT_GT(length, 0.5f);

  sound.SetPitch(2);
  sound.Play();
  const std::vector<float> high = Hear(0.2f);
  for (std::size_t i = 0; i < high.size(); ++i) ASSERT_NEAR(high[i], plain[2 * i], 1e-3f) << i;
  EXPECT_NEAR(0.2f + SecondsUntilEnd(sound), length / 2, 0.02f);
}

TEST_F(SoundTest, SoundsOfPlayOnceOverlapAndSurviveStop) {
  Sound& sound = AddSound();
  sound.SetClip("music_master");
  sound.Play();
  sound.PlayOnce("Finish");
  Hear(0.05f);
  sound.Stop();
  EXPECT_FALSE(sound.IsPlaying());
  Hear(0.01f);
  EXPECT_GT(Loudest(Hear(0.2f)), 0.05f);
  Hear(5);
  EXPECT_EQ(Loudest(Hear(0.2f)), 0);
}

TEST_F(SoundTest, MusicLoopsAndReplacesOtherMusic) {
  Sound &first = AddSound(), &second = AddSound();
  for (Sound* sound : {&first, &second}) {
    sound->SetClip("music_master");
    sound->SetLoop(true);
  }
  first.Play();
  const std::vector<float> start = Hear(0.5f);
  Hear(100);
  EXPECT_GT(Loudest(Hear(1)), 0.01f);
  second.Play();
  Hear(0.1f);
  EXPECT_FALSE(first.IsPlaying());
  EXPECT_TRUE(second.IsPlaying());
  second.Play();
  Hear(0.01f);  // the old sound fades out
  const std::vector<float> again = Hear(0.2f);
  for (std::size_t i = 0; i < again.size(); ++i) ASSERT_NEAR(again[i], start[i + 480], 1e-4f) << i;
}

TEST_F(SoundTest, IsSilentWhenMutedOrDisabled) {
  Sound& sound = AddSound();
  sound.SetClip("music_master");
  sound.Play();
  Hear(1);
  Sound::SetMasterVolume(0);
  Hear(0.01f);
  EXPECT_EQ(Loudest(Hear(1)), 0);
  Sound::SetMasterVolume(1);
  EXPECT_GT(Loudest(Hear(1)), 0.01f);
  sound.SetEnabled(false);
  EXPECT_FALSE(sound.IsPlaying());
  sound.Play();
  sound.PlayOnce("Finish");
  Hear(0.1f);
  EXPECT_EQ(Loudest(Hear(1)), 0);
}

TEST_F(SoundTest, TheSameSoundTwiceAtOnceIsHeardOnce) {
  Sound &one = AddSound(), &other = AddSound();
  one.PlayOnce("Combo");
  const std::vector<float> once = Hear(0.3f);
  Hear(5);
  one.PlayOnce("Combo");
  other.PlayOnce("Combo");
  EXPECT_EQ(Hear(0.3f), once);
}

TEST_F(SoundTest, ManySoundsTogetherAreNotDistorted) {
  Sound& sound = AddSound();
  for (const char* clip : {"Finish", "BonusEnd", "JACKPOT", "ATTACK_IMPACT", "Death", "BigStar", "FeverStart"}) {
    sound.PlayOnce(clip);
  }
  const std::vector<float> heard = Hear(2);
  EXPECT_GT(Loudest(heard), 0.8f);
  EXPECT_LT(Loudest(heard), 0.9f);
}

TEST_F(SoundTest, MusicGetsQuieterForLoudSounds) {
  const auto musicAfter = [](const char* effect) {
    Sound &music = AddSound(), &sound = AddSound();
    music.SetClip("music_master");
    music.SetLoop(true);
    music.Play();
    Hear(2);
    if (effect) sound.PlayOnce(effect);
    Hear(0.5f);
    const float loudness = Loudest(Hear(0.1f));
    music.Stop();
    Hear(5);
    return loudness;
  };
  EXPECT_LT(musicAfter("Death"), 0.8f * musicAfter(nullptr));  // the loud sound has just ended
}

TEST_F(SoundTest, TuneToScaleRoundsPitchesToNotes) {
  Sound &plain = AddSound(), &tuned = AddSound();
  tuned.TuneToScale();
  for (const auto& [asked, heard] : {std::pair(1.0f, 1.0f), {1.23f, 1.2f}, {1.4f, 4 / 3.0f}, {2.8f, 8 / 3.0f}}) {
    plain.SetPitch(heard);
    plain.PlayOnce("Pass");
    const std::vector<float> note = Hear(0.2f);
    Hear(2);
    tuned.SetPitch(asked);
    tuned.PlayOnce("Pass");
    EXPECT_EQ(Hear(0.2f), note) << asked;
    EXPECT_EQ(tuned.Pitch(), asked);
    Hear(2);
  }
}

// Checks each file: starts in time, has no clicks, leaves room for others, and is soft if it plays often.
TEST_F(SoundTest, SoundFilesStartCleanlyAndHaveTheRightLoudness) {
  const std::set<std::string> often = {"Select",    "Bounce",      "Splash",     "Pass",
                                       "DISK_PASS", "CoinCollect", "REWARD_FLY", "Swoosh"};
  const std::set<std::string> great = {"Finish", "GoldPlatform", "BonusEnd", "BigStar", "FeverStart", "JACKPOT"};
  for (const auto& file : std::filesystem::directory_iterator("assets/sounds")) {
    const std::string name = file.path().stem();
    if (name.starts_with("music") || name.starts_with("bed")) continue;  // these loop
    SCOPED_TRACE(name);
    Sound& sound = AddSound();
    sound.SetClip(name);
    sound.Play();
    const std::vector<float> heard = Hear(4);
    const auto isHeard = [](float sample) { return std::abs(sample) > 0.002f; };
    const auto start = std::ranges::find_if(heard, isHeard);
    ASSERT_LT(start - heard.begin(), 0.015 * 48000) << "the sound begins with silence";
    EXPECT_LT(std::abs(*start), 0.1f) << "the sound begins with a click";
    EXPECT_FALSE(sound.IsPlaying()) << "the sound is longer than 4 seconds";
    EXPECT_LT(Loudest(heard), 0.7f) << "the sound is too loud to be mixed with others: at most -3 dB are allowed";
    EXPECT_NEAR(std::accumulate(heard.begin(), heard.end(), 0.0) / 48000, 0, 0.001)
        << "the sound has an offset: its mean is not zero";

    double loudest = 0;  // of a tenth of a second
    for (auto part = heard.begin(); heard.end() - part >= 4800; part += 4800) {
      loudest = std::max(loudest, std::inner_product(part, part + 4800, part, 0.0) / 4800);
    }
    if (often.contains(name))
      EXPECT_LT(std::sqrt(loudest), 0.1) << "the sound is too loud, since players hear it very often";
    if (great.contains(name)) EXPECT_GT(std::sqrt(loudest), 0.12) << "the sound is too soft for a great moment";
  }
}

TEST_F(SoundTest, AMissingFileIsLoggedAndTheSoundEnds) {
  const base::LogCapture log;
  Sound& sound = AddSound();
  sound.SetClip("Nowhere");
  sound.SetLoop(true);
  sound.Play();
  Hear(0.1f);
  EXPECT_FALSE(sound.IsPlaying());
  EXPECT_TRUE(log.Has("Error: sound Nowhere: assets/sounds/Nowhere.ogg")) << log.text;
}

TEST_F(SoundTest, TheGameAndTheDeviceThreadMayUseASoundAtOnce) {
  Sound& sound = AddSound();
  sound.SetClip("Bounce");
  Hear(0.01f);
  std::jthread device([](const std::stop_token& stop) {
    std::vector<float> samples(2048);
    while (!stop.stop_requested()) Mixer::Fill(samples.data(), 1024);
  });
  for (int i = 0; i < 20000; ++i) {
    sound.SetPitch(1 + static_cast<float>(i % 100) / 100);
    sound.Play();
    if (i % 3 == 0) sound.PlayOnce("Bounce");
    if (i % 7 == 0) sound.Stop();
  }
  sound.Stop();
  EXPECT_FALSE(sound.IsPlaying());
}

}  // namespace
