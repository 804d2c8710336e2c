#pragma once
#include <vector>

#include "game/meta/worldmap/map/WorldV3AbstractIndicatorView.h"
#include "game/meta/worldmap/rules/WorldV3StateModel.h"

// What stands on countries of the map of the world. WorldV3CountryView places them.
namespace game {
struct WorldV3ActiveQuestModel;

// ---- a country that the player can choose ----

class WorldV3AbstractCountryIndicatorView : public WorldV3AbstractIndicatorView {
 public:
  void StartIdleAnimation();  // it breathes

 protected:
  float GetScale() const override;
};

// Nobody has it.
class WorldV3UncapturedCountryIndicatorView : public WorldV3AbstractCountryIndicatorView {};

// A rival has it. Each choice breaks one of his shields.
class WorldV3OpponentCountryIndicatorView : public WorldV3AbstractCountryIndicatorView {
 public:
  Ref<Picture> profilePictureImage;   // placed by the author
  std::vector<Ref<Picture>> shields;  // three

  void SetPlayer(const WorldV3PlayerModel& player);

 private:
  void OnStart() override;
  void UpdateShields(int left);
  void Break(Picture& shield);
};

// ---- who has a country, and what can be done there ----

// A rival's face.
class WorldV3OpponentProfileView : public WorldV3AbstractIndicatorView {
 public:
  Ref<Picture> profilePicture;  // placed by the author
  Ref<GameObject> crown;

  void SetPlayer(const WorldV3PlayerModel& player);
  void SetCrownEnabled(bool isEnabled);
  void Destruct();
};

// The flag on one of the player's countries: it can earn more, or is complete.
class WorldV3UpgradeIndicatorView : public WorldV3AbstractIndicatorView {
 public:
  Ref<GameObject> upgradeIcon, completedIcon;  // placed by the author

  void SetUpgradeState(const WorldV3CountryUpgradeModel& country);
  void UpdateView();
  void SetHighlighted(bool isHighlighted);  // larger and over the others, then under them

 private:
  void OnStart() override;
};

// The time in which a country can be won. It leaves the map when that is over.
class WorldV3QuestIndicatorView : public WorldV3AbstractIndicatorView {
 public:
  void SetQuest(const WorldV3ActiveQuestModel& quest);

 private:
  void OnFrame() override;
};

}  // namespace game
