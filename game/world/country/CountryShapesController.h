#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "engine/render/TilePicture.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/world/country/WorldV3CountryTextureModel.h"

namespace game {
struct WorldV3CountryModel;

struct RepositionElements {
  Ref<Transform> target;
  Vec3 offset;  // new local position
};

// The shape of the country that the player fills: its sprites, its edges, on which gifts and the flag are placed, and
// its colour.
class CountryShapesController : public KnownFromStart<CountryShapesController> {
 public:
  // The sprites fit exactly over each other.
  static constexpr const char *emptySprite = "country empty", *fullSprite = "country full",
                              *frontSprite = "country front", *glowSprite = "country glow",
                              *silhouetteSprite = "country silhouette";

  inline static const Color usualColor = Color::Hex("FFD64D");

  // ---- set in the scene; each may be empty ----
  std::vector<Ref<GameObject>> elementsToEnable, elementsToDisable;  // activated and deactivated by Initialize
  std::vector<RepositionElements> elementsToReposition;              // moved by Initialize
  std::vector<Ref<Picture>> countryFloor;                            // show the silhouette
  std::vector<Ref<Picture>> countryFloorColor, countryFloorShadow;   // tinted with the country's colour and its shade
  Ref<Picture> line;                                                 // has the country's colour; shown by OnStartGame
  std::vector<Color> cubeCountryColors = {usualColor};               // the first colour is used

  void Initialize();  // changes the objects above; works once, when the component starts or the first shape is shown

  // ---- the shape ----
  // Shows the country of the running quest, else the country that the player fills. In the first levels, shows a round
  // island.
  void RebuildCountryShape();
  void ShowShape(const WorldV3CountryModel* country);  // null: a round island, for the first levels
  Event<> Rebuild;                                     // the shape has changed
  // Returns the white silhouette, a sprite for SetTint. Call it again after each Rebuild. Empty before the first shape.
  std::string CountryShapeTexture();
  // Adds a sprite of any country, in the colour that CountryColor returns.
  void AddSprite(const WorldV3CountryModel& country, const std::string& name) const;
  // The upper and the lower edge of the shape. Unset before the first shape.
  const std::optional<WorldV3CountryTextureModel>& CountryTextureModelTop() const { return top_; }
  const std::optional<WorldV3CountryTextureModel>& CountryTextureModelBottom() const { return bottom_; }

  // ---- its colour ----
  Color CountryColor() const { return cubeCountryColors.empty() ? Color::White : cubeCountryColors.front(); }
  std::pair<Color, Color> GetCountryColors() const;  // the colour and its shade
  bool HasUsualColor() const { return CountryColor() == usualColor; }
  void SetCountryColor();  // tints the objects that the scene sets

  template <class T = Transform>  // `includeChildren`: also objects below that have a T
  static void SetLayer(GameObject& object, Layer layer, bool includeChildren) {
    object.SetLayer(layer);
    if (!includeChildren) return;
    for (const Ref<T>& below : object.FindAllBelow<T>()) below->Object().SetLayer(layer);
  }

  // ---- for callers outside this game ----
  void OnStartGame();
  void OnReturnHome();  // updates the country on the home screen, then the shape
  void OnPlaygroundInitialized() { OnReturnHome(); }

 private:
  void OnStart() override {
    KnownFromStart::OnStart();
    Initialize();
  }
  void GenerateTexture(const WorldV3CountryModel* country);

  std::optional<const WorldV3CountryModel*> shown_;
  std::optional<engine::TilePicture> tile_;
  bool hasSilhouette_ = false;  // for the current shape
  std::optional<WorldV3CountryTextureModel> top_, bottom_;
  bool isInitialized_ = false;
};

}  // namespace game
