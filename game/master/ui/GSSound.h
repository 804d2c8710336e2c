#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/Game.h"

namespace game {

// A sound of the second mode, from "tables/mastersounds.json", with the vibration that belongs to it.
struct GSSoundData {
  enum class HapticType { None, Light, Medium, Heavy };
  struct HapticData {
    HapticType hapticType = HapticType::None;
    float duration = 0, frequency = 0;  // seconds, of all pulses and from one to the next; 0: one pulse
    static const base::Record& Fields();
  };
  std::string key, audioClip;
  float volume = 1, pitch = 1;
  HapticData hapticData;
  static const base::Record& Fields();
};
const base::EnumNames& NamesOf(GSSoundData::HapticType);

struct GSSoundDatas {
  std::vector<GSSoundData> soundDatas;
  const GSSoundData* GetSoundData(const std::string& key) const;  // null when there is none
  static const GSSoundDatas& Instance();
  static const base::Record& Fields();
};

// Plays sounds, music and vibrations by their names.
class GSSound : public Component {
 public:
  // Three for effects (with a pitch of their own, with another one in the table, as recorded) and three for music.
  std::vector<Ref<Sound>> audioSources;

  void PlaySFX(const std::string& key, float pitch = -1);          // -1: that of the table
  void PlayRandomSFX(const std::string& key, int from, int to);    // "HIT" plays HIT1 or HIT2 with 1 and 3
  void PlayBGM(const std::string& key, const std::string& track);  // tracks are "0", "1" and "2"
  void StopBGM(const std::string& track);
  void StopAllBGM();
  void StopAll();
  void PlayHaptics(float duration, float frequency, GSSoundData::HapticType type);

 private:
  void OnCreated() override;
  void OnFrame() override;
  Ref<Sound> GetTrack(const std::string& track) const;
  struct Music {
    std::string clip;
    float volume = 1;
  };
  std::array<Music, 3> music_;  // on each track
  bool isHeld_ = false;         // by an advert or the settings: it is silent until they are gone
};

}  // namespace game
