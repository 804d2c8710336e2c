#include "game/save/sections/OnboardingData.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(OnboardingData, SaveDataBase, DidFirstMissionLevel, MissionOnboarded, MissionsTabOnboarded,
                        MissionNavBarButton, NewSkinFirstSelection, SkinShopVisited, SurveyShownCount, SurveyTaken)

static constexpr const char* surveyCount = PlayerPrefsKeys::SURVEY_SHOWN_COUNT;

// With `existenceCounts`, the flag is on if the preference exists, whatever its value.
static constexpr struct {
  const char* key;
  bool OnboardingData::* field;
  bool existenceCounts;
} flags[] = {
    {PlayerPrefsKeys::MISSION_DID_FIRST, &OnboardingData::DidFirstMissionLevel, false},
    {PlayerPrefsKeys::MISSION_ONBOARDED, &OnboardingData::MissionOnboarded, true},
    {PlayerPrefsKeys::MISSION_TAB_ONBOARDED, &OnboardingData::MissionsTabOnboarded, true},
    {PlayerPrefsKeys::MISSION_NAVBAR_BUTTON, &OnboardingData::MissionNavBarButton, false},
    {Constants::ABTests::Skin::c_NEW_SKIN_FIRST_SELECTION, &OnboardingData::NewSkinFirstSelection, true},
    {PlayerPrefsKeys::SKIN_SHOP_VISITED, &OnboardingData::SkinShopVisited, false},
    {PlayerPrefsKeys::SURVEY_TAKEN, &OnboardingData::SurveyTaken, false},
};

bool OnboardingData::IsEmpty() const {
  return SurveyShownCount <= 0 && std::ranges::none_of(flags, [this](const auto& flag) { return this->*flag.field; });
}

void OnboardingData::Merge(const OnboardingData& other) {
  for (const auto& flag : flags) this->*flag.field |= other.*flag.field;
  SurveyShownCount = std::max(SurveyShownCount, other.SurveyShownCount);
}

std::vector<std::string> OnboardingData::PlayerPrefsKeys() const {
  std::vector<std::string> keys = {surveyCount};
  for (const auto& flag : flags) keys.push_back(flag.key);
  return keys;
}

void OnboardingData::ImportFromPlayerPrefs() {
  for (const auto& flag : flags) {
    this->*flag.field = flag.existenceCounts ? Preferences::Has(flag.key) : Preferences::GetInt(flag.key) == 1;
  }
  SurveyShownCount = Preferences::GetInt(surveyCount);
}

void OnboardingData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(surveyCount, SurveyShownCount);
  for (const auto& flag : flags) {
    if (Preferences::Has(flag.key)) changed |= PrefsIO::Take(true, this->*flag.field);
  }
  if (changed) Changed();
}

void OnboardingData::WriteToPlayerPrefs() const {
  for (const auto& flag : flags) PrefsIO::SetBool(flag.key, this->*flag.field);
  PrefsIO::SetInt(surveyCount, SurveyShownCount);
}

}  // namespace game
