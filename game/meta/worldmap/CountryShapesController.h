#pragma once
#include <optional>
#include <string>

#include "base/Event.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/worldmap/WorldV3CountryTextureModel.h"

namespace game {
struct WorldV3CountryModel;

// The shape of the country that the player fills: sprites for whatever shows it, and its edges for what stands on it.
class CountryShapesController : public SingletonMB<CountryShapesController> {
 public:
  // They lie exactly over each other.
  static constexpr const char *emptySprite = "country empty", *fullSprite = "country full",
                              *frontSprite = "country front", *glowSprite = "country glow";

  // The country in the player's colour, for anything else that shows one.
  static void AddSprite(const WorldV3CountryModel& country, const std::string& name);
  void RebuildCountryShape(const WorldV3CountryModel& country);  // costs nothing when it is the same as before
  Event<> Rebuild;                                               // the shape is another one

  // None before the first shape.
  const std::optional<WorldV3CountryTextureModel>& CountryTextureModelTop() const { return top_; }
  const std::optional<WorldV3CountryTextureModel>& CountryTextureModelBottom() const { return bottom_; }

 private:
  const WorldV3CountryModel* shown_ = nullptr;
  std::optional<WorldV3CountryTextureModel> top_, bottom_;
};

}  // namespace game
