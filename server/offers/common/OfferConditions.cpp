/*
 * Checks offer conditions and turns rules into text. The check of a group covers the value of its
 * join, then its rules in order, and last whether several rules have a join; the first fault found
 * is thrown.
 */
#include "server/offers/common/OfferConditions.h"

#include <cmath>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/Text.h"

namespace server {
ENUM_NAMES(OfferConditionJoin, Unspecified, And, Or)
ENUM_NAMES(OfferConditionOperator, Unspecified, GreaterThanOrEqual, LessThanOrEqual, GreaterThan, LessThan, Equal)
RECORD_FIELDS(OfferConditionRule, Field, Operator, Value)
RECORD_FIELDS(OfferConditionGroup, Join, Rules)

const OfferConditionGroup OfferConditionGroup::Empty;

std::string OfferConditionRule::ToText() const {
  return base::Format("{} {} {}", Field, base::NameOf(Operator), Value);
}

void OfferConditionRule::Check() const {
  if (base::IsBlank(Field)) throw base::ArgumentError("A condition field is required.", "field");
  // Relies on the operators being numbered without gaps: 1 to 5 pass, while 0 (Unspecified) and 6
  // are rejected.
  if (Operator < OfferConditionOperator::GreaterThanOrEqual || Operator > OfferConditionOperator::Equal) {
    throw base::ArgumentRangeError("A condition operator is required.", "conditionOperator",
                                   std::to_string(static_cast<int>(Operator)));
  }
  // Comparisons with NaN are false, so such a rule could not be met by any known value.
  if (!std::isfinite(Value)) {
    throw base::ArgumentRangeError("A condition value must be finite.", "value", std::to_string(Value));
  }
}

void OfferConditionGroup::Check() const {
  if (Join < OfferConditionJoin::Unspecified || Join > OfferConditionJoin::Or) {
    throw base::ArgumentRangeError("A condition join must be Unspecified, And or Or.", "join",
                                   std::to_string(static_cast<int>(Join)));
  }
  for (const OfferConditionRule& rule : Rules) {
    // Compared before the rule's own check, which would report a missing field instead of the null
    // entry.
    if (rule == OfferConditionRule()) {  // a null in the file
      throw base::ArgumentError("Condition rules cannot contain null entries.", "rules");
    }
    rule.Check();
  }
  // A single rule gives the same result with And and Or, so a join is needed only from the second
  // rule on.
  if (Join == OfferConditionJoin::Unspecified && Rules.size() > 1) {
    throw base::ArgumentError(
        base::Format("A condition group with {} rules must specify a join (And or Or).", Rules.size()), "join");
  }
}

}  // namespace server
