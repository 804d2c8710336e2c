#pragma once
#include <vector>

#include "game/Game.h"
#include "game/sound/SagaMapSoundEffectType.h"

namespace game {

// Introduces the missions, once: three boosters fly into their tab of the navigation bar, which opens.
class ChallengesOnboardingPopup : public Component {
 public:
  std::vector<Ref<Rect>> boosterIcons;
  Ref<Group> visualParent;  // the text and what belongs to it
  Ref<Button> button;
  Ref<Picture> backGround;        // stays until they have arrived; none: it is part of visualParent
  Ref<Transform> manualTargetUI;  // where they fly; none: to the tab
  SagaMapSoundEffectType feedbackAudio = SagaMapSoundEffectType::Collect;
  std::vector<float> pitchAudio = {1, 1.12f, 1.24f};  // of that sound, when each of them arrives

  void OpenChallengesTabAnimation();  // the button was pressed

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void Fly(Rect& icon, Transform& target, float delay, float pitch);
  void Arrived();

  std::vector<Vec2> iconPlaces_;
};

}  // namespace game
