#pragma once
#include <vector>

#include "game/common/Game.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"

namespace game {

// Introduces the missions, once: three boosters fly to the missions' tab of the navigation bar, and the tab opens.
class ChallengesOnboardingPopup : public Component {
 public:
  std::vector<Ref<Rect>> boosterIcons;
  Ref<Group> visualParent;  // holds everything except the boosters and `backGround`
  Ref<Button> button;
  Ref<Picture> backGround;        // fades out after the boosters have arrived; may be null
  Ref<Transform> manualTargetUI;  // target of the boosters; null: the tab
  SagaMapSoundEffectType feedbackAudio = SagaMapSoundEffectType::Collect;
  std::vector<float> pitchAudio = {1, 1.12f, 1.24f};  // pitch of the sound for each arrival

  void OpenChallengesTabAnimation();  // callback of the button

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Fly(Rect& icon, Transform& target, float delay, float pitch);
  void Arrived();

  std::vector<Vec2> iconPlaces_;
};

}  // namespace game
