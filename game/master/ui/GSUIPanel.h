#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
struct GSEventData;

// A place in a panel to which won things fly.
struct CollectorTarget {
  std::string key;  // "CASH"
  Ref<GameObject> target;
};

// What a panel does. Derive from it and override what the panel needs; GSUIEventHandler calls it.
class GSUIPanelController : public Component {
 public:
  std::vector<CollectorTarget> collectorTargets;
  std::function<void(bool)> callback;  // for the panel itself

  virtual void SetEvents(const std::vector<GSEventData>&, const std::string& /*key*/) {}
  virtual void Init(const std::vector<std::string>&) {}     // after it was opened
  virtual void SetData(const std::vector<std::string>&) {}  // also while closed; the first one names what is set
  virtual void OnFront() {}                                 // what lay over it was closed
  virtual void OnBehind() {}                                // another panel comes over it
  virtual void OnBackKey() {}                               // it is on top, and is not one that the key just closes

  Ref<GameObject> GetCollectorTarget(const std::string& key) const;  // the first one; may be none

 protected:
  static void Send(const char* channel, const char* action, const std::string& parameter = "");  // on the tower's bus
  void SlideTo(int slot, float seconds);  // 0 is the screen, the others lie beside it; an earlier slide ends here

 private:
  Playback sliding_;
};

// The root of a panel. The name of its object is its address: "PanelShop".
class GSUIPanel : public Component {
 public:
  enum class PanelType { Full, Popup, PopupModal };  // the back key does not close the last kind
  PanelType containerType = PanelType::Full;
  bool IsReused = true;                 // otherwise it ends when it is closed, as each copy of a template does
  bool HasBack = false;                 // what lies behind it is dimmed
  Ref<GSUIPanelController> controller;  // may be none

  // Hand on to the controller.
  void Init(const std::vector<std::string>& arguments);
  void SetData(const std::vector<std::string>& fields);
  void SetEvents(const std::vector<GSEventData>& data, const std::string& key);
  void OnFront();
  void OnBehind();
};

}  // namespace game
