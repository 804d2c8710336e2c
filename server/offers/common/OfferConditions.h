#pragma once
#include <string>
#include <vector>

#include "base/Record.h"

// Whom an offer is meant for. OfferConditionRegistry compares it with the player.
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
  std::string Field;         // of the player
  OfferConditionOperator Operator = OfferConditionOperator::Unspecified;
  double Value = 0;
  std::string ToText() const;
  void Check() const;  // throws base::ArgumentError when it is no use
  bool operator==(const OfferConditionRule&) const = default;
  static const base::Record& Fields();
};

struct OfferConditionGroup {
  OfferConditionJoin Join = OfferConditionJoin::Unspecified;  // only with less than two rules
  std::vector<OfferConditionRule> Rules;                      // none: it is for everybody
  static const OfferConditionGroup Empty;
  bool operator==(const OfferConditionGroup&) const = default;
  static const base::Record& Fields();
  void Check() const;  // throws base::ArgumentError when it is no use
};

}  // namespace server
