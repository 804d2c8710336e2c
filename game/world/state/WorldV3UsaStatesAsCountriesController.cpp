#include "game/world/state/WorldV3UsaStatesAsCountriesController.h"

#include <algorithm>
#include <cctype>

#include "base/Letters.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/namesandphotos/CountryCodeProvider.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/WorldV3HomeController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3PersistenceController.h"
#include "sdk/core/AsyncExtensions.h"

namespace game {

namespace {
WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }

std::size_t StatesOf(const WorldV3PlayerModel& player) {
  return static_cast<std::size_t>(
      std::ranges::count_if(player.countries, [](const WorldV3CountryRef& country) { return country->IsUsaState(); }));
}
}  // namespace

// ---- the player's region ----

std::vector<const WorldV3CountryModel*> WorldV3UsaStatesAsCountriesController::GetAllStates() const {
  std::vector<const WorldV3CountryModel*> states = WorldV3Atlas::ActiveCountries();
  std::erase_if(states, [](const WorldV3CountryModel* country) { return !country->IsUsaState(); });
  return states;
}

const WorldV3CountryModel* WorldV3UsaStatesAsCountriesController::GetUserStateOrFallback() const {
  std::string name = LettersOf(WorldV3PersistenceController().AccurateRegionName());
  if (name == "connecticut") name = "massachusetts";
  if (name == "delaware") name = "newjersey";
  if (name == "vermont") name = "newhampshire";
  for (const WorldV3CountryModel* state : GetAllStates()) {
    if (base::ToLower(state->GetNameLettersOnly()) == base::ToLower(name)) return state;
  }
  return FallbackState();
}

void WorldV3UsaStatesAsCountriesController::TryDetermineAccurateRegion() {
  if (!isActivated_ || isAsking_ || !WorldV3PersistenceController().AccurateRegionName().empty()) return;
  isAsking_ = true;
  sdk::Forget([](Ref<WorldV3UsaStatesAsCountriesController> self) -> base::SharedTask<> {
    const std::string region = (co_await CountryCodeProvider::AskWeb()).regionName;
    if (self) self->isAsking_ = false;
    if (self && !region.empty()) self->OnRegionFound(region);
  }(*this));
}

void WorldV3UsaStatesAsCountriesController::OnRegionFound(const std::string& name) {
  WorldV3PersistenceController stored;
  stored.SetAccurateRegionName(name);
  const WorldV3CountryModel* const state = GetUserStateOrFallback();
  const bool isAtBeginning = stored.CurrentCountry() == FallbackState() && stored.CurrentCountryProgress() <= 0 &&
                             World().LocalPlayer().countries.empty();
  if (!isAtBeginning || !state || World().GetCountryOwner(*state)) return;
  stored.SetCurrentCountryCode(state->code);
  if (const auto home = Expected<WorldV3HomeController>(); home && home->IsHomeVisible()) home->UpdateHome();
}

// ---- the stored world ----

void WorldV3UsaStatesAsCountriesController::OnCreated() {
  World().SubscribeOnCreated(1, [self = Ref<WorldV3UsaStatesAsCountriesController>(*this)] {
    if (self) self->OnWorldCreated();
  });
}

void WorldV3UsaStatesAsCountriesController::SetActivated(bool inStates) {
  isActivated_ = inStates;
  TryUpdateCurrentPlayerFillingCountry();
}
void WorldV3UsaStatesAsCountriesController::TryUpdateCurrentPlayerFillingCountry() {
  WorldV3PersistenceController stored;
  const WorldV3CountryModel* const filling = stored.CurrentCountry();
  const bool isActive = !filling || (isActivated_ ? !filling->IsUsaCountry() : !filling->IsUsaState());
  if (isActive) return;
  const WorldV3CountryModel* const other = isActivated_ ? GetUserStateOrFallback() : Usa();
  stored.SetCurrentCountryCode(other ? other->code : "");  // empty: the player then gets a new first country
}

void WorldV3UsaStatesAsCountriesController::OnWorldCreated() {
  if (Usa()) isActivated_ ? Divide() : Unite();
}

// The owner of the USA gets all states.
void WorldV3UsaStatesAsCountriesController::Divide() {
  WorldV3PlayerModel* const owner = World().GetCountryOwner(*Usa());
  if (!owner) return;
  World().SetCountryOwner(*Usa(), nullptr);
  for (const WorldV3CountryModel* state : GetAllStates()) World().SetCountryOwner(*state, owner);
  World().Save();
}

// Gives the USA to the player if the player owns any state, otherwise to the rival with the fewest states.
void WorldV3UsaStatesAsCountriesController::Unite() {
  WorldV3PlayerModel* heir = nullptr;
  for (WorldV3PlayerModel* player : World().AllPlayers()) {
    const std::size_t states = StatesOf(*player);
    if (states > 0 && (!heir || player->isLocalPlayer || states < StatesOf(*heir))) heir = player;
  }
  if (!heir) return;
  for (WorldV3PlayerModel* player : World().AllPlayers()) {
    std::erase_if(player->countries, [](const WorldV3CountryRef& country) { return country->IsUsaState(); });
  }
  World().SetCountryOwner(*Usa(), heir);
  World().Save();
  WorldV3PersistenceController stored;
  if (stored.CurrentCountry() != Usa()) return;
  if (!heir->isLocalPlayer) return stored.SetCurrentStealingFromOpponent(heir);
  // An owned country need not be filled. A full country leads to the next choice anyway.
  if (stored.CurrentCountryProgress() >= WorldV3Controller::fullCountry) return;
  const WorldV3Countries near = World().GetPickableCountries(true, false);
  if (near.empty()) return;
  const WorldV3CountryModel& next = *near.front();
  stored.SetCurrentStealingFromOpponent(World().GetCountryOwner(next));
  World().SetCountryOwner(next, nullptr);
  stored.SetCurrentCountryCode(next.code);
}

}  // namespace game
