#pragma once
#include <string>
#include <vector>

#include "engine/ui/Moulded.h"
#include "game/master/ui/GSUIPanel.h"

namespace engine {
class Drawing;
}

namespace game {
class EventCollectionBar;

// What the symbol event is about, in its colours: how many symbols the disks hold, and how far the player is to the
// next prize. Base of the popup of the second mode and of that on the map.
class CollectionEventPopup : public GSUIPanelController {
 public:
  // ---- placed by the author ----
  Ref<Label> title, description, timerText;
  Ref<EventCollectionBar> bar;
  Ref<Button> playButton, closeButton;
  std::vector<Ref<Picture>> icons;      // few, some and many symbols
  std::vector<Ref<Label>> iconAmounts;  // on a disk
  std::vector<Ref<Drawing>> colored;    // painted with MainColors or SecondColors

  void Init(const std::vector<std::string>&) override;
  void OnBackKey() override { OnClose(); }
  virtual void OnPlay() = 0;
  virtual void OnClose() = 0;
  static Hue MainColors();  // of the present event
  static Hue SecondColors();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  virtual std::string Description(const std::string& symbol) const = 0;          // the symbol as it stands in texts
  virtual std::string AmountText(int symbols, const std::string& symbol) const;  // on a disk

 private:
  void ShowEvent();  // also when the next one begins meanwhile
  Routine ShowTime();
  RoutineHandle timerCoroutine_;
};

// "PanelCollectionEventClassicPopup", on the map: leads into the second mode.
class PanelCollectionEventClassicPopupController : public CollectionEventPopup {
 public:
  void OnPlay() override;
  void OnClose() override;

 private:
  std::string Description(const std::string& symbol) const override;
  std::string AmountText(int symbols, const std::string& symbol) const override;
};

}  // namespace game
