#pragma once
#include <vector>

#include "game/world/map/WorldV3AbstractIndicatorView.h"
#include "game/world/state/WorldV3StateModel.h"

// The marks on countries of the map of the world. WorldV3CountryView creates them.
namespace game {
struct WorldV3ActiveQuestModel;

// ---- countries to choose ----

class WorldV3AbstractCountryIndicatorView : public WorldV3AbstractIndicatorView {
 public:
  void StartIdleAnimation();  // the mark pulses

 protected:
  float GetScale() const override;
};

// A country without an owner.
class WorldV3UncapturedCountryIndicatorView : public WorldV3AbstractCountryIndicatorView {};

// A mark on a rival's country. Each time the player chooses the country, one of the rival's shields breaks.
class WorldV3OpponentCountryIndicatorView : public WorldV3AbstractCountryIndicatorView {
 public:
  Ref<Picture> profilePictureImage;   // set in the scene
  std::vector<Ref<Picture>> shields;  // three

  void SetPlayer(const WorldV3PlayerModel& player);

 private:
  void OnStart() override;
  void UpdateShields(int left);
  void Break(Picture& shield);
};

// ---- owners and actions ----

// A rival's picture.
class WorldV3OpponentProfileView : public WorldV3AbstractIndicatorView {
 public:
  Ref<Picture> profilePicture;  // set in the scene
  Ref<GameObject> crown;

  void SetPlayer(const WorldV3PlayerModel& player);
  void SetCrownEnabled(bool isEnabled);

  // ---- for callers outside this game ----
  void Destruct();
};

// The flag on one of the player's countries: the country can be upgraded, or is complete.
class WorldV3UpgradeIndicatorView : public WorldV3AbstractIndicatorView {
 public:
  Ref<GameObject> upgradeIcon, completedIcon;  // set in the scene

  void SetUpgradeState(const WorldV3CountryUpgradeModel& country);
  void UpdateView();
  void SetHighlighted(bool isHighlighted);  // true: enlarges the flag and draws it above all other marks

 private:
  void OnStart() override;
};

// The remaining time of a quest, on its country. Disappears when the quest is over.
class WorldV3QuestIndicatorView : public WorldV3AbstractIndicatorView {
 public:
  void SetQuest(const WorldV3ActiveQuestModel& quest);

 private:
  void OnFrame() override;
};

}  // namespace game
