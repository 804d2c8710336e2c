/*
 * Runs a mission from loading to leaving: it counts pick-ups against an objective, shows the
 * progress, pays the reward and opens the objective, revive and end screens. ResetForNewLevel
 * clears the previous level and sets the objective, and has to run before OnMissionLevelLoaded,
 * which lowers that objective if needed and takes over the active mission. While `activeMission_`
 * is null, phase changes and completion are ignored. `isWon_` limits the payment to one per level
 * and decides whether EndMission puts the old score back. Screens come from popup requests or from
 * objects placed in the scene.
 */
#include "game/run/missions/MissionLevelScreenManager.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Rect.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupView.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/ball/mc.h"
#include "game/run/boosters/BoostersManager.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/hud/CoinView.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionLevelEndScreen.h"
#include "game/run/missions/MissionObjectiveScreen.h"
#include "game/run/missions/MissionPickUp.h"
#include "game/run/missions/MissionReviveScreen.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr float COLLECTION_POSITION_ANIMATION_DURATION = 0.5f;

// Requests the popup. Returns false if the scene places the screen instead, which is already open then.
template <class Screen>
static bool ShowPopup(Component& owner, const char* id, const Ref<Screen>& placed,
                      const std::function<void(Screen&)>& fill) {
  // The result is also true if no screen is placed, so the caller still registers its handler for
  // a popup that fails.
  if (ScenePopupBindings::Show<Screen>(owner, id, fill) || !placed) return true;
  placed->Object().SetActive(true);
  fill(*placed);
  return false;
}
static void HidePlaced(const Ref<Component>& screen) {
  // A screen below a PopupView belongs to a popup and is left alone here; only screens placed
  // directly in the scene are switched off.
  if (screen && !screen->FindAbove<PopupView>()) screen->Object().SetActive(false);
}

void MissionLevelScreenManager::OnCreated() {
  FSMManager::onGamePhaseChanged.Add(this, &MissionLevelScreenManager::OnGamePhaseChanged);
  Get<MissionsManager>()->onMissionLevelLoaded.Add(this, &MissionLevelScreenManager::OnMissionLevelLoaded);
}

// ---- level changes ----

void MissionLevelScreenManager::SuspendForLevelTransition() {
  // Outdates the callback of a running interstitial, so it cannot open the end screen over the
  // next level.
  level_.Next();
  StopTweens(this);
  if (levelEndScreen) levelEndScreen->SuspendForLevelTransition();
}

void MissionLevelScreenManager::EndMission() {
  // Taking the pointer out makes a second call do nothing. The score returns to its value at
  // loading only if the mission was not won and `restoresScore` is set.
  if (std::exchange(activeMission_, nullptr) && !isWon_ && restoresScore) PlayerScoreSystem::SetScore(scoreBefore_);
}

void MissionLevelScreenManager::ResetForNewLevel() {
  ResetForNewLevel(Config<KWZMissionConfig>().CollectibleObjectiveCount);
}
void MissionLevelScreenManager::ResetForNewLevel(int objective) {
  SuspendForLevelTransition();
  // Has to come before `isWon_` is cleared below, or a won mission would be treated as lost and
  // its score put back.
  EndMission();
  MissionReviveDone = isWon_ = false;
  collected_ = 0;
  objective_ = objective;
  ShowCount();
  Show(missionProgressViewObject, false);
  HidePlaced(missionObjectivePopup);
  HidePlaced(levelEndScreen);
  HidePlaced(reviveScreen);
  // Releases the block that OnMissionLevelLoaded has set.
  NavBarManager::UnblockNavBarVisibility(this, true);
}

// ---- the level ----

void MissionLevelScreenManager::OnMissionLevelLoaded() {
  // The event needs an active mission: its title and reward are read below without a test.
  activeMission_ = Get<MissionsManager>()->GetActiveMissionDatas();
  scoreBefore_ = PlayerScoreSystem::Total();
  // Keeps the objective within reach: 10 wanted but 7 in the level gives 7. If none are found the
  // objective stays, since 0 would turn every finish into a win.
  if (const int all = static_cast<int>(std::ssize(All<MissionPickUp>())); all > 0)
    objective_ = std::min(objective_, all);
  if (const Ref<CoinView> purse = CoinView::Instance()) purse->Hide();  // returns with the next level
  NavBarManager::BlockNavBarVisibility(this);
  SetText(ribbonText, LocalizationManager::Capitals(activeMission_->Title()));
  SetTopBarBooster(activeMission_->rewardType);
  SetCollectionProgressBooster(activeMission_->rewardType);
  Show(collectionProgressionCompleteObject, false);
  // Undoes the previous mission, which may have moved the counter to the completed anchor or been
  // stopped in the middle of a punch.
  if (collection) {
    collection->Place().SetScale(1);
    collection->SetPosition(collectionProgressionActiveAnchor);
  }
  Show(collection, false);  // shown from the first move on
  ShowCount();
  Show(missionRibbon, true);
  Show(missionTopBarProgression, false);
  Show(missionProgressViewObject, true);
  // The objective opens by itself only as long as the stored MISSION_DID_FIRST is 0.
  if (Preferences::GetInt(PlayerPrefsKeys::MISSION_DID_FIRST) == 0) ShowObjective();
}

void MissionLevelScreenManager::SetTopBarBooster(MissionRewardType type) {
  SetSprite(topBarBooster, BoostersManager::PictureOf(BoostersManager::BoosterFor(type)));
  if (activeMission_) SetText(topBarBoosterQuantity, Format("x{}", activeMission_->rewardQuantity));
}
void MissionLevelScreenManager::SetCollectionProgressBooster(MissionRewardType type) {
  SetSprite(collectionProgressionBooster, BoostersManager::PictureOf(BoostersManager::BoosterFor(type)));
}

void MissionLevelScreenManager::ShowObjective() {
  ShowPopup<MissionObjectiveScreen>(*this, GamePopupRequests::MissionObjective, missionObjectivePopup,
                                    [this](auto& screen) {
                                      if (activeMission_) screen.Show(*activeMission_, objective_);
                                    });
}

void MissionLevelScreenManager::OnGamePhaseChanged(GamePhase, GamePhase phase) {
  if (!activeMission_) return;
  // A revive offer still waiting for its delay must not open once the run has ended.
  if (phase == GamePhase::END) offer_.Stop();
  // The flag also keeps EndMission from putting the old score back.
  if (phase == GamePhase::SUCCESS) isWon_ = true;  // missions without a finish ring end here
  if (phase == GamePhase::FAILURE || phase == GamePhase::END) Show(missionProgressViewObject, false);
  if (phase != GamePhase::GAME) return;
  // Reverses the hiding done at FAILURE if play goes on.
  Show(missionProgressViewObject, true);
  Show(missionRibbon, false);
  Show(missionTopBarProgression, true);
  Show(collection, true);
}

void MissionLevelScreenManager::ShowCount() {
  SetText(collectionText, Format("{} / {}", collected_, objective_));
  // The lower bound of 1 avoids a division by zero; 3 of 12 fills a quarter.
  SetFill(collectionProgressionImage, static_cast<float>(collected_) / static_cast<float>(std::max(objective_, 1)));
}

void MissionLevelScreenManager::AddCollectibleToProgressionAndCheckCompletion() {
  // Surplus pick-ups are ignored, so the count meets the objective once and the completion steps
  // below run once per level.
  if (collected_ >= objective_) return;
  ++collected_;
  ShowCount();
  const bool isDone = collected_ == objective_;
  if (isDone) Show(collectionProgressionCompleteObject, true);
  // The count is already updated, so without this view only the animation is lost.
  if (!collection) return;
  FinishTweens(collection->Place());
  collection->Place().ScaleTo(isDone ? 1.25f : 1.08f, 0.25f).Punch().Play(this);
  if (!isDone) return;
  collection->MoveTo(collectionProgressionCompletedAnchor, COLLECTION_POSITION_ANIMATION_DURATION)
      .Ease(Ease::InCubic)
      .Play(this);
}

// ---- the end of the level ----

// Pays the boosters first: an advert or the end of the program may follow.
void MissionLevelScreenManager::OnMissionLevelCompleted() {
  if (!activeMission_) return;
  const bool missed = collected_ < objective_;
  // A miss pays nothing here; the end screen can still call MissionFinishAction after a video.
  if (!missed) MissionFinishAction();
  if (LevelChoice::Type() == LevelType::MISSION) LevelChoice::Finish();
  Show(missionProgressViewObject, false);
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  // This interstitial follows wins only. A miss goes straight to the end screen, which has its own
  // advert on leaving.
  if (missed || !Config<KWZMissionConfig>().OnFinishWinFS || !ads || !sdk::MorvikTevla::IsInterstitialAvailable()) {
    return ShowEndScreen();
  }
  // The callback counts only for this level; after a level change it is dropped.
  ads->ShowInterstitial(level_.Only([this] { ShowEndScreen(); }), "FSMissionFinish");
}

void MissionLevelScreenManager::GetCorrespondingReward(MissionRewardType type, int quantity) {
  const Ref<BoostersManager> boosters = BoostersManager::Instance();
  if (boosters) boosters->AddBoosterQuantity(BoostersManager::BoosterFor(type), quantity);
}

void MissionLevelScreenManager::MissionFinishAction() {
  // Reached from the finish and from the end screen's video, but pays once: the exchange sets the
  // flag and returns its former value. The mission is tested first, so the flag stays unset
  // without one.
  if (!activeMission_ || std::exchange(isWon_, true)) return;
  GetCorrespondingReward(activeMission_->rewardType, activeMission_->rewardQuantity);
  Get<MissionsManager>()->SetCurrentMissionCompleted();
}

void MissionLevelScreenManager::ShowEndScreen() {
  const auto opened = [this](MissionLevelEndScreen& screen) {
    // The mission may have ended between the request and the opening of the popup.
    if (!activeMission_) return;
    if (const Ref<mc> ball = Expected<mc>()) {
      ball->bounceHapticLocked = true;
      ball->StopBall();
    }
    screen.ShowEndScreen(*activeMission_, collected_, objective_);
  };
  // A placed screen is open by now and cannot fail. For a requested popup, failure leads out of
  // the mission, because the button to continue would be missing.
  if (!ShowPopup<MissionLevelEndScreen>(*this, GamePopupRequests::MissionEnd, levelEndScreen, opened)) return;
  ScenePopupBindings::WhenItFails(*this, GamePopupRequests::MissionEnd, [this] { QuitCurrentMission(); });
}

void MissionLevelScreenManager::ShowMissionRevive() {
  const Ref<ReviveManager> revives = ReviveManager::Instance();
  // Without a manager or a positive delay the offer comes at once. Otherwise it waits in `offer_`,
  // which the END phase stops.
  if (!revives || revives->secondsToSeeDeath <= 0) return OfferRevive();
  offer_ = CallAfter(this, Seconds(revives->secondsToSeeDeath), [this] { OfferRevive(); });
}

void MissionLevelScreenManager::OfferRevive() {
  const auto opened = [this](MissionReviveScreen& screen) {
    if (!activeMission_) return;
    screen.OpenReviveScreen(*activeMission_, collected_, objective_);
    Get<MissionsManager>()->Tracking(false);
  };
  if (!ShowPopup<MissionReviveScreen>(*this, GamePopupRequests::MissionRevive, reviveScreen, opened)) return;
  ScenePopupBindings::WhenItFails(*this, GamePopupRequests::MissionRevive, [this] {
    const Ref<mc> ball = mc::Instance();
    // If the ball is active the run goes on, and a failed popup needs no answer.
    if (ball && !ball->isActive) QuitCurrentMission();  // nothing else leads out of the lost run
  });
}

void MissionLevelScreenManager::QuitCurrentMission() {
  // OnMissionLevelCompleted may have finished the choice already, so the type is tested before
  // finishing it here.
  if (LevelChoice::Type() == LevelType::MISSION) LevelChoice::Finish();
  if (const Ref<GameManager> game = Expected<GameManager>()) game->ReloadScene();
}

}  // namespace game
