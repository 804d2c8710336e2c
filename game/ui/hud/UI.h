#pragma once
#include "game/Game.h"
#include "game/kits/BaseSceneManager.h"

namespace engine {
class Rect;
}

namespace game {
class GameplayHudController;
class PreStartScreen;
enum class GamePhase;

// The interface of a level as a whole: what other parts of the game need to find on it, the drawer below its settings
// button, and its share in the way from level to level. The HUD lies on the same object.
class UI : public BaseSceneManager<UI> {
 public:
  Ref<GameObject> topBar;
  Ref<Rect> safeArea;
  Ref<Rect> currencyBlock;          // coins fly there
  Ref<GameObject> blockingOverlay;  // takes the touches of the first moment
  Ref<Label> bestText;
  Ref<PreStartScreen> preStartScreen;
  Ref<Button> soundButton, gdprButton, moreButton;  // in the drawer: sound, privacy, all settings
  Ref<Button> gcButton;                             // the platform's leaderboard; goes with the drawer
  Ref<Picture> filledShop;                          // on the way into the shop: the share of the balls that he has
  Ref<Particles> sparksVfx;
  Ref<Label> coinsIncrementText;
  Ref<Group> belowSettings;  // gives way to the drawer
  bool isNewCative = false;  // the player has never played before

  float fillAmount = 0;               // of filledShop
  bool isCollectingFinished = false;  // for whoever lets coins fly; a new level begins without

  Ref<GameplayHudController> Hud();
  Ref<GameObject> Best() const;  // the best score
  bool IsPreStartScreenAvailable() const;
  void HideTopBar();
  void TryCloseBlockingOverlay();
  void SettingsClicked();  // opens and closes the drawer
  void ShowGDPR();
  void SoundsClicked();
  void ShowGC();
  void Revive();       // for a video
  void ReviveCoins();  // for a coin

  // The offer to win a ball is over: without effect.
  void CheckWinBallConditions() {}
  void ActivateWinBallButton(bool) {}

  // The HUD calls them from level to level in the same scene, and the game flow the last one.
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnFrame() override;
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void ShowBest();
  void ReportDaysPlayed();
  void SetDrawerOpen(bool open);
  void ClaimRewards();
  void ShowSound();

  Ref<GameplayHudController> hud_;
  bool isDrawerOpen_ = false;
};

}  // namespace game
