#include <utility>

#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/GamePause.h"
#include "game/run/flow/SceneLoader.h"
#include "scenes/startup/StartupTemplates.h"

namespace scenes {
using namespace game;

namespace {
class Ambience : public Component {
 public:
  Ref<Sound> home, tower;

 private:
  void OnFrame() override {
    const Ref<SceneLoader> loader = SceneLoader::Instance();
    const bool isHeard = loader && !loader->IsInTower() && !GamePause::IsHeldBy(GamePause::Reason::Advert);
    // A screen opened from home may lie over a level that the player does not see.
    const bool isInLevel = isHeard && loader->IsInLevel() && !loader->IsForScreenOnly();
    const Ref<Sound> wanted = !isHeard ? Ref<Sound>() : isInLevel ? tower : home;
    // Between two levels the home screen is active for a frame or two. This delay ignores it.
    if (wanted != std::exchange(wanted_, wanted)) since_ = Clock::RealTime();
    if (Clock::RealTime() - since_ < 0.1) return;
    Switch(*home, wanted == home);
    Switch(*tower, wanted == tower);
  }
  static void Switch(Sound& bed, bool on) {
    if (on != bed.IsPlaying()) on ? bed.Play() : bed.Stop();
  }

  Ref<Sound> wanted_;
  double since_ = 0;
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
