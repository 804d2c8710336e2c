#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/BaseSceneManager.h"

namespace engine {
class Rect;
}

namespace game {
class GameplayHudController;
class PreStartScreen;
enum class GamePhase;

// The interface of a level: the parts that other code needs to find, the drawer below the settings button, and the
// steps between levels. The HUD is on the same object.
class UI : public BaseSceneManager<UI> {
 public:
  Ref<GameObject> topBar;
  Ref<Rect> safeArea;
  Ref<Rect> currencyBlock;          // target of flying coins
  Ref<GameObject> blockingOverlay;  // blocks touches for a moment after the scene has been loaded; may be null
  Ref<Label> bestText;
  Ref<PreStartScreen> preStartScreen;
  Ref<Button> soundButton, gdprButton, moreButton;  // in the drawer: sound, privacy, all settings
  Ref<Button> gcButton;                             // the platform's leaderboard; shown with the drawer
  Ref<Picture> filledShop;                          // on the shop's button: the share of balls that the player owns
  Ref<Particles> sparksVfx;
  Ref<Label> coinsIncrementText;
  Ref<Group> belowSettings;  // hidden while the drawer is open
  bool isNewCative = false;  // never read

  float fillAmount = 0;  // fill of filledShop

  Ref<GameplayHudController> Hud();
  Ref<GameObject> Best() const;  // the object that shows the best score
  bool IsPreStartScreenAvailable() const;
  void HideTopBar();
  void TryCloseBlockingOverlay();
  void SettingsClicked();  // opens or closes the drawer
  void ShowGDPR();
  void SoundsClicked();
  void ShowGC();
  void Revive();  // in exchange for a video

  void CheckWinBallConditions() {}  // does nothing: the HUD no longer offers a ball as a prize

  // Called between levels of the same scene. The HUD calls SuspendForLevelTransition and ResetForNewLevel, the game
  // flow calls ResumeAfterLevelTransition.
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

  // ---- for callers outside this game ----
  void ReviveCoins();  // takes one coin. Also revives a player without coins
  void ActivateWinBallButton(bool) {}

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
