#pragma once
#include <optional>
#include <string>

#include "sdk/analytics/Properties.h"

// What the game tells the SDK about a level and about transactions. Empty values are not sent, unless a comment behind
// them says otherwise.
namespace sdk {

struct GameStartedParameters {
  std::string level = {};  // also sent if empty
  std::optional<int> ordinal = {};
  std::optional<int> loop = {};
  std::string levelDefinitionID = {};
  std::string progression = {};  // empty: "main"
  std::optional<int> levelMoves = {};
  std::optional<int> additionalMovesGranted = {};
  std::optional<int> numberOfObjectives = {};
  std::string gameMode = {};
  std::string seed = {};
  Properties eventContextProperties = {};
};

struct GameFinishedParameters {
  std::optional<int> gameDuration = {};  // milliseconds; empty: the time since the SDK was told of the start
  std::string level = {};                // also sent if empty
  bool status = false;                   // whether the level was completed
  float score = 0;
  std::string levelDefinitionID = {};
  std::string gameEndReason = {};  // empty: "other"
  std::optional<int> nbStars = {};
  std::optional<int> movesUsed = {};
  std::optional<int> movesLeft = {};
  std::optional<int> objectivesLeft = {};
  std::optional<int> softCurrencyUsed = {};
  std::optional<int> hardCurrencyUsed = {};
  std::optional<int> egpsUsed = {};
  std::optional<int> egpsRvUsed = {};
  std::optional<int> levelMoves = {};
  std::optional<int> additionalMovesGranted = {};
  std::optional<int> egpMoves = {};
  std::optional<int> nbInGameBoostersUsed = {};
  Properties eventContextProperties = {};
};

enum class ItemType { soft_currency, hard_currency, item };
enum class TransactionType { In, Out };
enum class ResourceType { COINS, GEMS, ENERGY, HEARTS, XP, TOKENS, KEYS, MATERIALS, TICKETS, OTHER };

struct Item {
  std::string name = {};
  ItemType type = ItemType::soft_currency;
};

struct ItemTransactionParameters {
  ItemTransactionParameters(Item what, double units, TransactionType direction,
                            ResourceType resource = ResourceType::OTHER)
      : item(std::move(what)), nbUnits(units), transactionType(direction), resourceType(resource) {}

  Item item;
  double nbUnits;  // never negative
  TransactionType transactionType;
  std::string level = {};
  std::optional<double> unitCost = {};
  std::string currencyUsed = {};
  std::optional<double> balance = {};
  std::string iapLocalCurrency = {};
  std::string placement = {};
  std::string subPlacement = {};
  std::string placementId = {};
  ResourceType resourceType;
  Properties eventContextProperties = {};
};

}  // namespace sdk
