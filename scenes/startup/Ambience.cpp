#include "scenes/startup/Ambience.h"

#include "engine/audio/Sound.h"
#include "engine/scene/GameObject.h"
#include "game/flow/SceneLoader.h"

namespace scenes {
using namespace game;

namespace {
class Ambience : public Component {
 public:
  Ref<Sound> home, tower;

 private:
  void OnFrame() override {
    const Ref<SceneLoader> loader = SceneLoader::Instance();
    const bool isHeard = loader && !loader->IsInTower(), isInLevel = isHeard && loader->IsInLevel();
    Switch(*home, isHeard && !isInLevel);
    Switch(*tower, isInLevel);
  }
  static void Switch(Sound& bed, bool on) {
    if (on != bed.IsPlaying()) on ? bed.Play() : bed.Stop();
  }
};

Sound& AddBed(GameObject& parent, const char* clip, float volume) {
  Sound& bed = parent.AddChild(clip).Add<Sound>();
  bed.SetClip(clip);
  bed.SetLoop(true);
  bed.SetVolume(volume);
  return bed;
}
}  // namespace

void AddAmbience(GameObject& parent) {
  Ambience& ambience = parent.AddChild("Ambience").Add<Ambience>();
  ambience.home = AddBed(ambience.Object(), "bed_map", 0.25f);
  ambience.tower = AddBed(ambience.Object(), "bed_tower", 0.2f);
}

}  // namespace scenes
