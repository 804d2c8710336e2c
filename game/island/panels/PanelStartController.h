#pragma once
#include "engine/ui/Slider.h"
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class BuildNotifier;
class ScreenNotifier;

// "PanelStart", over the tower. One button gives energy for a video, another one leads to the island, and a switch
// turns on automatic play. The configuration selects one of two such switches: the first costs tokens, the second is
// free.
class PanelStartController : public GSUIPanelController {
 public:
  Ref<GameObject> btnRvHammer;
  Ref<Group> btnBuild;
  Ref<BuildNotifier> buildNotifier;
  Ref<Toggle> btnAutoPlay, btnAutoPlay2;
  Ref<GameObject> btnAutoPlayContainer;              // of `btnAutoPlay2`
  Ref<Label> textAutoPlay;                           // number of tokens
  Ref<ScreenNotifier> notifier;                      // explains tokens; may be null
  Ref<GameObject> tokenBadge;                        // hidden without tokens; may be null
  Ref<Label> textAutoPlayLabel, textAutoPlayLabel2;  // "ON" or "OFF" on each switch; may be null

  void SetData(const std::vector<std::string>& arguments) override;
  bool IsInGame = false;  // during a round

  void OnRVHammer();
  void OnRVHammerResult(bool isWatched);
  void OnBuildButton();
  void OnAutoPlayToggle();
  void OnEnergyChange(int amount);
  void OnTokenChange(int amount);
  void OnAutoPlayChange(bool isOn);
  void OnIndicatorChanged(int count);  // number of repairs and new levels that the player can pay for

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void ShowState();
  void SetInGame(bool isInGame);
  void Move(int slot, float seconds);
  void SwitchOff(const Ref<Toggle>& toggle);  // if the toggle is on, does the same as a tap on it
  Ref<Toggle> ActiveToggle() const;
};

}  // namespace game
