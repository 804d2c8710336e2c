#include "game/meta/worldmap/WorldV3UsaStatesAsCountriesController.h"

#include <algorithm>
#include <cctype>

#include "base/Letters.h"
#include "game/meta/saga/profiles/CountryCodeProvider.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3PersistenceController.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "sdk/core/AsyncExtensions.h"

namespace game {

namespace {
WorldV3SimulationController& World() { return *WorldV3SimulationController::Instance(); }
const WorldV3CountryModel& Usa() { return *WorldV3Atlas::Find("US"); }

std::string LettersOf(const std::string& name) {
  std::string letters;
  std::ranges::copy_if(name, std::back_inserter(letters), [](unsigned char one) { return std::isalpha(one) != 0; });
  return letters;
}

std::size_t StatesOf(const WorldV3PlayerModel& player) {
  return static_cast<std::size_t>(
      std::ranges::count_if(player.countries, [](const WorldV3CountryRef& country) { return country->IsUsaState(); }));
}

base::SharedTask<> AskForRegion() {
  const std::string region = (co_await CountryCodeProvider::AskWeb()).regionName;
  if (!region.empty()) WorldV3PersistenceController().SetAccurateRegionName(region);
}
}  // namespace

// ---- where the player lives ----

const WorldV3CountryModel& WorldV3UsaStatesAsCountriesController::GetUserStateOrFallback() {
  std::string name = LettersOf(WorldV3PersistenceController().AccurateRegionName());
  if (name == "connecticut") name = "massachusetts";
  if (name == "delaware") name = "newjersey";
  if (name == "vermont") name = "newhampshire";
  for (const WorldV3CountryModel* state : WorldV3Atlas::Countries()) {
    if (state->IsUsaState() && base::ToLower(LettersOf(state->name)) == base::ToLower(name)) return *state;
  }
  return *WorldV3Atlas::Find("US-CA");
}

void WorldV3UsaStatesAsCountriesController::TryDetermineAccurateRegion() {
  if (isActivated_ && WorldV3PersistenceController().AccurateRegionName().empty()) sdk::Forget(AskForRegion());
}

// ---- the stored world ----

void WorldV3UsaStatesAsCountriesController::OnStart() {
  World().SubscribeOnCreated(1, [self = Ref<WorldV3UsaStatesAsCountriesController>(*this)] {
    if (self) self->OnWorldCreated();
  });
}

void WorldV3UsaStatesAsCountriesController::SetActivated(bool inStates) {
  isActivated_ = inStates;
  WorldV3PersistenceController stored;
  const WorldV3CountryModel* const filling = WorldV3Atlas::Find(stored.CurrentCountryCode());
  if (!filling || filling->IsActive()) return;
  stored.SetCurrentCountryCode(inStates ? GetUserStateOrFallback().code : Usa().code);
}

void WorldV3UsaStatesAsCountriesController::OnWorldCreated() { isActivated_ ? Divide() : Unite(); }

// Who has the USA gets all of its states.
void WorldV3UsaStatesAsCountriesController::Divide() {
  WorldV3PlayerModel* const owner = World().GetCountryOwner(Usa());
  if (!owner) return;
  World().SetCountryOwner(Usa(), nullptr);
  for (const WorldV3CountryModel* country : WorldV3Atlas::ActiveCountries()) {
    if (country->IsUsaState()) World().SetCountryOwner(*country, owner);
  }
  World().Save();
}

// The player gets the USA when he has any of its states, else the rival with the fewest.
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
  World().SetCountryOwner(Usa(), heir);
  World().Save();
  // What is his he need not fill. A full country leads to the choice of the next one by itself.
  WorldV3PersistenceController stored;
  if (!heir->isLocalPlayer || stored.CurrentCountryCode() != Usa().code ||
      stored.CurrentCountryProgress() >= WorldV3Controller::fullCountry) {
    return;
  }
  const WorldV3Countries next = World().GetPickableCountries(true, false);
  if (next.empty()) return;
  World().SetCountryOwner(*next.front(), nullptr);
  stored.SetCurrentCountryCode(next.front()->code);
}

}  // namespace game
