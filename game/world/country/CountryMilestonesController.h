#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"
#include "game/common/config/CurrencyValue.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

struct CountryMilestonesGiftPrizeModel {
  int chance = 0;  // weight in the draw; below 1: never drawn, unless all prizes are below 1
  CurrencyValue prize;
  std::string sprite = {};  // set by AssignSprites

  bool IsGem() const { return prize.Currency() == CurrencyTarnel::Vortel_GEM; }
  bool IsPaid() const { return IsGem() || prize.Currency() == CurrencyTarnel::Vortel_COIN; }  // others are only shown
  int DisplayedQuantity() const;
  static const base::Record& Fields();
};

struct CountryMilestonesGiftContentModel {
  std::vector<CountryMilestonesGiftPrizeModel> prizes;

  void AssignSprites();  // chooses richer pictures for larger amounts
  // `at`: from 0 up to, but not including, the sum of all chances. If this sum is 0, draws any prize.
  const CountryMilestonesGiftPrizeModel& Draw(int at) const;
  static const base::Record& Fields();
};

struct CountryMilestonesContentModel {
  std::vector<CountryMilestonesGiftContentModel> gifts;

  void AssignSprites();
  static const base::Record& Fields();
};

// Passes the gifts within a country to the screens that show them. Add this component to the object of
// WorldV3EconomyController, which knows their content.
class CountryMilestonesController : public SingletonMB<CountryMilestonesController> {
 public:
  static bool IsActive();
  static std::vector<float> Fractions();  // progress of the country at each gift

  void Initialize();  // later calls do nothing
  const CountryMilestonesContentModel& Content() const { return content_; }

 private:
  void OnCreated() override { Initialize(); }
  CountryMilestonesContentModel content_;
  bool isInitialized_ = false;
};

}  // namespace game
