#pragma once
#include <string>
#include <vector>

#include "game/Game.h"
#include "game/config/CurrencyValue.h"
#include "game/kits/SingletonMB.h"

namespace game {

struct CountryMilestonesGiftPrizeModel {
  int chance = 0;  // against the others; below 1 it is never drawn
  CurrencyValue prize;
  std::string sprite = {};  // see AssignSprites

  bool IsGem() const { return prize.Currency() == CurrencyTarnel::Vortel_GEM; }
  bool IsPaid() const { return IsGem() || prize.Currency() == CurrencyTarnel::Vortel_COIN; }  // others are only shown
  int DisplayedQuantity() const;
  static const base::Record& Fields();
};

struct CountryMilestonesGiftContentModel {
  std::vector<CountryMilestonesGiftPrizeModel> prizes;

  void AssignSprites();  // the more there is of a currency, the richer its picture
  // `at`: from 0 up to the sum of all chances, without it. Without any chance it is any of them.
  const CountryMilestonesGiftPrizeModel& Draw(int at) const;
  static const base::Record& Fields();
};

struct CountryMilestonesContentModel {
  std::vector<CountryMilestonesGiftContentModel> gifts;

  void AssignSprites();
  static const base::Record& Fields();
};

// Gifts on the way through a country: it gives them to the screens that show one. Lies beside the
// WorldV3EconomyController, which knows what is in them.
class CountryMilestonesController : public SingletonMB<CountryMilestonesController> {
 public:
  static bool IsActive();
  static std::vector<float> Fractions();  // how full the country is where they stand

  void Initialize();  // once
  const CountryMilestonesContentModel& Content() const { return content_; }

 private:
  void OnCreated() override { Initialize(); }
  CountryMilestonesContentModel content_;
  bool isInitialized_ = false;
};

}  // namespace game
