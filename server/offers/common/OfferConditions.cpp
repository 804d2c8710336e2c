#include "server/offers/common/OfferConditions.h"

#include <cmath>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Text.h"
#include "server/offers/common/OfferProduct.h"

namespace server {
ENUM_NAMES(OfferConditionJoin, Unspecified, And, Or)
ENUM_NAMES(OfferConditionOperator, Unspecified, GreaterThanOrEqual, LessThanOrEqual, GreaterThan, LessThan, Equal)
RECORD_FIELDS(OfferConditionRule, Field, Operator, Value)
RECORD_FIELDS(OfferConditionGroup, Join, Rules)

std::string OfferConditionRule::ToText() const {
  return base::Format("{} {} {}", Field, base::NameOf(Operator), Value);
}

void OfferConditionGroup::Check() const {
  for (const OfferConditionRule& rule : Rules) {
    if (base::IsBlank(rule.Field)) throw base::ArgumentError("A condition field is required.", "field");
    if (rule.Operator == OfferConditionOperator::Unspecified) {
      throw base::ArgumentRangeError("A condition operator is required.", "conditionOperator", "Unspecified");
    }
    if (!std::isfinite(rule.Value)) {
      throw base::ArgumentRangeError("A condition value must be finite.", "value", std::to_string(rule.Value));
    }
  }
  if (Join == OfferConditionJoin::Unspecified && Rules.size() > 1) {
    throw base::ArgumentError(
        base::Format("A condition group with {} rules must specify a join (And or Or).", Rules.size()), "join");
  }
}

}  // namespace server
