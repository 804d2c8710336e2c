#pragma once
#include "base/Errors.h"
#include "base/Letters.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "server/liveops/LiveOpsWire.h"
#include "server/offers/common/OfferConditions.h"
#include "server/offers/common/OfferProduct.h"

// Converts the message parts that all kinds of offers have. Each kind has its own message types. Include only in .cpp
// files that include the messages. The functions throw a base::Error if a part is invalid.
namespace server {

// Returns the name of an enumerator, or its number if it has no name.
template <class Enum>
std::string WireName(Enum value, const std::string& (*name)(Enum)) {
  const std::string& known = name(value);
  return known.empty() ? std::to_string(static_cast<int>(value)) : known;
}

// Returns the product id for this platform's store. `who` begins the error message: "Single offer 'spring'".
template <class Wire>
std::string ResolveProductId(const Wire& wire, const std::string& who) {
  if (!wire.has_product_ids()) {
    throw base::InvalidOperation(who + " is paid but the server did not send product ids.");
  }
  if (base::IsBlank(wire.product_ids().android())) {
    throw base::InvalidOperation(who + " is missing a product id for the current platform.");
  }
  return wire.product_ids().android();
}

// Error messages for invalid conditions. Each kind of offers has its own complete messages, so that a search for a
// message finds the code that throws it.
struct OfferConditionTexts {
  const char* noField;
  const char* noNumber;    // arguments: the field, its value
  const char* noOperator;  // arguments: the field, the operator
  const char* noJoin;      // argument: the join
};

template <class Wire>
OfferConditionRule MapConditionRule(const Wire& wire, const OfferConditionTexts& texts) {
  if (base::IsBlank(wire.field())) throw base::InvalidOperation(texts.noField);
  const auto value = base::ParseNumber(wire.value());
  if (!value) throw base::InvalidOperation(base::Format(texts.noNumber, wire.field(), wire.value()));
  if (wire.operator_() < Wire::GREATER_THAN_OR_EQUAL || wire.operator_() > Wire::EQUAL) {
    throw base::NotSupported(
        base::Format(texts.noOperator, wire.field(), WireName(wire.operator_(), Wire::Operator_Name)));
  }
  return {wire.field(), static_cast<OfferConditionOperator>(wire.operator_()), *value};
}

template <class Wire>
OfferConditionGroup MapConditions(const Wire& wire, const OfferConditionTexts& texts) {
  OfferConditionGroup group;
  if (wire.rules().empty()) return group;
  for (const auto& rule : wire.rules()) group.Rules.push_back(MapConditionRule(rule, texts));
  if (wire.join() < Wire::JOIN_UNSPECIFIED || wire.join() > Wire::OR) {
    throw base::NotSupported(base::Format(texts.noJoin, static_cast<int>(wire.join())));
  }
  group.Join = static_cast<OfferConditionJoin>(wire.join());
  return group;
}

}  // namespace server
