#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/audio/Mixer.h"
#include "game/Game.h"

namespace game {

// A sound of the second mode, from "tables/mastersounds.json", with the vibration that belongs to it.
struct GSSoundData {
  enum class ClipType { BGM, SFX };
  enum class HapticType { None, Light, Medium, Heavy };
  struct HapticData {
    HapticType hapticType = HapticType::None;
    float duration = 0, frequency = 0;  // seconds, of all pulses and from one to the next; 0: one pulse
    static const base::Record& Fields();
  };
  std::string key, audioClip;
  ClipType clip = ClipType::SFX;
  float volume = 1, pitch = 1;  // of an effect
  HapticData hapticData;
  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(GSSoundData::ClipType);
const base::EnumNames& NamesOf(GSSoundData::HapticType);

struct GSSoundDatas {
  std::vector<GSSoundData> soundDatas;
  const GSSoundData* GetSoundData(const std::string& key) const;  // null when there is none
  std::string GetClip(const std::string& key) const;              // empty when there is none
  static const GSSoundDatas& Instance();
  static const base::Record& Fields();
};

// Plays sounds, music and vibrations by their names.
class GSSound : public Component {
 public:
  const GSSoundDatas* soundDatas = &GSSoundDatas::Instance();
  // Three for effects (with a pitch of their own, with another one in the table, as recorded) and three for music.
  std::vector<Ref<Sound>> audioSources;  // what is missing is made
  float musicVolume = 1;                 // beside the effects

  // What is -1 is that of the table. Haptic is 0 for a light pulse, 1 for a medium and 2 for a heavy one.
  void PlaySFX(const std::string& key, float pitch = -1, float volume = -1, int haptic = -1);
  void PlayRandomSFX(const std::string& key, int from, int to);  // "HIT" plays HIT1 or HIT2 with 1 and 3
  Ref<Sound> GetSFXAudioSource();                                // one that does nothing, if there is any
  void SetSFX(const std::string& isOn);                          // "1"

  // Tracks are "0", "1" and "2", the sources 3 to 5. Answers the seconds that the music lasts; 0 when it plays already,
  // or is not read yet.
  float PlayBGM(const std::string& key, bool loop, const std::string& track);
  float PlayBGM(const std::string& key, bool loop, int source);
  void StopBGM(const std::string& track);
  void StopBGM(int source);
  void StopAllBGM();
  static int GetTrack(const std::string& track);  // its source
  void SetBGM(const std::string& isOn);           // "1"

  void StopAll();
  void PlayHaptics(float duration, float frequency, GSSoundData::HapticType type);

 private:
  void OnCreated() override;
  void OnFrame() override;
  Sound& Source(int number);
  float MusicVolume() const;
  struct Effect {
    int source;
    float volume;  // 0 when effects were switched off as it began
    engine::PlayingSound sound;
  };
  std::vector<Effect> effects_;                // the latest ones
  float setVolumeBgm_ = 1, setVolumeSfx_ = 1;  // 1 or 0
  bool isHeld_ = false;                        // by an advert or the settings: it is silent until they are gone
};

}  // namespace game
