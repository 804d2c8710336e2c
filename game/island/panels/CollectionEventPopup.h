#pragma once
#include <string>
#include <vector>

#include "engine/ui/Moulded.h"
#include "game/parts/islandcommands/GSUIPanel.h"

namespace engine {
class Drawing;
}

namespace game {
class EventCollectionBar;

// Explains the symbol event, in its colours: symbols on the disks, and the progress to the next prize. Base class for
// the popups in the second mode and on the map.
class CollectionEventPopup : public GSUIPanelController {
 public:
  // ---- set in the scene ----
  Ref<Label> title, description, timerText;
  Ref<EventCollectionBar> bar;
  Ref<Button> playButton, closeButton;
  std::vector<Ref<Picture>> icons;      // for few, some and many symbols
  std::vector<Ref<Label>> iconAmounts;  // number of symbols on a disk
  std::vector<Ref<Drawing>> colored;    // drawn in MainColors or SecondColors; redrawn when the next event begins

  void Init(const std::vector<std::string>&) override;
  void OnBackKey() override { OnClose(); }
  virtual void OnPlay() = 0;
  virtual void OnClose() = 0;
  static Hue MainColors();  // of the current event
  static Hue SecondColors();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  virtual std::string Description(const std::string& symbol) const = 0;          // `symbol`: its sprite within texts
  virtual std::string AmountText(int symbols, const std::string& symbol) const;  // a text of `iconAmounts`

 private:
  void ShowEvent();  // also called when the next event begins
  Routine ShowTime();
  RoutineHandle timerCoroutine_;
};

// "PanelCollectionEventClassicPopup", on the map. It leads to the second mode.
class PanelCollectionEventClassicPopupController : public CollectionEventPopup {
 public:
  void OnPlay() override;
  void OnClose() override;

 private:
  std::string Description(const std::string& symbol) const override;
  std::string AmountText(int symbols, const std::string& symbol) const override;
};

}  // namespace game
