/*
 * Keeps a picture up until Preload reports that it has finished, then triggers the fade and
 * deactivates the object once the fade time is over. It listens to Preload only while it is
 * enabled.
 */
#include "spare/home/SplashScreenHandler.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/home/startup/Preload.h"

namespace game {

void SplashScreenHandler::OnCreated() {
  if (!Place().Parent()) Object().KeepBetweenScenes();
}
void SplashScreenHandler::OnEnabled() {
  Preload::OnFinishPreloading.Add(this, &SplashScreenHandler::OnFinishPreloading);
}
void SplashScreenHandler::OnDisabled() {
  Preload::OnFinishPreloading.Remove(this, &SplashScreenHandler::OnFinishPreloading);
}

void SplashScreenHandler::OnFinishPreloading() { StartRoutine(Leave()); }

Routine SplashScreenHandler::Leave() {
  if (anim) anim->Trigger("FadeOut");
  co_await Seconds(FadeOutSeconds);
  Object().SetActive(false);
}

}  // namespace game
