#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

// Which players an offer is meant for. Evaluated by OfferConditionRegistry.
namespace server {

enum class OfferConditionJoin { Unspecified = 0, And = 1, Or = 2 };
const base::EnumNames& NamesOf(OfferConditionJoin);
enum class OfferConditionOperator {
  Unspecified = 0,
  GreaterThanOrEqual = 1,
  LessThanOrEqual = 2,
  GreaterThan = 3,
  LessThan = 4,
  Equal = 5,
};
const base::EnumNames& NamesOf(OfferConditionOperator);

struct OfferConditionRule {  // "level GreaterThanOrEqual 5"
  std::string Field;         // a value of the player, as IOfferConditionProvider knows it
  OfferConditionOperator Operator = OfferConditionOperator::Unspecified;
  double Value = 0;
  std::string ToText() const;
  void Check() const;  // throws base::ArgumentError if the rule is invalid
  bool operator==(const OfferConditionRule&) const = default;
  static const base::Record& Fields();
};

struct OfferConditionGroup {
  OfferConditionJoin Join = OfferConditionJoin::Unspecified;  // Unspecified is valid only with fewer than two rules
  std::vector<OfferConditionRule> Rules;                      // empty: the offer is for every player
  static const OfferConditionGroup Empty;
  bool operator==(const OfferConditionGroup&) const = default;
  static const base::Record& Fields();
  void Check() const;  // throws base::ArgumentError if the group is invalid
};

}  // namespace server
