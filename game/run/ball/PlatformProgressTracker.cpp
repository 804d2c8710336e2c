#include "game/run/ball/PlatformProgressTracker.h"

#include <algorithm>

#include "engine/platform/Clock.h"
#include "engine/render/Material.h"
#include "engine/render/Particles.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/ball/PlatformDestructionSystem.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/ballskins/SkinAchievementManager.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/finish/ScoreStreak.h"
#include "game/run/flow/GameManager.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/run/tower/RingBreak.h"
#include "game/run/tower/RingDebris.h"

namespace game {
using Sounds = SagaMapSoundEffectType;

namespace {
constexpr int ringsForFeat = 6;
}  // namespace

int PlatformProgressTracker::ComboStep() { return Base::levelNumber(); }
bool PlatformProgressTracker::IsCharged(int combo) { return combo > 3 * ComboStep(); }

void PlatformProgressTracker::Update() {
  const Ref<Base> tower = Base::Instance();
  if (!player_.isActive() || !tower) return;
  if (!level_.hasLeftStart) LeaveStart(*tower);
  const int count = static_cast<int>(tower->platforms.size());
  if (count == 0) return;
  int& index = player_.currentPlatformId();
  index = std::clamp(index, 0, count - 1);
  while (index < count - 1 && tower->IsReplaced(index)) ++index;
  if (index != level_.lastNotifiedIndex || count != level_.lastNotifiedCount) {
    level_.lastNotifiedIndex = index;
    level_.lastNotifiedCount = count;
    player_.OnCurentPlatformID(index, count - 1);
    if (index >= Base::PlatformCount()) return;  // a subscriber has cleared the tower
  }

  const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(index)];
  if (!ring) return;
  if (ring != level_.cachedPlatform) {
    level_.cachedPlatform = ring;
    level_.cachedView = ring->Get<GamePlatformView>();
  }
  if (level_.cachedView && player_.transform().Position().y < ring->Place().Position().y) Pass(*ring);
}

void PlatformProgressTracker::CatchUp(const Transform& touched) {
  const Ref<Base> tower = Base::Instance();
  const Ref<GamePlatformView> reached = touched.FindAbove<GamePlatformView>();
  for (int before = -1; tower && before != player_.currentPlatformId();) {
    before = player_.currentPlatformId();
    if (before < 0 || before >= Base::PlatformCount() - 1) return;
    const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(before)];
    if (!ring || ring->Get<GamePlatformView>() == reached) return;
    Update();
  }
}

void PlatformProgressTracker::BreakPassed(GameObject& ring) {
  HapticController::Play(HapticPreset::Light, HapticPreset::Selection);
  player_.PlayerPresentationSystem().PlaySound(Sounds::Pass, player_.pitch());
  player_.StartRoutine(player_.Destruction().destroyLayerCoroutine(ring, nullptr));
}

// Breaks the start platform if it does not count as a ring, since it would hide the ball on the first ring.
void PlatformProgressTracker::LeaveStart(const Base& tower) {
  const Ref<GameObject> start = tower.startPlatform;
  if (!start || tower.platforms.empty() || tower.CountsStart()) return;
  if (player_.transform().Position().y >= start->Place().Position().y) return;
  level_.hasLeftStart = true;
  if (start->IsActive() && Config<StartPlatformDestroyableConfig>().IsEnabled) BreakPassed(*start);
}

// Does nothing if the start platform counts as a ring: in this case the boost breaks it like the other rings.
void PlatformProgressTracker::SmashStart() {
  const Ref<Base> tower = Base::Instance();
  const Ref<GameObject> start = tower ? tower->startPlatform : nullptr;
  if (!start || !start->IsActive() || tower->CountsStart()) return;
  const bool isSeen = player_.transform().Object().IsActiveInScene();  // routines do not run while the ball is inactive
  if (!isSeen || !Config<StartPlatformDestroyableConfig>().IsEnabled) return start->SetActive(false);
  level_.hasLeftStart = true;
  TintBroken(*start);
  player_.StartRoutine(player_.Destruction().destroyLayerCoroutine(start, nullptr));
}

void PlatformProgressTracker::Pass(GameObject& ring) {
  const Ref<Transform> touched = player_.currentPlatform();
  const bool isTouched = touched && touched->FindAbove<GamePlatformView>() == level_.cachedView;
  if (!isTouched) SingularMissionsManager::Report("PASS_PLATFORMS", 1);
  if (level_.cachedView->IsDestructible) {
    BreakPassed(ring);
  } else if (RingDebris::CurrentStyle().clearsView) {
    DrawBackRing(ring);
  }

  PlayerRunTracking& tracking = player_.PlayerRunTrackingSystem();
  tracking.hasPassedFirstPlatform = true;
  // Passing a ring starts the attempt, unless there is no connection. Without a connection, the next ring tries again.
  if (const Ref<GameManager> game = Expected<GameManager>(); game && !game->playClicked) game->OnPlayClicked();
  tracking.ResetCurrentPlatformBounceCount();

  const bool scores = !(LevelFinishFeelEvents::AnyEnabled() && player_.PlayerRunFlowSystem().isBonusEndStarted());
  if (!scores) {
    const Ref<BonusEndPlatformView> step = ring.Get<BonusEndPlatformView>();
    if (step && step->Value >= 1 && !step->isFinishPlatform) {
      LevelFinishFeelEvents::RaiseMultiplierPlatformPassed(ring.Place().Position(), step->PlatformColor);
    }
  }

  const bool bounced = touched && touched->Parent() && touched->Parent() == Ref<Transform>(ring.Place());
  if (bounced) {
    PassAfterBounce(scores);
  } else {
    PassClean(scores);
  }
  lastPassTime = Clock::GameTime();
  player_.currentPlatform() = nullptr;
}

void PlatformProgressTracker::PassClean(bool scores) {
  PlayerRunTracking& tracking = player_.PlayerRunTrackingSystem();
  int& combo = player_.scoreInRow();
  if (player_.onFever()) ++tracking.feverPlatformCount;
  ++player_.currentPlatformId();
  if (scores) {
    ScoreStreak::Award(combo);
    if (player_.showScoreTextOnPlatformPass()) player_.ReportScoreAward(combo);
  }
  combo += ComboStep();
  if (IsCharged(combo)) player_.PowerUps().StartFever();
  ++platformsInRow;
  ReportFall();
  tracking.CheckFeverPlatformPassed();
  if (platformsInRow == ringsForFeat) SkinAchievementManager::SetChallengeStatus(SkinChallenge::SixFloors, true);
}

// Counts the ring on which the fall has begun as the first ring.
void PlatformProgressTracker::ReportFall() const {
  if (platformsInRow == 2) SingularMissionsManager::Report("DOUBLE_FALLS", 1);
  if (platformsInRow == 3) SingularMissionsManager::Report("TRIPLE_FALLS", 1);
  if (platformsInRow == 5) SingularMissionsManager::Report("LONG_FALLS", 1);
}

// Called if the surface on which the ball has bounced is still a direct child of the ring. Such a bounce ends the
// combo. The ring below is skipped: it neither counts nor breaks. No ring of our levels leads here: their surfaces are
// children of their pieces, and panes of glass have left the ring by now.
void PlatformProgressTracker::PassAfterBounce(bool scores) {
  int& combo = player_.scoreInRow();
  player_.currentPlatformId() += 2;
  if (scores) {
    ScoreStreak::Award(combo);
    if (!ScoreStreak::Enabled()) player_.ReportScoreAward(combo);
    player_.ReportComboAward(combo, false);
  }
  combo = ComboStep();
  platformsInRow = 0;
}

void PlatformProgressTracker::ForceDestroy(Ref<Transform>, bool isBounce, bool showFeedback) {
  const Ref<Base> tower = Base::Instance();
  int& index = player_.currentPlatformId();
  if (!tower || index < 0 || index >= static_cast<int>(tower->platforms.size()) - 1) return;  // never breaks the finish
  const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(index)];
  if (!ring || ring->Get<BonusEndPlatformView>()) return;

  const bool quiet = player_.isInBoost() && player_.PowerUps().currentBoostType != FeverTypes::Default;
  if (const Ref<Particles> splash = player_.extraSplash(); splash && !quiet) splash->Play();

  const int combo = player_.scoreInRow();
  if (LevelManager::CurrentType() != LevelType::MISSION) {
    player_.ReportScoreAward(combo);
    if (showFeedback) player_.ReportComboAward(combo, false);
  }
  ScoreStreak::Award(combo);
  if (!player_.isInBoost()) ScoreStreak::Bank();

  TintBroken(*ring);
  player_.StartRoutine(player_.Destruction().destroyLayerCoroutine(ring, nullptr));
  HapticController::Play(HapticPreset::Medium);
  if (isBounce) {
    player_.PlayerPresentationSystem().PlaySound(Sounds::Combo, 1);
    player_.setUpvelocity() = true;
    player_.PlayerPresentationSystem().DoSplashAnim();
  } else {
    player_.PlayerPresentationSystem().PlaySound(Sounds::Pass, player_.pitch());
  }
  ++index;
}

// Gives the pieces the final colours of the ball or of the fever, even if the ball itself is still fading to them.
void PlatformProgressTracker::TintBroken(GameObject& ring) {
  const Ref<Material> ball = player_.mcMat(), broken = player_.brokenMat();
  if (!ball) return;
  if (broken) {
    const Ref<Material> fire = player_.IsBurning() ? player_.burningMat() : nullptr;
    const Material& colours = fire ? *fire : *ball;
    const Color lit = colours.Color("_MidColor");
    broken->SetColor("_MidColor", lit);
    broken->SetColor("_ColorMain", colours.Color("_ColorMain"));
    broken->SetColor("_SpecColor", Mix(lit, Color::White, 0.2f));
  }
  for (Transform* piece : ring.Place().Children()) {
    if (const Ref<Renderer> look = piece->Get<Renderer>()) look->SetMaterial(broken ? broken : ball);
  }
}

void PlatformProgressTracker::BreakLayer(GameObject& go, int combo) {
  player_.PlayerPresentationSystem().PlaySound(Sounds::Pass, static_cast<float>(combo) * 0.1f + 1);
  player_.scoreInRow() = combo >= 3 ? 1000 : 0;
  HapticController::Play(HapticPreset::Light);
  player_.StartRoutine(player_.Destruction().destroyLayerCoroutine(go, nullptr));
}

void PlatformProgressTracker::ResetForNewLevel() {
  FallState::operator=({});
  level_ = {};
}

}  // namespace game
