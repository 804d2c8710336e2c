#include "game/run/flow/GameplaySceneLifecycle.h"

#include <algorithm>
#include <stdexcept>

#include "base/Log.h"
#include "engine/audio/Sound.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"
#include "game/run/controls/PlayerController.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/GameplaySpawnSafety.h"
#include "game/run/flow/SurvivesLevelChange.h"
#include "game/run/flow/VisualTransitionController.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/MainCamera.h"
#include "game/run/tower/ThemeManager.h"
#include "game/run/tower/TowerLight.h"

namespace game {
constexpr double longestBuild = 5;  // seconds

template <class T>
static std::vector<Ref<T>> AllIn(Scene& scene) {
  std::vector<Ref<T>> all;
  for (GameObject* object : scene.TopObjects()) {
    for (const Ref<T>& one : object->FindAllBelow<T>()) all.push_back(one);
  }
  return all;
}

using Survivors = std::vector<Ref<SurvivesLevelChange>>;

static Survivors InOrder(const Survivors& all) {
  Survivors sorted;
  const auto order = [](const Ref<SurvivesLevelChange>& one) { return one->OrderAtLevelChange(); };
  for (const auto& one : all) sorted.insert(std::ranges::upper_bound(sorted, order(one), {}, order), one);
  return sorted;
}

// Returns the active managers of all scenes, and also the inactive ones of this scene.
static Survivors AllSurvivors(Scene& scene) {
  Survivors all = AllIn<SurvivesLevelChange>(scene);
  for (const auto& one : All<SurvivesLevelChange>()) {
    if (std::ranges::find(all, one) == all.end()) all.push_back(one);
  }
  return InOrder(all);
}

static bool IsBelow(const Component& component, const Ref<Component>& root) {
  for (Ref<Transform> place = component.Place(); place && root; place = place->Parent()) {
    if (place == Ref<Transform>(root->Place())) return true;
  }
  return false;
}

Ref<GameplaySceneLifecycle> GameplaySceneLifecycle::Find(Ref<Scene> scene) {
  if (!scene) return nullptr;
  for (GameObject* object : scene->TopObjects()) {
    if (const auto found = object->FindBelow<GameplaySceneLifecycle>()) return found;
  }
  return nullptr;
}

Ref<GameplaySceneLifecycle> GameplaySceneLifecycle::Register(Ref<Scene> scene) {
  if (const auto known = Find(scene)) return known;
  const Ref<GameManager> game = GameManager::Instance();
  if (!scene || !game || Ref<Scene>(game->Object().HomeScene()) != scene) return nullptr;
  return game->Object().Add<GameplaySceneLifecycle>();
}

bool GameplaySceneLifecycle::CanReuse() const {
  const Ref<GameManager> game = GameManager::Instance();
  const Ref<Base> tower = Base::Instance();
  const Ref<mc> ball = mc::Instance();
  if (state_ == LifecycleState::Preparing || !game || !tower || !ball) return false;
  const auto isHere = [this](const Component& one) { return &one.Object().HomeScene() == &Object().HomeScene(); };
  if (!MainCamera::Instance() || !UI::Instance() || !LevelManager::Instance() || !tower->startPlatform) return false;
  if (!isHere(*game) || !isHere(*tower) || !isHere(*ball)) return false;
  return std::ranges::none_of(AllSurvivors(Object().HomeScene()), &SurvivesLevelChange::RequiresColdReload,
                              [](const Ref<SurvivesLevelChange>& one) -> SurvivesLevelChange& { return *one; });
}

void GameplaySceneLifecycle::Invalidate() {
  preparing_.Next();
  Base::OnBaseInitialized.Remove(this, &GameplaySceneLifecycle::OnLevelBuilt);
  preparation_.Stop();
}

// ---- freezing ----

void GameplaySceneLifecycle::Suspend() {
  if (state_ == LifecycleState::Suspended) return;
  Invalidate();
  state_ = LifecycleState::Suspended;
  SuspendManagers();
  Freeze();
}

void GameplaySceneLifecycle::SuspendManagers() {
  const Survivors all = AllSurvivors(Object().HomeScene());
  for (const bool isRace : {true, false}) {
    for (const auto& one : all) {
      if (one && (one->OrderAtLevelChange() == LevelChangeOrder::Race) == isRace) one->SuspendForLevelTransition();
    }
  }
  if (const auto game = Expected<GameManager>()) game->SuspendForLevelTransition();
  if (const auto tower = Expected<Base>()) tower->SuspendForLevelTransition();
  if (const auto ball = Expected<mc>()) ball->SuspendForLevelTransition();
  if (const auto camera = Expected<MainCamera>()) camera->SuspendForLevelTransition();
  if (const auto themes = Expected<ThemeManager>()) themes->SuspendForLevelTransition();
  if (const auto ui = Expected<UI>()) {
    ui->Hud() ? ui->Hud()->SuspendForLevelTransition() : ui->SuspendForLevelTransition();
  }
}

// Components that are already in the list keep the state that was stored first.
template <class T>
void GameplaySceneLifecycle::SwitchOff(std::vector<Switched>& list) {
  for (const Ref<T>& one : AllIn<T>(Object().HomeScene())) {
    const auto isKnown = [&](const Switched& known) { return known.component == Ref<Component>(one); };
    if (std::none_of(list.begin(), list.end(), isKnown)) list.push_back({one, one->IsEnabled()});
    one->SetEnabled(false);
  }
}

void GameplaySceneLifecycle::Freeze() {
  Scene& scene = Object().HomeScene();
  const Ref<mc> ball = mc::Instance();
  const Ref<Base> tower = Base::Instance();
  SwitchOff<Renderer>(looks_);
  SwitchOff<Collider>(looks_);
  for (const Ref<Body>& body : AllIn<Body>(scene)) {
    const auto isHeld = [&](const HeldBody& held) { return held.body == body; };
    if (ball && &body->Object() == &ball->Object()) continue;
    if (std::ranges::none_of(bodies_, isHeld)) {
      bodies_.push_back({body, body->IsKinematic(), body->DetectsCollisions()});
    }
    body->SetVelocity({});
    body->SetSpin({});
    body->SetKinematic(true);
    body->SetDetectsCollisions(false);
  }
  const std::vector<Ref<Particles>> effects = AllIn<Particles>(scene);
  for (const Ref<Particles>& effect : effects) {
    const bool goesOn = effect->IsPlaying() && effect->Style().loops;
    if (goesOn && !IsBelow(*effect, ball) && !IsBelow(*effect, tower)) ambientParticles_.push_back(effect);
  }
  for (const Ref<Particles>& effect : effects) effect->Clear();  // also clears the effects on its children
  for (const Ref<Sound>& sound : AllIn<Sound>(scene)) {
    if (sound->IsPlaying() && sound->Loops()) loopingAudio_.push_back(sound);
    sound->Stop();
  }
  SwitchOff<Camera>(behaviours_);
  SwitchOff<Light>(behaviours_);
  SwitchOff<PlayerController>(behaviours_);
  SwitchOff<TowerLight>(behaviours_);
  SwitchOff<Canvas>(behaviours_);
}

void GameplaySceneLifecycle::Restore(std::vector<Switched>& list) {
  for (const Switched& one : list) {
    if (one.component) one.component->SetEnabled(one.enabled);
  }
  list.clear();
}

void GameplaySceneLifecycle::GiveBack() {
  for (const HeldBody& held : bodies_) {
    if (!held.body) continue;
    held.body->SetDetectsCollisions(held.detectsCollisions);
    held.body->SetKinematic(held.kinematic);
  }
  bodies_.clear();
  Restore(behaviours_);
  for (const Ref<Sound>& sound : loopingAudio_) {
    if (sound && sound->IsAwake()) sound->Play();
  }
  for (const Ref<Particles>& effect : ambientParticles_) {
    if (effect) effect->Play();  // an inactive effect starts when it becomes active
  }
  loopingAudio_.clear();
  ambientParticles_.clear();
}

// ---- preparing the next level ----

void GameplaySceneLifecycle::Prepare(std::function<void()> ready, std::function<void(std::exception_ptr)> failed) {
  if (state_ == LifecycleState::Preparing) return;
  Suspend();
  if (state_ == LifecycleState::Preparing) return;  // a callback of Suspend has already started another preparation
  state_ = LifecycleState::Preparing;
  preparation_ = StartRoutine(RunPreparation(std::move(ready), std::move(failed)));
}

Routine GameplaySceneLifecycle::RunPreparation(std::function<void()> ready,
                                               std::function<void(std::exception_ptr)> failed) {
  const Turn::Moment mine = preparing_.Now();
  std::exception_ptr failure;
  const auto attempt = [&failure](auto step) {
    try {
      step();
    } catch (...) {
      failure = std::current_exception();
    }
  };

  attempt([] {
    Base::Instance()->SuspendForLevelTransition();
    Base::Instance()->ClearGeneratedObjects();
  });
  if (!failure) {
    co_await NextFrame();
    if (!mine) co_return;
    attempt([this] { BuildLevel(); });
  }
  const double deadline = Clock::ForegroundTime() + longestBuild;
  while (!failure && !baseInitialized_ && Clock::ForegroundTime() < deadline) co_await NextFrame();
  Base::OnBaseInitialized.Remove(this, &GameplaySceneLifecycle::OnLevelBuilt);
  if (!mine) co_return;

  attempt([&] {
    if (failure) return;
    if (!baseInitialized_) throw std::runtime_error("Gameplay level initialization did not finish.");
    Complete(ready);
  });
  if (!failure || !mine) co_return;
  const std::exception_ptr reason = failure;
  attempt([this] { Suspend(); });  // also suspends what the new level has added or switched on
  if (failed) failed(reason);
}

// Prepares the managers that come after `before`, up to `after`, in the order of LevelChangeOrder.
void GameplaySceneLifecycle::PrepareSurvivors(LevelChangeOrder before, LevelChangeOrder after) {
  for (const auto& one : AllSurvivors(Object().HomeScene())) {
    if (one && one->OrderAtLevelChange() > before && one->OrderAtLevelChange() <= after) one->PrepareForNewLevel();
  }
}

void GameplaySceneLifecycle::BuildLevel() {
  Restore(looks_);
  baseInitialized_ = false;
  Base::OnBaseInitialized.Add(this, &GameplaySceneLifecycle::OnLevelBuilt);
  GameManager::Instance()->PrepareForNewLevel();
  LevelManager::Instance()->PrepareForNewLevel();
  PrepareSurvivors(LevelChangeOrder::Level, LevelChangeOrder::Interface);
  if (const auto ui = Expected<UI>()) ui->Hud() ? ui->Hud()->ResetForNewLevel() : ui->ResetForNewLevel();
  PrepareSurvivors(LevelChangeOrder::Interface, LevelChangeOrder::Tower);
  Base::Instance()->PrepareForNewLevel();
  PrepareSurvivors(LevelChangeOrder::GameplayEntry, LevelChangeOrder::Race);
  mc::Instance()->ResetForNewLevel();
  if (const auto themes = Expected<ThemeManager>()) themes->RebindPlayerSkin();
  PrepareSurvivors(LevelChangeOrder::Tower, LevelChangeOrder::Boosters);
  MainCamera::Instance()->ResetForNewLevel();
  PrepareSurvivors(LevelChangeOrder::Boosters, LevelChangeOrder::GameplayEntry);
  PrepareSurvivors(LevelChangeOrder::Race, LevelChangeOrder::Others);
}

void GameplaySceneLifecycle::Complete(const std::function<void()>& ready) {
  const Turn::Moment mine = preparing_.Now();
  mc& ball = *mc::Instance();
  GameplaySpawnSafety::Validate(ball.m_rigidbody(), ball.StartPosition, Base::Instance()->startPlatform,
                                MainCamera::Instance()->GameplayCamera());
  Scenes::SetActive(Object().HomeScene());
  GameManager::Instance()->CompleteLevelPreparation();
  if (!mine) return;  // a callback has cancelled this preparation
  if (const auto themes = Expected<ThemeManager>()) themes->ApplyColorsNow();
  GiveBack();
  Base::Instance()->ResumeAfterLevelTransition();
  ball.ResumeAfterLevelTransition();
  MainCamera::Instance()->ResumeAfterLevelTransition();
  if (const auto ui = Expected<UI>()) ui->ResumeAfterLevelTransition();
  for (const auto& one : AllSurvivors(Object().HomeScene())) {
    if (one) one->ResumeAfterLevelTransition();
  }
  state_ = LifecycleState::Ready;
  VisualTransitionController::FadeIn.Raise();
  if (mine && ready) ready();
  if (mine) Tell(&SurvivesLevelChange::CompleteLevelPreparation);
}

void GameplaySceneLifecycle::Tell(void (SurvivesLevelChange::*step)()) {
  for (const auto& one : InOrder(All<SurvivesLevelChange>())) {
    if (one) (*one.*step)();
  }
}

}  // namespace game
