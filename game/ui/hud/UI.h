#pragma once
#include "base/Log.h"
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
  Ref<Group> belowSettings;                         // gives way to the drawer
  bool isNewCative = false;                         // the player has never played before

  Ref<GameplayHudController> Hud();
  bool IsPreStartScreenAvailable() const;
  void HideTopBar();
  void TryCloseBlockingOverlay();
  void SettingsClicked();  // opens and closes the drawer
  void ShowGDPR();
  void ShowGC() { LogInfo("This platform has no leaderboards."); }
  void Revive();       // for a video
  void ReviveCoins();  // for a coin

  // The game flow calls them from level to level in the same scene.
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void ShowBest();
  void ReportDaysPlayed();
  void SetDrawerOpen(bool open);
  void SoundsClicked();
  void ShowSound();

  Ref<GameplayHudController> hud_;
};

}  // namespace game
