#pragma once
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// What the player has seen for the first time. Once on, a flag stays on.
class OnboardingData final : public SaveSection<OnboardingData> {
 public:
  bool DidFirstMissionLevel = false;
  bool MissionOnboarded = false;
  bool MissionsTabOnboarded = false;
  bool MissionNavBarButton = false;
  bool NewSkinFirstSelection = false;
  bool SkinShopVisited = false;
  int SurveyShownCount = 0;
  bool SurveyTaken = false;

  std::string Name() const override { return "onboarding"; }
  bool IsEmpty() const override;
  void Merge(const OnboardingData& other);

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();
};

}  // namespace game
