#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/audio/Mixer.h"
#include "game/common/Game.h"

namespace game {

// A sound of the second mode with its vibration, from "tables/island/sounds.json".
struct GSSoundData {
  enum class ClipType { BGM, SFX };
  enum class HapticType { None, Light, Medium, Heavy };
  struct HapticData {
    HapticType hapticType = HapticType::None;
    // Duration: seconds for all pulses; 0: a single pulse. Frequency: seconds between two pulses, at least 0.2.
    float duration = 0, frequency = 0;
    static const base::Record& Fields();
  };
  std::string key, audioClip;
  ClipType clip = ClipType::SFX;
  float volume = 1, pitch = 1;  // for effects
  HapticData hapticData;
  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(GSSoundData::ClipType);
const base::EnumNames& NamesOf(GSSoundData::HapticType);

struct GSSoundDatas {
  std::vector<GSSoundData> soundDatas;
  const GSSoundData* GetSoundData(const std::string& key) const;  // null if there is none
  std::string GetClip(const std::string& key) const;              // empty if there is none
  static const GSSoundDatas& Instance();
  static const base::Record& Fields();
};

// Plays sounds, music and vibrations by name.
class GSSound : public Component {
 public:
  const GSSoundDatas* soundDatas = &GSSoundDatas::Instance();
  // Three sources for effects (custom pitch, pitch from the table, unchanged), and three for music.
  std::vector<Ref<Sound>> audioSources;  // missing sources are created
  float musicVolume = 1;                 // relative to effects

  // -1 uses the value from the table. `haptic`: 0 light, 1 medium, 2 heavy.
  void PlaySFX(const std::string& key, float pitch = -1, float volume = -1, int haptic = -1);
  void PlayRandomSFX(const std::string& key, int from, int to);  // "HIT", 1, 3 plays HIT1 or HIT2

  // Tracks "0", "1" and "2" use the sources 3 to 5. Returns the duration in seconds, or 0 if the music already plays.
  // Also returns 0 if the music is still loading; it then starts later. Throws if the table has no such music.
  float PlayBGM(const std::string& key, bool loop, const std::string& track);
  float PlayBGM(const std::string& key, bool loop, int source);
  void StopBGM(const std::string& track);
  void StopBGM(int source);
  void StopAllBGM();
  static int GetTrack(const std::string& track);  // index of the source

  void StopAll();
  void PlayHaptics(float duration, float frequency, GSSoundData::HapticType type);

  // ---- for callers outside this game ----
  Ref<Sound> GetSFXAudioSource();        // an idle source, or the first one if all are in use
  void SetSFX(const std::string& isOn);  // "1": on
  void SetBGM(const std::string& isOn);  // "1": on

 private:
  void OnCreated() override;
  void OnFrame() override;
  Sound& Source(int number);
  float MusicVolume() const;
  struct Effect {
    int source;
    float volume;  // 0 if effects were disabled at its start
    engine::PlayingSound sound;
  };
  std::vector<Effect> effects_;                // the latest effects
  float setVolumeBgm_ = 1, setVolumeSfx_ = 1;  // 1 or 0
  bool isHeld_ = false;                        // whether GamePause is held, which mutes music
};

}  // namespace game
